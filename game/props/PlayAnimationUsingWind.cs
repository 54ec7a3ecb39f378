using System.Collections;
using QuillfenVR.Environment;

/// <summary>Plays a clip the faster the harder the wind blows.</summary>
public class PlayAnimationUsingWind : WindListener
{
    /// <summary>Metres a second, squared, at which it plays at full speed.</summary>
    [Authored] private float sqrMagnitudeToDoMaxAnimationSpeed;
    [Authored] private ClipPlayer animationToPlay;
    [Authored] private AnimationClip clipToPlay;

    protected override void OnStarted()
    {
        animationToPlay.Clip = clipToPlay;
        animationToPlay.Play();
        WindSampler_OnWindChanged(Sampler, Sampler.LastSampledWind);
    }

    protected override void WindSampler_OnWindChanged(WindSampler sampler, Vector3 wind) =>
        SetSpeed(sqrMagnitudeToDoMaxAnimationSpeed == 0f ? 0f : Maths.Clamp01(wind.LengthSquared / sqrMagnitudeToDoMaxAnimationSpeed));

    /// <summary>Lets it come to rest, for good.</summary>
    public void DisableAnimation()
    {
        Enabled = false;
        StopRoutines();
        if (animationToPlay[clipToPlay.Name] is { Speed: > 0f } state && SceneObject.ActiveInHierarchy) Start(FadeOut(state.Speed));
    }

    private IEnumerator FadeOut(float speed)
    {
        try
        {
            yield return Wait.Over(1f, time => SetSpeed(speed * (1f - time)));
        }
        finally
        {
            SetSpeed(0f);
        }
    }

    private void SetSpeed(float speed)
    {
        if (animationToPlay[clipToPlay.Name] is { } state) state.Speed = speed;
    }
}
