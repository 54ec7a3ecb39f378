/*
 * Tests the apple tree, the bird bath, the bulb post and the star box in the orchard of the
 * playground. The constructor opens the playground and goes to the orchard. Most tests then play a
 * script of timed mouse, key or hand input and look at what has become of the things, while the
 * star box tests attach the key directly.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Behaviours;

/// <summary>Apples, bricks and paint in a corner of the playground.</summary>
public sealed class OrchardTests : IDisposable
{
    private readonly TestWorld world = new();

    public OrchardTests()
    {
        Resort.Open("Playground");
        world.GoTo("Playground/InTheOrchard");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void AnAppleIsPickedFallsAndGrowsAgain()
    {
        // Counted before the picking. An apple with a parent hangs, and after 18 seconds as many
        // must hang as before.
        int hanging = Apples().Count(static a => a.HasParent);
        Play("0: { mouse: { aim: TreeApple in: 40 } } 100: { mouse: { left: down } } 115: { mouse: { push: [-60 -160] in: 40 } }", 170);
        var picked = Apples().Single(static a => a.PickupableItem.IsCurrInHand);
        Play("0: { mouse: { left: up } }", 90);
        Assert.True(picked.Rigidbody.UseGravity);
        Assert.True(picked.Transform.Position.y < picked.Transform.Parent.Position.y + 10f);
        world.Run(18f);
        Assert.Equal(hanging, Apples().Count(static a => a.HasParent));

        static IEnumerable<AttachItem> Apples() => World.Current.Scenes.FindAll<AttachItem>().Where(static a => a.Name.StartsWith("TreeApple"));
    }

    [Fact]
    public void TheBirdWearsWhatIsPouredOverIt()
    {
        var bird = world.FindAt<ColorableItem>("Playground").Single(static i => i.Name == "BirdBath");
        var before = bird.CurrentColor;
        world.Take(world.FindAt<PickupableItem>("Playground").Single(static i => i.Name == "CoralJug"));
        world.PointAt(bird.Transform.Find("Bird").Position, 120);
        Play("0: { keys: { E: down } }", 440);
        // Only green is compared, and it has to fall by more than 0.1.
        Assert.True(bird.CurrentColor.g < before.g - 0.1f, $"{before} {bird.CurrentColor}");
    }

    [Fact]
    public void ABulbLightsUpInItsSocket()
    {
        // Turns the view, takes the bulb, carries it to the socket and lets go there. The button
        // must stay down from 330 to 460, or the bulb drops on the way.
        Play("""
            0: { mouse: { push: [900 0] in: 200 } }
            230: { mouse: { aim: CoralBulb in: 40 } }
            330: { mouse: { left: down } }
            350: { mouse: { aim: S2 in: 50 } }
            460: { mouse: { left: up } }
            """, 500);
        var bulb = Find<AttachItem>("CoralBulb");
        Assert.Equal("BulbPost", bulb.ParentItem?.Name);
        Assert.Equal("bulblit", bulb.Transform.Find("Glass").Get<MeshRenderer>().Mesh.Name);
        Assert.True(bulb.Transform.Find("Shine").SceneObject.ActiveSelf);
    }

    [Fact]
    public void TheStarUnlocksItsBox()
    {
        var box = world.FindAt<AttachItem>("Playground").Single(static i => i.Name == "StarBox");
        var drawer = box.GetBelow<GrabbableSlider>();
        Assert.True(drawer.IsRestricted);
        var key = Find<AttachItem>("StarKey");
        key.ForceAttachTo(box, playEffects: false, mute: true);
        // Asked without a step in between: attaching the key has to free the drawer at once.
        Assert.False(drawer.IsRestricted);

        var bird = box.Transform.Find("Bird");
        float before = bird.Position.y;
        world.PointAt(drawer.Transform.ToWorldPoint(new(0f, 0.046f, -0.15f)), 100);
        world.HoldButton(true);
        Play("0: { mouse: { push: [0 -150] in: 60 } }", 80); // its knob turns, too
        // The axis runs from 1 when the drawer is shut to 0 when it is open.
        Assert.InRange(drawer.NormalizedAxisValue, 0f, 0.1f);
        world.HoldButton(false);
        Assert.True(bird.Position.y > before + 0.05f);

        // Somebody who means the star above the knob shuts it again.
        world.Click(box.Transform.Find("Lock"));
        Assert.Equal(1f, drawer.NormalizedAxisValue, 0.05f);
    }

    [Theory]
    [InlineData(90f)]
    [InlineData(60f)]
    public void AFlickOfItsKnobThrowsADrawerOpen(float rate)
    {
        world.DisplayRate = rate;
        var box = world.FindAt<AttachItem>("Playground").Single(static i => i.Name == "StarBox");
        Find<AttachItem>("StarKey").ForceAttachTo(box, playEffects: false, mute: true);
        var drawer = box.GetBelow<GrabbableSlider>();
        var hand = Rig.Hands[1].InteractionHandController;
        // Scripted hand positions are relative to the rig's origin, so the knob is brought into
        // that space. The hold is the way from the hand to its grab point, and taking it off the
        // target puts the grab point on the knob, not the hand's own origin.
        Vector3 knob = Rig.Origin.ToLocalPoint(drawer.Transform.Find("Knob").Position),
            hold = Rig.Origin.ToLocalPoint(hand.GetGrabPointPos()) - Rig.Origin.ToLocalPoint(hand.Transform.Position);
        var way = Rig.Origin.ToLocalDirection(-drawer.Transform.Forward);
        // The hand pulls only a tenth of a metre and lets go as it gets there. The drawer has to
        // run on to its open end by itself, at either display rate.
        Play($$"""
            0: { right: { at: {{At(knob - hold)}} in: 20 } }
            40: { right: { grip: down } }
            50: { right: { at: {{At(knob - hold + (way * 0.1f))}} in: 5 } }
            55: { right: { grip: up } }
            """);
        world.Run(1f);
        Assert.Equal(0f, drawer.NormalizedAxisValue, 0.01f);

        // Invariant, as a decimal comma from the machine's culture would spoil the script.
        static string At(Vector3 p) => FormattableString.Invariant($"[{p.x} {p.y} {p.z}]");
    }
}
