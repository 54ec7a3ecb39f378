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
        var bench = World.Current.Scenes.FindAll<BaseCollectionZoneAutoTest>().Single().Transform;
        world.PointAt(bench.Find("Start/Push").Position, 150);
        world.HoldButton(true);
        world.Run(0.4f);
        world.HoldButton(false);
        world.Run(5f);
        string report = bench.Find("Lines").Get<Engine.Text>().Value;
        Assert.Equal(18, report.Split("SUCCESS").Length - 1);
        Assert.DoesNotContain("FAIL", report);
    }
}
