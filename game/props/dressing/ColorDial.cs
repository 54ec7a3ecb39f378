using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A ring of colours that turns with the hand, runs on, and comes to rest on one of them.</summary>
public class ColorDial : Component, IAnswersClicks
{
    // Degrees in a 90th of a second.
    private const float FastestCoast = 12f;
    private const float Rate = 90f;

    [Authored] private GrabbableItem grabItem;

    /// <summary>The share of a round for each degree of the hand.</summary>
    [Authored] private float uvRotateSpeed = -0.01f;
    [Authored] private AvatarColorPaletteCollection paletteCollection;

    /// <summary>One colour; its copies stand around the ring's y axis, this far out.</summary>
    [Authored] private MeshRenderer bead;
    [Authored] private Transform ring;
    [Authored] private float radius = 0.09f;

    [Authored] private AudioSourceHelper[] dialAudioSources = [];
    [Authored] private SoundClip tick;

    // Metres from the dial at which a hand lets go.
    [Authored] private float releaseRadius = 0.3f, handTrackingReleaseRadius = 0.15f;
    [Authored] private float maxHapticIntensity = 50f;

    /// <summary>How much of its turn a bare hand passes on, by its distance as a share of the release radius.</summary>
    [Authored] private Curve handTrackingDistanceInfluence = new(new CurveKey(0f, 1f), new CurveKey(0.25f, 1f), new CurveKey(0.6f, 0f));

    private readonly List<MeshRenderer> beads = [];
    private HapticInfoObject hapticObject;
    private Quaternion? prevHandRotation;
    private float normalizedAxis, rotateAmount, lastSoundPlayedTime;
    private int currentSnapIndex, audioSourcePlayed;
    private bool sleeping = true, isClicked;

    /// <summary>Another colour is at the mark.</summary>
    public event Action<int> OnNextSnap = delegate { };

    private int Count => paletteCollection.Datas.Length;
    private int Nearest => (int)MathF.Round(normalizedAxis * Count) % Count;

    // ---- set-up ----
    /// <summary>Offers these colours, with one of them at the mark.</summary>
    public void Show(AvatarColorPaletteCollection collection, int index)
    {
        paletteCollection = collection;
        (currentSnapIndex, normalizedAxis, rotateAmount) = (index, (float)index / Count, 0f);
        SetupDial();
    }

    private void SetupDial()
    {
        while (beads.Count < Count) beads.Add(SpawnUtils.SpawnFromTemplate(bead, parent: ring));
        for (int i = 0; i < beads.Count; i++)
        {
            beads[i].SceneObject.SetActive(i < Count);
            if (i >= Count) continue;

            var turn = Quaternion.Euler(0f, 360f * i / Count, 0f);
            beads[i].Transform.SetLocalPose(turn * (Vector3.Forward * radius), turn);
            beads[i].Transform.LocalScale = Vector3.One; // the dial may be small yet, on its way out of a machine
            beads[i].Tint = paletteCollection.Datas[i].DisplayColor;
        }
        Turn();
    }

    protected override void OnCreated()
    {
        hapticObject = new(maxHapticIntensity, 0.02f);
        hapticObject.DeactiveHaptic();
    }

    protected override void OnEnabled()
    {
        grabItem.OnGrabbed += OnGrab;
        grabItem.OnReleased += OnRelease;
    }

    protected override void OnDisabled()
    {
        grabItem.OnGrabbed -= OnGrab;
        grabItem.OnReleased -= OnRelease;
    }

    private void OnGrab(GrabbableItem item, InteractionHandController hand) => (sleeping, prevHandRotation) = (false, null);

    private void OnRelease(GrabbableItem item, InteractionHandController hand)
    {
        hand.HapticsController.RemoveHaptic(hapticObject);
        if (isClicked) (isClicked, rotateAmount) = (false, 0f);
    }

    /// <summary>To the next colour. There it stays, though so quick a hand would set it going.</summary>
    float IAnswersClicks.Answer(LimitedIndirectGrabbableController clicked)
    {
        isClicked = true;
        float next = (MathF.Round(normalizedAxis * Count) + 1f) / Count;
        return clicked.CurrentAxisValue + ((next - normalizedAxis) / uvRotateSpeed);
    }

    // ---- turning ----
    protected override void OnFrame()
    {
        if (sleeping || Time.Delta == 0f) return;

        if (Nearest != currentSnapIndex) Snap();
        if (grabItem.IsCurrInHand) FollowHand(grabItem.CurrInteractableHand);
        else Coast();
        Turn();
    }

    private void FollowHand(InteractionHandController hand)
    {
        var grip = hand.GetGrabPointTransform();
        bool isTracked = Rig.IsUsingHandTracking;
        float distance = Vector3.Distance(grip.Position, grabItem.Transform.Position);
        if (distance > (isTracked ? handTrackingReleaseRadius : releaseRadius))
        {
            hand.TryRelease(applyReleaseForces: true, forced: true);
            return;
        }
        float turn = TurnOf(grip.Rotation);
        if (isTracked) turn *= handTrackingDistanceInfluence.Evaluate(distance / releaseRadius);
        prevHandRotation = grip.Rotation;
        normalizedAxis = Maths.Repeat(normalizedAxis + (turn * uvRotateSpeed), 1f);
        float pace = turn * Time.UsualStep / Time.Delta;
        rotateAmount = MathF.Abs(pace) > MathF.Abs(rotateAmount)
            ? pace
            : Math.Clamp(Maths.MoveTowards(rotateAmount, pace, 60f * Time.Delta), -FastestCoast, FastestCoast);
    }

    /// <summary>Degrees about the dial's axis since the last frame.</summary>
    private float TurnOf(Quaternion hand)
    {
        if (prevHandRotation is not { } before) return 0f;

        var moved = hand * before.Inverse * Transform.Forward;
        return Vector3.SignedAngle(Transform.Forward, moved, Transform.Up);
    }

    private void Coast()
    {
        rotateAmount = Math.Clamp(Maths.MoveTowards(rotateAmount, 0f, 13f * Time.Delta), -FastestCoast, FastestCoast);
        normalizedAxis = Maths.Repeat(normalizedAxis + (uvRotateSpeed * rotateAmount * Time.Delta * Rate), 1f);
        float target = MathF.Round(normalizedAxis * Count) / Count;
        normalizedAxis = Maths.SmoothStep(normalizedAxis, target, Maths.Clamp01(Time.Delta * 15f));
        if (rotateAmount != 0f || MathF.Abs(normalizedAxis - target) > 0.0001f) return;

        normalizedAxis = target;
        sleeping = Nearest == currentSnapIndex;
    }

    private void Turn() => ring.LocalRotation = Quaternion.Euler(0f, -360f * normalizedAxis, 0f);

    private void Snap()
    {
        currentSnapIndex = Nearest;
        Tick();
        if (grabItem.IsCurrInHand) grabItem.CurrInteractableHand.HapticsController.Play(hapticObject);
        OnNextSnap(currentSnapIndex);
    }

    /// <summary>The sources take turns, and a fast hand leaves some ticks out.</summary>
    private void Tick()
    {
        if (Time.Now - lastSoundPlayedTime <= tick.Length / (dialAudioSources.Length + 1)) return;

        lastSoundPlayedTime = Time.Now;
        audioSourcePlayed = (audioSourcePlayed + 1) % dialAudioSources.Length;
        dialAudioSources[audioSourcePlayed].Play(tick);
    }
}
