/*
 * Plays a guest through the yoga class and checks the class, its weights and the stretch stars by
 * the state of the world afterwards. xUnit makes a new instance for each case, so the constructor
 * opens the resort and walks to the lawn each time, and Dispose ends that world. Tests that need a
 * running class begin with TakeWeights, those that need stars call Stretch. Input is reported
 * first and the world stepped after it; the class, the weights and the stars are then looked up
 * afresh through the static helpers.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Sports;

/// <summary>Willow's class on the lawn.</summary>
public sealed class YogaTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];

    public YogaTests()
    {
        Resort.Open("Sports");
        world.GoTo("Sports/OnTheLawn");
        // Listens only after the walk to the lawn, so events raised on arrival aren't in the list.
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Searched for at each use, so a test that leaves the lawn and returns doesn't hold on to an
    /// object from before.
    /// </summary>
    private static YogaManager Class => Find<YogaManager>();
    private static Bot Willow => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>("Sports/TheWillow"));

    /// <summary>
    /// Takes hold of a single weight and gives the class up to 200 steps to begin. The button is
    /// let go at the end, so that a later HoldButton(true) is a fresh press.
    /// </summary>
    private void TakeWeights()
    {
        world.Take(World.Current.Scenes.FindAll<Dumbbell>()[0]);
        for (int i = 0; i < 200 && !Class.IsClassRunning; i++) world.Step();
        Assert.True(Class.IsClassRunning, "the class doesn't begin with both weights in the hands");
        world.HoldButton(false);
    }

    /// <summary>
    /// True strikes each pose and earns grade 3; false strikes the wrong one and null reports no
    /// input, and both earn 1. The class must end by itself within 90 * 70 = 6300 steps, or the
    /// first assertion after the loop fails.
    /// </summary>
    [Theory]
    [InlineData(true, 3)]
    [InlineData(false, 1)]
    [InlineData(null, 1)] // doesn't move at all
    public void MouseAndKeysCopyTheTeacher(bool? doesCopy, int expected)
    {
        TakeWeights();
        int praised = 0;
        // A voice line without Info has a null name, which matches neither word and adds 0.
        Willow.VoiceController.OnBotVoiceBeganPlaying += said => praised += said.Info?.Name is "GoodTree" or "NobodyCreaked" ? 1 : 0;
        for (int i = 0; i < 90 * 70 && Class.IsClassRunning; i++)
        {
            // Between poses nothing is reported, so the keys stay as the last Strike left them.
            if (doesCopy is { } copies && Class.CurrentPose is { } pose) Strike(copies ? pose : null);
            world.Step();
            Assert.False(doesCopy != true && Class.IsLastPoseCopied);
            // Looks at i = 89, 179, 269 and so on, which spreads the check over the whole class.
            if (i % 90 == 89) Assert.InRange(TeachersWristGap(), 0f, 0.13f); // her hands don't leave her arms
        }
        Assert.False(Class.IsClassRunning);
        Assert.Equal(2, World.Current.Scenes.FindAll<Dumbbell>().Count(static d => d.GrabbableItem.IsCurrInHand)); // until the next click
        Assert.Equal(expected, Class.Grade);
        Assert.Equal(doesCopy == true, praised > 0);
        Assert.Single(events, "SCORED:YogaClass");
        // Five in all three cases: partial use is counted by taking part, not by copying well.
        Assert.Equal(5, events.Count(static e => e == "USED_PARTIALLY:YogaClass"));
        Assert.DoesNotContain("HURT:YogaClass", events);
        Assert.All(World.Current.Scenes.FindAll<Dumbbell>(), static d => Assert.Equal(StowBehaviour.InventoryItem, StowableItem.GetStowBehaviour(d.WorldItem)));

        foreach (var key in (Key[])[Key.W, Key.S, Key.A, Key.D]) Input.Keys.Report(key, false); // or the guest walks off
        // This click lets go of the weights, which then have five seconds to reach their rack.
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(5f);
        Assert.All(World.Current.Scenes.FindAll<Dumbbell>(), static d => Assert.True(d.WorldItem.GetPropertyItem<AttachItem>().HasParent, "It isn't on its rack"));
    }

    /// <summary>
    /// The larger distance between a hand bone and its parent. Max throws on an empty sequence, so
    /// a renamed bone fails the test instead of passing as no gap.
    /// </summary>
    private static float TeachersWristGap()
    {
        return Willow.AllBelow<Transform>(includeInactive: true)
            .Where(static b => b.Name is "lefthand" or "righthand")
            .Max(static h => Vector3.Distance(h.Position, h.Parent.Position));
    }

    /// <summary>
    /// Going to the pool is enough to stop the class, within a second. The longer way round by the
    /// fountain then shows that coming back neither scores it late nor leaves a YogaDumbbell
    /// active.
    /// </summary>
    [Fact]
    public void WhoLeavesEndsIt()
    {
        TakeWeights();
        world.Run(5f);
        world.GoTo("Sports/AtThePool");
        world.Run(1f);
        Assert.False(Class.IsClassRunning);
        world.GoTo("Square/AtTheFountain");
        world.GoTo("Sports/OnTheLawn");
        world.Run(1f);
        Assert.DoesNotContain("SCORED:YogaClass", events);
        Assert.DoesNotContain("HURT:YogaClass", events); // it isn't the hands that hurry
        Assert.All(World.Current.Scenes.FindAll<YogaDumbbell>(includeInactive: true), static w => Assert.False(w.SceneObject.ActiveInHierarchy));
    }

    /// <summary>
    /// Weights left behind are on the rack once the guest is back, while carried ones come back in
    /// the hands, so the rack holds 2 or 0. The total stays 2 either way, inactive ones included,
    /// which would show a second pair made on return.
    /// </summary>
    [Theory] // where to, and whether they stay there
    [InlineData("Square/AtTheFountain", true)]
    [InlineData("Square/AtTheFountain", false)]
    [InlineData("Sports/AtThePool", true)]
    public void ThereAreOnlyTwoWhereverAGuestTakesThem(string away, bool areLeft)
    {
        TakeWeights();
        world.GoTo(away);
        if (areLeft) LetGo();
        world.Run(2f);
        Assert.Equal(0, CountOnRack());
        world.GoTo("Sports/OnTheLawn");
        world.Run(1f);
        Assert.Equal((2, areLeft ? 2 : 0), (World.Current.Scenes.FindAll<Dumbbell>(includeInactive: true).Length, CountOnRack()));
        // Does nothing where the weights were left before, as the hands are empty.
        LetGo();
        world.Run(2f);
        Assert.Equal(2, CountOnRack());
    }

    /// <summary>
    /// Here the guest leaves the whole resort. The count is taken straight after the return, with
    /// no step between, so the weights must be in place on arrival.
    /// </summary>
    [Fact]
    public void WeightsThatWereLeftFarAwayAreOnTheirRackAgain()
    {
        TakeWeights();
        world.TravelTo("Mountain");
        LetGo();
        world.Run(1f);
        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Sports/OnTheLawn"));
        Assert.Equal((2, 2), (World.Current.Scenes.FindAll<Dumbbell>(includeInactive: true).Length, CountOnRack()));
    }

    private static void LetGo()
    {
        foreach (var hand in Rig.Hands) hand.InteractionHandController.CurrGrabbedItem?.LeaveHand();
    }

    /// <summary>
    /// Counts by parentage, not by distance: a weight lying beside the rack isn't on it.
    /// </summary>
    private static int CountOnRack() => Find<DumbbellPairController>().AllBelow<Dumbbell>(includeInactive: true).Length;

    /// <summary>
    /// Ten copies appear side by side, from x = -1.2 to 9 * 0.25 - 1.2 = 1.05, half a second apart.
    /// Only six may be left two seconds later.
    /// </summary>
    [Fact]
    public void WeightsFromManyVisitsDontPileUpElsewhere()
    {
        world.GoTo("Square/AtTheFountain");
        for (int i = 0; i < 10; i++)
        {
            Assets.Load<SceneObject>("Sports/Dumbbell").Copy(Rig.Origin.ToWorldPoint(new((i * 0.25f) - 1.2f, 0.3f, 1f)), Quaternion.Identity);
            world.Run(0.5f);
        }
        world.Run(2f);
        Assert.Equal(6, World.Current.Scenes.FindAll<Dumbbell>().Length);
    }

    [Fact]
    public void DroppedWeightsGoBackToTheirRack()
    {
        TakeWeights();
        Class.StopYoga(null);
        world.Step(10);
        // One round for each weight. The right button stays down for one step, so that the world
        // sees the press before the release.
        for (int i = 0; i < 2; i++)
        {
            world.HoldButton(true);
            world.HoldButton(false);
            Input.Mouse.Report(MouseControl.Right, true);
            world.Step();
            Input.Mouse.Report(MouseControl.Right, false);
            world.Step(20);
        }
        world.Run(3f);
        Assert.All(World.Current.Scenes.FindAll<Dumbbell>(), static d => Assert.True(d.WorldItem.GetPropertyItem<AttachItem>().HasParent));
        // The returned weights must also be able to start another class, which TakeWeights
        // asserts.
        TakeWeights();
    }

    /// <summary>Slowly: the mouse leads the right hand, the keys lead the left one. Null lets both hang on the wrong side.</summary>
    private static void Strike(YogaPose pose)
    {
        var player = Rig.Get<DesktopPlayer>();
        var wanted = pose is null
            ? new Vector2(-0.5f, 0f)
            : new Vector2(0.5f * Side(pose.RightHand.HorizontalRelation), 0.45f * Side(pose.RightHand.VerticalRelation));
        // Moves by at most 0.02 towards the goal before scaling, so one report is never longer
        // than 0.02 * 180 = 3.6, and the move ends at the goal without overshooting.
        Input.Mouse.ReportMove(default, Vector2.ClampLength(wanted - player.Pointer, 0.02f) * 180f);
        int up = pose is null ? 0 : Side(pose.LeftHand.VerticalRelation), across = pose is null ? 1 : Side(pose.LeftHand.HorizontalRelation);
        // All four keys are reported each time, so a key from the last pose is released; direction
        // 0 leaves both keys of its pair up.
        Input.Keys.Report(Key.W, up > 0);
        Input.Keys.Report(Key.S, up < 0);
        Input.Keys.Report(Key.A, across < 0);
        Input.Keys.Report(Key.D, across > 0);

        static int Side(RelationalPositionData relation) => relation.RelationalDirection;
    }

    [Fact]
    public void AMouseReachesAllStarsOfTheWarmUp()
    {
        Stretch();
        Assert.InRange(Stars().Length, 6, 8); // a hand may be where one appears

        // The stars are counted again for each try, and the index moves on with it: with 6 left,
        // try 7 takes index 1. A star that is missed therefore doesn't use up all 24 tries.
        for (int tries = 0; tries < 24 && Stars() is { Length: > 0 } left; tries++)
        {
            var star = left[tries % left.Length];
            world.PointAt(star.Transform.Position, 45);
            if (!star) continue; // touched on the way

            world.HoldButton(true);
            world.Run(0.4f);
            world.HoldButton(false);
        }
        // Compares positions instead of a count, so a failure tells where the remaining stars are.
        Assert.Equal([], Stars().Select(static s => s.Transform.LocalPosition));
        Assert.Contains("USED:YogaClass", events);
    }

    [Fact]
    public void TheStarsStayOnTheLawn()
    {
        Stretch();
        // Without this, the check for no stars at the dance would also pass if none had ever
        // appeared.
        Assert.NotEmpty(Stars());
        world.GoTo("Sports/AtTheDance");
        Assert.Empty(Stars());
    }

    [Fact]
    public void AWeightThatIsLetGoOverTheButtonDoesNotPushIt()
    {
        TakeWeights();
        world.Run(1f);
        Class.StopYoga(null);
        world.Step(20);
        world.PointAt(Find<PushableButton>("StretchButton").Transform.Position + (Vector3.Up * 0.05f), 110);
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(4f);
        Assert.Empty(Stars());
        // Shows that the click did let go; weights still in the hands would leave the button alone
        // too.
        Assert.All(World.Current.Scenes.FindAll<Dumbbell>(), static d => Assert.False(d.GrabbableItem.IsCurrInHand));
    }

    private void Stretch() => world.PushIn(Find<PushableButton>("StretchButton"));

    private static GrabbableItem[] Stars() => [.. World.Current.Scenes.FindAll<GrabbableItem>().Where(static g => g.Name.StartsWith("StretchStar"))];
}
