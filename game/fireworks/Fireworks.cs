/*
 * Runs a timed party from one coroutine, Celebrate, which a push of the button starts. It
 * remembers the time of day, blinks to night, brings guests and music, and starts a separate
 * Rocket coroutine for each burst. Then comes a quick finale, the music fades and the old time
 * returns. The party field marks it as running until End clears it. If the component is disabled
 * midway, OnDisabled stops Celebrate and does the tidying itself.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A button turns the place into a party: night falls, guests come, music plays, and rockets burst wherever the player looks.</summary>
public class Fireworks : Component
{
    /// <summary>
    /// Widest is in degrees to either side of the view, BangDistance in metres.
    /// </summary>
    private const float SecondsToBlink = 0.6f, SecondsToFade = 3f, Widest = 38f, BangDistance = 5f;

    // Set in the template.
    [Authored] private PushableButton button;

    /// <summary>The button does nothing before this is complete.</summary>
    [Authored] private GoalData invitation;
    [Authored] private GoalData goalWhenCelebrated;

    /// <summary>Guests who are only here while it lasts.</summary>
    [Authored] private SceneObject[] guests = [];
    [Authored] private float seconds = 64f;

    [Authored] private OneShotEffect burst, smallBurst;
    [Authored] private Color[] colors = [];
    [Authored] private SoundClip rise, bang;

    // Metres from the player, and up.
    [Authored] private float nearest = 17f, farthest = 27f, lowest = 9f, highest = 17f;
    [Authored] private float shortestPause = 0.25f, longestPause = 1.2f;

    private Routine party;
    /// <summary>
    /// Written at the start of Celebrate. Become compares with it, and OnDisabled uses it to
    /// restore the time.
    /// </summary>
    private TimeOfDay timeBefore;

    public bool IsOn => party is not null;

    protected override void OnCreated() => guests.SetActive(false);
    protected override void OnEnabled() => button.OnButtonPushed += Pushed;

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Pushed;
        if (!IsOn) return;

        // The player has gone home: elsewhere it is as it was.
        Stop(party);
        End();
        TimeOfDayManager.Instance?.LetTimePass(timeBefore);
        if (goalWhenCelebrated != null) GoalManager.Instance?.CompleteGoal(goalWhenCelebrated); // who leaves early was there, too
    }

    private void Pushed(PushableButton by)
    {
        // A second push during the party is ignored. Without an invitation the button works from
        // the start.
        if (IsOn || (invitation != null && !GoalManager.Instance.IsGoalCompleted(invitation))) return;

        party = Start(Celebrate());
        button.Get<WorldItem>().Report(WorldEvents.ACTIVATED);
    }

    private IEnumerator Celebrate()
    {
        timeBefore = TimeOfDayManager.Instance.TimeOfDay;
        yield return Become(TimeOfDay.Night);

        guests.SetActive(true);
        FinaleMusicController.Instance.StartFinaleMusic();
        float end = Time.Now + seconds;
        // The time is checked only after each pause, so the last one may run over by up to
        // longestPause. With the default values, 64 seconds at 0.725 on average make about 88
        // rockets.
        while (Time.Now < end)
        {
            Start(Rocket());
            yield return Wait.Seconds(SharedRandom.Range(shortestPause, longestPause));
        }
        if (goalWhenCelebrated != null) GoalManager.Instance.CompleteGoal(goalWhenCelebrated);
        // The finale: five colours give ten rockets, 0.125 seconds apart by default. Only their
        // number depends on the colours; each rocket still picks its own at random.
        for (int i = 0; i < colors.Length * 2; i++)
        {
            Start(Rocket());
            yield return Wait.Seconds(shortestPause * 0.5f);
        }
        FinaleMusicController.Instance.FadeOutAndStopFinaleMusic(SecondsToFade);
        yield return Wait.Seconds(SecondsToFade);
        yield return Become(timeBefore);

        // Comes last, so the button stays dead until the old time of day is back.
        End();
    }

    private void End()
    {
        party = null;
        // Celebrate has already asked the music to fade, so this is mainly for a party cut short.
        if (FinaleMusicController.Instance is { IsMusicPlaying: true } music && music) music.FadeOutAndStopFinaleMusic(SecondsToBlink);
        guests.SetActive(false);
    }

    /// <summary>In the blink of an eye.</summary>
    private IEnumerator Become(TimeOfDay time)
    {
        // If it was night already, there is no blink, neither at the start nor at the end.
        if (TimeOfDayManager.Instance.TimeOfDay == time) yield break;

        var fader = Rig.ScreenFader;
        var cover = fader.FadeOut(SecondsToBlink * 0.5f);
        try
        {
            yield return Wait.Seconds(SecondsToBlink * 0.5f);

            // True on the way into the night, false on the way back, when time equals timeBefore.
            TimeOfDayManager.Instance.LetTimePass(time, isForNow: time != timeBefore);
        }
        finally
        {
            // In the finally block, so the view is uncovered even if changing the time throws.
            if (fader) fader.Uncover(cover, SecondsToBlink * 0.5f);
        }
    }

    private IEnumerator Rocket()
    {
        var head = Rig.CameraTransform;
        // Only the turn of the head counts, not its tilt, so looking at the floor does not send
        // rockets there.
        var ahead = Quaternion.Euler(0f, head.Rotation.EulerAngles.y + SharedRandom.Range(-Widest, Widest), 0f) * Vector3.Forward;
        // With the defaults it bursts about 18 to 45 degrees above the eyes (9 up at 27 away, 17
        // up at 17 away). It is fixed before the wait, so turning the head meanwhile does not move
        // it.
        var place = head.Position + (ahead * SharedRandom.Range(nearest, farthest)) + (Vector3.Up * SharedRandom.Range(lowest, highest));
        // Sounds come from the same direction but only 5 metres off, so their loudness does not
        // hang on how far away the burst is.
        var near = head.Position + (ahead * BangDistance);
        AudioManager.Instance.Play(rise, near, 0.4f, SharedRandom.Range(0.9f, 1.15f));
        yield return Wait.Seconds(rise.Length);

        OneShotEffectManager.Instance.PlayEffect(SharedRandom.Value < 0.7f ? burst : smallBurst, place, Quaternion.Identity, MathUtils.Random(colors));
        AudioManager.Instance.Play(bang, near, 0.9f, SharedRandom.Range(0.85f, 1.15f));
    }
}
