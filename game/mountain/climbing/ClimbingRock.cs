/*
 * Turns the grip on a rock into events, and limits how long it can be held. A grab raises
 * OnGrabbed; the time to hold starts only when GrabFeedback reports success, while a failure
 * breaks the rock off. Each update while held reports how far the hand moved down, then warns or
 * forces a release. In a break-off the grabbable part falls and is grown again in its place. Load
 * resets all this for new data, but keeps the limit, which is infinite until SetMaxHoldTime is
 * called.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>What a rock looks like in one colour.</summary>
public class ClimbingRockColor
{
    [Authored] private Mesh[] meshesPerShape = [];

    public Mesh[] MeshesPerShape => meshesPerShape;
}

/// <summary>A hold on the climbing wall. It says how far the hand on it moves down, and lets nobody hang about for long.</summary>
public class ClimbingRock : Component
{
    private const float WarnsAfter = 0.5f, MostShake = 0.025f, MostTrembling = 500f, Trembling = 0.05f; // share of the time to hold, metres, pulse rate, seconds
    private const float FallsFor = 0.7f, GrowsFor = 0.3f; // shares of the time that it is gone
    private const float BreaksOffFor = 1f, Smallest = 0.01f;

    private static readonly Vector3 FallSpeed = new(0f, -2f, 0f);

    public delegate void RockHandler(ClimbingRock rock, GrabbableItem grabbable, InteractionHandController hand);
    public delegate void RockHeldHandler(ClimbingRock rock, GrabbableItem grabbable, InteractionHandController hand, float distance);

    // Set in the template.
    [Authored] private GrabbableItem grabbable;
    [Authored] private MeshRenderer shape;
    [Authored] private ClimbingRockColor[] colors = [];
    [Authored] private ParticleSystem sparks;
    [Authored] private MeshRenderer feedbackRing;

    /// <summary>Over seconds, how much of its colour the ring shows.</summary>
    [Authored] private Curve feedbackRingPulse;

    /// <summary>Who takes the rock again sooner gets no more time.</summary>
    [Authored] private float releaseTimerResetTime = 1f;
    [Authored] private SoundClip ForceReleaseClip;
    [Authored] private OneShotEffect Poof;

    private Color feedbackRingStartColor;
    private Routine feedbackRingRoutine, fallOffRoutine;
    private int grabFrameTime;
    private float lastHandPosition, maxHoldTime = float.PositiveInfinity;
    /// <summary>
    /// The infinities mean that no time is running. The time held is then minus infinity and can't
    /// reach the limit, and the last release is infinitely long ago, so the next successful grab
    /// starts afresh.
    /// </summary>
    private float lastGrabTime = float.PositiveInfinity, lastReleaseTime = float.NegativeInfinity;

    public event RockHandler OnGrabbed;
    public event RockHandler OnReleased;

    /// <summary>Metres that the hand has moved down since the last frame.</summary>
    public event RockHeldHandler OnGrabbedUpdate;

    public ClimbingRockData Data { get; private set; }
    public int RandomColor => SharedRandom.Range(0, colors.Length);
    /// <summary>
    /// Counts the shapes of the first colour only, so the other colours need at least as many
    /// meshes: Load uses the index with whichever colour the data names.
    /// </summary>
    public int RandomShape => SharedRandom.Range(0, colors[0].MeshesPerShape.Length);

    protected override void OnCreated()
    {
        grabbable.OnGrabbed += Grabbable_OnGrabbed;
        grabbable.OnGrabbedUpdate += Grabbable_OnGrabbedUpdate;
        grabbable.OnReleased += Grabbable_OnReleased;
        feedbackRingStartColor = feedbackRing.Tint;
    }

    public void SetMaxHoldTime(float seconds) => maxHoldTime = seconds;

    // ---- held ----

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        (grabFrameTime, lastHandPosition) = (Time.FrameCount, HeightOf(hand));
        OnGrabbed?.Invoke(this, item, hand);
    }

    private void Grabbable_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        float height = HeightOf(hand);
        // The frame of the grab reports nothing, as there is no earlier one to measure from. After
        // that, a hand going from 1.50 to 1.47 metres reports 0.03, and one going up a negative
        // distance.
        if (Time.FrameCount != grabFrameTime) OnGrabbedUpdate?.Invoke(this, item, hand, lastHandPosition - height);
        lastHandPosition = height;

        // Comes to 2 * held / maxHoldTime - 1, kept between 0 and 1. With 4 seconds to hold, it is
        // 0 until 2 seconds, 0.5 at 3 and 1 at 4.
        float held = Time.Now - lastGrabTime, warned = Maths.Clamp01((held / maxHoldTime / (1f - WarnsAfter)) - (WarnsAfter / (1f - WarnsAfter)));
        if (held >= maxHoldTime) ForceRelease(hand);
        else if (warned > 0f) Warn(hand, warned);
    }

    private void Grabbable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        lastReleaseTime = Time.Now;
        OnReleased?.Invoke(this, item, hand);
        // During a fall the part hangs under the scene root, where a local zero would move it to
        // the origin of that root.
        if (fallOffRoutine is not { IsRunning: true }) grabbable.Transform.LocalPosition = Vector3.Zero;
        // Blends the start colour with itself, which wipes off the red of a warning. A pulse that
        // is still running may finish.
        if (feedbackRingRoutine is not { IsRunning: true }) Pulse(feedbackRingStartColor);
    }

    /// <summary>Where the player has it: the hand that one sees is bound to the rock.</summary>
    private static float HeightOf(InteractionHandController hand) => hand.HandController.TrackedTransform.Position.y;

    private void Warn(InteractionHandController hand, float amount)
    {
        feedbackRing.Tint = Color.Lerp(feedbackRingStartColor, Color.Red, amount);
        hand.HapticsController.BeginBasicHaptic(amount * MostTrembling, Trembling);
        // The square root spreads the points evenly over a disc; without it they would crowd in
        // the middle. Its radius is 0.025 metres at the full amount and 0.0125 at half.
        float angle = SharedRandom.Range(0f, MathF.Tau), aside = MathF.Sqrt(SharedRandom.Value) * amount * MostShake;
        grabbable.Transform.LocalPosition = new Vector3(MathF.Cos(angle) * aside, MathF.Sin(angle) * aside, 0f);
    }

    private void ForceRelease(InteractionHandController hand)
    {
        grabbable.Transform.LocalPosition = Vector3.Zero;
        hand.TryRelease(applyReleaseForces: true, forced: true);
        // Has to come after TryRelease, since a release sets lastReleaseTime. With that left in
        // place, a grab within releaseTimerResetTime would not start the time again.
        BreakOff();
        (lastGrabTime, lastReleaseTime) = (float.PositiveInfinity, float.NegativeInfinity);
    }

    // ---- what the wall makes of it ----

    public void GrabFeedback(bool success)
    {
        Stop(feedbackRingRoutine);
        if (!success)
        {
            BreakOff();
            return;
        }
        // Quickly letting go and grabbing again gains nothing: taken at 10 seconds, let go at 12
        // and taken again at 12.5, the rock counts as held for 2.5 seconds.
        if (Time.Now - lastReleaseTime > releaseTimerResetTime) lastGrabTime = Time.Now;
        Pulse(Color.Green);
    }

    /// <summary>Whoever holds it loses it.</summary>
    public void DisableRock(float seconds) => Start(Disable(seconds));

    private IEnumerator Disable(float seconds)
    {
        grabbable.Enabled = false;
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            // A falling rock has to stay out of reach; ReleaseArt enables it when it is done.
            if (fallOffRoutine is not { IsRunning: true }) grabbable.Enabled = true;
        }
    }

    private void Pulse(Color color)
    {
        Stop(feedbackRingRoutine);
        feedbackRingRoutine = SceneObject.ActiveInHierarchy ? Start(FeedbackRingPulse(color)) : null;
    }

    private IEnumerator FeedbackRingPulse(Color color)
    {
        // The last key gives the duration, and its value the colour that remains: the ring ends at
        // its start colour only if that value is 0.
        float duration = feedbackRingPulse[^1].time;
        yield return Wait.Over(duration, way =>
            feedbackRing.Tint = Color.Lerp(feedbackRingStartColor, color, Maths.Clamp01(feedbackRingPulse.Evaluate(way * duration))));
    }

    private void BreakOff()
    {
        // Two falls would move the same part, so an earlier one ends first.
        tryResetGrabber();
        fallOffRoutine = Start(ReleaseArt(BreaksOffFor));
    }

    /// <summary>It falls off, and a new one grows.</summary>
    private IEnumerator ReleaseArt(float duration)
    {
        var art = grabbable.Transform;
        try
        {
            this.PlayHere(ForceReleaseClip);
            Pulse(Color.Red);
            sparks.Play();
            var speed = Transform.Parent.Rotation * new Vector3(SharedRandom.Range(-0.1f, 0.1f), -0.8f, SharedRandom.Range(-0.3f, 0f)); // away from the wall
            grabbable.Enabled = false;
            art.SetParent(this.GetTransientSceneRoot()); // the wall goes on without it
            for (float t = 0f; t < FallsFor * duration; t += Time.Delta)
            {
                // Here t is in seconds and the fall lasts 0.7 of them, so the speed gets 70% of
                // the way to FallSpeed: on an upright wall it goes from 0.8 towards 1.64 metres a
                // second downwards.
                art.Position += Vector3.Lerp(speed, FallSpeed, Maths.Clamp01(t)) * Time.Delta;
                yield return null;
            }
            OneShotEffectManager.Instance.PlayEffect(Poof, art.Position, Transform.Rotation);
            // Only now, as the effect above needs the place where the part ended its fall.
            PutBack(Smallest);
            var ringColor = feedbackRing.Tint;
            yield return Wait.Over(GrowsFor * duration, way =>
            {
                float grown = Maths.SmoothStep(0f, 1f, way);
                feedbackRing.Tint = Color.Lerp(ringColor, feedbackRingStartColor, grown);
                art.LocalScale = Vector3.One * Maths.Lerp(Smallest, 1f, grown);
            });
        }
        finally
        {
            if (grabbable && this) // not when the place is taken down
            {
                // Also reached when a fall is cut short, so that the part doesn't stay small, away
                // from its rock or out of reach.
                PutBack(1f);
                grabbable.Enabled = true;
            }
        }
    }

    private void PutBack(float size)
    {
        var art = grabbable.Transform;
        if (art.Parent != Transform) art.SetParent(Transform);
        art.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        art.LocalScale = Vector3.One * size;
    }

    /// <summary>Ends a fall, if there is one.</summary>
    public void tryResetGrabber()
    {
        Stop(fallOffRoutine);
        fallOffRoutine = null;
    }

    /// <summary>Becomes the rock of another height.</summary>
    public void Load(ClimbingRockData rockData)
    {
        // The fall and the pulse end before anything is set, as they would go on writing to the
        // position, size and tint given below.
        tryResetGrabber();
        Stop(feedbackRingRoutine);
        Data = rockData;
        SceneObject.SetActive(rockData.Enabled);
        // A disabled rock has its new Data already, but keeps its old looks and times until it is
        // loaded with an enabled one.
        if (!rockData.Enabled) return;

        grabbable.Enabled = true;
        PutBack(1f);
        Transform.LocalRotation = Quaternion.Euler(0f, 0f, rockData.Rotation);
        shape.Mesh = colors[rockData.ColorIndex].MeshesPerShape[rockData.ShapeIndex];
        feedbackRing.Tint = feedbackRingStartColor;
        (lastGrabTime, lastReleaseTime) = (float.PositiveInfinity, float.NegativeInfinity);
    }
}
