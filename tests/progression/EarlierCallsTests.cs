/*
 * Plays several days in a row on one save slot and checks which calls are still waiting after a
 * save and a load. Each day is a `using` block, so its world is closed before the next one opens
 * the same slot. `Pending` tells what would still ring, and the captions tell what is being said.
 */
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Progression;

/// <summary>What hosts called about on other days.</summary>
public sealed class EarlierCallsTests : IDisposable
{
    /// <summary>
    /// Both tests write to this slot, and `Dispose` deletes it after each, so neither starts from
    /// the other's save.
    /// </summary>
    private const int Slot = 5;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    [Fact]
    public void ACallThatRangUnheardRingsAgainTheNextDayAndCanBeHeardOnceMoreLater()
    {
        using (var world = SavedGame.Open("Square", Slot, day: 0, seconds: 1f))
        {
            world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
            // `Band` is null until the gift is taken, and the comparison is then false, so the
            // wait simply goes on. Saving at this point keeps a call that has rung but was not
            // heard.
            world.RunUntil(static () => Band?.Pending.Length > 0, seconds: 10);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Square", Slot, day: 1, seconds: 0f))
        {
            world.RunUntil(IsHelloSaid, seconds: 10);
            // The words appear before the call leaves `Pending`. Saving only after it is empty
            // makes this the day on which the call was heard.
            world.RunUntil(static () => Band.Pending.Length == 0, seconds: 15);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Square", Slot, day: 2, seconds: 8f))
        {
            Assert.False(IsHelloSaid());
            Input.Keys.Report(Key.Q, true);
            world.RunUntil(IsHelloSaid, seconds: 5);
            Assert.Empty(Band.Pending); // or it would ring by itself for who quits now
        }
    }

    [Fact]
    public void ACallThatIsTakenBackWhileItIsSpokenDoesNotRingTheNextDay()
    {
        using (var world = SavedGame.Open("Square", Slot, day: 0, seconds: 1f))
        {
            world.PointAt(Find<WristbandAcceptTrigger>().Transform.Find("Gift/Look").Position, 120);
            world.RunUntil(static () => Band != null, seconds: 5);
            Band.RecieveVoiceMessage(Cupboard);
            world.RunUntil(static () => IsSaid("cupboard"), seconds: 10);
            // Completing the goal in the middle of the speech must take the call out of what is
            // saved, yet let the sentence finish.
            Complete("PartyCupboard");
            world.Run(0.5f);
            Assert.True(IsSaid("cupboard")); // to its end
            SavedGame.Save(Slot);
        }
        using (SavedGame.Open("Square", Slot, day: 1, seconds: 1f)) Assert.DoesNotContain(Cupboard, Band.Pending);
    }

    private static SoundClip Cupboard => Assets.Load<SoundClip>("Sounds/call_cupboard");
    private static WristbandController Band => World.Current.Scenes.FindAll<WristbandController>().FirstOrDefault();
    private static bool IsHelloSaid() => IsSaid("I can call you");
    private static bool IsSaid(string words) => CaptionManager.Instance.GetActiveCaptions().Any(c => c.Text.Contains(words));
}
