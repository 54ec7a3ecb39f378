namespace QuillfenVR.Environment;

/// <summary>A box of air with a wind of its own. Outdoors it also has that of the <see cref="WindManager"/>.</summary>
/// <remarks>It tells the samplers inside of every change, and pushes the items in its force zones.</remarks>
public class WindArea : Component
{
    // Set in the scene. The box stands on its object, which is the middle of its floor; what lies deeper is inside too.
    [Authored] private Vector3 dimensions = new(10f, 3f, 10f);
    [Authored] private List<WindReceiverItemCollectionZone> forceZones = [];
    [Authored] private bool isOutdoor;

    private readonly List<WindSampler> samplers = [];
    private Vector3 combinedWind;
    private Routine changeInternalWindCoroutine;

    public bool IsOutdoor => isOutdoor;
    public Vector3 InternalWind { get; private set; }

    public void SetInternalWind(Vector3 internalWind)
    {
        if (internalWind == InternalWind) return;

        Stop(changeInternalWindCoroutine);
        Blow(internalWind);
    }

    /// <summary>Changes the area's own wind by and by.</summary>
    public void SetTargetInternalWind(Vector3 targetInternalWind)
    {
        if (targetInternalWind == InternalWind) return;

        Stop(changeInternalWindCoroutine);
        changeInternalWindCoroutine = Start(WindManager.Change(() => InternalWind, Blow, targetInternalWind));
    }

    /// <param name="point">In the world.</param>
    public bool ContainsPoint(Vector3 point)
    {
        var local = Transform.ToLocalPoint(point);
        return MathF.Abs(local.x) <= 0.5f * dimensions.x && local.y <= dimensions.y && MathF.Abs(local.z) <= 0.5f * dimensions.z;
    }

    protected override void OnEnabled()
    {
        foreach (var zone in forceZones) zone.BaseCollectionZone.OnItemEnterTrigger += ItemEnteredForceZone;
        WindManager.Instance._RegisterArea(this);
        _UpdateWind();
    }

    protected override void OnDisabled()
    {
        foreach (var zone in forceZones) zone.BaseCollectionZone.OnItemEnterTrigger -= ItemEnteredForceZone;
        WindManager.Instance?._UnregisterArea(this);
    }

    protected override void OnPhysicsStep()
    {
        if (combinedWind == Vector3.Zero) return;

        for (int z = 0; z < forceZones.Count; z++)
        {
            var receivers = forceZones[z].CollectionList;
            for (int i = 0; i < receivers.Count; i++)
                if (receivers[i].PhysicsItem.PrimaryRigidbody is { IsKinematic: false, HangsInAir: false } body && body)
                    body.AddForce(combinedWind * (WindManager.WIND_FORCE_MULTIPLIER * receivers[i].WindForceMultipler));
        }
    }

    internal void _RegisterSampler(WindSampler sampler)
    {
        if (samplers.Contains(sampler)) return;

        samplers.Add(sampler);
        sampler._SetArea(this);
        NotifySamplerOfWindChange(sampler);
    }

    internal void _UnregisterSampler(WindSampler sampler)
    {
        if (samplers.Remove(sampler)) sampler._SetArea(null);
    }

    internal void _UpdateWind()
    {
        var wind = isOutdoor ? InternalWind + WindManager.Instance.AmbientWind : InternalWind;
        if (wind == combinedWind) return;

        combinedWind = wind;
        for (int i = 0; i < samplers.Count; i++) NotifySamplerOfWindChange(samplers[i]);
    }

    private void NotifySamplerOfWindChange(WindSampler sampler) => sampler._TakeWindSample(combinedWind);

    private void Blow(Vector3 wind)
    {
        InternalWind = wind;
        _UpdateWind();
    }

    /// <summary>The wind takes everything along that it can lift.</summary>
    private void ItemEnteredForceZone(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.GetPropertyItem<WindReceiverItem>() == null) item.Add<WindReceiverItem>();
    }
}
