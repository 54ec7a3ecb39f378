/*
 * Plays one timed script of mouse and key input in the Resort scene and then checks only the end
 * state: coffee has moved from mug to tumbler, and both stand upright. The script counts frames
 * while the run is given in seconds, so the run has to outlast the last entry at 350.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>A player with mouse and keys, who pours coffee into the glass beside it.</summary>
public sealed class PouringTests : IDisposable
{
    private readonly TestWorld world = new();

    public PouringTests() => Resort.Open("Resort");

    public void Dispose() => world.Dispose();

    [Fact]
    public void PoursIntoTheGlassAndPutsTheMugBackWithoutUpsettingIt()
    {
        var (mug, glass) = (Find("Mug"), Find("Tumbler"));
        // E is released at 260, before the mouse moves back from 275 to 305, and the button that
        // holds the mug goes up only after that move.
        _ = new InputScript("""
            0:   { mouse: { push: [170 -330] in: 20 } }
            40:  { mouse: { left: down } }
            50:  { mouse: { push: [72 -28] in: 30 } }
            100: { keys: { E: down } }
            260: { keys: { E: up } }
            275: { mouse: { push: [-100 12] in: 30 } }
            350: { mouse: { left: up } }
            """, World.Current);
        world.Run(4.3f);

        Assert.True(mug.FluidFullPercent < 0.1f && glass.FluidFullPercent > 0.4f, $"The mug is full to {mug.FluidFullPercent}, the glass to {glass.FluidFullPercent}");
        Assert.True(glass.Transform.Up.y > 0.95f && mug.Transform.Up.y > 0.95f);
    }

    private static FluidContainerController Find(string name) => World.Current.Scenes.FindAll<FluidContainerController>().Single(c => c.Name == name);
}
