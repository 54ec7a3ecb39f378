/*
 * Turns touches and collisions into one kind of hit, which plays a sound, swings the shell and
 * tells the listeners. Body parts come in through Touched with a fixed strength, other contacts
 * through Struck with their speed. Both leave out parts that only pass, and both end in Hit, where
 * one shared time limit keeps a single blow from sounding twice.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A shell that sounds when it is touched or hit.</summary>
public class MusicGameShellNote : Component
{
    private const float HAPTICS_GRAB_PULSE_RATE_MICRO_SEC = 1800f, HAPTICS_GRAB_LENGTH_SECONDS = 0.03f;

    // Metres a second, seconds and degrees.
    private const float SoftestHit = 0.5f, SwingTime = 0.35f, Swing = 15f;

    [Authored] private WorldItem myWorldItem;
    [Authored] private CollisionEvents collisionEvents;
    [Authored] private ParticleSystem hitPFX;
    [Authored] private Transform transformToRotate;
    [Authored] private Curve rotationAnimationCurve = new();
    [Authored] private Collider topCollider;
    [Authored] private BodyPartItemCollectionZone hitDetectionZone;
    [Authored] private SoundClip soundWhenHit;
    [Authored] private float minimumTimeBetweenHits = 0.15f;

    private readonly HapticInfoObject hapticInfoObject = new(HAPTICS_GRAB_PULSE_RATE_MICRO_SEC, HAPTICS_GRAB_LENGTH_SECONDS);
    /// <summary>
    /// Starting at -1 lets a hit at time 0 through, since 0 is not below -1 + 0.15.
    /// </summary>
    private float hingeOffset, timeOfLastHit = -1f;

    /// <summary>With its collider, and how hard.</summary>
    public event Action<Collider, float> OnHit = delegate { };

    /// <summary>With its sound, and who plays it; none for a dumb shell.</summary>
    public event Action<MusicGameShellNote, SoundClip, AudioSourceHelper> OnShellHit = delegate { };

    /// <summary>
    /// Read once, before the first swing; read during one, it would take a tilted angle for the
    /// resting one.
    /// </summary>
    protected override void OnCreated() => hingeOffset = transformToRotate.LocalEulerAngles.x;

    protected override void OnEnabled()
    {
        hitDetectionZone.OnAnyPartEntered += Touched;
        collisionEvents.OnEnterCollision += Struck;
    }

    protected override void OnDisabled()
    {
        hitDetectionZone.OnAnyPartEntered -= Touched;
        collisionEvents.OnEnterCollision -= Struck;
    }

    private void Struck(CollisionEvents events, Contact contact)
    {
        float speed = contact.RelativeVelocity.Length;
        // A contact without a body, or whose body is no body part, still counts as a hit; without
        // a body there is just no item to name.
        if (speed > SoftestHit && !OnlyPasses(contact.Other.Body?.Get<BodyPartItem>()))
            Hit(speed, contact.Other.Body is { } body ? body.Get<WorldItem>() : null);
    }

    private bool OnlyPasses(BodyPartItem part) => part && part.OnlyPasses(topCollider.Body);

    private void Touched(BodyPartItem part)
    {
        if (OnlyPasses(part)) return;

        Hit(1f, part.WorldItem);
        if (part.HandController is { InteractionHandController: { } hand } && hand) hand.HapticsController.Play(hapticInfoObject);
    }

    private void Hit(float strength, WorldItem by)
    {
        // With the default limit, a hit at 10 seconds shuts out all others until 10.15, whichever
        // way they come in.
        if (Time.Now < timeOfLastHit + minimumTimeBetweenHits) return;

        timeOfLastHit = Time.Now;
        var source = soundWhenHit == null ? null : AudioManager.Instance.PlayLooping(soundWhenHit, Transform.Position);
        if (source != null) source.Loop = false;
        OnHit(topCollider, strength);
        OnShellHit(this, soundWhenHit, source);
        if (by != null) WorldEventsManager.Instance.EventOccurredItemAppliedToItem(by.Data, myWorldItem.Data, WorldEvents.ADDED_TO);
        // The last swing is stopped first, or two routines would set the same angle by turns.
        StopRoutines();
        Start(SwingAsync());
    }

    private IEnumerator SwingAsync()
    {
        hitPFX.Play();
        try
        {
            // The curve is scaled to degrees and added to the resting angle: 0.5 on the curve with
            // a rest of 10 gives 0.5 * 15 + 10 = 17.5. The y and z angles are set to 0.
            yield return Wait.Over(SwingTime, way =>
                transformToRotate.LocalEulerAngles = new Vector3((rotationAnimationCurve.Evaluate(way) * Swing) + hingeOffset, 0f, 0f));
        }
        finally
        {
            if (transformToRotate) transformToRotate.LocalEulerAngles = new Vector3(hingeOffset, 0f, 0f);
        }
    }
}
