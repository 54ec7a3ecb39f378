using QuillfenVR;

/// <summary>A stone that feels the blows of a hammer.</summary>
[Needs(typeof(HammerHittable))]
public abstract class HammeredRock : PropertyItem, IBecomesAnother
{
    private HammerHittable hittable;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        hittable = Get<HammerHittable>();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        hittable.onHitByHammer += Hit;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        hittable.onHitByHammer -= Hit;
    }

    /// <summary>With the part that was struck, and where; the normal points out of it.</summary>
    protected abstract void Hit(Collider struck, Vector3 point, Vector3 normal);
}
