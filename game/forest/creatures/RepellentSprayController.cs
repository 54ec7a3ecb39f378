/*
 * Runs a spray can whose button can be held in two ways: by the squeeze of the hand that holds the
 * can, or by a hand in bodyPartZone. Either way leads to Press, which starts the routine
 * PushObjectsASync; this turns on the cone, the sound and the gas, and pushes items at each
 * physics step. LetGo ends the spray only when neither way holds the button any more. StopSpraying
 * undoes what the routine began, and StopAtOnce, used on attaching and disabling, also forgets the
 * trigger and puts the button back without a tween.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Blows away whatever is before it while a finger presses its button: of the hand that holds it, or of any other.</summary>
public class RepellentSprayController : Component, IWorksByTrigger
{
    private const float ButtonTime = 0.2f, FadeTime = 0.1f;

    [Authored] private BodyPartItemCollectionZone bodyPartZone;
    [Authored] private Transform buttonTransform;
    [Authored] private Vector3 buttonPressedLocalPos = new(0f, -0.03f, 0f);

    /// <summary>The cone of the spray, along its forward axis; there only while it sprays.</summary>
    [Authored] private PickupableItemCollectionZone pickupableZone;
    [Authored] private AttachItem attachItem;
    [Authored] private ParticleSystem gasParticles, gasParticles_LowPerf;

    /// <summary>Newton, and the most that a light thing is sped up.</summary>
    [Authored] private float forceScaler = 35f, maxPush = 70f;
    [Authored] private SoundClip sprayClip;

    private Vector3 buttonStartingPos;
    private Routine pushRoutine;
    private AudioSourceHelper spraySound;
    /// <summary>
    /// True from the squeeze to its release, so that a hand leaving the button zone does not end a
    /// spray that the trigger still holds.
    /// </summary>
    private bool isTriggerPulled;

    public ParticleSystem GasParticles => FenPlatformManager.IsPerformanceLevelBelowStandard ? gasParticles_LowPerf : gasParticles;

    protected override void OnCreated()
    {
        buttonStartingPos = buttonTransform.LocalPosition;
        pickupableZone.SceneObject.SetActive(false);
    }

    protected override void OnEnabled()
    {
        bodyPartZone.OnHandEntered += Zone_OnHandEntered;
        bodyPartZone.OnHandExited += Zone_OnHandExited;
        attachItem.OnAttached += AttachItem_OnAttached;
        attachItem.PickupableItem.OnGrabbedUpdate += Item_OnGrabbedUpdate;
        attachItem.PickupableItem.OnReleased += Item_OnReleased;
    }

    protected override void OnDisabled()
    {
        bodyPartZone.OnHandEntered -= Zone_OnHandEntered;
        bodyPartZone.OnHandExited -= Zone_OnHandExited;
        attachItem.OnAttached -= AttachItem_OnAttached;
        attachItem.PickupableItem.OnGrabbedUpdate -= Item_OnGrabbedUpdate;
        attachItem.PickupableItem.OnReleased -= Item_OnReleased;
        StopAtOnce();
    }

    private void Zone_OnHandEntered(BodyPartItem hand) => Press();
    private void Zone_OnHandExited(BodyPartItem hand) => LetGo();

    private void Item_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (hand.IsSqueezedButtonDown())
        {
            isTriggerPulled = true;
            Press();
        }
        else if (isTriggerPulled && !hand.IsSqueezedButton()) ReleaseTrigger();
    }

    private void Item_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // Dropping the can with the trigger pulled must release the trigger too: while the flag is
        // set, LetGo does nothing and the spray would go on.
        if (isTriggerPulled) ReleaseTrigger();
    }

    private void ReleaseTrigger()
    {
        // Has to be cleared before LetGo, which returns early while it is set.
        isTriggerPulled = false;
        LetGo();
    }

    private void Press()
    {
        // A second press during a spray starts afresh. Without this the first routine and its
        // looping sound would run on, with no reference left to stop them by.
        StopSpraying();
        pushRoutine = Start(PushObjectsASync());
    }

    private void LetGo()
    {
        if (isTriggerPulled || bodyPartZone.Count > 0) return;

        StopSpraying();
        // Comes after StopSpraying, which stops the tweens of the button and would end this one as
        // well.
        buttonTransform.MoveLocalTo(buttonStartingPos, ButtonTime).Ease(Easing.CubicIn);
    }

    private void AttachItem_OnAttached(AttachItem item, Attachment attachment) => StopAtOnce();

    private void StopAtOnce()
    {
        isTriggerPulled = false;
        StopSpraying();
        buttonTransform.LocalPosition = buttonStartingPos;
    }

    /// <summary>
    /// Has no end of its own: it pushes until StopSpraying stops the routine.
    /// </summary>
    public IEnumerator PushObjectsASync()
    {
        pickupableZone.SceneObject.SetActive(true);
        spraySound = AudioManager.Instance.PlayLooping(sprayClip, pickupableZone.Transform);
        GasParticles.Play();
        // The button may still be on its way back up from the last press, and two tweens would
        // pull it both ways.
        buttonTransform.StopTweens();
        buttonTransform.MoveLocalTo(buttonPressedLocalPos, ButtonTime).Ease(Easing.CubicIn);
        while (true)
        {
            // The force is capped by mass, so that light things do not shoot off: with the
            // defaults a body of 0.1 kg gets 7 newtons, and from 0.5 kg on it gets the full 35.
            foreach (var item in pickupableZone.CollectionList)
                if (item.Rigidbody.Alive is { } body) body.AddForce(pickupableZone.Transform.Forward * MathF.Min(forceScaler, maxPush * body.Mass));
            yield return Wait.PhysicsStep;
        }
    }

    public void StopSpraying()
    {
        Stop(pushRoutine);
        pushRoutine = null;
        if (spraySound != null) spraySound.FadeOutAndStop(FadeTime);
        // Forgotten once it fades, so that the next call does not fade the same sound again.
        spraySound = null;
        buttonTransform.StopTweens();
        GasParticles.Stop();
        pickupableZone.SceneObject.SetActive(false);
    }
}
