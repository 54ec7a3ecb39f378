using QuillfenVR;

/// <summary>It snows in the globe while it is held, and for a moment longer.</summary>
public class SnowGlobePFXController : Component
{
    private const float SecondsAfterRelease = 3f;

    [Authored] private ParticleSystem ps;
    [Authored] private PickupableItem pickupable;

    protected override void OnCreated() => ps.IsEmissionOn = false;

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
