/*
 * Puts the player's head through knocks, sour fruit, sea water and changes of look, and reads the
 * outcome from the face, the camera's bloom and the saved data. The constructor opens the resort
 * for each test and steps 30 frames before anything happens; Dispose ends that world. Face names
 * the expression that prevails at the moment, so tests with timed effects run the world to a given
 * point and ask again. The last two tests follow a look through saving and loading, with and
 * without an avatar to wear it.
 */
using QuillfenVR;

namespace Tidewick.Tests.Avatars;

/// <summary>What the player's head goes through, and what shows of it in the face.</summary>
public sealed class HeadEffectTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    public HeadEffectTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// While one expression fades into another, several states are enabled, and the one with the
    /// greatest weight wins. With none enabled on layer 0, First throws.
    /// </summary>
    private string Face =>
        rig.Head.Avatar.GetBelow<ClipPlayer>().States.Where(static s => s.Enabled && s.Layer == 0).OrderByDescending(static s => s.Weight).First().Name;

    [Fact]
    public void AHardKnockDazzlesForAMoment()
    {
        // Filled by Knock frame by frame, because the dazed face may come and go within a single
        // throw.
        var faces = new HashSet<string>();
        var bloom = rig.CameraTransform.Get<Bloom>();
        Assert.Equal(0f, bloom.Intensity);
        Assert.True(Knock("Items/Apple") > 1f);
        Assert.Contains("concussed", faces);
        world.Run(1.2f);
        Assert.Equal((0f, "rest"), (bloom.Intensity, Face));
        Assert.Equal(0f, Knock("GuestRoom/Pillow"));

        // What is tossed about in a bowl that one brings to one's face isn't thrown at it.
        var hand = rig.Hands[1].InteractionHandController;
        var bowl = SpawnUtils.SpawnFromTemplate(Assets.Load<PickupableItem>("Items/Bowl"), hand.GetGrabPointPos());
        // The button holds the bowl and the space key lifts it; both stay down while the mug is
        // thrown.
        Input.Mouse.Report(MouseControl.Left, true);
        hand.GrabGrabbable(bowl);
        Input.Keys.Report(Key.Space, true);
        world.Run(2f);
        Assert.Equal(0f, Knock("Items/Mug", bowl.PhysicsItem.Middle + (Vector3.Up * 0.1f)));

        // Throws a thing at the head at speed 9 and returns the strongest bloom seen in 20 frames.
        // The peak counts, not the last value, because the glare fades again. From 0.4 away the
        // way takes about 0.045 seconds. The thing is destroyed at the end, so that it can't
        // strike during the next throw.
        float Knock(string template, Vector3? from = null)
        {
            var at = from ?? rig.Head.Transform.Position + (rig.Head.Transform.Right * 0.4f);
            var thrown = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>(template), at);
            thrown.Get<Body>().Velocity = (rig.Head.Transform.Position - at).Normalized * 9f;
            float brightest = 0f;
            for (int i = 0; i < 20; i++)
            {
                world.Step();
                faces.Add(Face);
                brightest = MathF.Max(brightest, bloom.Intensity);
            }
            EngineObject.Destroy(thrown.SceneObject);
            return brightest;
        }
    }

    [Fact]
    public void ALemonIsSourAndTheFaceChews()
    {
        int sour = 0;
        var effect = rig.Head.HeadFollower.GetBelow<ItemBiteEffect>();
        effect.OnEffectActivated += _ => sour++;
        // The apple goes first, on the same counter: a bite alone must not set off the effect, and
        // the lemon must then do so exactly once.
        rig.Head.Mouth.ForceTakeBiteOfEdibleItem(SpawnUtils.SpawnFromTemplate(Assets.Load<EdibleItem>("Items/Apple")));
        Assert.Equal(0, sour);
        rig.Head.Mouth.ForceTakeBiteOfEdibleItem(SpawnUtils.SpawnFromTemplate(Assets.Load<EdibleItem>("Items/Lemon")));
        world.Run(0.2f);
        Assert.Equal((1, "eating"), (sour, Face));
        foreach (var star in effect.Get<ParticleSystem>().Particles) Assert.InRange(Vector3.Distance(star.position, effect.Transform.Position), 0f, 0.4f);
    }

    [Fact]
    public void WhoDrinksTheSeaIsSick()
    {
        var events = new List<string>();
        // Listens before the effect starts, so that no early event is missed.
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        var effect = rig.Head.HeadFollower.GetBelow<ItemConsumptionEffect>();
        effect.InitEffect(Color.White);
        // The waits add up: the face is asked at 0.3, 2 and 3.5 seconds after the start.
        world.Run(0.3f);
        Assert.Equal("barfing", Face);
        world.Run(1.7f);
        Assert.Equal("horrified", Face);
        world.Run(1.5f);
        Assert.Equal("rest", Face);
        Assert.Contains(events, static e => e.StartsWith("VOMITED"));
    }

    [Theory]
    [InlineData(PerformanceLevel.BelowAverage, true)]
    [InlineData(PerformanceLevel.VeryLowMobile, false)]
    public void OnAWeakHeadsetABodyThatNobodySeesRests(PerformanceLevel level, bool sways)
    {
        var body = rig.Head.Avatar.GetBelow<AvatarBustPhysics>();
        // Switched off and on again around the override, so that the component is enabled with the
        // new performance level already in force.
        body.Enabled = false;
        FenPlatformManager.SetOverridePerformanceLevel(enable: true, level);
        body.Enabled = true;
        rig.Head.Avatar.ChangePart(Assets.Load<AvatarPartData>("Player/HolidayShirt"), destroyOldPart: true, saveChange: false);
        // Taken before the head bends. The script tilts it by 50 degrees within 5 frames, and
        // after 10 the body must have followed by more than 5 degrees, or not, as the level
        // demands.
        var turn = body.Transform.LocalRotation;
        Play("0: { head: { at: [0 1.6 0] turn: [50 0 0] in: 5 } }");
        world.Step(10);
        Assert.Equal(sways, Quaternion.Angle(turn, body.Transform.LocalRotation) > 5f);
    }

    [Fact]
    public void TheLookIsSaved()
    {
        var head = rig.Head.WorldItem;
        var curls = Assets.Load<AvatarPartData>("Player/CurlyHair");
        rig.Head.Avatar.ChangePart(curls, destroyOldPart: true, saveChange: true);
        rig.Head.Avatar.SetHairFlipped(true, saveChange: true);
        var saved = head.BuildWorldItemState(representsInstance: false);

        // The look is undone after saving and checked to be gone; otherwise the last check would
        // pass even if loading did nothing.
        rig.Head.Avatar.ReapplyDefaultCustomizationData();
        Assert.NotEqual(curls, rig.Head.Avatar.CustomizationData.HairPartDefinition);
        saved.ApplyStateToExistingWorldItem(head);
        world.Step();
        Assert.Equal((curls, true), (rig.Head.Avatar.CustomizationData.HairPartDefinition, rig.Head.Avatar.GetHairFlipped()));
    }

    [Fact]
    public void ALookWaitsForItsAvatarAndNoneMeansTheUsualOne()
    {
        var player = rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>();
        var usual = player.CustomizationData;
        var (changed, curls) = (player.CustomizationData, Assets.Load<AvatarPartData>("Player/CurlyHair"));
        changed.HairPartDefinition = curls;

        Load(null);
        Assert.Equal(usual.HairPartDefinition, rig.Head.Avatar.CustomizationData.HairPartDefinition);

        // DestroyNow, so that the avatar is gone before the next line loads a look. The player's
        // property item has to keep it meanwhile, and the new avatar must take it up when it is
        // made under the head.
        EngineObject.DestroyNow(rig.Head.Avatar.SceneObject);
        Load(changed);
        Assert.Equal(curls, player.CustomizationData.HairPartDefinition); // for the next save
        var avatar = Assets.Load<PlayerAvatarController>("Player/Avatar").SceneObject.Copy(rig.Head.Transform).Get<PlayerAvatarController>();
        Assert.Equal(curls, avatar.CustomizationData.HairPartDefinition);

        // Follows the order of a load: first the data is set, then the item is told that it is
        // complete.
        void Load(AvatarCustomizationData look)
        {
            player.CustomizationData = look;
            player.DeserializationCompleted();
        }
    }
}
