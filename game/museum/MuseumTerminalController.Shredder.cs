/*
 * Lets a visitor destroy a pass together with its saved game. The lid decides what is possible:
 * open, a pass can be laid in or taken out; closed over a pass, it holds the pass fast and brings
 * up the shred lever. A pull starts Shred, which moves the holder in and either brings the pass
 * back, remembering it in savePassBeingShredded, or deletes the slot and destroys the pass. While
 * isShredding is set, Shred alone moves the holder, and lid and lever events are ignored.
 * ListenToShredder needs the slots to be read first.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// Beside the terminal: lay a pass into the open lid, close it, and pull. The first pull only pretends.
public partial class MuseumTerminalController
{
    // Set in the template.
    [Authored] private Transform passportShredderRoot;

    /// <summary>Moves with the lid.</summary>
    [Authored] private AttachPoint shredderPassAttachPoint;
    [Authored] private Transform shredderAttachPointShreddedPosition, passportAttachLidOpenLocation, passportAttachLidClosedLocation;
    [Authored] private GrabbableHinge shredderLidLever, shredLever;
    [Authored] private SoundClip shredAudioClip, nothingToShredAudioClip;

    /// <summary>Metres by which the pass shakes on its way in.</summary>
    [Authored] private float jitterAmount = 0.02f;
    [Authored] private ParticleSystem shreddingParticles;
    [Authored] private ClipPlayer shredLeverAnimation;
    [Authored] private bool requireDoublePullConfirmation = true;

    // The motor that lifts the lever, over its way.
    [Authored] private AudioSourceHelper shredLeverAnimAudioSourceHelper;
    [Authored] private Curve shredLeverAnimVolumeCurve = new(new CurveKey(0f, 0f), new CurveKey(0.2f, 1f), new CurveKey(0.8f, 1f), new CurveKey(1f, 0f));
    [Authored] private Curve shredLeverAnimPitchCurve = Curve.Line(0f, 0.8f, 1f, 1.2f);

    /// <summary>
    /// Set for the whole of a Shred run, pretended or real.
    /// </summary>
    private bool isShredding;
    /// <summary>
    /// The pass that has been through a pretended pull; the next pull on the same one is real.
    /// Taking it out forgets it.
    /// </summary>
    private SavePassController savePassBeingShredded;
    /// <summary>
    /// Seconds into the lever's clip: 0 is down, the clip's length is up. Kept between routines so
    /// that a reversed lever goes on from where it is.
    /// </summary>
    private float shredLeverAnimationTime;
    private Routine shredLeverAnimationRoutine;

    /// <summary>
    /// Null when nothing is attached or the item has been destroyed.
    /// </summary>
    private SavePassController PassInShredder => shredderPassAttachPoint.FirstAttachedItem.Alive is { } pass ? pass.Get<SavePassController>() : null;

    private void ListenToShredder()
    {
        shredderLidLever.OnUnlockedUpdate += HolderFollowsLid;
        shredderLidLever.OnLowerLocked += LidClosed;
        shredderLidLever.OnLowerUnlocked += LidOpening;
        shredLever.OnHingeActivated += ShredLeverPulled;
        shredderPassAttachPoint.OnChildDetached += PassTakenOut;
        // The holder takes nothing until LidOpening enables it.
        shredderPassAttachPoint.Enabled = false;
        shredLever.SceneObject.SetActive(false);
        // Has to match the hidden lever, or the next rise would begin partway through the clip.
        shredLeverAnimationTime = 0f;
        RefreshShredder();
        // A pass may still lie under the closed lid from before; no lid event need come for it, so
        // the lever is brought up here.
        if (PassInShredder != null && shredderLidLever.IsLowerLocked) ShowShredLever(true);
    }

    private void StopListeningToShredder()
    {
        shredderLidLever.OnUnlockedUpdate -= HolderFollowsLid;
        shredderLidLever.OnLowerLocked -= LidClosed;
        shredderLidLever.OnLowerUnlocked -= LidOpening;
        shredLever.OnHingeActivated -= ShredLeverPulled;
        shredderPassAttachPoint.OnChildDetached -= PassTakenOut;
    }

    /// <summary>It stands there only for who has something to lose.</summary>
    private void RefreshShredder() => passportShredderRoot.SceneObject.SetActive(
        ProgressionManager.IsFreeplay || Array.Exists(slots, static s => s.HasData));

    // ---- lid ----

    private void HolderFollowsLid()
    {
        // During shredding MoveHolder sets the position, and following the lid would fight with
        // it.
        if (!isShredding)
            shredderPassAttachPoint.Transform.Position = Vector3.Lerp(
                passportAttachLidClosedLocation.Position,
                passportAttachLidOpenLocation.Position,
                Math.Clamp(shredderLidLever.NormalizedAxisValue, 0f, 1f));
    }

    /// <summary>
    /// An empty holder is switched off so that nothing attaches to it through the closed lid. A
    /// pass inside can no longer be picked up, and the lever comes up.
    /// </summary>
    private void LidClosed(GrabbableHinge lid, bool isInitial)
    {
        if (PassInShredder is not { } pass) shredderPassAttachPoint.Enabled = false;
        else
        {
            pass.WorldItem.PickupableItem.Enabled = false;
            ShowShredLever(true);
        }
    }

    /// <summary>
    /// The reverse of LidClosed. Opening the lid without taking the pass out does not forget the
    /// pretended pull.
    /// </summary>
    private void LidOpening(GrabbableHinge lid)
    {
        if (isShredding) return;

        if (PassInShredder is { } pass) pass.WorldItem.PickupableItem.Enabled = true;
        else shredderPassAttachPoint.Enabled = true;
        ShowShredLever(false);
    }

    /// <summary>
    /// Putting the same pass back therefore asks for two pulls again, if double confirmation is on.
    /// </summary>
    private void PassTakenOut(AttachPoint point, Attachment attachment)
    {
        savePassBeingShredded = null;
        ShowShredLever(false);
    }

    // ---- lever ----

    /// <summary>It comes up, or goes down and is gone; from wherever it has got to.</summary>
    private void ShowShredLever(bool shown)
    {
        // A lever that is already gone needs no animation. One still on its way up is active, so
        // it does turn round.
        if (!shown && !shredLever.SceneObject.ActiveSelf) return;

        Stop(shredLeverAnimationRoutine);
        shredLeverAnimationRoutine = Start(MoveShredLever(shown));
    }

    private IEnumerator MoveShredLever(bool up)
    {
        // The clip must be longer than zero, because shares of it are found by division. If a 1
        // second clip is reversed at 0.6, it plays back from 0.6 and the lever is down 0.6 seconds
        // later.
        float length = shredLeverAnimation.Clip.Length, end = up ? length : 0f;
        if (up)
        {
            // Locked at the top before it appears, so that it is ready to be pulled.
            if (!shredLever.IsUpperLocked) shredLever.LockUpper();
            shredLever.SceneObject.SetActive(true);
            shredLeverAnimation.PlayForwards(fromNormalizedTime: shredLeverAnimationTime / length);
        }
        else shredLeverAnimation.PlayBackwards(fromNormalizedTime: shredLeverAnimationTime / length);
        try
        {
            // Comparing floats for equality works here because MoveTowards stops exactly on the
            // end.
            while (shredLeverAnimationTime != end)
            {
                PlayMotor(shredLeverAnimationTime / length);
                yield return null;
                shredLeverAnimationTime = Maths.MoveTowards(shredLeverAnimationTime, end, Time.Delta);
            }
        }
        finally
        {
            if (shredLeverAnimAudioSourceHelper) shredLeverAnimAudioSourceHelper.Stop();
        }
        // Reached after the whole way down. A routine stopped by ShowShredLever does not get here,
        // so a lever that turns round stays visible.
        if (!up) shredLever.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Works from the share of the way, so on the way down the curves run backwards and with the
    /// default curve the pitch falls. Playing is checked so that the sound does not start afresh
    /// each frame.
    /// </summary>
    private void PlayMotor(float share)
    {
        shredLeverAnimAudioSourceHelper.VolumeScale = shredLeverAnimVolumeCurve.Evaluate(share);
        shredLeverAnimAudioSourceHelper.PitchScale = shredLeverAnimPitchCurve.Evaluate(share);
        if (!shredLeverAnimAudioSourceHelper.IsPlaying) shredLeverAnimAudioSourceHelper.Play();
    }

    // ---- in it goes ----

    private void ShredLeverPulled(GrabbableHinge pulled)
    {
        if (isShredding) return;

        // Real when confirmation is not asked for, or when this very pass has already pretended;
        // another pass starts over.
        if (PassInShredder is not { } pass) AudioManager.Instance.Play(nothingToShredAudioClip, shredderPassAttachPoint.Transform);
        else Start(Shred(pass, isReal: !requireDoublePullConfirmation || savePassBeingShredded == pass));
    }

    private IEnumerator Shred(SavePassController pass, bool isReal)
    {
        isShredding = true;
        // The lid cannot be grabbed until the finally, so that the pass stays under it.
        shredderLidLever.Grabbable.Enabled = false;
        AudioManager.Instance.Play(shredAudioClip, shredderPassAttachPoint.Transform);
        shreddingParticles.Play();
        var holder = shredderPassAttachPoint.Transform;
        var (start, inside) = (holder.LocalPosition, shredderAttachPointShreddedPosition.LocalPosition);
        try
        {
            // Inside the try, so that an error here still leads to the finally, which frees the
            // lid and puts the holder back.
            if (isReal) DeleteSlot(SlotOf(pass)); // the disk may refuse
            yield return MoveHolder(start, inside, jitterAmount);
            shreddingParticles.Stop();
            if (!isReal)
            {
                yield return MoveHolder(inside, start, 0f);
                // Set after the way back, so that a pretended run cut short does not count as
                // confirmation.
                savePassBeingShredded = pass;
            }
        }
        finally
        {
            shreddingParticles.Stop();
            // Also when the run ends early, since the slot's summary has been emptied and the pass
            // must not go on standing for it.
            if (isReal && pass != null) DestroyPass(pass);
            isShredding = false;
            // Needs isShredding to be false already, or it would leave the holder where it is.
            HolderFollowsLid();
            shredderLidLever.Grabbable.Enabled = true;
        }
    }

    private void DestroyPass(SavePassController pass)
    {
        if (SlotOf(pass) is var slot and >= 0) DropPhoto(slot); // not before: its guest looks out until the end
        var item = pass.WorldItem.GetPropertyItem<AttachItem>();
        // Detached before it is destroyed, so that the holder does not keep a dead item.
        item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: true);
        Destroy(item.SceneObject);
    }

    /// <summary>
    /// Each way lasts as long as the shredding sound, so a pretended pull takes twice that. With a
    /// shake of 0.02 each axis strays by up to 2 centimetres; the last line removes what is left of
    /// it.
    /// </summary>
    private IEnumerator MoveHolder(Vector3 from, Vector3 to, float shake)
    {
        yield return Wait.Over(shredAudioClip.Length, done =>
        {
            var shaken = new Vector3(SharedRandom.Range(-shake, shake), SharedRandom.Range(-shake, shake), SharedRandom.Range(-shake, shake));
            shredderPassAttachPoint.Transform.LocalPosition = Vector3.Lerp(from, to, done) + shaken;
        });
        shredderPassAttachPoint.Transform.LocalPosition = to;
    }

    /// <summary>The pass's place makes a new one, which is blank.</summary>
    private void DeleteSlot(int slot)
    {
        if (slot < 0) return;

        // Emptied first, so that ShowSummary finds nothing when a replacement is made for this
        // slot.
        slots[slot] = SlotSummary.Empty;
        // This save is also the one in the world, so the scenes must forget its state and the gate
        // must lead to a new visitor's arrival. Shredding any other slot leaves both alone.
        if (slot == SaveStateManager.Instance.SaveStateIndex)
        {
            Log.Info($"Deleted save {slot} while it was applied to the world. all scenes will reload on entry");
            MultiSceneController.Instance.ForgetGroupsOnLeaving();
            if (gate != null) TeleportManager.Instance.GetZoneByData(gate).LinkedSceneDestinationZone = newUserResortTeleportZone;
        }
        SaveLoadHelper.DeleteSaveState(slot);
    }
}
