namespace QuillfenVR;

/// <summary>Sparks fly where a body hits something hard: off the surface, as light off a mirror.</summary>
public class CollisionSparks : Component
{
    private const float HardestHit = 10f, SofterCountsAs = 0.1f;
    private const float SparkSize = 0.02f, SparkSeconds = 0.8f;

    [Authored] private ParticleSystem particles;

    // Metres per second, and sparks for each spot that touches, of the softest and the hardest hit.
    [Authored] private float minVelocity = 1f, maxVelocity = 3.5f;
    [Authored] private int minEmitCount = 15, maxEmitCount = 40;

    /// <summary>Slower hits make none.</summary>
    [Authored] private float minForce = 3f;
    [Authored] private Collider[] allowedColliders = [];

    protected override void OnContactBegan(Contact contact)
    {
        float speed = contact.RelativeVelocity.Length;
        if (speed < minForce || Array.IndexOf(allowedColliders, contact.Own) < 0) return;

        float strength = Math.Clamp(speed / HardestHit, SofterCountsAs, 1f);
        var way = contact.RelativeVelocity.Normalized;
        foreach (var point in contact.Points)
        {
            float towards = Vector3.Dot(way, point.Normal);
            if (towards <= 0f) continue;

            var bounced = (2f * towards * point.Normal) - way;
            particles.Emit((int)Maths.Lerp(minEmitCount, maxEmitCount, strength), new ParticleStart
            {
                Position = point.Position, Velocity = bounced * Maths.Lerp(minVelocity, maxVelocity, strength), Size = SparkSize, Life = SparkSeconds,
            });
        }
    }
}
