using QuillfenVR;

/// <summary>Spins under the other hand, and on and on; what it scrapes against stops it.</summary>
public class FidgetSpinner : Component
{
    private const float Scrape = 0.02f, StackingReach = 0.01f, GripOnStack = 500f, LeastSpin = 0.001f;

    [Authored] private IndirectGrabbableSpinner spinner;
    [Authored] private GrabbableItem grabbableSpinner;
    [Authored] private PickupableItem pickupableFidget;

    /// <summary>Looks down for another spinner to stand on.</summary>
    [Authored] private Transform middleCollider;

    /// <summary>The grip in the middle: smaller while it is held, so that the other hand finds the arms.</summary>
    [Authored] private Transform middleColliderInteractable;

    /// <summary>The tips of the arms, looking outwards.</summary>
    [Authored] private Transform[] colliderTransforms = [];
    [Authored] private Vector3 smallSizeInteractable = Vector3.One * 0.1f, regularSizeInteractable = Vector3.One;

    /// <summary>A host who has it keeps it going.</summary>
    [Authored] private AttachPoint botInventoryAttachPoint;
    [Authored] private float spinSpeedWhenAttachedToBot = 15f;

    /// <summary>None while it hangs somewhere, and then a new one.</summary>
    private Body Rb => pickupableFidget.Rigidbody;

    protected override void OnEnabled()
    {
        pickupableFidget.OnGrabbed += Fidget_OnGrabbed;
        pickupableFidget.OnReleasedWasNotSwappedBetweenHands += Fidget_OnLetGo;
        SetHeld(pickupableFidget.IsCurrInHand);
    }

    protected override void OnDisabled()
    {
        pickupableFidget.OnGrabbed -= Fidget_OnGrabbed;
        pickupableFidget.OnReleasedWasNotSwappedBetweenHands -= Fidget_OnLetGo;
    }

    private void Fidget_OnGrabbed(GrabbableItem item, InteractionHandController hand) => SetHeld(true);
    private void Fidget_OnLetGo(GrabbableItem item, InteractionHandController hand) => SetHeld(false);

    private void SetHeld(bool isHeld)
    {
        EnableSpinnerGrabbable(isHeld);
        middleColliderInteractable.LocalScale = isHeld ? smallSizeInteractable : regularSizeInteractable;
    }

    public void EnableSpinnerGrabbable(bool isOn) => (grabbableSpinner.Enabled, grabbableSpinner.Get<Collider>().Enabled) = (isOn, isOn);

    /// <param name="material">Of its middle.</param>
    /// <param name="color">Of its arms.</param>
    public void SetupArt(Material material, Color color)
    {
        Get<MeshRenderer>().SharedMaterial = material;
        grabbableSpinner.Get<MeshRenderer>().Tint = color;
    }

    protected override void OnFrame()
    {
        if (botInventoryAttachPoint != null && botInventoryAttachPoint.IsAttached)
            spinner.overallSpinSpeed = spinSpeedWhenAttachedToBot * MathF.Sin(Time.Now / 5f);
        float spin = MathF.Abs(spinner.overallSpinSpeed);
        if (Rb is { } body) body.AngularDrag = MathF.Max(spin * spin < 50f ? spin * spin * spin * spin / 50f : spin * spin, 0.05f);
        if (spin <= LeastSpin) return;

        if (Scrapes()) spinner.overallSpinSpeed *= MathF.Pow(1f - Lost(spin), Time.Delta / Time.UsualStep);
        Rumble(spin);
    }

    /// <summary>The share of its spin that a touch takes in a <see cref="Time.UsualStep"/>.</summary>
    private static float Lost(float spin) => spin > 20f ? 0.015f : spin > 10f ? 0.0275f : spin > 5f ? 0.04f : 0.9f;

    private bool Scrapes()
    {
        foreach (var tip in colliderTransforms)
            if (Physics.Raycast(tip.Position, tip.Forward, out var hit, Scrape) && hit.Body != Rb) return true;
        return false;
    }

    private void Rumble(float spin)
    {
        if (!pickupableFidget.IsCurrInHand || Rb is not { } body) return;

        float tilting = Math.Clamp(MathF.Floor(body.AngularVelocity.LengthSquared) * 60f, 20f, 300f);
        pickupableFidget.CurrInteractableHand.HapticsController.BeginBasicHaptic(MathF.Min(spin / 20f, 1f) * tilting, 0.02f);
    }

    /// <summary>On top of another it holds still, so that one can pile them up.</summary>
    protected override void OnPhysicsStep()
    {
        if (Rb is { IsAsleep: false } body)
            body.Drag = Physics.Raycast(middleCollider.Position, Vector3.Down, out _, StackingReach, 1 << Layers.INTERACTABLE_INT, triggers: true)
                ? GripOnStack
                : 0f;
    }
}

/// <summary>Gives copies another look.</summary>
public class FidgetSpinnerPrefabIniter : ComponentTemplateIniter<FidgetSpinner>
{
    [Authored] private Material material;
    [Authored] private Color color = Color.White;

    protected override void Init(FidgetSpinner copy) => copy.SetupArt(material, color);
}
