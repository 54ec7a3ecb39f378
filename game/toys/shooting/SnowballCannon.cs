using QuillfenVR;

/// <summary>A plunger on a spring: the farther it is pulled back, the farther the snowball flies.</summary>
public class SnowballCannon : Component
{
    private const float WeakestShot = 0.05f, AlmostAtFront = 0.95f; // of the plunger's way
    private const float EyesAhead = 2.5f; // metres, for the strongest shot

    /// <summary>0 is all the way back.</summary>
    [Authored] private GrabbableSlider slider;
    [Authored] private SceneObjectTemplateSpawner snowballSpawner;
    [Authored] private float forceMultiplier;

    private bool hasFired = true;
    private float releasePoint;

    protected override void OnEnabled()
    {
        slider.Grabbable.OnGrabbed += Load;
        slider.Grabbable.OnReleased += Release;
    }

    protected override void OnDisabled()
    {
        slider.Grabbable.OnGrabbed -= Load;
        slider.Grabbable.OnReleased -= Release;
        slider.Grabbable.Enabled = true;
        hasFired = true; // nobody is there who has pulled it
    }

    protected override void OnFrame()
    {
        if (hasFired || slider.IsHeld || slider.NormalizedAxisValue < AlmostAtFront) return;

        hasFired = true;
        slider.Grabbable.Enabled = true;
        if (snowballSpawner.SpawnObject() is { } ball) ball.Get<Body>().AddForce(Transform.Forward * (forceMultiplier * releasePoint * Time.UsualStep), ForceKind.Impulse);
        DesktopPlayer.Show(Transform.Position + (Transform.Forward * (EyesAhead * releasePoint)));
    }

    private void Load(GrabbableItem plunger, InteractionHandController hand) => hasFired = false;

    /// <summary>On its way to the front nobody catches it.</summary>
    private void Release(GrabbableItem plunger, InteractionHandController hand)
    {
        releasePoint = Math.Clamp(1f - slider.NormalizedAxisValue, WeakestShot, 1f);
        bool isAtEnd = slider.IsUpperLocked || slider.IsLowerLocked || slider.IsUpperSoftLocked || slider.IsLowerSoftLocked;
        if (!isAtEnd) plunger.Enabled = false;
    }
}
