using QuillfenVR;

/// <summary>It snows in the globe while it is held, and for a moment longer.</summary>
public class SnowGlobePFXController : Component
{
    private const float SecondsAfterRelease = 3f;
    private static readonly PropertyName Globe = "_Globe";

    [Authored] private ParticleSystem ps;
    [Authored] private PickupableItem pickupable;

    private readonly PropertyBlock values = new();
    private Vector3 shownPosition;

    protected override void OnCreated()
    {
        ps.IsEmissionOn = false;
        ShowPlace();
    }

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Grabbed;
        pickupable.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Grabbed;
        pickupable.OnReleased -= Released;
        TimeManager.CancelInvoke(StopEmission);
        StopEmission();
    }

    protected override void OnLateFrame()
    {
        if (ps.Count > 0 && (Transform.Position - shownPosition).LengthSquared >= 1e-10f) ShowPlace();
    }

    /// <summary>Flakes lag behind a hand that shakes them. The shader keeps them behind the glass.</summary>
    private void ShowPlace()
    {
        shownPosition = Transform.Position;
        values.SetVector(Globe, new Vector4(shownPosition, Transform.WorldScale.x));
        ps.Get<ParticleRenderer>().SetPropertyBlock(values);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        TimeManager.CancelInvoke(StopEmission);
        ps.IsEmissionOn = true;
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        TimeManager.CancelInvoke(StopEmission); // one hand may have given it to the other
        TimeManager.Invoke(StopEmission, SecondsAfterRelease);
    }

    private void StopEmission() => ps.IsEmissionOn = false;
}
