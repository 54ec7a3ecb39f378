using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Pull its lever and let go: what lies in the cup flies at the target. A half-hearted pull falls short.</summary>
public class SpringLauncher : Component
{
    // Shares of the lever's way: as far it has to be pulled, and as near its rest the cup lets go.
    private const float LeastPull = 0.3f, LetsGoAt = 0.25f;

    /// <summary>Seconds for the spring.</summary>
    private const float SnapBack = 0.12f;

    // Set in the template.
    [Authored] private GrabbableHinge lever;
    [Authored] private AttachPoint cup;
    [Authored] private Transform target;

    /// <summary>Metres a second, along the straight way.</summary>
    [Authored] private float speed = 5f;

    /// <summary>1 always hits.</summary>
    [Authored] private float accuracy = 1f;
    [Authored] private SoundClip twang;

    private float pulled;

    protected override void OnEnabled() => lever.Grabbable.OnReleased += Lever_OnReleased;
    protected override void OnDisabled() => lever.Grabbable.OnReleased -= Lever_OnReleased;

    private void Lever_OnReleased(GrabbableItem item, InteractionHandController hand) => lever.TweenToNormalizedAxisValue(0f, SnapBack);

    protected override void OnFrame()
    {
        float value = lever.NormalizedAxisValue;
        pulled = MathF.Max(pulled, Maths.Clamp01(value));
        if (lever.IsHeld || value > LetsGoAt) return;

        if (pulled > LeastPull) Launch(strength: pulled);
        pulled = 0f;
    }

    private void Launch(float strength)
    {
        this.PlayHere(twang, strength, 0.8f + (0.3f * strength));
        if (cup.FirstAttachedItem is not { } item) return;

        item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        var velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(item.Rigidbody, target.Position, speed, accuracy, out _, out _);
        item.Rigidbody.Velocity = velocity * strength;
        item.Rigidbody.AngularVelocity = SharedRandom.OnSphere * 4f;
    }
}
