/*
 * Tests two things at the surfboard: the waves are active only while the guest stands there, and
 * an emptied glass lying in the water fills and can be drunk from. Each test makes its own world,
 * opens the resort at the water and only then goes to the board.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>Out where the waves begin.</summary>
public class SurfTests
{
    [Fact]
    public void WavesRollWhileSomebodyStandsOnTheBoard()
    {
        using var world = new TestWorld();
        Resort.Open("Beach/AtTheWater");
        // The second visit shows that the waves come back after they have been put away once.
        foreach (int visit in new[] { 1, 2 })
        {
            world.GoTo("Beach/OnTheSurfboard");
            world.Run(seconds: 6);
            Assert.Equal(5, Waves());
            world.GoTo("Beach/AtTheHut");
            world.Run(seconds: 1);
            Assert.Equal((0, "AtTheHut"), (Waves(), TeleportManager.Instance.CurrentZoneData.UniqueName)); // and isn't drawn into the water
        }

        int Waves() =>
            world.Scenes.FindAll<Transform>().Count(static t => t.Name.StartsWith("SurfWave", StringComparison.Ordinal) && t.SceneObject.ActiveInHierarchy);
    }

    /// <summary>It floats on its side, and so it was taken up, and ran empty.</summary>
    [Theory]
    [InlineData("Tumbler")]
    [InlineData("Mug")]
    public void WhoFishesAGlassOutCanDrinkTheSeaAndIsSick(string vessel)
    {
        using var world = new TestWorld();
        Resort.Open("Beach/AtTheWater");
        world.GoTo("Beach/OnTheSurfboard");
        var beside = Rig.Head.Transform.ToWorldPoint(new(0.5f, 0f, 0.5f)) with { y = 0.2f };
        // Tilted by 70 degrees its Up.y is cos 70, about 0.34. The check two seconds later wants
        // less than 0.5, so the sea may rock it but not set it upright.
        var glass = Assets.Load<FluidContainerController>($"Items/{vessel}").Copy(beside, Quaternion.Euler(70f, 0f, 0f));
        glass.Empty();
        world.Run(seconds: 2);
        Assert.True(glass.Transform.Up.y < 0.5f && glass.FluidFullPercent > 0.3f, $"{glass.Transform.Up} {glass.Transform.Position} {glass.FluidFullPercent}");

        world.Take(glass);
        world.Run(seconds: 1);
        // Asked again in the hand, since turning it upright must not cost what it took in.
        Assert.True(glass.FluidFullPercent > 0.3f, $"Full to {glass.FluidFullPercent}");
        world.HoldKey(Key.Space, 2f);
        Assert.True(Rig.Head.Mouth.GetBelow<ItemConsumptionEffect>().IsEffectInProgress);
    }
}
