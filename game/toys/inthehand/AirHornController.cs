/*
 * Turns touches on the button into sound, captions, a use report and a moving button mesh. The
 * first part to enter the zone starts all of that, and the last one out ends the caption and lifts
 * the button, so a second finger on a pressed button doesn't honk again. Bubbles follow their own
 * path: a press deep under water starts them, and the buoyancy controller's event stops them.
 * Handlers are joined only while enabled, and OnDisabled returns the button to the rest position
 * taken in OnCreated.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Honks when a hand or the head presses its button. A larger one honks deeper, and under water it bubbles.</summary>
public class AirHornController : Component, ICaptionTrigger
{
    [Authored] private BodyPartItemCollectionZone bodyPartCollectionZone;
    [Authored] private Transform buttonMesh;
    [Authored] private float buttonPressTime = 0.15f;

    /// <summary>Metres up; below zero is down.</summary>
    [Authored] private float buttonPressedOffset = -0.01f;
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>The pitch of each size, as a multiple of the first.</summary>
    [Authored] private Curve sizeAffectPitchCurve = new();

    // May be missing.
    [Authored] private BuoyancyBodyController buoyancyBodyController;
    [Authored] private ParticleSystem bubbleFX;

    private WorldItem worldItem;
    private PitchOfSize pitch;
    private Vector3 initButtonLocalPos;
    private Routine buttonPressRoutine;

    public CaptionEvents Captions { get; } = new();

    // ---- life ----
    protected override void OnCreated()
    {
        worldItem = Get<WorldItem>();
        pitch = new PitchOfSize(Get<PhysicsItem>(), sizeAffectPitchCurve);
        initButtonLocalPos = buttonMesh.LocalPosition;
    }

    protected override void OnEnabled()
    {
        bodyPartCollectionZone.OnFirstPartEntered += Zone_OnFirstPartEntered;
        bodyPartCollectionZone.OnLastPartExited += Zone_OnLastPartExited;
        if (buoyancyBodyController != null) buoyancyBodyController.OnUnderwaterStateChange += Body_OnUnderwaterStateChange;
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        bodyPartCollectionZone.OnFirstPartEntered -= Zone_OnFirstPartEntered;
        bodyPartCollectionZone.OnLastPartExited -= Zone_OnLastPartExited;
        if (buoyancyBodyController != null) buoyancyBodyController.OnUnderwaterStateChange -= Body_OnUnderwaterStateChange;
        Captions.Disable(this);
        // MoveButton may be cut off midway, so the mesh is set to its rest position directly.
        buttonMesh.LocalPosition = initButtonLocalPos;
    }

    // ---- button ----
    private void Zone_OnFirstPartEntered(BodyPartItem part)
    {
        audioSourceHelper.PitchScale = pitch.Now;
        audioSourceHelper.VolumeScale = 1f;
        audioSourceHelper.Play();
        Captions.Begin(this, audioSourceHelper);
        worldItem.Report(WorldEvents.USED);
        Press(true);
        // Without a buoyancy controller bubbleFX isn't touched, so it is needed only along with
        // one.
        if (buoyancyBodyController != null && buoyancyBodyController.PercentageUnderwater > 0.9f) bubbleFX.Play();
    }

    /// <summary>The honk plays out.</summary>
    private void Zone_OnLastPartExited(BodyPartItem part)
    {
        Captions.End(this, audioSourceHelper);
        Press(false);
    }

    private void Press(bool isPressed)
    {
        // Otherwise a quick release would leave two routines writing the same position.
        Stop(buttonPressRoutine);
        if (IsActive) buttonPressRoutine = Start(MoveButton(isPressed)); // whoever leaves takes the finger off it as it goes to sleep
    }

    private IEnumerator MoveButton(bool isPressed)
    {
        // With an offset of -0.01 the pressed place lies 0.01 below the rest position, along the
        // parent's Y axis.
        var pressed = initButtonLocalPos + (Vector3.Up * buttonPressedOffset);
        var (from, to) = isPressed ? (initButtonLocalPos, pressed) : (pressed, initButtonLocalPos);
        yield return Wait.Over(buttonPressTime, way => buttonMesh.LocalPosition = Vector3.Lerp(from, to, way));
    }

    private void Body_OnUnderwaterStateChange(BuoyancyBodyController body)
    {
        // Bubbles begun above 0.9 are not stopped while any part is still under water, at 0.3 for
        // instance, nor when the button is let go.
        if (!body.IsAnyPercentageUnderwater) bubbleFX.Stop();
    }
}
