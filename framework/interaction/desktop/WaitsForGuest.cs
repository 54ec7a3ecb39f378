using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>For games against the clock: they would go on, and be lost, while a guest without a headset looks into the backpack or at the options.</summary>
public static class WaitsForGuest
{
    /// <summary>Lets the game stand still meanwhile, with the music that it is in time with.</summary>
    /// <param name="isInterrupted">What else it waits for.</param>
    public static Routine WaitForGuest(this Routine game, Func<bool> isInterrupted = null, params AudioSourceHelper[] music)
    {
        game.StandsStillWhile = () =>
        {
            bool waits = DesktopPlayer.HasPaused || isInterrupted?.Invoke() is true;
            foreach (var speaker in music) speaker.Paused = waits;
            return waits;
        };
        return game;
    }
}
