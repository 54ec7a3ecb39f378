using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Whoever pulls its cord all the way down flies off to another place.</summary>
public class HotAirBalloonController : Component
{
    private const float FadeOutSeconds = 1f, FadeInSeconds = 0.5f, SecondsUp = 0.6f;

    [Authored] private GrabbableSlider pullCord;
    [Authored] private string sceneGroupToLoad;

    protected override void OnEnabled() => pullCord.OnLowerLocked += Fly;

    protected override void OnDisabled()
    {
        pullCord.OnLowerLocked -= Fly;
        pullCord.SetNormalizedAxisValue(1f, suppressEvents: true, suppressSounds: true); // for the next guest
    }

    private void Fly(GrabbableSlider cord, bool isInitial)
    {
        pullCord.TweenToNormalizedAxisValue(1f, SecondsUp);
        if (!isInitial) MultiSceneController.Instance.DoSceneGroupTransition(sceneGroupToLoad, FadeOutSeconds, FadeInSeconds);
    }
}
