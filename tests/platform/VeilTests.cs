/*
 * Checks that eating ice cream tints the view: the veil hangs on the head with its renderer off, a
 * helping turns it on, a second one soon after makes it denser, and three seconds later it is off
 * again.
 */
using QuillfenVR;

namespace Tidewick.Tests.Platform;

/// <summary>Colours over all that the player sees.</summary>
public sealed class VeilTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ManyIceCreamsChillTheGuest()
    {
        Resort.Open("Overlook");
        world.Step(30);
        var veil = ScreenFaderCustom.Instance;
        var look = veil.Get<MeshRenderer>();
        Assert.Equal(Rig.Head.Transform, veil.Transform.Parent);
        Assert.False(look.Enabled);

        float Chill()
        {
            IceCreamAchievementTracker.IceCreamEaten();
            world.Step(5);
            Assert.True(look.Enabled);
            return look.Material.Color.a;
        }
        float first = Chill();
        // Full opacity is 1, so the first helping must stay at or below two thirds for this range
        // to exist.
        Assert.InRange(Chill(), first * 1.5f, 1f);
        world.Run(3f);
        Assert.False(look.Enabled);
    }
}
