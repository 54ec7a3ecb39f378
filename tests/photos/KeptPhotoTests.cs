/*
 * Exercises the photo storage together with the kiosk in the Square, which shows the stored
 * photos, prints them and counts them on its label. Each test starts in a fresh world with the
 * Square open and one photo already stored, so a count of 2 means that one was added. Photos come
 * from TakeFrom or straight from the prefab, and the tests then read the result from the storage,
 * the label or the kiosk's attach points. The world is disposed after each test.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>Photos that the game keeps, and the machine that shows them.</summary>
public sealed class KeptPhotoTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly PhotoKiosk kiosk;

    public KeptPhotoTests()
    {
        Resort.Open("Square");
        kiosk = Find<PhotoKiosk>();
        world.Step(10);
    }

    public void Dispose() => world.Dispose();

    private string Label => kiosk.Transform.Find("Count").Get<Engine.Text>().Value;
    private GrabbableSlider Slider => kiosk.Transform.Find("Slider").Get<GrabbableSlider>();

    /// <summary>
    /// The place serves twice: the copy is put there, and CreateDynamic gets it as the point to
    /// take the picture from. Storage tells photos apart by that point, so a test that wants
    /// another photo needs another place.
    /// </summary>
    private static CameraPicture TakeFrom(Vector3 place)
    {
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(place, Quaternion.Identity).Get<CameraPicture>();
        photo.CreateDynamic(place, Quaternion.Identity, 58f);
        return photo;
    }

    [Fact]
    public void APhotoOnTheTrayIsKeptOnceAndShown()
    {
        // With a single photo there is nothing to choose from, so the slider can't be grabbed.
        Assert.Equal("1 of 1", Label);
        Assert.False(Slider.Grabbable.Enabled);

        var photo = TakeFrom(new(1f, 1f, 1f));
        photo.Get<AttachItem>().ForceAttachTo(kiosk.Transform.Find("Tray").Get<AttachPoint>(), playEffects: false, mute: true);
        PhotoStorageManager.Instance.SavePhoto(photo);
        Assert.Equal("2 of 2", Label);
        // Two photos need two stops, which are the ends of the slider, the upper one first.
        Assert.Equal([Slider.UpperLimit, Slider.LowerLimit], Slider.SnapValues);

        // The photo itself goes first, so the texture below can come only from what the storage
        // kept under index 1, the place after the photo that was there from the start.
        EngineObject.DestroyNow(photo.SceneObject);
        Assert.NotNull(PhotoStorageManager.Instance.GetPhotoWorldItemState(1).InstantiateItemFromSerializedInfo().GetPropertyItem<CameraPicture>().Texture);
    }

    [Fact]
    public void AKeptPhotoStaysAsItWasWhateverTheDisplayShows()
    {
        var storage = PhotoStorageManager.Instance;
        var display = kiosk.Transform.Find("CameraPicture").Get<WorldItem>();
        // Read before anything is saved, so that a later change to the stored state shows up as a
        // difference.
        object spot = SpotOf(0);
        storage.SavePhoto(TakeFrom(new(1f, 1f, 1f)));
        display.BuildWorldItemState(); // as each save does
        Assert.Equal(("CameraPicture", spot), (storage.GetPhotoWorldItemState(0).ID, SpotOf(0)));

        object SpotOf(int index) => storage.GetPhotoWorldItemState(index).GetPropertyStateValueByKey(nameof(CameraPicture), "worldPositionTakenFrom");
    }

    [Fact]
    public void TheMouseLeafsThroughThePhotos()
    {
        PhotoStorageManager.Instance.SavePhoto(TakeFrom(new(1f, 1f, 1f)));
        world.GoTo("Square/AtTheKiosk");
        // One press each way between two photos. The label is read anew before each press, since
        // after both it may well be back where it began.
        foreach (string way in (string[])["Left", "Right"])
        {
            string before = Label;
            world.Press(kiosk.Transform.Find($"{way}/Button").Position);
            Assert.NotEqual(before, Label);
        }
    }

    [Fact]
    public void TheLeverPrintsTheFirstPhotoAsOneToCarry()
    {
        var lever = kiosk.Transform.Find("Lever").Get<GrabbableHinge>();
        // The second pull finds the first print still lying in the outlet. Single() below then
        // fails if that pull added another one.
        for (int pull = 0; pull < 2; pull++)
        {
            lever.SetNormalizedAxisValue(1f);
            lever.LockUpper();
            world.Step(5);
            // The lock has to go before the lever can be put back to 0, from where the next pull
            // starts.
            lever.Unlock(applyForce: false);
            lever.SetNormalizedAxisValue(0f);
            world.Step(5);
        }
        var print = kiosk.Transform.Find("Out").Get<AttachPoint>().Attachments.Single().ChildItem;
        Assert.NotNull(print.WorldItem.PickupableItem);
        Assert.NotNull(print.WorldItem.GetPropertyItem<CameraPicture>().Texture);
    }

    [Fact]
    public void ALeverThatWasLeftDownPrintsNothingWhenTheGameIsLoaded()
    {
        var lever = kiosk.Transform.Find("Lever").Get<GrabbableHinge>();
        lever.SetNormalizedAxisValue(1f);
        // Events are held back here because locking the lever normally prints, and this is only to
        // get a state in which it is down.
        lever.LockUpper(suppressEvents: true);
        var left = lever.Get<WorldItem>().BuildWorldItemState(representsInstance: false);
        // Back up before the state is applied, so that loading really has to move the lever.
        // IsUpperLocked below proves that it did.
        lever.LockLower();
        world.Step(5);
        left.ApplyStateToExistingWorldItem(lever.Get<WorldItem>());
        world.Step(5);
        Assert.True(lever.IsUpperLocked);
        Assert.False(kiosk.Transform.Find("Out").Get<AttachPoint>().HasChildren);
    }

    [Fact]
    public void OnlyPhotosThatLieAboutAreTidiedAway()
    {
        var display = kiosk.Transform.Find("CameraPicture").SceneObject;
        var hung = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(Vector3.Up, Quaternion.Identity);
        // The first point in the scenes that accepts a photo in the role of parent, in the
        // relation used for photos on the line.
        var peg = World.Current.Scenes.FindAll<AttachPoint>().First(p => p.HasAllowedRelation(Assets.Load<AttachRelationData>("Photos/PhotoOnLine"), AttachRelationRole.Parent));
        Assert.NotNull(hung.Get<AttachItem>().ForceAttachTo(peg, playEffects: false, mute: true));

        // Two more than may lie about: with a limit of 10, twelve are made, and those at index 0
        // and 1 have to go while index 2 stays. They stand one unit apart, well away from the
        // rest.
        var loose = Enumerable.Range(0, CameraToolManager.Instance.LoosePictureAndPaintingLimit + 2)
            .Select(i => Assets.Load<SceneObject>("Photos/CameraPicture").Copy(new(40f + i, 5f, 0f), Quaternion.Identity)).ToArray();
        // Without this they would fall during the three seconds of waiting.
        foreach (var photo in loose) photo.Get<Body>().IsKinematic = true;
        world.Run(3f);
        // A destroyed object converts to false, so this reads as gone, gone, still there.
        Assert.Equal([false, false, true], loose[..3].Select(static p => (bool)p));
        Assert.True(display);
        Assert.Contains(World.Current.Scenes.FindAll<PostcardRackSlotController>(), static s => s.SourcePicture); // what the rack prints from
        Assert.True(hung);
    }

    [Fact]
    public void TheLastEveningShowsWhatWasLeftLying()
    {
        // The test never saves this photo itself. The count of 2 at the end shows that the ending
        // gathers it, though it is inactive.
        TakeFrom(new(1f, 1f, 1f)).SceneObject.SetActive(false); // as in a place that sleeps
        world.GoTo("Square/AtTheFountain");
        // Eating all of it is what leads to the last evening, hence the bites until nothing is
        // left.
        var burrito = Assets.Load<EdibleItem>("Player/ExitBurrito").Copy(TeleportManager.Instance.CurrentZone.Position + Vector3.Up, Quaternion.Identity);
        while (!burrito.IsFullyConsumed) burrito.TakeBite(Find<MouthController>());
        world.Run(5f);
        Assert.Equal("TravelMuseum", World.Current.Scenes.Active.Name);
        Assert.Equal("2 of 2", Find<PhotoKiosk>().Transform.Find("Count").Get<Engine.Text>().Value);
    }

    [Fact]
    public void TheSaveKeepsThemToo()
    {
        var photo = TakeFrom(new(1f, 1f, 1f));
        var storage = PhotoStorageManager.Instance;
        storage.SavePhoto(photo);
        // Runs the getter and then the setter, so the storage goes on with states that went out
        // and came back in. The second save must still recognise the photo, which leaves the count
        // at 2 and not 3.
        storage.PhotoStates = storage.PhotoStates;
        storage.SavePhoto(photo); // known by the spot from which it was taken
        Assert.Equal(2, storage.NumSavedPhotos);
    }
}
