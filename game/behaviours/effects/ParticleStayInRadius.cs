/*
 * Lets particles out while the held ball moves fast enough, and puts those that stray back on a
 * sphere of nine tenths of the shape's radius. This goes on after release for as long as
 * pfx.Life.High, counted from lastGrabTime.
 */
using QuillfenVR;

/// <summary>Snow in a glass ball: it whirls up when the ball is shaken, and stays inside.</summary>
public class ParticleStayInRadius : Component
{
    private const float InnerShare = 0.9f, Bounce = 0.9f;

    [Authored] private ParticleSystem pfx;
    [Authored] private PointVelocityTracker velocityTracker;

    /// <summary>Metres a second of shaking.</summary>
    [Authored] private float minEmitSpeed = 0.1f;
    [Authored] private PickupableItem pickupable;

    private float lastGrabTime = float.NegativeInfinity;

    protected override void OnFrame()
    {
        // True for a held ball whose body is awake, however slow; speed decides only about
        // emission.
        bool isShaken = pickupable.IsCurrInHand && pickupable.Rigidbody is { IsAsleep: false };
        pfx.IsEmissionOn = isShaken && velocityTracker.Velocity.Length > minEmitSpeed;
        if (isShaken) lastGrabTime = Time.Now;
        // Later nothing is left of it.
        if (Time.Now < lastGrabTime + pfx.Life.High) KeepInside(pfx.Shape.radius * InnerShare);
    }

    private void KeepInside(float radius)
    {
        // The centre must be in the same space as the particle positions, either the world's or
        // the system's own.
        var center = pfx.StaysInWorld ? Transform.Position : pfx.Transform.ToLocalPoint(Transform.Position);
        foreach (ref var flake in pfx.Particles)
        {
            var way = flake.position - center;
            if (way.Length <= radius) continue;

            var outwards = way.Normalized;
            // Mirrors the outward part and damps the whole: with outwards (1, 0, 0), a velocity of
            // (2, 1, 0) becomes (-2, 1, 0) and then (-1.8, 0.9, 0). With the body asleep or absent
            // the flake just stops.
            flake.velocity = pickupable.Rigidbody is not { IsAsleep: false } ? Vector3.Zero : (flake.velocity - (outwards * (2f * Vector3.Dot(flake.velocity, outwards)))) * Bounce;
            flake.position = center + (outwards * radius);
        }
    }
}
