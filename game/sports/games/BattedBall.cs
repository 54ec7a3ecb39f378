using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A ball to be hit. A hand that is led by a pointer goes through what it reaches for; this one it strikes, over to the other side.</summary>
public class BattedBall : Component
{
    private const float PalmReach = 0.1f, BetweenStrokes = 0.4f; // metres; seconds
    private const float Spin = 2.5f; // metres that it goes aside for each that it is hit off its middle

    [Authored] private Body body;
    [Authored] private float radius = 0.2f;

    /// <summary>Where a clean stroke sends it, and how fast.</summary>
    [Authored] public Transform target;
    [Authored] public float speed = 3f;
    [Authored] private SoundClip slap;

    private float struckAt = float.NegativeInfinity;

    public void Play(Body ball, float ballRadius, Transform to, float strength, SoundClip sound) =>
        (body, radius, target, speed, slap) = (ball, ballRadius, to, strength, sound);

    protected override void OnPhysicsStep()
    {
        if (body == null && !TryGet(out body)) return; // it has a new one each time that it comes off something
        if (body.IsKinematic || Time.Now < struckAt + BetweenStrokes) return;

        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController is { Guide: { } guide, CurrGrabbedItem: null } palm
                && (guide.IsLed || palm.IsGrabInputButton()) // many click to hit
                && Vector3.Distance(palm.GetGrabPointPos(), body.WorldCenterOfMass) < radius + PalmReach)
            {
                Strike(palm);
            }
    }

    private void Strike(InteractionHandController palm)
    {
        struckAt = Time.Now;
        var aside = MathUtils.SetY(body.WorldCenterOfMass - palm.GetGrabPointPos(), 0f);
        var across = Vector3.ProjectOnPlane(aside, MathUtils.SetY(target.Position - body.Position, 0f).Normalized);
        body.Velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(body, target.Position + (across * Spin), speed, out _);
        AudioManager.Instance.Play(slap, body.Position, 1f, SharedRandom.Range(0.9f, 1.1f));
        palm.HapticsController.BeginBasicHaptic(600f, 0.05f);
    }
}
