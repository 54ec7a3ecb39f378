using QuillfenVR;

/// <summary>Thrown out by a machine, which soon needs its room. Whoever takes it up keeps it.</summary>
public class Unclaimed : Component, ILaidOutAnew
{
    private GrabbableItem item;

    protected override void OnCreated() => item = Get<GrabbableItem>();
    protected override void OnEnabled() => item.OnGrabbed += Claim;
    protected override void OnDisabled() => item.OnGrabbed -= Claim;

    private void Claim(GrabbableItem grabbed, InteractionHandController hand) => Destroy(this);
}
