/*
 * Samples the small slope every 0.2 simulated seconds, 1000 times at most, until two or more of
 * the three figures have been active at once and the cabin door has been seen open and then shut.
 * Each sample also bounds every figure's distance from the slope.
 */
namespace Tidewick.Tests.Mountain;

/// <summary>The small mountain in the lodge's hall.</summary>
public sealed class SmallSlopeTests
{
    [Fact]
    public void SkiersGoByAndTheCabinLetsThemIn()
    {
        using var world = new TestWorld();
        Resort.Open("Mountain");
        var slope = Find<MuseumBots>().Transform;
        var door = slope.Parent.Find("Cabin/Door");
        SceneObject[] figures = [.. new[] { "One", "Two", "Three" }.Select(n => slope.Find(n).SceneObject)];
        int most = 0;
        bool wasOpen = false, wasShut = false;
        for (int i = 0; i < 1000 && (most < 2 || !wasShut); i++)
        {
            world.Run(0.2f);
            most = Math.Max(most, figures.Count(static f => f.ActiveInHierarchy));
            // 90 degrees or less counts as shut.
            bool isOpen = Quaternion.Angle(door.LocalRotation, Quaternion.Identity) > 90f;
            (wasOpen, wasShut) = (wasOpen || isOpen, wasShut || (wasOpen && !isOpen));
            Assert.All(figures, f => Assert.InRange(Vector3.Distance(f.Transform.Position, slope.Position), 0f, 0.65f));
        }
        Assert.True(most > 1 && wasOpen && wasShut, $"{most} {wasOpen} {wasShut}");
    }
}
