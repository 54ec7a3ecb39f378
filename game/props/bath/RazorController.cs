/*
 * Shaves what lies in the razor's zones after it has been held there for shaveTimeBeforeApply
 * seconds. The zones report themselves through EnteredRazorZone and ExitedRazorZone; these calls,
 * grabbing and releasing all go through UpdateShavingState, which alone switches isShaving, the
 * particles and the looping sound. OnFrame counts the time while isShaving holds, shaves the zones
 * that have something, then asks for the state again. Hair and beard go by swapping in a bald
 * avatar part, while MiscWithColor zones are told through ShaveUpdate.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Takes off hair and beard, the player's own or whatever else grows in its zones. It takes a moment.</summary>
public class RazorController : PropertyItem, IForTheFace
{
    private const float SecondsToFade = 0.1f;

    [Authored] private AvatarPartData hairBaldAvatarPart, beardBaldAvatarPart;
    [Authored] private ParticleSystem shavePFX;
    [Authored] private SoundClip shaveLoopSound;
    [Authored] private float shaveTimeBeforeApply = 1f;

    /// <summary>The second one has the colour of what came off.</summary>
    [Authored] private ParticleSystem poofPfx, poofPfxSub;

    /// <summary>The zones in the order in which they came to it.</summary>
    private readonly List<RazorItemCollectionZone> razorZonesInside = [];
    private bool isShaving;
    private float currentShaveTime;
    private AudioSourceHelper tempAudioSourceHelper;

    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        if (poofPfx == null || poofPfxSub == null) Log.Warning("Ensure poofPfx and PoofPfx sub are set correctly on RazorController", this);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += HoldChanged;
        GrabbableItem.OnReleased += HoldChanged;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GrabbableItem.OnGrabbed -= HoldChanged;
        GrabbableItem.OnReleased -= HoldChanged;
        // Cleared before the update, so that no zone is found and sound and particles stop even if
        // the razor is still held.
        razorZonesInside.Clear();
        UpdateShavingState();
    }

    public void EnteredRazorZone(RazorItemCollectionZone zone)
    {
        // Each zone is listed once, so that the single Remove on exit takes it out fully.
        if (!razorZonesInside.Contains(zone)) razorZonesInside.Add(zone);
        UpdateShavingState();
    }

    public void ExitedRazorZone(RazorItemCollectionZone zone)
    {
        razorZonesInside.Remove(zone);
        UpdateShavingState();
    }

    private void HoldChanged(GrabbableItem item, InteractionHandController hand) => UpdateShavingState();

    // ---- what there is to shave ----
    private AvatarPartData BaldPart(RazorItemCollectionZone zone) => zone.RazorZoneType == RazorZoneTypes.Hair ? hairBaldAvatarPart : beardBaldAvatarPart;

    /// <summary>
    /// Hair and beard count only until the avatar wears the matching bald part, while a
    /// MiscWithColor zone counts for as long as it is active.
    /// </summary>
    private bool HasSomething(RazorItemCollectionZone zone) =>
        zone && zone.IsActive && (zone.RazorZoneType == RazorZoneTypes.MiscWithColor || !Avatar.CustomizationData.Wears(BaldPart(zone)));

    private static Color ColorOf(RazorItemCollectionZone zone) => zone.RazorZoneType switch
    {
        RazorZoneTypes.Hair => Avatar.CustomizationData.HairColorPalette.MainColor,
        RazorZoneTypes.Beard => Avatar.CustomizationData.BeardColorPalette.MainColor,
        _ => zone.GetColor,
    };

    private void UpdateShavingState()
    {
        var worked = GrabbableItem.IsCurrInHand ? razorZonesInside.Find(HasSomething) : null;
        // Comes before the early return, so that the colour follows when another zone becomes the
        // first with something to shave.
        if (worked != null) shavePFX.Color = ColorOf(worked);
        // Reads as (worked != null) == isShaving. Without a change the sound isn't started again
        // and the time counted so far is kept.
        if (worked != null == isShaving) return;

        isShaving = worked != null;
        currentShaveTime = 0f;
        if (isShaving)
        {
            tempAudioSourceHelper = AudioManager.Instance.PlayLooping(shaveLoopSound, Transform);
            if (tempAudioSourceHelper) tempAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Ease, SecondsToFade);
            shavePFX.Play();
        }
        else
        {
            if (tempAudioSourceHelper) tempAudioSourceHelper.FadeOutAndStop(SecondsToFade);
            tempAudioSourceHelper = null;
            shavePFX.Stop();
        }
    }

    // ---- shaving ----
    protected override void OnFrame()
    {
        if (!isShaving) return;

        currentShaveTime += Time.Delta;
        if (currentShaveTime < shaveTimeBeforeApply) return;

        // Counting from 0 again lets a MiscWithColor zone that stays active be shaved once more
        // after the same time.
        currentShaveTime = 0f;
        foreach (var zone in razorZonesInside.FindAll(HasSomething)) // what is shaved may take its zone away
        {
            if (!HasSomething(zone)) continue; // another zone of the same head

            PlayFinishedShavingPFX(ColorOf(zone));
            if (zone.RazorZoneType == RazorZoneTypes.MiscWithColor) zone.ShaveUpdate(this);
            else Avatar.ChangePart(BaldPart(zone), destroyOldPart: true, saveChange: true);
        }
        // A head that has just become bald need not cause any zone event, so the razor has to be
        // stopped from here.
        UpdateShavingState();
    }

    private void PlayFinishedShavingPFX(Color color)
    {
        poofPfxSub.Color = color;
        poofPfx.Play();
    }
}
