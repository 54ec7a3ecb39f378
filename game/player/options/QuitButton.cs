using System.Collections;
using QuillfenVR;

/// <summary>Ends the game, which saves on its way out.</summary>
public class QuitButton : Component
{
    private const float FadeSeconds = 0.4f;

    /// <summary>Before that, it was pushed by a hand that was in its way when it came.</summary>
    private const float SecondsUntilMeant = 0.5f;

    [Authored] private PushableButton button;

    private float appeared;

    protected override void OnEnabled()
    {
        appeared = Time.RealNow;
        button.OnButtonPushed += Quit;
    }

    protected override void OnDisabled() => button.OnButtonPushed -= Quit;

    private void Quit(PushableButton pushed)
    {
        if (Time.RealNow > appeared + SecondsUntilMeant && IsMeant) QuillfenVRStorage.Instance.Start(Leave());
    }

    /// <summary>A mouse that only passes by with its hand isn't about to leave.</summary>
    private static bool IsMeant => Rig.Hands.Any(static h => h.InteractionHandController.Guide is null or { IsPressing: true });

    private static IEnumerator Leave()
    {
        yield return Rig.ScreenFader.FadeOut(FadeSeconds, isSceneLoad: false, FadeContext.Teleport, FadePriority.OverrideAll, fadeAudio: true);

        World.Current.Quit();
    }
}
