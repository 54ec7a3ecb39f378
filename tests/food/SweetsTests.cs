/*
 * Opens the galley and plays a guest whose mouse works the corn popper and the candy maker. Tests
 * take things, carry them to points given in a machine's own space, let go and run the world until
 * the machine has reacted. Results are read from the scene, by counting items by name or finding
 * the candy boxes, and from the state of the popper's dome and holder.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse at the galley's sweet corner.</summary>
public sealed class SweetsTests : IDisposable
{
    private readonly TestWorld world = new();

    public SweetsTests()
    {
        Resort.Open("Galley");
        world.GoTo("Galley/AtTheSweets");
    }

    public void Dispose() => world.Dispose();

    private static int Count(string name) => World.Current.Scenes.FindAll<WorldItem>().Count(i => i.Name == name);

    /// <summary>
    /// The pause is counted in steps, and a step lasts one display frame: 40 steps at 90 are 0.44
    /// seconds, 47 are 0.52, and 27 at 60 are 0.45. A pause of 0 stands for dragging the pump by
    /// hand.
    /// </summary>
    [Theory] // by hand, or frames from click to click
    [InlineData(0, 90f)]
    [InlineData(40, 90f)]
    [InlineData(47, 90f)] // the pump is on its way up
    [InlineData(27, 60f)]
    public void CornPopsUnderTheDome(int pause, float displayRate)
    {
        world.DisplayRate = displayRate;
        var machine = Find<FlavorEnhancingMachineController>("Popper");
        world.Take(Find<AttachItem>("CornTray").AttachPoints[0].LastAttachedItem);
        world.PutOn(machine.Transform.ToWorldPoint(new(-0.03f, 0.13f, 0.02f)));
        var holder = machine.Transform.Find("Holder").Get<AttachPoint>();
        Assert.Equal("Corn", holder.FirstAttachedItem.Name);

        var dome = machine.Transform.Find("Dome").Get<GrabbableHinge>();
        // The dome is pulled down by its grip and let go near the bottom, from where it must lock
        // by itself. The pumping below relies on it being shut.
        world.Take(dome.Transform.Find("Grip"));
        world.PointAt(machine.Transform.ToWorldPoint(new(0f, 0.12f, -0.18f)), 80);
        world.HoldButton(false);
        world.Run(0.4f);
        Assert.True(dome.IsLowerLocked);

        if (pause > 0) world.PointAt(machine.Transform.Find("Pump").Position, 110);
        else world.Take(machine.Transform.Find("Pump"));
        // Eight strokes are the limit. The loop ends with the one that pops the corn, so no
        // further stroke disturbs the count.
        for (int i = 0; i < 8 && Count("Popcorn") == 0; i++)
        {
            if (pause > 0)
            {
                // A click is press and release without a step in between; the pump then makes its
                // stroke alone during the pause.
                world.HoldButton(true);
                world.HoldButton(false);
                world.Step(pause);
                continue;
            }
            world.PointAt(machine.Transform.ToWorldPoint(new(0.225f, 0.42f, -0.18f)), 18);
            world.PointAt(machine.Transform.ToWorldPoint(new(0.225f, 0.2f, -0.18f)), 18);
            // The corn swells with the pressure through its holder: at a pressure of 0.5 the
            // holder's scale is about 1.5. After the pop it has to be back at 1.
            Assert.Equal(1f + machine.Pressure, holder.Transform.LocalScale.x, 0.1f);
        }
        world.Step(20);
        Assert.Equal(14, Count("Popcorn"));
        Assert.Equal(1f, holder.Transform.LocalScale.x);
    }

    [Fact]
    public void TheDomeOpensByItsGlassAndLetsNothingThrough()
    {
        var machine = Find<FlavorEnhancingMachineController>("Popper");
        var (dome, holder) = (machine.Transform.Find("Dome").Get<GrabbableHinge>(), machine.Transform.Find("Holder").Get<AttachPoint>());
        // Both points are worked out while the dome is open and stay fixed in the world: the first
        // lies on the raised glass, the second where the glass will be once it is down.
        var (openGlass, glass) = (dome.Transform.ToWorldPoint(new(0f, 0.2f, -0.1f)), machine.Transform.ToWorldPoint(new(0f, 0.2f, -0.14f)));
        world.Click(openGlass);
        Assert.True(dome.IsLowerLocked);

        var corn = Find<AttachItem>("CornTray").AttachPoints[0].LastAttachedItem;
        world.Take(corn);
        world.PutOn(glass);
        // Corn dropped on the shut glass must not slip through to the holder.
        Assert.False(holder.HasChildren);

        // The shut dome has to answer a click anywhere across its glass. Each round opens it and
        // shuts it again, so the next one starts alike.
        foreach (float aside in (float[])[-0.2f, -0.1f, 0.1f])
        {
            world.Click(machine.Transform.ToWorldPoint(new(aside, 0.27f, -0.1f)));
            Assert.False(dome.IsLowerLocked);
            world.Click(openGlass);
            Assert.True(dome.IsLowerLocked);
        }

        world.Click(glass);
        world.Take(corn);
        world.PutOn(machine.Transform.ToWorldPoint(new(0.02f, 0.1f, -0.19f))); // its front rim
        Assert.Equal(corn, holder.FirstAttachedItem);

        world.Click(openGlass);
        world.Take(corn);
        // The shut glass is in front of the corn, so reaching for the corn takes hold of the dome.
        Assert.True(dome.Grabbable.IsCurrInHand);
    }

    [Fact]
    public void ABananaLetGoOnThePopperLiesOnItsHolderAndSwellsUnderTheDome()
    {
        var machine = Find<FlavorEnhancingMachineController>("Popper");
        world.Take(Find<WorldItem>("Banana"));
        world.PutOn(machine.Transform.ToWorldPoint(new(-0.03f, 0.13f, 0.02f)));
        Assert.Equal("Banana", machine.Transform.Find("Holder").Get<AttachPoint>().FirstAttachedItem?.Name);

        // The pressure is set directly, which spares the pumping.
        machine.ApplyPressureToItem(1f);
        var (glass, banana) = (machine.Transform.Find("Dome/Glass").Get<MeshRenderer>(), machine.Transform.Find("Holder").GetBelow<MeshRenderer>());
        // Both ends of the swollen banana are measured in the glass's own space. Each must lie at
        // least 0.1 from the middle, so it did grow, and still within the glass.
        foreach (var end in new[] { banana.Mesh.Bounds.Min, banana.Mesh.Bounds.Max })
            Assert.InRange(MathF.Abs(glass.Transform.ToLocalPoint(banana.Transform.ToWorldPoint(end)).x), 0.1f, glass.Mesh.Bounds.Max.x);
    }

    [Fact]
    public void AnAppleAndALemonAreABoxOfCandies()
    {
        var machine = Find<CandyMakingBlender>("CandyMaker");
        foreach (string fruit in (string[])["Apple", "Lemon"])
            Assets.Load<WorldItem>($"Items/{fruit}").Copy(machine.Transform.ToWorldPoint(new(0f, 0.5f, 0.05f)), Quaternion.Identity);
        world.Run(4.5f);
        var box = Find<CandyBoxController>();
        // Either fruit may be caught first, so both orders of the name are right.
        Assert.Matches("(Apple & Lemon|Lemon & Apple)", box.CandyName);
        Assert.Equal(2, box.CandyColors.Length);

        // Turned over and shaken.
        world.Take(box);
        world.PointAt(machine.Transform.ToWorldPoint(new(0.3f, 0.1f, -0.2f)), 60);
        Input.Keys.Report(Key.E, true);
        world.Run(1.2f);
        // Turning the box over is not enough to empty it; candies come with the shaking, four
        // quick moves up and down.
        Assert.Equal(0, Count("Candy"));
        for (int i = 0; i < 4; i++) world.PointAt(machine.Transform.ToWorldPoint(new(0.3f, i % 2 == 0 ? 0.4f : 0.1f, -0.2f)), 14);
        Assert.InRange(Count("Candy"), 2, 12);
        Assert.All(World.Current.Scenes.FindAll<ColorableItem>().Where(static c => c.Name == "Candy"), c => Assert.Contains(c.CurrentColor, box.CandyColors));
    }

    [Fact]
    public void WhatFallsInWhileTheBladeSlowsDownBecomesCandiesToo()
    {
        var machine = Find<CandyMakingBlender>("CandyMaker");
        for (int boxes = 1; boxes <= 2; boxes++)
        {
            _ = Assets.Load<WorldItem>("Items/Lemon").Copy(machine.Transform.ToWorldPoint(new(0f, 0.4f, 0.05f)), Quaternion.Identity);
            // The second lemon falls in 4.2 seconds after the first, before the blade has come to
            // rest, and must still give a box of its own.
            world.Run(4.2f);
            Assert.Equal(boxes, World.Current.Scenes.FindAll<CandyBoxController>().Length);
        }
    }

    [Fact]
    public void CornLetGoWithAMouseAtTheMachineBecomesCandiesBesideThoseFromBefore()
    {
        var machine = Find<CandyMakingBlender>("CandyMaker");
        foreach (var at in new Vector3[] { new(0f, 0.4f, -0.08f), new(0f, 0.265f, -0.08f), new(0.03f, 0.19f, -0.09f) }) // its glass, the foot of that, its belly
        {
            world.Take(Find<AttachItem>("CornTray").AttachPoints[0].LastAttachedItem);
            world.PutOn(machine.Transform.ToWorldPoint(at));
            world.Run(4f);
        }
        var boxes = World.Current.Scenes.FindAll<CandyBoxController>();
        Assert.Equal(3, boxes.Length);
        // The boxes share one level in the machine's space, so a new one stands beside the earlier
        // ones and not on top of them.
        Assert.All(boxes, b => Assert.InRange(machine.Transform.ToLocalPoint(b.Transform.Position).y, -0.01f, 0.07f));
    }

    [Theory]
    [InlineData(0.04f, -0.02f, 10f)]
    [InlineData(-0.04f, -0.03f, 20f)]
    public void CornThatFallsBesideTheBladeStaysInTheJug(float aside, float ahead, float turn)
    {
        var machine = Find<CandyMakingBlender>("CandyMaker");
        // The corn falls off the middle and slightly turned, where it could come to rest beside
        // the blade. A finished box shows that it was blended all the same.
        _ = Assets.Load<WorldItem>("Galley/Corn").Copy(machine.Transform.ToWorldPoint(new(aside, 0.45f, ahead)), machine.Transform.Rotation * Quaternion.Euler(0f, turn, 0f));
        world.Run(4f);
        Assert.Single(World.Current.Scenes.FindAll<CandyBoxController>());
    }
}
