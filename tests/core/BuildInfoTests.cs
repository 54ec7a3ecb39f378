using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class BuildInfoTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ABuildKnowsWhatItIs()
    {
        world.WriteContent("Other.asset", "");
        Assert.Equal((PlatformType.SteamVR, ProgressionManager.GameModes.Normal), (FenBuildInfo.CurrentPlatform, FenBuildInfo.GameMode));
        Assert.Null(FenBuildInfo.ChangesetUsedForThisBuild);

        world.WriteContent("FenBuildInfo.asset", "FenBuildInfo: { CurrentPlatform: SteamVR GameMode: Demo ChangesetUsedForThisBuild: { number: 7 } }");
        Assert.StartsWith("Runtime Build Settings:\n_CurrentPlatform = SteamVR\n_CurrentHardware = None\n_ChangesetUsedForThisBuild = --Changeset Info--\nnumber: 7",
            FenBuildInfo.Instance.ToString());

        world.Make<ProgressionManager>();
        world.WriteContent("Stall.template", "ModeBasedActivator: { deactivateInTheseModes: [Demo] }");
        Assert.False(Assets.Load<SceneObject>("Stall").Copy().ActiveSelf);
    }

    [Theory]
    [InlineData(2025, 1, 5, "20250105")]
    [InlineData(999, 12, 31, "9991231")]
    public void BuildNumbersAreDates(int year, int month, int day, string number) =>
        Assert.Equal(number, VersionInfoStorage.ConvertDateTimeToBuildNumber(new DateTime(year, month, day)));

    [Fact]
    public void TheAnalyticsGateIsShut()
    {
        var sent = new List<string>();
        AnalyticsManager.Collector = (name, fields) => sent.Add($"{name} {string.Join(' ', fields.Select(f => $"{f.Key}={f.Value}"))}");
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_EAT, AnalyticsEvents.DATA_ITEM_NAME, "Waffle");
        Assert.Empty(sent);

        AnalyticsManager.ANALYTICS_ENABLED = true;
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_EAT, ["a", "b"], ["1", "2"]);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_EAT, ["a", "b"], ["1"]);
        (AnalyticsManager.ANALYTICS_ENABLED, AnalyticsManager.Collector) = (false, null);
        world.ExpectError("eventDataNames must be the same length");
        Assert.Equal(["Eat a=1 b=2"], sent);
    }
}
