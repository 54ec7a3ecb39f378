using QuillfenVR;

/// <summary>Tells how far a crank is turned, round and round.</summary>
public class CrankController : Component
{
    /// <summary>Its range is one whole turn.</summary>
    [Authored] private GrabbableHinge hinge;

    private float prevHingeValue;

    /// <summary>In turns since the last time; below zero for back.</summary>
    public event Action<CrankController, float> OnTurned = delegate { };

    public GrabbableItem Grabbable => hinge.Grabbable;

    /// <summary>A loose handle that was put on stays for good, and with it the crank turns.</summary>
    public static void PutOn(GrabbableItem crank, AttachItem handle)
    {
        handle.PickupableItem.Enabled = false;
        crank.Enabled = true;
    }

    protected override void OnEnabled()
    {
        Grabbable.OnGrabbed += Hinge_OnGrabbed;
        Grabbable.OnGrabbedUpdate += Hinge_OnGrabbedUpdate;
    }

    protected override void OnDisabled()
    {
        if (hinge == null) return;

        Grabbable.OnGrabbed -= Hinge_OnGrabbed;
        Grabbable.OnGrabbedUpdate -= Hinge_OnGrabbedUpdate;
    }

    /// <summary>A saved game may have turned it meanwhile.</summary>
    private void Hinge_OnGrabbed(GrabbableItem item, InteractionHandController hand) => prevHingeValue = hinge.NormalizedAxisValue;

    private void Hinge_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        float value = hinge.NormalizedAxisValue, turned = value - prevHingeValue;
        prevHingeValue = value;
        OnTurned(this, turned - MathF.Round(turned)); // past the top it begins anew
    }
}
