/*
 * Follows the head, hands and items in the water's zones and drives sound, haptics, spray and the
 * view from inside. The zones' events start and end the effects; ManualUpdate and
 * ManualFixedUpdate carry on what must be repeated while something is in there.
 * RefreshRegistrations decides whether those two run at all, so the handlers call it after they
 * have made their own change. OnDisabled takes back the hands' haptics and loops, the view and the
 * registrations.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Makes a waterfall wet: for hands, for what is held under it, and for who puts the head through.</summary>
public class WaterfallOverlayManager : Component, IManualUpdate, IManualFixedUpdate
{
    private static readonly PropertyName InsideColor = "_InsideWaterfallColor", InsideColor2 = "_InsideWaterfallColor2", InsideDissolve = "_InsideWaterfallDissolveTex";
    private const float HandLoopVolume = 0.5f, HandLoopFade = 0.15f, SoundFade = 0.25f, Push = 1.5f, BeforeTheFace = 0.05f;

    [Authored] private TeleportZoneData waterfallZoneData;
    [Authored] private BodyPartItemCollectionZone[] bodyPartZones = [];
    [Authored] private PickupableItemCollectionZone[] itemZones = [];

    /// <summary>Surrounds a head that is inside.</summary>
    [Authored] private SceneObject effect;
    [Authored] private ParticleSystem emergeParticle, splashParticle;
    [Authored] private int highPerfSplashEmitCount = 5, lowPerfSplashEmitCount = 1;

    /// <summary>Microseconds; also the strongest factor by which moving hands feel it.</summary>
    [Authored] private float maxHapticIntensity = 300f;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private float waterfallSoundVolume = 0.25f;
    [Authored] private SoundClip[] splashSounds = [];
    [Authored] private SoundClip handInsideWaterfall;
    [Authored] private AudioSourceHelper handInWaterfallPreset;
    [Authored] private WorldItemData fluidType;

    /// <summary>Hidden from who stands inside.</summary>
    [Authored] private Renderer[] waterfallRenderers = [];

    /// <summary>By which the world is drawn for who looks out of the water, and what takes it apart.</summary>
    [Authored] private Shader insideWaterfallShader;
    [Authored] private Texture insideDissolveTexture;

    /// <summary>The colours of the water before the eyes, and of its foam.</summary>
    [Authored] private Color insideColor0, insideColor1;

    /// <summary>
    /// What each hand in the water has been given, so that Dry can take back just that; Loop may be
    /// null.
    /// </summary>
    private readonly Dictionary<HandController, (HapticInfoObject Drag, AudioSourceHelper Loop)> wetHands = [];
    /// <summary>
    /// The two registration flags mirror what UpdateManager was last told.
    /// </summary>
    private bool isHeadInside, isUpdateRegistered, isFixedUpdateRegistered;

    private static Transform Eyes => Rig.CameraTransform;

    protected override void OnEnabled()
    {
        foreach (var zone in bodyPartZones)
        {
            zone.OnHeadEntered += HeadEntered;
            zone.OnHeadExited += HeadExited;
            zone.OnHandEntered += HandEntered;
            zone.OnHandExited += HandExited;
        }
        foreach (var zone in itemZones)
        {
            zone.OnPropertyItemEntered += ItemEntered;
            zone.OnPropertyItemExited += ItemExited;
        }
        TeleportManager.Instance.OnTeleport += Teleported;
        // Something may already be inside when this is enabled.
        RefreshRegistrations();
    }

    protected override void OnDisabled()
    {
        foreach (var zone in bodyPartZones)
        {
            zone.OnHeadEntered -= HeadEntered;
            zone.OnHeadExited -= HeadExited;
            zone.OnHandEntered -= HandEntered;
            zone.OnHandExited -= HandExited;
        }
        foreach (var zone in itemZones)
        {
            zone.OnPropertyItemEntered -= ItemEntered;
            zone.OnPropertyItemExited -= ItemExited;
        }
        TeleportManager.Instance?.OnTeleport -= Teleported;
        // Walks through a copy of the keys, since Dry removes them from the dictionary.
        foreach (var hand in wetHands.Keys.ToArray()) Dry(hand);
        isHeadInside = false;
        ShowFromOutside();
        Register(updates: false, fixedUpdates: false);
    }

    // ---- when there is something to do ----
    private void Teleported(TeleportZone to, TeleportZone from) => RefreshRegistrations();

    /// <summary>
    /// Both loops run only while the current zone is the waterfall's: an item left in the water
    /// needs no updates after a teleport away, and gets them again on the return. The fixed loop
    /// pushes items and nothing else, so a hand or head alone starts just the first.
    /// </summary>
    private void RefreshRegistrations()
    {
        bool isHere = TeleportManager.Instance.CurrentZoneData == waterfallZoneData;
        bool holdsItems = Array.Exists(itemZones, static z => z.Count > 0);
        Register(isHere && (isHeadInside || holdsItems || Array.Exists(bodyPartZones, static z => z.Count > 0)), isHere && holdsItems);
    }

    /// <summary>
    /// Tells UpdateManager only of changes, so repeated calls with the same values do not register
    /// twice.
    /// </summary>
    private void Register(bool updates, bool fixedUpdates)
    {
        if (updates != isUpdateRegistered)
        {
            isUpdateRegistered = updates;
            if (updates) UpdateManager.RegisterManualUpdate(this);
            else UpdateManager.UnRegisterManualUpdate(this);
        }
        if (fixedUpdates == isFixedUpdateRegistered) return;

        isFixedUpdateRegistered = fixedUpdates;
        if (fixedUpdates) UpdateManager.RegisterManualFixedUpdate(this);
        else UpdateManager.UnRegisterManualFixedUpdate(this);
    }

    // ---- things ----
    private void ItemEntered(PickupableItem item)
    {
        Splash(item);
        if (item.WorldItem.GetPropertyItem<FluidContainerController>() is { } vessel)
            vessel.FillToAmount(fluidType, 1f, TemperatureManager.ROOM_TEMPERATURE_CELSIUS);
        if (item.WorldItem.GetPropertyItem<LiquidChangingItem>() is { } dirty) dirty.CleanItem();
        RefreshRegistrations();
    }

    private void ItemExited(PickupableItem item)
    {
        // An item that was destroyed inside has no position to splash at.
        if (item != null) Splash(item);
        RefreshRegistrations();
    }

    /// <summary>
    /// A held item splashes by the speed of the hand, a free one by that of its body, and one with
    /// neither as if at rest.
    /// </summary>
    private void Splash(PickupableItem item) =>
        Splash(item.Transform.Position, item.CurrInteractableHand.Alive is { } hand ? hand.GetHandVelocity().Length : item.Rigidbody.Alive is { } body ? body.Velocity.Length : 0f);

    /// <summary>
    /// Volume follows speed within limits: a speed of 1 gives 0.8, anything up to 0.5 gives 0.4,
    /// and from 1.25 on it is full.
    /// </summary>
    private void Splash(Vector3 at, float speed) =>
        AudioManager.Instance.Play(MathUtils.Random(splashSounds), at, Math.Clamp(speed * 0.8f, 0.4f, 1f), SharedRandom.Range(0.8f, 1.2f));

    // ---- hands ----
    private void HandEntered(BodyPartItem part)
    {
        var hand = part.HandController;
        Splash(hand.Transform.Position, SpeedOf(hand));
        // A hand that comes into a second zone while still in the first splashes again, but keeps
        // its one haptic and loop.
        if (!wetHands.ContainsKey(hand))
        {
            var drag = hand.InteractionHandController.HapticsController.AddNewHaptic(new HapticInfoObject(maxHapticIntensity));
            var loop = AudioManager.Instance.PlayLooping(handInsideWaterfall, handInWaterfallPreset, hand.Transform, HandLoopVolume);
            if (loop != null) loop.PlayFromAnywhere(); // there may be no source left
            wetHands[hand] = (drag, loop);
        }
        RefreshRegistrations();
    }

    private void HandExited(BodyPartItem part)
    {
        var hand = part.HandController;
        Splash(hand.Transform.Position, SpeedOf(hand));
        // The counterpart: the hand stays wet as long as one of the zones still lists it.
        if (!Array.Exists(bodyPartZones, z => z.DetectedHandControllers.Contains(hand))) Dry(hand);
        RefreshRegistrations();
    }

    private static float SpeedOf(HandController hand) => hand.InteractionHandController.GetHandVelocity().Length;

    private void Dry(HandController hand)
    {
        if (!wetHands.Remove(hand, out var wet)) return;

        // The hand may have been destroyed while it was still a key; its loop is faded out all the
        // same.
        if (hand != null) hand.InteractionHandController.HapticsController.RemoveHaptic(wet.Drag);
        if (wet.Loop != null) wet.Loop.FadeOutAndStop(HandLoopFade);
    }

    // ---- the head ----
    private void HeadEntered(BodyPartItem head)
    {
        isHeadInside = true;
        // Coming back while the sound is still fading out: that fade is stopped and the new one
        // starts from the volume reached, so there is no jump.
        if (audioSourceHelper.IsPlaying) audioSourceHelper.StopAllCurves();
        else
        {
            audioSourceHelper.VolumeScale = 0f;
            audioSourceHelper.Play();
        }
        audioSourceHelper.ApplyVolumeCurve(Curve.Ease(0f, audioSourceHelper.VolumeScale, 1f, waterfallSoundVolume), SoundFade);
        // Done before the effect is shown, so that it does not appear where the eyes were last
        // time.
        SurroundEyes();
        effect.SetActive(true);
        foreach (var water in waterfallRenderers) water.Enabled = false;
        Rig.HMDCamera.SolidOverrideShader = insideWaterfallShader;
        RefreshRegistrations();
    }

    private void HeadExited(BodyPartItem head)
    {
        isHeadInside = false;
        emergeParticle.Transform.Position = Eyes.Position + (Eyes.Forward * BeforeTheFace);
        emergeParticle.Transform.Rotation = Eyes.Rotation;
        emergeParticle.Play();
        RefreshRegistrations();
        Start(LeaveUnlessBack());
    }

    /// <summary>
    /// Waits for the end of the frame before it changes the view: a head that leaves one zone and
    /// enters another within the frame sets isHeadInside again, and then neither view nor sound is
    /// touched.
    /// </summary>
    private IEnumerator LeaveUnlessBack()
    {
        yield return Wait.EndOfFrame;

        if (isHeadInside) yield break;

        ShowFromOutside();
        audioSourceHelper.FadeOutAndStop(SoundFade);
    }

    private void ShowFromOutside()
    {
        effect.SetActive(false);
        foreach (var water in waterfallRenderers) water.Enabled = true;
        if (Rig) Rig.HMDCamera.SolidOverrideShader = null;
    }

    // ---- while something is inside ----
    public void ManualUpdate()
    {
        if (isHeadInside) SurroundEyes();
        foreach (var zone in itemZones)
            foreach (var item in zone.CollectionList) SprayFrom(item.Transform.Position);
        if (isHeadInside) SprayFrom(Eyes.Position);
        foreach (var (hand, wet) in wetHands)
        {
            SprayFrom(hand.Transform.Position);
            // A hand at rest gives 4 and a speed of 1 gives 16; with the default of 300 the limit
            // is reached at about 24.7.
            wet.Drag.PulseRateMultiplier = MathF.Min(maxHapticIntensity, (SpeedOf(hand) * 12f) + 4f);
        }
    }

    /// <summary>
    /// Repeated at each update while the head is inside, for the effect has to follow the eyes.
    /// </summary>
    private void SurroundEyes()
    {
        effect.Transform.MatchPositionAndRotation(Eyes);
        Shader.Globals.SetColor(InsideColor, insideColor0.Linear);
        Shader.Globals.SetColor(InsideColor2, insideColor1.Linear);
        Shader.Globals.SetTexture(InsideDissolve, insideDissolveTexture);
    }

    private void SprayFrom(Vector3 place)
    {
        // One particle system serves every place: it is moved first and then emits there, so the
        // order matters.
        splashParticle.Transform.Position = place;
        splashParticle.Emit(FenPlatformManager.IsPerformanceLevelBelowStandard ? lowPerfSplashEmitCount : highPerfSplashEmitCount);
    }

    public void ManualFixedUpdate()
    {
        foreach (var zone in itemZones)
        {
            foreach (var item in zone.CollectionList)
            {
                // Only the horizontal part counts, so items are pushed out sideways, neither
                // lifted nor pressed down. One right above or below the zone's centre has no
                // direction to normalize and gets no push.
                var outward = (item.Transform.Position - zone.Transform.Position) with { y = 0f };
                if (item.Rigidbody.Alive is { } body && outward.Length > 1e-5f) body.AddForce(outward.Normalized * Push);
            }
        }
    }
}
