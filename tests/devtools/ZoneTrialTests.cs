/*
 * Presses the start button of a self-checking bench for collection zones, gives it time to finish,
 * and judges the report it writes.
 */
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.DevTools;

public sealed class ZoneTrialTests
{
    [Fact]
    public void AZoneNoticesWhateverComesAndGoes()
    {
        using var world = new TestWorld();
        Resort.Open("DevTools/AtTheTrials");
        world.Run(2f);
        var bench = Find<BaseCollectionZoneAutoTest>().Transform;
        world.Press(bench.Find("Start/Push").Position, frames: 150);
        world.Run(5f);
        string report = bench.Find("Lines").Get<Engine.Text>().Value;
        // Splitting yields one piece more than there are matches, so 18 successes give 19 pieces.
        Assert.Equal(18, report.Split("SUCCESS").Length - 1);
        Assert.DoesNotContain("FAIL", report);
    }
}
