using QuillfenVR.Audio;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Progression;

/// <summary>What hosts called about on other days.</summary>
public sealed class EarlierCallsTests : IDisposable
{
    private const int Slot = 5;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    [Fact]
    public void ACallThatRangUnheardRingsAgainTheNextDayAndCanBeHeardOnceMoreLater()
    {
        using (var world = SavedGame.Open("Square", Slot, day: 0, seconds: 1f))
        {
            world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
            world.RunUntil(static () => Band?.Pending.Length > 0, seconds: 10);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Square", Slot, day: 1, seconds: 0f))
        {
            world.RunUntil(IsHelloSaid, seconds: 10);
            world.RunUntil(static () => Band.Pending.Length == 0, seconds: 15);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Square", Slot, day: 2, seconds: 8f))
        {
            Assert.False(IsHelloSaid());
            Input.Keys.Report(Key.Q, true);
            world.RunUntil(IsHelloSaid, seconds: 5);
        }
    }

    private static WristbandController Band => World.Current.Scenes.FindAll<WristbandController>().FirstOrDefault();
    private static bool IsHelloSaid() => CaptionManager.Instance.GetActiveCaptions().Any(static c => c.Text.Contains("I can call you"));
}
