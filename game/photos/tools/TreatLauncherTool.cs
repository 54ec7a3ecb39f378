using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Worn on the hand: a squeeze loads a treat and shows where it would fly, letting go throws it. A slider says how far.</summary>
public class TreatLauncherTool : BackpackStowableHandTool
{
    [Authored] private GrabbableSlider slider;
    [Authored] private SceneObject treatPrefab;

    /// <summary>A treat that is loaded; from there it flies.</summary>
    [Authored] private SceneObject treatPositionIndicator;
    [Authored] private Transform forwardTransform;

    /// <summary>Shows the way while a treat is loaded.</summary>
    [Authored] private TrajectoryTrailController lineRenderer;

    /// <summary>Metres that a treat flies over level ground, when it is thrown at the best angle.</summary>
    [Authored] private float minDistance = 1.5f, maxDistance = 8f;
    [Authored] private SoundClip loadSound, fireSound;

    private float LaunchSpeed => MathF.Sqrt(Maths.Lerp(minDistance, maxDistance, Maths.Clamp01(slider.NormalizedAxisValue)) * Physics.Gravity.Length);

    protected override void StartUsing() => LoadTreat();
    protected override void UseUpdate() => lineRenderer.LaunchSpeed = LaunchSpeed;
    protected override void StopUsing() => Fire();

    public override void UnassignFromHand()
    {
        ShowLoaded(false);
        base.UnassignFromHand();
    }

    public void LoadTreat()
    {
        ShowLoaded(true);
        UseUpdate();
        Play(loadSound);
    }

    public void Fire()
    {
        if (!treatPositionIndicator.ActiveSelf) return;

        ShowLoaded(false);
        var treat = SpawnUtils.SpawnFromTemplate(treatPrefab, treatPositionIndicator.Transform.Position, forwardTransform.Rotation);
        treat.Get<Body>().Velocity = forwardTransform.Forward * LaunchSpeed;
        Play(fireSound);
    }

    private void ShowLoaded(bool isLoaded)
    {
        treatPositionIndicator.SetActive(isLoaded);
        lineRenderer.SceneObject.SetActive(isLoaded);
    }

    private void Play(SoundClip sound) => this.PlayHere(sound);
}
