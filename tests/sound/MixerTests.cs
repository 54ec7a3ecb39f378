/*
 * Reads a mixer value in two worlds in turn and halves it after each reading. If the change
 * outlived its world, 1000 would come back as 500.
 */
namespace Tidewick.Tests.Sound;

public sealed class MixerTests
{
    [Fact]
    public void AWorldDoesntBeginWithWhatTheLastOneSet()
    {
        float[] lowPass = new float[2];
        foreach (ref float value in lowPass.AsSpan())
        {
            using var world = new TestWorld();
            Mixer.Main.TryGet("MasterLowpassFreq", out value);
            Mixer.Main.Set("MasterLowpassFreq", value / 2f);
        }
        Assert.Equal(lowPass[0], lowPass[1]);
    }
}
