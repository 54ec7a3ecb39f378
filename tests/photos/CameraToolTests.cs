/*
 * Takes pictures with the hand camera and checks what they name, what lenses change and what sets
 * the camera off. The constructor puts a fixed camera at a remote spot, looking along the z axis,
 * and Place sets things down relative to it. Shoot takes the picture and waits until
 * OnPictureTaken has stored it in the photo field, which the tests then read. Tests that shoot
 * twice let the world run for a while in between.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>The hand camera before a few things on a table.</summary>
public sealed class CameraToolTests : IDisposable
{
    // From here no landmark is in the picture.
    private static readonly Vector3 BehindTheMountain = new(50f, 1f, 500f);

    private readonly TestWorld world = new();
    private readonly CameraTool camera;
    private readonly List<string> events = [];
    /// <summary>
    /// Holds the latest picture and keeps the old one until another arrives, so comparing it also
    /// tells whether a new one was taken.
    /// </summary>
    private CameraPicture photo;

    public CameraToolTests()
    {
        Resort.Open("Resort");
        var body = Assets.Load<SceneObject>("Photos/CameraTool").Copy(BehindTheMountain, Quaternion.Identity);
        // Kinematic, so the camera stays in the air and keeps its aim.
        body.Get<Body>().IsKinematic = true;
        camera = body.Get<CameraTool>();
        camera.OnPictureTaken += (_, taken, _) => photo = taken;
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The position is relative to the camera's first place: (0, 0, 0.5) is half a metre before the
    /// lens and a negative z is behind it. The template needs a Body and a WorldItem.
    /// </summary>
    private static WorldItem Place(string template, Vector3 at)
    {
        var thing = Assets.Load<SceneObject>(template).Copy(BehindTheMountain + at, Quaternion.Identity);
        thing.Get<Body>().IsKinematic = true;
        return thing.Get<WorldItem>();
    }

    private CameraPicture Shoot()
    {
        world.Step();
        camera.TakePicture();
        camera.TakePicture(); // one at a time
        // The picture is not ready at once. If none comes in these steps, the one before is
        // returned.
        world.Step(30);
        return photo;
    }

    /// <summary>
    /// Stands in front of the host's face at this distance and looks back, so the camera leaves its
    /// remote spot.
    /// </summary>
    private CameraPicture ShootTowards(WorldItem host, float distance)
    {
        camera.Transform.Position = host.Transform.Position + (host.Transform.Forward * distance);
        camera.Transform.Rotation = Quaternion.LookRotation(host.Transform.Position - camera.Transform.Position);
        return Shoot();
    }

    [Fact]
    public void NamesWhatItShowsFromTheMiddleOutwards()
    {
        // Placed first and about 28 degrees off the middle, so neither the order of placing nor
        // chance puts the apple before it.
        Place("Items/Mug", new(0.42f, 0f, 0.8f));
        Place("Items/Apple", new(0f, 0f, 0.5f));
        Place("Items/Plate", new(0f, 0f, -0.5f)); // behind it
        Shoot();

        Assert.Equal(["Apple", "Mug"], photo.Subjects.Select(static s => s.WorldItemData.Name));
        Assert.Equal("Picture of Apple", photo.WorldItem.ItemName);
        Assert.StartsWith("<size=1.4em>Subject: Apple</size>\nOne a day", photo.Transform.Find("Back/Main").Get<Engine.Text>().Value);
        Assert.Equal("Also Featured: Mug", photo.Transform.Find("Back/More").Get<Engine.Text>().Value);
        Assert.Contains("TOOK_PICTURE_OF:Apple", events);
        Assert.True(EncyclopediaManager.Instance.IsEntryUnlocked(Assets.Load<WorldItemData>("Items/Apple")));
        Assert.True(CameraPicture.DoesContainMainSubject(photo.WorldItem, Assets.Load<WorldItemData>("Items/Apple")));
        // Ranks count from 0, so 1 is the mug's.
        Assert.False(CameraPicture.DoesContainSubjectAtRank(photo.WorldItem, Assets.Load<WorldItemData>("Items/Apple"), 1));
    }

    [Fact]
    public void AKaleidoscopeBeforeItShowsItsPatternThoughNobodyHoldsIt()
    {
        var tube = Place("Playground/Kaleidoscope", new(0f, 0f, 0.5f)).GetPropertyItem<AttachItem>();
        var pattern = tube.Transform.Find("Pattern").SceneObject;
        world.Step();
        Assert.False(pattern.ActiveSelf);
        Assert.NotNull(tube.ForceAttachTo(camera.Transform.Find("Lens/Mount").Get<AttachPoint>(), playEffects: false, mute: true));
        // Attaching and detaching switch the pattern at once, without a step.
        Assert.True(pattern.ActiveSelf);
        tube.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.False(pattern.ActiveSelf);
    }

    [Fact]
    public void ANewPhotoTakesThePlaceOfTheOldOne()
    {
        var first = Shoot();
        Assert.True(first.Get<AttachItem>().HasParent);
        world.Run(0.6f);
        var second = Shoot();
        Assert.NotSame(first, second);
        // The camera has one place for a finished photo, so the older one is let go.
        Assert.False(first.Get<AttachItem>().HasParent);
        Assert.Equal("Greetings from the Resort!", second.Transform.Find("Back/More").Get<Engine.Text>().Value);
    }

    [Fact]
    public void APhotoDoesNotPressTheButton()
    {
        var first = Shoot();
        // The camera gets time to be ready again, or the photo in the button's zone could pass the
        // test just because no picture was possible yet.
        world.Run(0.6f);
        first.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        first.Get<Body>().IsKinematic = true;
        first.Transform.Position = camera.Transform.Find("ButtonZone").Position;
        world.Run(1f);
        Assert.Same(first, photo);
    }

    [Fact]
    public void SavedPhotosTellTheSameStory()
    {
        Place("Items/Apple", new(0f, 0f, 0.5f));
        // The state is what a save would keep. The copy is built from it alone and must come to
        // the same subject and name.
        var state = Shoot().WorldItem.BuildWorldItemState(representsInstance: true);
        var copy = state.InstantiateItemFromSerializedInfo().GetPropertyItem<CameraPicture>();
        Assert.Equal("Apple", copy.Subjects[0].WorldItemName);
        Assert.Equal(photo.WorldItem.ItemName, copy.WorldItem.ItemName);
    }

    [Fact]
    public void APhotoShowsAThingAsItWasThen()
    {
        var apple = Place("Items/Apple", new(0f, 0f, 0.5f)).GetPropertyItem<EdibleItem>();
        var seen = Shoot().Subjects[0].State;
        apple.TakeBite(Find<MouthController>());
        // The bite changes the apple's present state, while the state in the photo was taken at
        // the shot and must not follow it.
        Assert.True(apple.WorldItem.BuildWorldItemState().GetPropertyStateByKey(nameof(EdibleItem), nameof(EdibleItem.IsBitten)));
        Assert.False(seen.GetPropertyStateByKey(nameof(EdibleItem), nameof(EdibleItem.IsBitten)));
    }

    /// <summary>
    /// The banana is long and thin, so its turn changes how it looks from the camera. It must be
    /// found in all three positions.
    /// </summary>
    [Theory] // however it lies
    [InlineData(0f)]
    [InlineData(90f)]
    [InlineData(180f)]
    public void ABananaIsFoundWhereItIsLookedFor(float turn)
    {
        var banana = Place("Items/Banana", new(1.2f, 0.7f, 4f));
        banana.Transform.Rotation = Quaternion.Euler(turn, 0f, 0f);
        banana.SceneObject.Add<PriorityPhotoSubject>().SetAllowSubjectWithLowScore(true);
        Assert.Single(Shoot().Subjects);
    }

    [Fact]
    public void SomethingFarIsFoundWhereItIsLookedFor()
    {
        Place("Items/Apple", new(3f, 8f, 40f));
        // An apple 40 metres away is too small to count by itself.
        Assert.Empty(Shoot().Subjects);

        // The first apple is still in view and was just shown not to count, so the one found now
        // is there because of its priority.
        Place("Items/Apple", new(-3f, 8f, 40f)).SceneObject.Add<PriorityPhotoSubject>().SetAllowSubjectWithLowScore(true);
        world.Run(0.6f);
        Assert.Equal("Apple", Shoot().Subjects[0].WorldItemData.Name);
    }

    [Fact]
    public void KnowsTheHostBeforeIt()
    {
        world.Run(1f);
        var host = Find<Bot>().WorldItem;
        Assert.Same(host.Data, ShootTowards(host, 1.2f).Subjects[0].WorldItemData);
        Assert.Same(photo.GetBotSubject(), photo.Subjects[0]);
        Assert.Equal("Picture of Pip", photo.WorldItem.ItemName);
        var copy = photo.WorldItem.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo();
        Assert.Equal("Picture of Pip", copy.ItemName);
    }

    [Fact]
    public void KnowsTheWhale()
    {
        world.GoTo("Playground/AtTheLauncher");
        var whale = World.Current.Scenes.FindAll<PriorityPhotoSubject>().Single(static s => s.AssociatedWorldItem.Data.Name == "Whale").AssociatedWorldItem;
        // The camera is 3 metres behind the whale and looks the way it does, so it has to be known
        // from the back.
        camera.Transform.Position = whale.Transform.Position - (whale.Transform.Forward * 3f);
        camera.Transform.Rotation = whale.Transform.Rotation;
        Assert.Equal("Picture of Whale", Shoot().WorldItem.ItemName);
    }

    [Fact]
    public void KnowsWhoHoldsItAndTheMountainBehindThem()
    {
        Play("0: { head: { at: [0 1.6 2.2] turn: 164 } }");
        world.Run(0.7f);
        var (eyes, peak) = (Rig.CameraTransform, new Vector3(-78f, 29f, 262f));
        // The camera is half a metre behind the eyes as seen from the peak, and 0.12 to the side,
        // so that the head does not stand exactly before the mountain.
        camera.Transform.Position = eyes.Position - ((peak - eyes.Position).Normalized * 0.5f) + (Vector3.Right * 0.12f);
        camera.Transform.Rotation = Quaternion.LookRotation(peak - camera.Transform.Position);
        // The peak is in the very middle and still comes second, so the place in the picture is
        // not all that counts.
        Assert.Equal(["PlayerHead", "SnowPeak"], Shoot().Subjects.Select(static s => s.WorldItemData.Name));
    }

    [Fact]
    public void AGuestAndAHostInOnePictureAreAMemory()
    {
        world.Run(1f);
        var host = Find<Bot>().WorldItem;
        var together = Assets.Load<GoalData>("Goals/Together");
        // The host alone must not complete the goal, which shows that the second picture does it.
        ShootTowards(host, 1.2f);
        world.Run(1f);
        Assert.False(together.IsComplete);

        var eyes = Rig.CameraTransform.Position;
        // At 1.4 times the distance the camera is behind the player's head: with 2 metres between
        // them it is 0.8 beyond the eyes. From 0.3 higher up it sees both.
        camera.Transform.Position = host.Transform.Position + ((eyes - host.Transform.Position) * 1.4f) + (Vector3.Up * 0.3f);
        camera.Transform.Rotation = Quaternion.LookRotation(host.Transform.Position - camera.Transform.Position);
        Shoot();
        world.Run(1f);
        Assert.True(together.IsComplete);
    }

    [Theory] // from where to where the hand goes, as seen from the player
    [InlineData(0f, 0f, -0.3f, "the screen")]
    [InlineData(0.066f, 0.3f, 0f, "the button")]
    public void AFingerTakesAPicture(float x, float y, float z, string on)
    {
        var room = Rig.Origin;
        // The camera is at the place where the script's hand movement ends, in the same room
        // coordinates, so the finger runs into it.
        camera.Transform.SetPose(room.ToWorldPoint(new(0f, 1.3f, 0.6f)), room.Rotation);
        // The hand first waits at its starting point and then moves in. For the button it comes
        // from above and is turned downwards by 90 degrees.
        Play($"0: {{ left: {{ at: [{x} {1.3f + y} {0.6f + z}] turn: [{(y > 0f ? 90 : 0)} 0 0] }} }} 20: {{ left: {{ at: [{x} 1.3 .6] in: 30 }} }}");
        world.Run(1f);
        Assert.True(photo is not null, on);
    }

    [Theory] // lens, what it switches on, the field of view
    [InlineData("FancyLens", "Lens/Eye/Fancy", 58f)]
    [InlineData("PhotobombLens", "Lens/Eye/Photobomb", 58f)]
    [InlineData("FisheyeLens", "Lens/Eye/Fisheye", 112f)]
    public void ALensChangesThePictureWhileItIsOn(string name, string effect, float fieldOfView)
    {
        var lens = Place("Photos/" + name, Vector3.Up).GetPropertyItem<AttachItem>();
        var switched = camera.Transform.Find(effect).SceneObject;
        lens.ForceAttachTo(camera.Transform.Find("Lens/Mount").Get<AttachPoint>(), playEffects: false, mute: true);
        // The effect belongs to the camera and the lens only switches it on. Both values have to
        // go back when the lens comes off.
        Assert.Equal((true, fieldOfView), (switched.ActiveSelf, camera.ExternalCamera.FieldOfView));
        lens.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.Equal((false, 58f), (switched.ActiveSelf, camera.ExternalCamera.FieldOfView));
    }

    [Theory]
    [InlineData(true, true, true), InlineData(true, false, false), InlineData(false, true, false)]
    public void TheGullComesAlongForSmilesIntoItsLens(bool isOn, bool isSelfie, bool comes)
    {
        var lens = Place("Photos/PhotobombLens", Vector3.Up);
        if (isOn) lens.GetPropertyItem<AttachItem>().ForceAttachTo(camera.Transform.Find("Lens/Mount").Get<AttachPoint>(), playEffects: false, mute: true);
        var head = Rig.HMDCamera.Transform;
        // The camera is 0.6 before the eyes and looks either back at the face or away from it.
        camera.Transform.SetPose(head.Position + (head.Forward * 0.6f), Quaternion.LookRotation(isSelfie ? -head.Forward : head.Forward, Vector3.Up));
        world.Step(5);
        // A smile is seen with or without the lens, so only the gull depends on both.
        Assert.Equal(isSelfie, camera.IsPlayerSmilingAtCamera);
        camera.TakePicture();
        var gull = lens.Transform.Find("Guest");
        // Read before any step: the gull has to be there within the call, or it would miss the
        // picture.
        Assert.Equal(comes, gull.SceneObject.ActiveSelf);
        if (comes) Assert.InRange(camera.ExternalCamera.WorldToViewport(gull.Position).x, 0.05f, 0.95f);
        world.Step(30);
        Assert.False(gull.SceneObject.ActiveSelf);
    }

    [Theory]
    [InlineData(2f, true)]
    [InlineData(12f, false)] // or who pumps and saws in the next place takes photos of it
    public void ASmileCountsOnlyNearby(float metres, bool counts)
    {
        var head = Rig.HMDCamera.Transform;
        camera.Transform.SetPose(head.Position + (head.Forward * metres), Quaternion.LookRotation(-head.Forward, Vector3.Up));
        world.Step(5);
        Assert.Equal(counts, camera.IsPlayerSmilingAtCamera);
    }

    /// <summary>
    /// The dark surface belongs to the cap itself and shows only that it is switched on; no picture
    /// is taken here.
    /// </summary>
    [Fact]
    public void ACapMakesThePictureDark()
    {
        var cap = Place("Photos/LensCap", Vector3.Up);
        cap.GetPropertyItem<AttachItem>().ForceAttachTo(camera.Transform.Find("Lens/Mount").Get<AttachPoint>(), playEffects: false, mute: true);
        Assert.True(cap.Transform.Find("Dark").Get<MeshRenderer>().Enabled);
    }

    /// <summary>
    /// The importance says how far size counts instead of the place. At 1 only the size counts, so
    /// 0.01 stays 0.01 although the thing is in the middle, and a size of 3 is held to 1. In the
    /// second case size and place are both 0.5. The method takes the centeredness first, unlike the
    /// test, so the two are easily swapped.
    /// </summary>
    [Theory]
    [InlineData(0.01f, 1f, 1f, 0.01f)]
    [InlineData(0.5f, 0.5f, 0f, 0.5f)]
    [InlineData(3f, -0.4f, 1f, 1f)]
    public void FocusWeighsSizeAndPlace(float size, float centeredness, float sizeImportance, float focus) =>
        Assert.Equal(focus, CameraPictureSubject.RecalculateFocusFactor(centeredness, size, Curve.Constant(sizeImportance)), 3);
}
