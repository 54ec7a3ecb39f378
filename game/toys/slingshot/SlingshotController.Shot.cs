/*
 * Carries one shot from the pouch into the air as a single routine. AsyncSlingshotItem shrinks the
 * item through its SlingshotLoad, waits while Pull follows the hand and draws the band, then opens
 * the fork, shoots, and leaves the growing back to the load. Its finally block closes the fork and
 * clears currentSlingshottingItem, the field by which the rest of the class knows that the pouch
 * is taken.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// The shot: a thing is made small enough for the pouch, and is itself again soon after it has left.
public partial class SlingshotController
{
    private const float BandFades = 0.25f, ForksAside = 0.1f, UntilItself = 1f; // seconds
    private const float StretchGain = 25f;

    [Authored] private Transform tensionPoint;

    /// <summary>Newton seconds for each metre of pull.</summary>
    [Authored] private float forceMultiplier = 1f;
    [Authored] private float timeBeforeStartToReturnToFullSize = 0.2f, timeToChangeItemSize = 0.2f;

    /// <summary>Metres that a thing in the pouch may be long.</summary>
    [Authored] private float maxSizeBeforeShrinking = 0.1f;
    [Authored] private float maxDistanceBeforeAutoRelease = 2f;
    [Authored] private AudioSourceHelper stretchAudioSourceHelper;
    [Authored] private SoundClip slingTwangClip;

    /// <summary>The fork lets the shot through.</summary>
    [Authored] private Collider[] sideColliders = [];

    private IEnumerator AsyncSlingshotItem(PickupableItem item)
    {
        var load = item.Get<SlingshotLoad>();
        // A thing shot a moment ago may still carry its load, which knows the full size; a new one
        // would take the shrunken size for it.
        if (load == null) load = item.Add<SlingshotLoad>();
        load.Prepare(maxSizeBeforeShrinking, timeToChangeItemSize);
        try
        {
            yield return Pull(item);

            HideBand();
            if (!item) yield break;

            SetForkSolid(false);
            Shoot(item);
            load.RestoreLater(timeBeforeStartToReturnToFullSize, UntilItself);
            // From here the load restores itself on its timers. Were the variable still set, the
            // finally block would force the full size right after ForksAside.
            load = null;
            yield return Wait.Seconds(ForksAside);
        }
        finally
        {
            HideBand();
            SetForkSolid(true);
            if (load) load.RestoreNow(); // put away before it was shot
            currentSlingshottingItem = null;
            if (IsActive) UpdateAcornGrabberState();
        }
    }

    private IEnumerator Pull(PickupableItem item)
    {
        float before = leftBandPivot.LocalPosition.LengthSquared;
        stretchAudioSourceHelper.VolumeScale = 0f;
        stretchAudioSourceHelper.Play();
        lineRenderer.Enabled = true;
        while (item
            && item.IsCurrInHand
            && !attachItem.IsAttached
            && Vector3.Distance(tensionPoint.Position, item.Transform.Position) < maxDistanceBeforeAutoRelease)
        {
            var point = orientItemToForward ? item.Transform.Position : item.PhysicsItem.Middle;
            if (orientItemToForward) Orient(item, point);
            // Going from 0.04 to 0.05 square metres in one frame gives a change of -0.25, so
            // volume 0.25 and pitch 1.25; slackening by as much lowers the pitch to 0.75. A band
            // held still is silent.
            float stretched = (point - Vector3.Lerp(leftBandPivot.Position, rightBandPivot.Position, 0.5f)).LengthSquared, change = (before - stretched) * StretchGain;
            before = stretched;
            (stretchAudioSourceHelper.VolumeScale, stretchAudioSourceHelper.PitchScale) = (MathF.Abs(change), Math.Clamp(1f - change, 0.5f, 1.5f));
            ShowBand(item, point);
            yield return null;
        }
    }

    private void Orient(PickupableItem item, Vector3 point)
    {
        var hand = item.CurrInteractableHand;
        bool follows = acornGrabber.UseFollowingPosition && hand.HandController.IsUsingHandTracking(out _);
        hand.ReorientCurrItemInHand(follows ? hand.FollowerAlignTransform.LocalPosition : hand.GetGrabPointPos(), Quaternion.LookRotation(Transform.Position - point));
    }

    private void Shoot(PickupableItem item)
    {
        item.LeaveHand();
        // Points from the item to the tension point, so pulling farther back shoots harder.
        var pull = tensionPoint.Position - item.Transform.Position;
        // A pull of 0.5 m squares to 0.25 and still sounds at 0.7; full volume takes a whole
        // metre.
        AudioManager.Instance.Play(slingTwangClip, Transform, Math.Clamp(pull.LengthSquared, 0.7f, 1f), SharedRandom.Range(0.95f, 1.1f));
        if (item.Rigidbody is not { } body) return;

        body.AddForce(AimAtMark(body, pull * forceMultiplier), ForceKind.Impulse);
        if (!item.TryGet(out SlingshottedItem flight)) flight = item.Add<SlingshottedItem>();
        flight.SetRigidbody(body);
    }

    private void SetForkSolid(bool isSolid)
    {
        // The first collider stands for all, which holds as long as they are switched together
        // here. An unchanged state skips the recalculation.
        if (sideColliders.Length == 0 || !sideColliders[0] || sideColliders[0].Enabled == isSolid) return;

        foreach (var side in sideColliders) side.Enabled = isSolid;
        RecalculateColliders();
    }
}
