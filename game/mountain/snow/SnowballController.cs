/*
 * Adds to a throwable item its flight, its merging, its trail and its bursting. A routine started
 * once, at the beginning, forbids eating while the ball flies; a grab, an attachment, an impact or
 * disabling ends it early. Two held balls that touch become one, and the saved count of merges
 * sets the scale and decides whether the burst is a blast. Grabbing and releasing blend the trail
 * between two lengths. On impact the trail is left behind, and a hit before the player's eyes
 * leaves a splat.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>What is particular to a snowball: nobody eats it in flight, it draws a trail, and it stays for a
/// moment on the face that it hits. Two become a larger one between two hands.</summary>
public class SnowballController : PropertyItem, IForThrowing
{
    private const float TimeToGetGoing = 0.15f, TrailOutlives = 3f, BlastSeconds = 3f;
    private const float SlowestFlight = 1f; // metres a second
    private const float BeforeTheEyes = 0.05f; // metres; even after a straight hit, the middle of a ball is no farther than 0.1

    // Set in the template.
    [Authored] private PhysicsItem physicsItem;
    [Authored] private AttachItem attachItem;
    [Authored] private EdibleItem edibleItem;
    [Authored] private BreakableItem breakableItem;

    /// <summary>The ball rests on a cone by this point.</summary>
    [Authored] private AttachPoint coneAttachPoint;

    /// <summary>Its syrup.</summary>
    [Authored] private ParticleCollectionZone particleCollection;
    [Authored] private Trail trailRenderer;
    [Authored] private float trailTransitionTime = 0.5f;

    /// <summary>Seconds of trail: in the hand, and thrown.</summary>
    [Authored] private FloatRange trailTimeRange = new(0.3f, 2f);

    /// <summary>Its scale by how many it has taken in. The last but one makes it a bomb.</summary>
    [Authored] private Curve combineSizeCurve = Curve.Line(0f, 1f, 1f, 1f);
    [Authored] private Curve scaleTweenCurve = Curve.Ease(0f, 0f, 1f, 1f);
    [Authored] private float scaleTime = 0.3f;
    [Authored] private SceneObject snowNukeParticle;
    [Authored] private WorldItemData playerHeadData;
    [Authored] private SceneObject faceSplatPrefab;

    /// <summary>
    /// The second is null when no first flight is being watched, and StopInitialFlight relies on
    /// that.
    /// </summary>
    private Routine changeTrailTimeRoutine, initialFlightCoroutine;
    /// <summary>
    /// Holds the loaded syrup from the setter until DeserializationCompleted puts it into the zone.
    /// </summary>
    private SerializedParticleQuantityInfo[] savedSyrup = [];
    private int maxNumberOfCombines;

    /// <summary>How many others are in it.</summary>
    [SaveAndLoad] private int timesCombined;

    public PhysicsItem PhysicsItem => physicsItem;
    public BreakableItem BreakableItem => breakableItem;
    public ParticleCollectionZone ParticleCollectionZone => particleCollection;

    /// <summary>
    /// The check for a rigidbody comes first, as the velocity can be read only where there is one.
    /// </summary>
    private bool IsFlying => physicsItem.HasRigidbody && physicsItem.PrimaryRigidbody.Velocity.Length > SlowestFlight;

    [SaveAndLoad]
    public SerializedParticleQuantityInfo[] Syrup
    {
        get => particleCollection.Describe();
        set => savedSyrup = value ?? [];
    }

    // ---- life ----
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // A ball that has taken in no other keeps the scale it came with.
        if (timesCombined > 0) Transform.LocalScale = Vector3.One * combineSizeCurve.Evaluate(timesCombined);
        // Must come before the colour is worked out, which is taken from what the zone then holds.
        particleCollection.Restore(savedSyrup);
        if (savedSyrup.Length > 0) Get<ColorRendererBasedOnFluid>().Show(particleCollection.CalculateCombinedFluidColor(forceRecalculation: false));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        float largest = 0f;
        foreach (var key in combineSizeCurve.Keys) largest = MathF.Max(largest, key.value);
        maxNumberOfCombines = (int)MathF.Round(largest);
        particleCollection.OnParticleIsCollecting += SyrupIsComing;
        PickupableItem.OnGrabbedWasNotSwappedBetweenHands += PickupableItem_OnGrabbedWasNotSwappedBetweenHands;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands += PickupableItem_OnReleasedWasNotSwappedBetweenHands;
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        coneAttachPoint.OnAttachedToParent += ConeAttachPoint_OnAttached;
        coneAttachPoint.OnDetachedFromParent += ConeAttachPoint_OnDetached;
        breakableItem.OnBreakAgainstWorldItem += BreakableItem_OnBreakAgainstWorldItem;
    }

    protected override void OnStarted() => initialFlightCoroutine = Start(CheckInitialFlightAsync());

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopInitialFlight(remainUnedible: false);
        particleCollection.OnParticleIsCollecting -= SyrupIsComing;
        PickupableItem.OnGrabbedWasNotSwappedBetweenHands -= PickupableItem_OnGrabbedWasNotSwappedBetweenHands;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands -= PickupableItem_OnReleasedWasNotSwappedBetweenHands;
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        coneAttachPoint.OnAttachedToParent -= ConeAttachPoint_OnAttached;
        coneAttachPoint.OnDetachedFromParent -= ConeAttachPoint_OnDetached;
        breakableItem.OnBreakAgainstWorldItem -= BreakableItem_OnBreakAgainstWorldItem;
    }

    private void SyrupIsComing(ParticleCollectionZone zone, WorldItemData fluid, float quantity) => StateChanged();

    // ---- in flight ----
    private IEnumerator CheckInitialFlightAsync()
    {
        // Remembered so that a ball which could not be eaten before its flight does not become
        // edible by landing.
        bool wasEdible = edibleItem.Enabled;
        // Gives whoever spawned the ball time to set it moving; one that is still slow after this
        // does not count as thrown.
        yield return Wait.Seconds(TimeToGetGoing);

        if (IsFlying)
        {
            edibleItem.Enabled = false;
            while (IsFlying) yield return null;
            yield return null;
        }
        // Reached whether it flew or not. The call also stops this routine itself, so it stands
        // last.
        StopInitialFlight(remainUnedible: !wasEdible);
    }

    private void StopInitialFlight(bool remainUnedible)
    {
        // The watch is over already, so a later grab or impact does not touch whether the ball can
        // be eaten.
        if (initialFlightCoroutine is null) return;

        Stop(initialFlightCoroutine);
        initialFlightCoroutine = null;
        if (!remainUnedible) edibleItem.Enabled = true;
    }

    // ---- two in one ----
    protected override void OnContactBegan(Contact contact)
    {
        if (contact.OtherBody is not { } body
            || !body.TryGet(out SnowballController other)
            || !PickupableItem.IsCurrInHand
            || !other.PickupableItem.IsCurrInHand)
        {
            return;
        }

        // The ball with more merges takes in the other. Between equals both may get the contact:
        // the first to handle it dooms the other, which then turns back here. With a limit of 5,
        // balls of 2 and 2 still merge and make 5, while 3 and 2 do not.
        if (SceneObject.IsDoomed
            || other.SceneObject.IsDoomed
            || timesCombined < other.timesCombined
            || timesCombined + other.timesCombined >= maxNumberOfCombines)
        {
            return;
        }

        // Two balls of 1 each make 2 here and 3 in ScaleRoutine, which adds the other ball itself.
        timesCombined += other.timesCombined; // and itself
        // The hand has to let go before the ball in it is destroyed.
        other.PickupableItem.LeaveHand();
        Destroy(other.SceneObject);
        Start(ScaleRoutine());
    }

    private IEnumerator ScaleRoutine()
    {
        timesCombined++;
        StateChanged();
        var (from, to) = (Transform.LocalScale, Vector3.One * combineSizeCurve.Evaluate(timesCombined));
        try
        {
            yield return Wait.Over(scaleTime, t => Transform.LocalScale = Vector3.Lerp(from, to, scaleTweenCurve.Evaluate(t)));
        }
        finally
        {
            // Sets the exact size at the end, even if the tween curve does not finish at 1 or the
            // blend breaks off with an exception.
            Transform.LocalScale = to;
        }
    }

    // ---- the trail ----
    private void PickupableItem_OnGrabbedWasNotSwappedBetweenHands(GrabbableItem item, InteractionHandController hand) => Calm();
    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment) => Calm();

    private void PickupableItem_OnReleasedWasNotSwappedBetweenHands(GrabbableItem item, InteractionHandController hand)
    {
        ChangeTrailTime(trailTimeRange.max);
    }

    private void Calm()
    {
        // A caught or attached ball flies no longer and may be eaten again.
        StopInitialFlight(remainUnedible: false);
        ChangeTrailTime(trailTimeRange.min);
    }

    private void ChangeTrailTime(float targetTime)
    {
        // Two blends at once would both write the length of the trail.
        Stop(changeTrailTimeRoutine);
        if (IsActive) changeTrailTimeRoutine = Start(ChangeTrailTimeRoutine(targetTime));
        else trailRenderer.Seconds = targetTime; // in the backpack, which is shut
    }

    private IEnumerator ChangeTrailTimeRoutine(float targetTime)
    {
        // Starts from the present length, so a blend that replaces another goes on without a jump.
        float start = trailRenderer.Seconds;
        yield return Wait.Over(trailTransitionTime, t => trailRenderer.Seconds = Maths.Lerp(start, targetTime, t));
    }

    private void ConeAttachPoint_OnAttached(AttachPoint point, Attachment attachment) => ShowTrail(false);
    private void ConeAttachPoint_OnDetached(AttachPoint point, Attachment attachment) => ShowTrail(true);

    private void ShowTrail(bool isShown)
    {
        // A blend still running would write its own length over the zero. After the cone is left
        // the length stays zero until a grab, an attachment or a release blends it up.
        Stop(changeTrailTimeRoutine);
        trailRenderer.Seconds = 0f;
        trailRenderer.Clear();
        trailRenderer.SceneObject.SetActive(isShown);
    }

    // ---- impact ----
    private void BreakableItem_OnBreakAgainstWorldItem(BreakableItem item, WorldItem hitItem)
    {
        // A ball that bursts in its first flight is not made edible again on the way out.
        StopInitialFlight(remainUnedible: true);
        // Taken off the ball, so that it can fade after the ball is gone. The 3 seconds outlast
        // the 2 that a thrown trail has by default.
        trailRenderer.Transform.SetParent(this.GetTransientSceneRoot());
        Destroy(trailRenderer.SceneObject, TrailOutlives);
        // With a limit of 5, balls with 4 or 5 merges go off as a blast, provided that a particle
        // is set.
        if (snowNukeParticle != null && timesCombined >= maxNumberOfCombines - 1)
            Destroy(SpawnUtils.SpawnFromTemplate(snowNukeParticle, Transform.Position), BlastSeconds);

        // A hat or glasses keep nothing off.
        bool isWorn = hitItem.GetPropertyItem<AttachItem>() is { ParentItem.WorldItem: { } wearer } && wearer.Data == playerHeadData;
        // Goes on only for the player's head or something attached to it.
        if (!isWorn && hitItem.Data != playerHeadData) return;

        var eyes = Rig.HMDCamera.Transform;
        // The dot product is the distance in front of the eyes along the view: 0.08 m ahead counts
        // as the face, while the back of the head gives a negative number.
        bool isInFace = Vector3.Dot(Transform.Position - eyes.Position, eyes.Forward) > BeforeTheEyes;
        // So a hit on the back of a hat hurts as well, but leaves no splat.
        if (isWorn || isInFace) Rig.Head.WorldItem.Report(WorldEvents.HURT); // a blow elsewhere on the head itself reports so
        if (!isInFace) return;

        // Placed with the eyes as its parent, so it goes along when the head turns.
        SpawnUtils.SpawnFromTemplate(faceSplatPrefab, Transform.Position, Transform.Rotation, eyes);
    }
}
