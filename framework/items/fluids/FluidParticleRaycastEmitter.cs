namespace QuillfenVR;

/// <summary>Finds out where liquid lands that leaves a spout: how far it falls, and into what.</summary>
public class FluidParticleRaycastEmitter : Component
{
    /// <summary>Liquid that falls farther, or longer, is lost.</summary>
    public const float MAX_PARTICLE_DISTANCE = 4f, MAX_TIME_TO_IMPACT = 2.5f;

    private const int RAYCAST_MAX_HITS = 50;

    // The stream ends right at a liquid's surface, not where the vessel around it begins.
    private const float UnderSurface = 0.002f;

    private static readonly Comparison<RayHit> NearestFirst = static (a, b) => a.Distance.CompareTo(b.Distance);

    private readonly int layerMask = BitmaskBuilder.BuildExcluding(Layers.CONTAINER_LOW_PRECISION_INT);
    private readonly RayHit[] hits = new RayHit[RAYCAST_MAX_HITS];
    private readonly Collider[] around = new Collider[RAYCAST_MAX_HITS];
    private InteractionHandController holder;

    /// <summary>Seconds until something that starts at a height, with this acceleration and speed upwards, reaches zero; infinity if it never does.</summary>
    public static float GetTimeToParticleImpact(float startingHeight, float acceleration, float initialVelocity)
    {
        if (acceleration == 0f) return initialVelocity < 0f ? -startingHeight / initialVelocity : float.PositiveInfinity;

        float square = (initialVelocity * initialVelocity) - (2f * acceleration * startingHeight);
        if (square < 0f) return float.PositiveInfinity;

        float root = MathF.Sqrt(square), one = (-initialVelocity - root) / acceleration, other = (root - initialVelocity) / acceleration;
        if (one < 0f) one = float.PositiveInfinity;
        if (other < 0f) other = float.PositiveInfinity;
        return MathF.Min(one, other);
    }

    /// <param name="pos">The spout.</param>
    /// <param name="dir">The way that the liquid takes.</param>
    /// <param name="ignoreSelf">The vessel that pours. What lies in it can still send liquid back into it.</param>
    /// <param name="ignoreRigidbodySelf">The body that pours.</param>
    /// <param name="result">Takes the answer.</param>
    public void DispensingFluidQuantity(Vector3 pos, Vector3 dir, ParticleCollectionZone ignoreSelf, Body ignoreRigidbodySelf, FluidParticleEmitCollisionInfo result)
    {
        holder = GetAbove<GrabbableItem>()?.CurrInteractableHand;
        int count = Physics.RaycastAll(pos, dir, hits, MAX_PARTICLE_DISTANCE, layerMask, triggers: true);
        result.distanceToHit = count == 0 ? 0f : MAX_PARTICLE_DISTANCE; // over nothing at all, it sprays apart where it starts
        result.zone = null;
        if (count >= RAYCAST_MAX_HITS)
            Log.Warning("# of raycast hits of fluid emitterred and exceeed the about the in the array incorrect results will occur", this);
        var ordered = hits.AsSpan(0, count);
        ordered.Sort(NearestFirst);

        bool isInside = false;
        for (int i = 0; i < ordered.Length && result.zone == null; i++)
        {
            ref readonly var hit = ref ordered[i];
            if (ignoreRigidbodySelf != null && hit.Body == ignoreRigidbodySelf) continue;

            result.zone = ZoneOf(hit.Collider, ignoreSelf);
            if (result.zone == null && hit.Collider.IsTrigger) continue;

            result.distanceToHit = hit.Distance;
            if (result.zone != null) break;

            isInside = IsHeldBy(ignoreSelf, hit.Body, ordered[(i + 1)..], out result.zone);
            break;
        }
        if (result.zone == null) StartInside(pos + (dir * 0.01f), ignoreSelf, result);
        if (result.zone == null || isInside) return;

        var into = result.zone.ParticleCollectionZone;
        if (into == null) return;

        float surface = into.GetRayIntersectWithPlane(new Ray(pos, dir));
        if (surface > 0f && surface > result.distanceToHit) result.distanceToHit = surface - UnderSurface;
    }

    /// <summary>The hand around a can catches nothing of what runs out beside it.</summary>
    private ParticleImpactZone ZoneOf(Collider collider, ParticleCollectionZone ignored)
    {
        if (!collider.TryGet(out ParticleImpactZonePointer pointer) || pointer.ParticleImpactZone == null) return null;
        if (holder is not null && pointer.GetAbove<InteractionHandController>() == holder) return null;

        var holds = pointer.ParticleImpactZone.ParticleCollectionZone;
        return holds == null || holds != ignored ? pointer.ParticleImpactZone : null;
    }

    /// <summary>Whether the thing that was hit lies in the vessel that pours: then the liquid stays there.</summary>
    private static bool IsHeldBy(ParticleCollectionZone vessel, Body thing, ReadOnlySpan<RayHit> farther, out ParticleImpactZone zone)
    {
        zone = null;
        if (vessel == null || vessel.ContainedItemCollectionZone == null || thing == null || !thing.TryGet(out PickupableItem item)) return false;
        if (!vessel.ContainedItemCollectionZone.CollectionList.Contains(item)) return false;

        foreach (ref readonly var hit in farther)
        {
            if (!hit.Collider.IsTrigger || !hit.Collider.TryGet(out ParticleImpactZonePointer pointer)) continue;
            if (pointer.ParticleImpactZone == null || pointer.ParticleImpactZone.ParticleCollectionZone != vessel) continue;

            zone = pointer.ParticleImpactZone;
            return true;
        }
        return false;
    }

    /// <summary>A ray doesn't see what it starts in.</summary>
    private void StartInside(Vector3 at, ParticleCollectionZone ignoreSelf, FluidParticleEmitCollisionInfo result)
    {
        int count = Physics.OverlapSphere(at, 0.0001f, around, layerMask, triggers: true);
        for (int i = 0; i < count; i++)
        {
            result.zone = ZoneOf(around[i], ignoreSelf);
            if (result.zone == null) continue;

            result.distanceToHit = 0f;
            return;
        }
    }
}

/// <summary>Where liquid lands. Its owner uses it again for every cast.</summary>
public class FluidParticleEmitCollisionInfo
{
    public float distanceToHit;

    /// <summary>None where nothing takes the liquid.</summary>
    public ParticleImpactZone zone;

    public override string ToString() => FormattableString.Invariant($"DistanceToHit:{distanceToHit}, zone:{(zone == null ? "" : zone)}");
}
