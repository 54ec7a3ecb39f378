/*
 * Tries the toys at the summit: plunger and gong, launcher, cannon, snow fort, snowman and skiers.
 * Every test starts at the ski run in a fresh world and goes elsewhere if it needs to. The toys
 * are worked by mouse and key or by objects spawned and attached in code; then time runs, and the
 * test looks for what appeared, moved or vanished.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>A guest with a mouse who wants a snowball fight, at the top of the ski run.</summary>
public sealed class SnowToyTests : IDisposable
{
    private readonly TestWorld world = new();

    public SnowToyTests()
    {
        Resort.Open("Summit");
        world.GoTo("Summit/AtTheSkiRun");
    }

    public void Dispose() => world.Dispose();

    /// <summary>All but the one that lies ready in the fort.</summary>
    private static SnowballController[] Balls => [.. World.Current.Scenes.FindAll<SnowballController>().Where(static b => !b.Name.StartsWith("FortBall", StringComparison.Ordinal))];

    [Fact]
    public void AClickOnThePlungerRingsTheHighestGong()
    {
        world.GoTo("Summit/AtTheClimbingWall");
        var flag = Find<FloatingTargets>("Cliff").Transform.Find("High").Find("Flag").SceneObject;
        Assert.False(flag.ActiveSelf);
        // Aims 0.1 behind the plunger's origin, along its own axis, and not at the origin itself.
        world.Click(Find<GrabbableSlider>("Plunger").Transform.ToWorldPoint(new(0f, 0f, -0.1f)));
        world.Run(2.5f);
        Assert.True(flag.ActiveSelf);
        // Forward.y is the sine of the angle, so the view must point up by about 12 to 44 degrees.
        Assert.InRange(Rig.HMDCamera.Transform.Forward.y, 0.2f, 0.7f); // and the guest sees it
        // It must be ready for another go.
        Assert.True(Find<GrabbableSlider>("Plunger").Grabbable.Enabled);
    }

    [Fact]
    public void TheLauncherFiresWhileItsTriggerIsPulled()
    {
        var launcher = Find<SnowLauncher>("SnowLauncher");
        world.Take(launcher);
        world.PointAt(Find<Transform>("Start").ToWorldPoint(new(0f, 1.8f, 0f)), 90);
        Input.Keys.Report(Key.E, true);
        world.Run(0.7f);
        var ball = Assert.Single(Balls);
        Assert.True(ball.PhysicsItem.PrimaryRigidbody.Velocity.z > 4f);
        // E has stayed down since the first shot. By 0.7 seconds there is one ball, by 1.1 there
        // are two, so holding the trigger goes on firing at intervals.
        world.Run(0.4f);
        Assert.Equal(2, Balls.Length);
        world.Run(1f);
        Assert.True(launcher.GrabbableItem.IsCurrInHand);
        Assert.InRange(Find<SnowBlowerController>("SnowBlower").Transform.Position.y, -9.6f, -9.3f); // still on its table
    }

    [Fact]
    public void WhoeverHitsTheCannonGetsOneBack()
    {
        var cannon = Find<BotSnowCannon>("Cannon").Transform;
        var ball = SpawnUtils.SpawnFromTemplate<SnowballController>(Assets.Load<SceneObject>("Lookout/Snowball"), cannon.ToWorldPoint(new(0f, 0.5f, -2f)));
        // Both place and direction are in the cannon's own space: from 2 behind it the ball flies
        // forward along its axis, with a little lift against the fall.
        ball.PhysicsItem.PrimaryRigidbody.Velocity = cannon.ToWorldDirection(new(0f, 0.5f, 5f));
        static bool IsHit() => World.Current.Scenes.FindAll<SnowballFaceSplatController>().Length > 0;
        // Stops at the first step that shows a splat on a face, so it counts even if it would be
        // gone soon after.
        for (int i = 0; i < 500 && !IsHit(); i++) world.Step();
        Assert.True(IsHit());
    }

    [Theory] // metres from the cannon's foot, up and ahead
    [InlineData(0.2f, 0f)]
    [InlineData(0.56f, 0.4f)]
    public void ASnowballFlickedAtTheCannonDoesNotHitTheSledgeBeforeIt(float up, float ahead)
    {
        var cannon = Find<BotSnowCannon>("Cannon").Transform;
        world.PointAt(cannon.Parent.Find("SnowHeap").ToWorldPoint(new(0f, 0.3f, 0f)), 110);
        world.HoldButton(true);
        world.Step(60);
        var ball = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        for (int i = 0; i < 14; i++)
        {
            // The push is worked out anew in each of the 14 frames, as the view moves with the
            // mouse, and is cut to a length of 60. That makes the swing a flick spread over
            // several frames and not one jump.
            Input.Mouse.ReportMove(default, Vector2.ClampLength(Input.Mouse.PushTo(cannon.ToWorldPoint(new(0f, up, ahead))), 60f));
            world.Step();
        }
        Assert.Equal(Lesson.Throw, World.Current.Scenes.FindAll<DesktopPlayer>().Single().FindLesson()); // and not that one could eat it
        world.HoldButton(false);
        float nearest = float.PositiveInfinity;
        // The loop ends early when the ball has burst, as a destroyed object counts as false. If
        // it were gone before the first pass, nearest would stay infinite and the check would
        // fail.
        for (int i = 0; i < 90 && ball; i++)
        {
            // Height is left out, so a ball that passes over or under the middle still counts as
            // near. One stopped short by the sledge doesn't come within 0.5.
            nearest = MathF.Min(nearest, MathUtils.SetY(ball.Transform.Position - cannon.Position, 0f).Length);
            world.Step();
        }
        Assert.InRange(nearest, 0f, 0.5f);
    }

    [Fact]
    public void ACastleOfSandIsAFortOfSnowWithRoomForItsGuest()
    {
        world.GoTo("Summit/AtTheSnowFort");
        var reader = Find<AttachPoint>("Place");
        world.Run(8f);
        var cubes = Cubes();
        Assert.Equal(22, cubes.Length);
        // Again measured flat: no cube may stand within 0.8 of the place where the guest is.
        Assert.All(cubes, c => Assert.True(MathUtils.SetY(c.Transform.Position - TeleportManager.Instance.CurrentZone.Position, 0f).Length > 0.8f));

        // Without a card the fort has to go. Otherwise the old cubes would be mixed up with those
        // of the next card.
        reader.DestroyChildren(playEffects: false);
        world.Run(6f);
        Assert.Empty(Cubes());
        var filled = Assets.Load<SandCastleStoreCard>("Summit/FortCard").Copy(reader.Transform.Position, Quaternion.Identity);
        filled.SaveCastle(
            new()
            {
                SandCubes =
                [
                    new() { sandCubeDataName = "SandBlock", coordinates = new(3, 4, 0) },
                    new() { sandCubeDataName = "SandBlock", coordinates = new(5, 4, 0) }
                ],
            });
        filled.Get<AttachItem>().ForceAttachTo(reader, playEffects: false, mute: true);
        world.Run(5f);
        // Two cubes were saved on the card, but one of them must be left out when it is built.
        Assert.Single(Cubes());

        static SandCubeController[] Cubes() => World.Current.Scenes.FindAll<SandCubeController>();
    }

    [Fact]
    public void ASnowmanWantsHatAndGlasses()
    {
        var snowman = Find<SnowHumanController>("Snowman");
        Assert.False(SnowHumanController.HasCompleteCostume(snowman.WorldItem));
        Wear("TopHat", "Head");
        Wear("SunGlasses", "Glasses");
        Assert.True(SnowHumanController.HasCompleteCostume(snowman.WorldItem));
        Assert.True(IsDone("SnowmanDressed"));

        // The piece is copied at the snowman and forced onto the attach point of the named child,
        // so no aiming is involved.
        void Wear(string what, string where) =>
            Assets.Load<AttachItem>($"Wardrobe/{what}")
                .Copy(snowman.Transform.Position, Quaternion.Identity)
                .ForceAttachTo(snowman.Transform.Find(where).Get<AttachPoint>(), playEffects: false, mute: true);
    }

    [Fact]
    public void SkiersGoDownOneAfterTheOther()
    {
        // Counts renderers directly under an object named Skiers; the pattern is simply false for
        // one without a parent. One is there after a second and two after seven.
        static int Count() => World.Current.Scenes.FindAll<MeshRenderer>().Count(static r => r.Transform.Parent is { Name: "Skiers" });
        world.Run(1f);
        Assert.Equal(1, Count());
        world.Run(6f);
        Assert.Equal(2, Count());
    }
}
