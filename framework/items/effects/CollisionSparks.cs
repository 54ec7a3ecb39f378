namespace QuillfenVR;

/// <summary>Sparks fly where a body hits something hard, and for as long as it is dragged over it: off the surface, as light off a mirror.</summary>
public class CollisionSparks : Component
{
    private const float HardestHit = 10f, SofterCountsAs = 0.1f;
    private const float SparkSize = 0.02f, SparkSeconds = 0.8f;

    /// <summary>A body that slides goes neither towards the surface nor away from it, but for so much.</summary>
    private const float Slides = -0.1f;

    /// <summary>The point is on this object, the way out of the surface in the world.</summary>
    private readonly record struct Touch(Collider Own, Collider Other, Vector3 Point, Vector3 Normal);

    [Authored] private ParticleSystem particles;

    // Metres per second, and sparks for each spot that touches, of the softest and the hardest hit.
    [Authored] private float minVelocity = 1f, maxVelocity = 3.5f;
    [Authored] private int minEmitCount = 15, maxEmitCount = 40;

    /// <summary>Slower hits make none.</summary>
    [Authored] private float minForce = 3f;
    [Authored] private Collider[] allowedColliders = [];

    private readonly List<Touch> touches = [];

    protected override void OnDisabled() => touches.Clear();

    protected override void OnContactBegan(Contact contact)
    {
        if (!Enabled || Array.IndexOf(allowedColliders, contact.Own) < 0) return;

        foreach (var point in contact.Points)
        {
            touches.Add(new(contact.Own, contact.Other, Transform.ToLocalPoint(point.Position), point.Normal));
            Spark(point.Position, point.Normal, contact.RelativeVelocity, least: 0f);
        }
    }

    protected override void OnContactEnded(Contact contact) => Forget(contact.Own, contact.Other);

    protected override void OnPhysicsStep()
    {
        for (int i = touches.Count - 1; i >= 0; i--)
        {
            var touch = touches[i];
            if (!touch.Own.IsActive || !touch.Other.IsActive)
            {
                touches.RemoveAt(i);
                continue;
            }
            if (touch.Own.Body is not { IsAsleep: false } body) continue;

            var point = Transform.ToWorldPoint(touch.Point);
            var other = touch.Other.Body is { } moves ? moves.VelocityAt(point) : Vector3.Zero;
            Spark(point, touch.Normal, other - body.VelocityAt(point), Slides);
        }
    }

    private void Forget(Collider own, Collider other)
    {
        for (int i = touches.Count - 1; i >= 0; i--)
            if (touches[i].Own == own && touches[i].Other == other) touches.RemoveAt(i);
    }

    private void Spark(Vector3 point, Vector3 normal, Vector3 velocity, float least)
    {
        float speed = velocity.Length;
        if (speed < minForce) return;

        float strength = Math.Clamp(speed / HardestHit, SofterCountsAs, 1f);
        var way = velocity.Normalized;
        float towards = Vector3.Dot(way, normal);
        if (towards <= least) return;

        var bounced = (2f * MathF.Max(towards, 0f) * normal) - way;
        particles.Emit((int)Maths.Lerp(minEmitCount, maxEmitCount, strength), new ParticleStart
        {
            Position = point, Velocity = bounced * Maths.Lerp(minVelocity, maxVelocity, strength), Size = SparkSize, Life = SparkSeconds,
        });
    }
}
