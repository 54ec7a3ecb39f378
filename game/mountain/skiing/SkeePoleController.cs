/*
 * Drives a ski pole's jet, haptics, vanishing and return. Grabbing starts the jet during a ride
 * and otherwise has the station check whether both poles are held; letting go stops the jet. A
 * contact out of the hand is announced through OnCollidedOutOfHand, while Vanish and
 * AppearAttachedTo take the pole away and bring it to an attach point. The station comes from
 * SetStation, and without one a grab does nothing here.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A ski pole. It blows while one skis, and goes home by itself.</summary>
public class SkeePoleController : PropertyItem, ILaidOutAnew, ISteersInPairs
{
    private const float JetFade = 0.25f; // seconds

    [Authored] private AudioSourceHelper jetAudio;
    [Authored] private ParticleSystem jetPfx;
    [Authored] private OneShotEffect vanishEffectPrefab;

    /// <summary>It may touch these without having been dropped.</summary>
    [Authored] private WorldItemData[] ignoredWorldItemDatas = [];

    private SkeeStationController station;

    /// <summary>It was dropped, and has hit something.</summary>
    public event Action<SkeePoleController> OnCollidedOutOfHand;

    public bool IsInHand => GrabbableItem.IsCurrInHand;

    /// <summary>
    /// There is no partner without a station, or while the other pole is gone or inactive.
    /// </summary>
    GrabbableItem IWorksInPairs.Partner => station && station.PartnerOf(this).Alive is { } partner && partner.IsActive ? partner.GrabbableItem : null;
    Ray? IWorksInPairs.End => null;

    public void SetStation(SkeeStationController owner) => station = owner;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        GrabbableItem.OnReleased += GrabbableItem_OnReleased;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GrabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        GrabbableItem.OnReleased -= GrabbableItem_OnReleased;
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (!station) return;

        if (station.IsRideInProgress) StartJet();
        else station.SendActivatedEventIfBothPolesAreHeld();
    }

    private void GrabbableItem_OnReleased(GrabbableItem item, InteractionHandController hand) => StopJet();

    protected override void OnContactBegan(Contact contact)
    {
        if (IsInHand) return;

        var other = contact.Other.GetAbove<WorldItem>();
        // Something with no WorldItem above it counts as a hit too; only the listed items are let
        // pass.
        if (other == null || !ignoredWorldItemDatas.Contains(other.Data)) OnCollidedOutOfHand?.Invoke(this);
    }

    public void StartJet()
    {
        // Silenced before it plays, so that the fade starts from nothing.
        jetAudio.VolumeScale = 0f;
        jetAudio.Play();
        jetAudio.ApplyVolumeFadeToValue(1f, JetFade);
        jetPfx.Play();
    }

    public void StopJet()
    {
        if (jetAudio.IsPlaying) jetAudio.FadeOutAndStop(JetFade);
        jetPfx.Stop();
    }

    public void PlayBasicHaptic(float pulseRate, float length)
    {
        if (IsInHand) GrabbableItem.CurrInteractableHand.HapticsController.BeginBasicHaptic(pulseRate, length);
    }

    public void Vanish()
    {
        if (!SceneObject.ActiveInHierarchy) return;

        OneShotEffectManager.Instance.PlayEffect(vanishEffectPrefab, Transform.Position, Transform.Rotation);
        // Let go while still active: OnDisabled removes the release handler, and that handler is
        // what stops the jet.
        if (IsInHand) GrabbableItem.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        SceneObject.SetActive(false);
    }

    public void AppearAttachedTo(AttachPoint point)
    {
        if (!SceneObject.ActiveSelf)
        {
            Transform.SetPose(point.Transform.Position, point.Transform.Rotation); // nothing is hit where it was let go
            SceneObject.SetActive(true);
        }
        // A pole already at this point stays as it is, without an effect. One that has no
        // AttachItem appears there but is not attached.
        if (WorldItem.GetPropertyItem<AttachItem>() is not { } item || item.ParentPoint == point) return;

        item.ForceAttachTo(point, playEffects: false, mute: true);
        OneShotEffectManager.Instance.PlayEffect(vanishEffectPrefab, Transform.Position, Transform.Rotation);
    }
}
