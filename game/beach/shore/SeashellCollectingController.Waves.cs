using QuillfenVR;

// To and fro, over the sand; and after a while out to sea.
public partial class SeashellCollectingController
{
    private const float Resting = 0.01f, Braking = 0.5f;

    /// <summary>Something in the surf, with the sand that it stirs up.</summary>
    private sealed class waveAffectedItem(PhysicsItem item, ParticleSystem sand, float lifetime, bool hasLifetime)
    {
        /// <summary>Seconds until the sea may take it back.</summary>
        public float Lifetime = lifetime;
        public Vector3 RandomRotationForceDirection;
        public PhysicsItem Item => item;
        public ParticleSystem MovingSandParticles => sand;
        public bool HasLifetime => hasLifetime;
    }

    /// <summary>Ahead is where the waves push to.</summary>
    [Authored] private Transform waveForwardDirection;

    /// <summary>Only what is ahead of this goes back to the sea.</summary>
    [Authored] private Transform safeDespawnThreshold;
    [Authored] private float waveStrength = 1f, waveSpeed = 1f, waveRotationStrength = 150f;
    [Authored] private float minLifetime, maxLifetime;
    [Authored] private float floorWorldHeight = -1.009f;

    // Where, and how fast (squared), a thing stirs up sand; and how fast it may get.
    [Authored] private float distanceAboveGroundToPlayParticles = 0.1f, minSpeedToPlayParticles = 0.1f, maxSpeedSqr = 0.75f;
    [Authored] private ParticleSystem movingSandParticlePrefab;

    private readonly List<waveAffectedItem> itemsInCollection = [];

    private void Remember(PhysicsItem item, bool hasLifetime)
    {
        var sand = SpawnUtils.SpawnFromTemplate(movingSandParticlePrefab, item.Transform.Position, parent: Transform);
        itemsInCollection.Add(new(item, sand, SharedRandom.Range(minLifetime, maxLifetime), hasLifetime));
    }

    private void Forget(int place)
    {
        Destroy(itemsInCollection[place].MovingSandParticles.SceneObject);
        itemsInCollection.RemoveAt(place);
    }

    protected override void OnPhysicsStep()
    {
        float sinValue = MathF.Sin(Time.Now * waveSpeed);
        for (int i = itemsInCollection.Count - 1; i >= 0; i--)
        {
            var thing = itemsInCollection[i];
            if (!thing.Item)
            {
                Forget(i);
                continue;
            }
            if (!thing.Item.HasRigidbody) continue; // it hangs on something

            if (thing.HasLifetime) thing.Lifetime -= Time.Delta;
            Rock(thing, thing.Item.PrimaryRigidbody, sinValue);
            if (thing.Lifetime < 0f && thing.HasLifetime && IsOut(thing.Item)) Destroy(thing.Item.SceneObject); // as it leaves, another one comes
        }
    }

    private void Rock(waveAffectedItem thing, Body body, float sinValue)
    {
        body.AddForce(waveForwardDirection.Forward * (waveStrength * sinValue), ForceKind.Acceleration);
        body.AddLocalTorque(thing.RandomRotationForceDirection * (waveRotationStrength * sinValue), ForceKind.Acceleration);

        float speed = body.Velocity.LengthSquared;
        var sand = thing.MovingSandParticles;
        sand.Transform.Position = body.Position;
        bool isSliding = body.Position.y <= floorWorldHeight + distanceAboveGroundToPlayParticles && speed > minSpeedToPlayParticles;
        if (isSliding != sand.IsPlaying)
        {
            if (isSliding) sand.Play();
            else sand.Stop();
        }
        if (speed > maxSpeedSqr) body.Velocity *= Braking;
        else if (speed < Resting) thing.RandomRotationForceDirection = SharedRandom.OnSphere;
    }

    private bool IsOut(PhysicsItem item) => Vector3.Dot(item.Transform.Position - safeDespawnThreshold.Position, safeDespawnThreshold.Forward) > 0f;
}
