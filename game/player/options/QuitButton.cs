using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Ends the game, which saves on its way out.</summary>
public class QuitButton : Component
{
    /// <summary>A push before that came from a hand that was in its way when it appeared.</summary>
    private const float SecondsUntilMeant = 0.5f;

    [Authored] private PushableButton button;
    [Authored] private float fadeSeconds = 0.4f;

    [Authored] private SoundClip farewell;

    /// <summary>Something to look at for so long, before it gets dark.</summary>
    [Authored] private ClipPlayer departure;
    [Authored] private float departureSeconds;

    private float appeared;
    private bool isLeaving;

    protected override void OnEnabled()
    {
        (appeared, isLeaving) = (Time.RealNow, false);
        button.OnButtonPushed += Quit;
    }

    protected override void OnDisabled() => button.OnButtonPushed -= Quit;

    private void Quit(PushableButton pushed)
    {
        if (isLeaving || Time.RealNow <= appeared + SecondsUntilMeant || !IsMeant) return;

        isLeaving = true;
        if (farewell != null) this.PlayHere(farewell);
        if (departure != null)
        {
            departure.Play();
            ContinueSavedGame.SailHome();
        }
        QuillfenVRStorage.Instance.Start(Leave(departureSeconds, fadeSeconds));
    }

    /// <summary>A mouse that only passes by with its hand isn't about to leave.</summary>
    private static bool IsMeant => Rig.Hands.Any(static h => h.InteractionHandController.Guide is null or { IsPressing: true });

    private static IEnumerator Leave(float departureSeconds, float fadeSeconds)
    {
        if (departureSeconds > 0f) yield return Wait.Seconds(departureSeconds);
        yield return Rig.ScreenFader.FadeOut(fadeSeconds, isSceneLoad: false, FadeContext.Teleport, FadePriority.OverrideAll, fadeAudio: true);

        World.Current.Quit();
    }
}
