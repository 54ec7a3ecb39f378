/*
 * Lights a stick while it is in a hand and attached to nothing. Grab, release, attach and detach
 * events all lead to SetPower, which either takes the end state at once or fades towards it, and
 * both ways finish in EndFade. Contacts are kept in a list, and each frame the newest one renews a
 * short countdown, so that sparks, their sound and the tingling in the hand outlast the touch by a
 * moment. Init has to run before OnCreated for its material to count, since the colours are read
 * there once.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Lights up in a free hand, hums the more it is waved, and throws sparks where it scrapes.</summary>
public class GlowStickController : Component
{
    private static readonly PropertyName Emission = "_EmissionColor";

    /// <summary>It gleams a little even when it is off.</summary>
    private const float ExtraGlow = 2.5f;

    /// <summary>So many frames it sparks after the last touch.</summary>
    private const int FramesOfSparks = 2;

    // Seconds.
    [Authored] private float turnOnDuration = 0.1f, turnOffDuration = 0.1f;

    // From a hand at rest to the fastest that makes a difference, in metres a second.
    [Authored] private float minHumVolume = 0.3f, maxHumVolume = 1f, minHumPitch = 1f, maxHumPitch = 1.5f, minInHandSpeed, maxInHandSpeed = 3f;
    [Authored] private WorldItem worldItem;
    [Authored] private Renderer stickRenderer;
    [Authored] private Light glowLight;
    [Authored] private PickupableItem pickupableItem;
    [Authored] private AttachItem attachItem;
    [Authored] private SoundClip turnOnClip, turnOffClip;
    [Authored] private AudioSourceHelper humAudio;
    [Authored] private ParticleSystem sparksPfx;
    [Authored] private AudioSourceHelper sparksAudio;
    [Authored] private Collider stickCollider;

    /// <summary>Its emission is the colour of the glow.</summary>
    [Authored] private Material offMaterial;

    private readonly HapticInfoObject sparksHaptic = new(600f);

    /// <summary>What the stick touches, and where on the stick.</summary>
    private readonly List<(Collider Other, Vector3 Place)> touching = [];
    /// <summary>
    /// A copy of its own, so that changing the brightness leaves whatever else uses offMaterial
    /// alone. It is made in OnCreated and has to be destroyed with the stick.
    /// </summary>
    private Material onMaterial;
    private Color emissionColor;
    private float origGlowIntensity;
    private bool powerOn;
    private int numSparksFramesLeft;
    /// <summary>
    /// The hand that was given sparksHaptic, remembered so that it can be taken from the same hand
    /// after the stick has left it. Null while nothing sparks.
    /// </summary>
    private InteractionHandController tingling;
    private Routine fade;

    public void Init(WorldItemData data, Material off)
    {
        worldItem.ManualSetData(data);
        offMaterial = off;
    }

    // ---- life ----
    protected override void OnCreated()
    {
        if (offMaterial == null) offMaterial = stickRenderer.SharedMaterial;
        onMaterial = new Material(offMaterial);
        emissionColor = offMaterial.GetColor(Emission).WithAlpha(1f);
        // Dividing by the strongest channel keeps the hue but gives the light full strength: (0.2,
        // 0.4, 0.1) becomes (0.5, 1, 0.25). Alpha is set afterwards because the division scales it
        // too.
        var bright = (emissionColor * (1f / MathF.Max(emissionColor.r, MathF.Max(emissionColor.g, emissionColor.b)))).WithAlpha(1f);
        glowLight.Color = bright;
        origGlowIntensity = glowLight.Intensity;
        sparksPfx.Color = bright;
    }

    /// <summary>One that travels in a hand is there before it starts.</summary>
    protected override void OnStarted() => SetPower(IsFree, immediate: true);

    protected override void OnEnabled()
    {
        pickupableItem.OnGrabbed += Item_OnHoldChanged;
        pickupableItem.OnGrabbedUpdate += Item_OnGrabbedUpdate;
        pickupableItem.OnReleasedWasNotSwappedBetweenHands += Item_OnHoldChanged;
        attachItem.OnAttachedToParent += AttachItem_OnChanged;
        attachItem.OnDetachedFromParent += AttachItem_OnChanged;
    }

    protected override void OnDisabled()
    {
        pickupableItem.OnGrabbed -= Item_OnHoldChanged;
        pickupableItem.OnGrabbedUpdate -= Item_OnGrabbedUpdate;
        pickupableItem.OnReleasedWasNotSwappedBetweenHands -= Item_OnHoldChanged;
        attachItem.OnAttachedToParent -= AttachItem_OnChanged;
        attachItem.OnDetachedFromParent -= AttachItem_OnChanged;
        touching.Clear();
        StopSparks();
    }

    protected override void OnDestroyed() => Destroy(onMaterial);

    // ---- power ----
    private bool IsFree => pickupableItem.IsCurrInHand && !attachItem.HasParent;

    /// <summary>
    /// The nulls do no harm, as the handler reads neither argument and asks IsFree instead.
    /// </summary>
    private void AttachItem_OnChanged(AttachItem item, Attachment attachment) => Item_OnHoldChanged(null, null);

    private void Item_OnHoldChanged(GrabbableItem item, InteractionHandController hand)
    {
        if (!IsFree) StopSparks();
        SetPower(IsFree, immediate: false);
    }

    public void SetPower(bool isOn, bool immediate)
    {
        // Several events can report the same state, and a fade that is under way should not start
        // again for them. An immediate call always goes through: powerOn begins as false, yet a
        // stick that starts unlit must still be put into its off state.
        if (!immediate && isOn == powerOn) return;

        Stop(fade);
        powerOn = isOn;
        // Both directions need this and the light: a finished fade to off has put offMaterial back
        // and disabled the light, while a fade changes only onMaterial and the intensity.
        stickRenderer.SharedMaterial = onMaterial;
        glowLight.Enabled = true;
        if (immediate || !IsActive) EndFade();
        else fade = Start(Fade());
    }

    private IEnumerator Fade()
    {
        try
        {
            this.PlayHere(powerOn ? turnOnClip : turnOffClip, 1f, SharedRandom.Range(0.8f, 1.2f));
            yield return Wait.Over(powerOn ? turnOnDuration : turnOffDuration, way =>
            {
                // One curve serves both ways: where it gives 0.75, a stick going on has brightness
                // 0.75 and one going off 0.25.
                float bright = CommonCurves.Deceleration.Evaluate(way);
                SetBrightness(powerOn ? bright : 1f - bright);
            });
        }
        finally
        {
            EndFade();
        }
    }

    /// <summary>
    /// Sets the state that belongs to powerOn, with or without a fade before it. The hum therefore
    /// starts only when the stick is fully lit, and goes on until a fade to off is over.
    /// </summary>
    private void EndFade()
    {
        if (powerOn)
        {
            SetBrightness(1f);
            (humAudio.VolumeScale, humAudio.PitchScale) = (minHumVolume, minHumPitch);
            humAudio.Play();
            return;
        }
        humAudio.Stop();
        stickRenderer.SharedMaterial = offMaterial;
        glowLight.Enabled = false;
    }

    /// <summary>
    /// Takes 0 to 1. At 0.5 the light has half its intensity and the emission is multiplied by
    /// 2.25. At 0 the emission keeps its plain colour, so the change to offMaterial in EndFade
    /// doesn't show as a jump.
    /// </summary>
    public void SetBrightness(float brightness)
    {
        glowLight.Intensity = origGlowIntensity * brightness;
        onMaterial.SetColor(Emission, (emissionColor * (1f + (ExtraGlow * brightness))).WithAlpha(1f));
    }

    private void Item_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        // With the speeds as set here, 1.5 metres a second gives 0.5, hence volume 0.65 and pitch
        // 1.25. If the two speeds leave no range between them, the hum stays at its lowest.
        float waved = maxInHandSpeed > minInHandSpeed ? Maths.InverseLerp(minInHandSpeed, maxInHandSpeed, hand.GetCurrentObjectReleaseVelocity().Length) : 0f;
        humAudio.VolumeScale = Maths.Lerp(minHumVolume, maxHumVolume, waved);
        humAudio.PitchScale = Maths.Lerp(minHumPitch, maxHumPitch, waved);
    }

    // ---- sparks ----
    protected override void OnContactBegan(Contact contact)
    {
        if (contact.Own != stickCollider || contact.Points.IsEmpty || contact.OtherBody?.Get<BodyPartItem>() != null) return; // a hand is soft

        var place = contact.Points[0].Position;
        // Kept in the stick's own space, because the stick moves on while it touches. It is noted
        // even when the stick isn't free, so that sparks can begin as soon as it is.
        touching.Add((contact.Other, Transform.ToLocalPoint(place)));
        if (IsFree) Spark(place);
    }

    protected override void OnContactEnded(Contact contact)
    {
        if (contact.Own == stickCollider) touching.RemoveAll(t => t.Other == contact.Other);
    }

    /// <summary>
    /// Call it only while IsFree holds, as it uses the current hand without a check. It runs every
    /// frame during a touch, so effects that already play are left to run on, and the haptic moves
    /// along if the stick changes hands.
    /// </summary>
    private void Spark(Vector3 place)
    {
        numSparksFramesLeft = FramesOfSparks;
        sparksPfx.Transform.Position = place;
        if (!sparksPfx.IsPlaying) sparksPfx.Play();
        if (!sparksAudio.IsPlaying) sparksAudio.Play();
        var hand = pickupableItem.CurrInteractableHand;
        if (tingling && tingling != hand) tingling.HapticsController.RemoveHaptic(sparksHaptic);
        tingling = hand;
        if (!tingling.HapticsController.ContainsHaptic(sparksHaptic)) tingling.HapticsController.AddNewHaptic(sparksHaptic);
    }

    protected override void OnFrame()
    {
        // A collider that was destroyed or switched off is dropped here, without waiting for its
        // contact to end; otherwise the sparks would go on.
        touching.RemoveAll(static t => !t.Other || !t.Other.IsActive);
        // Without a touch the countdown goes from 2 to 1 in the first frame, and to 0 in the
        // second, which stops the sparks.
        if (touching.Count > 0 && IsFree) Spark(Transform.ToWorldPoint(touching[^1].Place));
        else if (numSparksFramesLeft > 0 && --numSparksFramesLeft == 0) StopSparks();
    }

    private void StopSparks()
    {
        numSparksFramesLeft = 0;
        sparksPfx.Stop();
        sparksAudio.Stop();
        if (tingling) tingling.HapticsController.RemoveHaptic(sparksHaptic); // by now it may have let go
        tingling = null;
        sparksPfx.Transform.LocalPosition = Vector3.Zero;
    }
}

/// <summary>Says what one colour of glow stick has of its own.</summary>
public class GlowStickPrefabIniter : ComponentTemplateIniter<GlowStickController>
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private Material offMaterial;

    /// <summary>
    /// If no material is set here, the copy gets null and OnCreated falls back on the one its
    /// renderer has.
    /// </summary>
    protected override void Init(GlowStickController copy) => copy.Init(worldItemData, offMaterial);
}
