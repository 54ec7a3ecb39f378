/*
 * Gives a wristband to a hand and keeps it fitting while the hand changes sides, hides or thins
 * out. WristbandAcceptTrigger waits for an empty hand, flies its zone there, spawns a band and
 * passes it to that hand's WristbandUser. The user attaches it to the point for the present
 * handedness; after that, events from the hand and from both points move, show or hide it, and
 * each late frame thins it with the sleeve. lastHandedness says at which point a worn band is
 * looked for when the side changes. BrainControlledModule_Wristband stands apart and passes voice
 * messages on to a band.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>A hand that can wear a wristband: on one point as a left hand, on another as a right one.</summary>
public class WristbandUser : Component
{
    [Authored] private HandController handController;
    [Authored] private AnimatedHandController animatedHandController;
    [Authored] private AttachPoint attachPointLeft, attachPointRight;
    [Authored] private Sleeve sleeve;

    /// <summary>
    /// The side applied last. While it is Unknown no point has been chosen, so the first
    /// ApplyHandedness only switches the points and moves no band.
    /// </summary>
    private Handedness lastHandedness = Handedness.Unknown;

    public Vector3 Position => attachPointLeft.Transform.Position;

    /// <summary>None while the hand wears none.</summary>
    public WristbandController Band
    {
        get
        {
            var worn = attachPointLeft.FirstAttachedItem != null ? attachPointLeft.FirstAttachedItem : attachPointRight.FirstAttachedItem;
            return worn != null ? worn.Get<WristbandController>() : null;
        }
    }

    /// <summary>The hand that wears one; null for a guest without.</summary>
    public static WristbandUser Wearer => Rig.Hands.Select(static h => h.Get<WristbandUser>()).FirstOrDefault(static u => u?.Band != null);

    /// <summary>
    /// Builds a new array at each read; it is meant for enabling, disabling and giving a band, not
    /// for every frame.
    /// </summary>
    private AttachPoint[] Points => [attachPointLeft, attachPointRight];

    protected override void OnEnabled()
    {
        handController.OnHandednessChange += ApplyHandedness;
        animatedHandController.OnAdditionalRenderersSet += ShowWithHand;
        foreach (var point in Points)
        {
            point.OnChildAttached += BandPutOn;
            point.OnChildDetached += BandTakenOff;
        }
    }

    /// <summary>
    /// The event tells of changes only, so the side the hand begins with is applied here.
    /// </summary>
    protected override void OnStarted() => ApplyHandedness(handController.Handedness);

    protected override void OnDisabled()
    {
        handController.OnHandednessChange -= ApplyHandedness;
        animatedHandController.OnAdditionalRenderersSet -= ShowWithHand;
        foreach (var point in Points)
        {
            point.OnChildAttached -= BandPutOn;
            point.OnChildDetached -= BandTakenOff;
        }
    }

    /// <summary>Without the sleeve on which it is worn, the band would be an empty ring in the air.</summary>
    protected override void OnLateFrame() => Band?.ThinOut(sleeve.Thinness);

    public bool OwnsAttachablePoint(AttachPoint point) => point == attachPointLeft || point == attachPointRight;

    /// <summary>The hand gives up what it wears there for this one.</summary>
    public void AttachExistingWristband(WristbandController band)
    {
        // Both points are cleared, whichever side is in use. The band to be given must not hang on
        // either of them yet, or it would be destroyed here too.
        foreach (var point in Points)
        {
            if (point.FirstAttachedItem is not { } worn) continue;

            // Detached before it is destroyed, so that the point is free when the new band is
            // attached further down.
            worn.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: true);
            Destroy(worn.SceneObject);
        }
        // Returns at once if this side is applied already. If a band comes before OnStarted, this
        // switches the matching point on first.
        ApplyHandedness(handController.Handedness);
        band.AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        band.AttachItem.ForceAttachTo(PointFor(handController.Handedness), playEffects: true, mute: false);
    }

    private AttachPoint PointFor(Handedness side) => side == Handedness.Right ? attachPointRight : attachPointLeft;

    /// <summary>
    /// Moves a worn band along when the side changes. From Left to Right: the band is read from the
    /// left point and detached, the left point goes off, the right one on, the band is attached
    /// there, and Right is remembered. lastHandedness is written last because the old point is
    /// found through it.
    /// </summary>
    private void ApplyHandedness(Handedness side)
    {
        if (side == lastHandedness) return;

        var worn = lastHandedness == Handedness.Unknown ? null : PointFor(lastHandedness).FirstAttachedItem;
        // Off the old point before that is switched off, or the band would be switched off with
        // it. No effects here: the attaching below plays them, so one move shows once.
        if (worn != null) worn.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
        attachPointLeft.SceneObject.SetActive(side == Handedness.Left);
        attachPointRight.SceneObject.SetActive(side == Handedness.Right);
        if (worn != null) worn.ForceAttachTo(PointFor(side), playEffects: true, mute: false);
        lastHandedness = side;
    }

    private void ShowWithHand(AnimatedHandController looks, bool visible)
    {
        if (PointFor(lastHandedness).FirstAttachedItem is { } worn) Show(worn, visible);
    }

    /// <summary>
    /// The hand may have been hidden or shown before the band came, so its present state is taken
    /// over instead of waiting for the next change.
    /// </summary>
    private void BandPutOn(AttachPoint point, Attachment attachment) => Show(attachment.ChildItem, animatedHandController.AreAdditionalRenderersVisibile);

    /// <summary>
    /// Undoes what wearing did to the band. OnLateFrame no longer reaches it, so it would otherwise
    /// keep the hand's last visibility and the sleeve's last thinness.
    /// </summary>
    private static void BandTakenOff(AttachPoint point, Attachment attachment)
    {
        Show(attachment.ChildItem, visible: true);
        if (attachment.ChildItem.TryGet(out WristbandController band)) band.ThinOut(0f);
    }

    /// <summary>
    /// Items without a WristbandController are left as they are. Grabbing goes with sight: a band
    /// that is hidden cannot be picked up.
    /// </summary>
    private static void Show(AttachItem worn, bool visible)
    {
        if (!worn.TryGet(out WristbandController band)) return;

        band.SetRendererState(visible);
        band.PickupableItem.Enabled = visible;
    }
}

/// <summary>Gives a wristband to the first hand that reaches in; one that holds something only passes by.</summary>
public class WristbandAcceptTrigger : Component
{
    private const float FlightSeconds = 0.5f;

    [Authored] private BodyPartItemCollectionZone bodypartZone;
    [Authored] private WristbandController wristbandPrefab;
    [Authored] private ParticleSystem[] pfxOnSpawn = [];
    [Authored] private SoundClip soundOnSpawn;

    /// <summary>Complete when the player has a band.</summary>
    [Authored] private GoalData goalWhenGiven;

    /// <summary>
    /// True from the start of the flight, not from the giving, so that a second hand that enters
    /// meanwhile gets nothing.
    /// </summary>
    private bool gaveOutWristband;

    protected override void OnEnabled() => bodypartZone.OnHandEntered += HandEntered;
    protected override void OnDisabled() => bodypartZone.OnHandEntered -= HandEntered;

    private void HandEntered(BodyPartItem part)
    {
        if (gaveOutWristband || part.HandController == null || !part.HandController.TryGet(out WristbandUser user)) return;
        // Leaves gaveOutWristband false, so the same hand can come back empty and be given one.
        if (part.HandController.InteractionHandController.IsGrabbableCurrInHand) return;

        gaveOutWristband = true;
        Start(GiveTo(user));
    }

    private IEnumerator GiveTo(WristbandUser user)
    {
        var zone = bodypartZone.Transform;
        var from = zone.Position;
        bool isThere = false;
        try
        {
            // The target is read anew at each step, so the zone follows a moving hand. Squaring
            // makes it start slowly: at half the time it has gone a quarter of the way.
            yield return Wait.Over(FlightSeconds, way => zone.Position = Vector3.Lerp(from, user.Position, way * way));
            isThere = true;
        }
        finally
        {
            // If the flight is broken off, the zone returns to its place and may be entered again.
            // After a full flight the flag stays set.
            if (!isThere) (zone.Position, gaveOutWristband) = (from, false);
        }
        var band = SpawnUtils.SpawnFromTemplate(wristbandPrefab, user.Position, Quaternion.Identity);
        user.AttachExistingWristband(band);
        foreach (var effect in pfxOnSpawn)
        {
            effect.Transform.Position = band.Transform.Position;
            effect.Play();
        }
        AudioManager.Instance.Play(soundOnSpawn, band.Transform.Position);
        if (goalWhenGiven != null) GoalManager.Instance.CompleteGoal(goalWhenGiven);
        zone.SceneObject.SetActive(false);
        // Drops the listener through OnDisabled. As gaveOutWristband stays true, enabling this
        // again would not give out a second band.
        Enabled = false;
    }
}

/// <summary>Lets brains call the player through the wristband.</summary>
public class BrainControlledModule_Wristband : BrainControlledModule
{
    [Authored] private WristbandController wristband;

    /// <summary>
    /// The effect is completed as soon as the message is handed over; it does not wait until the
    /// voice has been heard.
    /// </summary>
    public void PushVoiceNotification(BrainEffectInstance requestingEffect, SoundClip voice)
    {
        wristband.RecieveVoiceMessage(voice);
        Complete(requestingEffect);
    }

    public void CancelVoiceNotification(BrainEffectInstance requestingEffect, SoundClip voice)
    {
        wristband.CancelVoiceMessage(voice);
        Complete(requestingEffect);
    }
}
