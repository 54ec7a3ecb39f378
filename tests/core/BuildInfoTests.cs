/*
 * Checks what a build knows about itself and what it tells others: its platform and mode, build
 * numbers made from dates, analytics events, form rows and crash reports. xUnit makes a new
 * instance for each test, so each starts with a fresh world, which Dispose ends. Content is
 * written into that world as text and then read through the same statics the game uses. An error
 * that a test provokes has to be claimed with ExpectError, as the world fails on errors that are
 * logged.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class BuildInfoTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ABuildKnowsWhatItIs()
    {
        // An unrelated asset makes a world that has content but no build info, so the getters fall
        // back on SteamVR, Normal and no changeset.
        world.WriteContent("Other.asset", "");
        Assert.Equal((PlatformType.SteamVR, ProgressionManager.GameModes.Normal), (FenBuildInfo.CurrentPlatform, FenBuildInfo.GameMode));
        Assert.Null(FenBuildInfo.ChangesetUsedForThisBuild);

        world.WriteContent("FenBuildInfo.asset", "FenBuildInfo: { CurrentPlatform: SteamVR GameMode: Demo ChangesetUsedForThisBuild: { number: 7 } }");
        Assert.StartsWith("Runtime Build Settings:\n_CurrentPlatform = SteamVR\n_CurrentHardware = None\n_ChangesetUsedForThisBuild = --Changeset Info--\nnumber: 7",
            FenBuildInfo.Instance.ToString());

        world.Make<ProgressionManager>();
        world.WriteContent("Stall.template", "ModeBasedActivator: { deactivateInTheseModes: [Demo] }");
        // Demo comes from the asset written above and is in the stall's list, so the copy is
        // inactive from the start.
        Assert.False(Assets.Load<SceneObject>("Stall").Copy().ActiveSelf);
    }

    [Fact]
    public void WhatMakesABuildDescribesIt()
    {
        world.WriteContent("Other.asset", "");
        // With no asset to hold the value, the setter logs an error and doesn't throw.
        FenBuildInfo.GameMode = ProgressionManager.GameModes.Demo;
        world.ExpectError("FenBuildInfo instance is null");

        world.WriteContent("FenBuildInfo.asset", "FenBuildInfo: { CurrentPlatform: SteamVR }");
        (FenBuildInfo.GameMode, FenBuildInfo.UseBakedScenes) = (ProgressionManager.GameModes.Demo, true);
        Assert.Equal((ProgressionManager.GameModes.Demo, true), (FenBuildInfo.GameMode, FenBuildInfo.UseBakedScenes));
        Assert.False(FenBuildInfo.TrySetRuntimeBuildSettingsProperty("_Weather", 3));
        world.ExpectError("unknown property name: _Weather");
    }

    /// <summary>
    /// Month and day are padded to two digits but the year isn't padded to four: 999 gives seven
    /// digits.
    /// </summary>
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
        // The collector is already in place, so only the gate can keep this event back.
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_EAT, AnalyticsEvents.DATA_ITEM_NAME, "Waffle");
        Assert.Empty(sent);

        AnalyticsManager.ANALYTICS_ENABLED = true;
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_EAT, ["a", "b"], ["1", "2"]);
        // Two names with one value: the event is dropped with an error, so only the call before it
        // reaches the list.
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_EAT, ["a", "b"], ["1"]);
        (AnalyticsManager.ANALYTICS_ENABLED, AnalyticsManager.Collector) = (false, null);
        world.ExpectError("eventDataNames must be the same length");
        Assert.Equal(["Eat a=1 b=2"], sent);
    }

    [Fact]
    public async Task ARowHasTheFieldsOfItsForm()
    {
        Settings.Set("AnalyticsFormEvent", 12);
        Settings.Set("AnalyticsFormValue", 14);
        // The null argument leaves no entry between 12 and 14. Form encoding turns spaces into +
        // and the & into %26, which would otherwise start a new field.
        string row = await GoogleSheetsInterface.Row("Eat", null, "Waffle & jam").ReadAsStringAsync();
        Assert.EndsWith("&entry.12=Eat&entry.14=Waffle+%26+jam", row);
    }

    [Fact]
    public void ACrashIsWrittenDownWithWhatWasKnown()
    {
        EngineCrashReporter.SetUserMetadata("Zone", "Jetty");
        // A second value for the same key takes the place of the first in the report.
        EngineCrashReporter.SetUserMetadata("Zone", "Terrace");
        EngineCrashReporter.Report(new InvalidOperationException("no more waffles"));
        Assert.Matches("(?s)Zone: Terrace\n.*InvalidOperationException: no more waffles", File.ReadAllText(EngineCrashReporter.ReportFile));
    }
}
