/// <summary>Scatters a swarm of tiny fish when a hand or the head comes down to the water.</summary>
public class MinnowAvoidanceController : Component
{
    private const int FramesBetweenLooks = 20;

    [Authored] private ParticleSystem minnowParticles;

    /// <summary>How near is too near, squared.</summary>
    [Authored] private float distanceThreshold = 0.1f;

    /// <summary>Metres a second.</summary>
    [Authored] private float fleeSpeed = 0.1f;

    /// <summary>Who is higher, in the swarm's own space, doesn't frighten anybody.</summary>
    [Authored] private float detectionHeightThreshold;

    private readonly List<Vector3> dangers = [];
    private int lastFrameRan = -FramesBetweenLooks;

    protected override void OnFrame()
    {
        if (Time.FrameCount < lastFrameRan + FramesBetweenLooks) return;

        lastFrameRan = Time.FrameCount;
        dangers.Clear();
        for (int i = 0; i < Rig.Hands.Count; i++) Note(Rig.Hands[i].InteractionHandController.Transform.Position);
        Note(Rig.Head.Transform.Position);
        if (dangers.Count == 0) return;

        foreach (ref var minnow in minnowParticles.Particles)
            foreach (var danger in dangers)
            {
                var away = minnow.position - danger;
                if (away.LengthSquared >= distanceThreshold) continue;

                minnow.velocity = away.Normalized with { y = 0f } * fleeSpeed;
                break;
            }
    }

    private void Note(Vector3 place)
    {
        place = minnowParticles.Transform.ToLocalPoint(place);
        if (place.y <= detectionHeightThreshold) dangers.Add(place);
    }
}
