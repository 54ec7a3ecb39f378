using System.Collections;
using QuillfenVR;

/// <summary>Ends the game, which saves on its way out.</summary>
public class QuitButton : Component
{
    private const float FadeSeconds = 0.4f;

    [Authored] private PushableButton button;

    protected override void OnEnabled() => button.OnButtonPushed += Quit;
    protected override void OnDisabled() => button.OnButtonPushed -= Quit;

    private static void Quit(PushableButton pushed) => QuillfenVRStorage.Instance.Start(Leave());

    private static IEnumerator Leave()
    {
        yield return QuillfenVRStorage.Instance.MasterHMDAndInputController.ScreenFader.FadeOut(FadeSeconds, isSceneLoad: false, FadeContext.Teleport, FadePriority.OverrideAll, fadeAudio: true);

        World.Current.Quit();
    }
}
