/*
 * Fires snowballs by the turning of a crank. The trigger only moves the hinge on, and the counting
 * is left to the handler of the hinge's changes, which adds them up with their sign and fires when
 * they pass the set amount. When the gun is grabbed by the other hand, the crank is turned over to
 * the other side.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A gun for snowballs: each turn of its crank fires one, whichever way it goes.</summary>
public class SnowLauncher : PropertyItem, IWorksByTrigger
{
    private const float TurnsByTrigger = 2f; // a second
    private const float TimeToGrow = 0.3f; // seconds

    // Set in the template.
    /// <summary>Its range is one whole turn.</summary>
    [Authored] private GrabbableHinge hinge;

    /// <summary>Its forward axis is the way out.</summary>
    [Authored] private Transform snowballSpawn;
    [Authored] private SceneObject snowballPrefab;

    /// <summary>Turns.</summary>
    [Authored] private float launchAtMeterAmount = 1f;
    [Authored] private float launchForce = 7f;
    [Authored] private SoundClip fireClip;

    /// <summary>The crank comes over to the other side for the other hand.</summary>
    [Authored] private bool leftyFlip = true;
    [Authored] private Transform flipRoot;

    private readonly HapticInfoObject hapticInfoObject = new(650f, 0.1f);
    /// <summary>
    /// The hand that flipRoot stands ready for. The first grab by the right hand flips it, the
    /// first by the left does not.
    /// </summary>
    private Handedness currentHandedness = Handedness.Left;
    /// <summary>
    /// The meter holds signed turns since the last shot, so cranking back takes away what cranking
    /// forward has added.
    /// </summary>
    private float launchMeter, prevHingeValue;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += Grabbed;
        GrabbableItem.OnGrabbedUpdate += GrabbedUpdate;
        hinge.OnAxisValueChanged += Hinge_OnAxisValueChanged;
        // What the hinge did while this was disabled must not count as a turn.
        prevHingeValue = hinge.NormalizedAxisValue;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GrabbableItem.OnGrabbed -= Grabbed;
        GrabbableItem.OnGrabbedUpdate -= GrabbedUpdate;
        hinge.OnAxisValueChanged -= Hinge_OnAxisValueChanged;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (!leftyFlip || hand.HandController.Handedness == currentHandedness) return;

        flipRoot.LocalRotation *= Quaternion.Euler(0f, 180f, 0f);
        currentHandedness = hand.HandController.Handedness;
    }

    /// <summary>For whoever has no other hand free.</summary>
    private void GrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (!hand.IsSqueezedButton()) return;

        float value = hinge.NormalizedAxisValue + (TurnsByTrigger * Time.Delta);
        // Keeps the fraction only: 0.98 and a step of 0.04 make 1.02, which becomes 0.02.
        hinge.SetNormalizedAxisValue(value - MathF.Floor(value));
    }

    private void Hinge_OnAxisValueChanged(LimitedIndirectGrabbableController turned)
    {
        float turns = turned.NormalizedAxisValue - prevHingeValue;
        prevHingeValue = turned.NormalizedAxisValue;
        // From 0.98 to 0.02 the difference is -0.96; less its rounded value of -1, that is 0.04
        // forward. The other way round it gives -0.04. This holds as long as a single change is
        // below half a turn.
        launchMeter += turns - MathF.Round(turns); // past the top it begins anew
        if (MathF.Abs(launchMeter) <= launchAtMeterAmount) return;

        // What went beyond the amount is dropped and not carried over to the next shot.
        launchMeter = 0f;
        Fire();
    }

    private void Fire()
    {
        var ball = SpawnUtils.SpawnFromTemplate<SnowballController>(snowballPrefab, snowballSpawn.Position);
        ball.BreakableItem.SetBreakThreshold(0f);
        // An impulse is divided by the mass: 7 gives a ball of 0.5 kg a speed of 14 m/s.
        ball.PhysicsItem.PrimaryRigidbody.AddForce(snowballSpawn.Forward * launchForce, ForceKind.Impulse);
        ball.Transform.LocalScale = Vector3.One * 0.01f;
        ball.Transform.ScaleTo(1f, TimeToGrow).Ease(Easing.CubicOut);
        AudioManager.Instance.Play(fireClip, snowballSpawn, 1f, SharedRandom.Range(0.9f, 1.1f));
        // The gun may fire with no hand on it, and then there is nothing to shake.
        if (GrabbableItem.CurrInteractableHand.Alive is { } hand) hand.HapticsController.Play(hapticInfoObject);
    }
}
