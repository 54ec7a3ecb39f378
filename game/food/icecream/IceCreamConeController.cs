/*
 * Keeps a stack of scoops on an attach point and handles what can happen to them: they are added,
 * licked away, or dropped when the cone tilts. Attach and detach events hook each scoop up and
 * unhook it again, and maintain the contents, the snowballs list and whether the cone itself can
 * be bitten. Lick events fill lickingMouths, which OnFrame reads to eat the top scoop at a limited
 * pace. OnFrame also starts or stops the one falling routine, whose handle tells whether it is
 * under way. The queries in the other half of the class rely on this state.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A cone with scoops on top of one another. Licked from above, bitten when it is bare; tipped over, it loses them.</summary>
public partial class IceCreamConeController : PropertyItem
{
    /// <summary>
    /// Seconds between the moment scoops may fall and the first look at the tilt, so a cone just
    /// let go keeps them at least that long.
    /// </summary>
    private const float TimeBeforeFalling = 1f;

    [Authored] private AttachPoint attachPoint;
    [Authored] private EdibleItem edibleItem;
    [Authored] private ContentsItem contentsItem;
    [Authored] private bool allowBitingBaseWhileScoopsAttached;

    /// <summary>Seconds between two scoops that are licked away.</summary>
    [Authored] private float eatCooldownTime = 0.25f;
    [Authored] private bool scoopsFall = true, allowScoopsToFallWhileConeHasParent;

    /// <summary>Degrees, and the seconds between two scoops for each end.</summary>
    [Authored] private FloatRange scoopFallAngleRange = new(70f, 110f);
    [Authored] private float slowestFall = 0.3f, fastestFall = 0.17f;

    /// <summary>
    /// Mouths now licking some scoop, the latest at the end. OnFrame serves only that last one.
    /// </summary>
    private readonly List<MouthController> lickingMouths = [];

    /// <summary>The scoops in the order in which they came.</summary>
    private readonly List<SnowballController> snowballs = [];
    private AttachItem attachItem;
    /// <summary>
    /// Set only while DropScoops is under way; UpdateShouldScoopsBeFalling compares it with what
    /// should be the case.
    /// </summary>
    private Routine waitForScoopFallRoutine;
    private float lastEatTime;

    public AttachPoint AttachPoint => attachPoint;

    /// <summary>
    /// Callers check HasChildren first, or run just after a scoop was attached, as they go on to
    /// read its WorldItem.
    /// </summary>
    private AttachItem Top => attachPoint.LastAttachedItem;

    /// <summary>None on a bare cone.</summary>
    public IceCreamScoopController GetTopScoop() => attachPoint.HasChildren ? Top.WorldItem.GetPropertyItem<IceCreamScoopController>() : null;

    // ---- life ----
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GlobalPropertyItemStateListener.Instance?.RegisterItem(this);
        attachItem = Get<AttachItem>();
        attachPoint.OnChildAttached += ScoopAttached;
        attachPoint.OnChildDetached += ScoopDetached;
        edibleItem.OnBiteTaken += EdibleItem_OnBiteTaken;
        edibleItem.OnFullyConsumed += EdibleItem_OnFullyConsumed;
        // Start afresh: a handle left from before would pass for a running fall, and no new one
        // would start.
        waitForScoopFallRoutine = null;
        lickingMouths.Clear();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GlobalPropertyItemStateListener.Instance?.DeregisterItem(this);
        attachPoint.OnChildAttached -= ScoopAttached;
        attachPoint.OnChildDetached -= ScoopDetached;
        edibleItem.OnBiteTaken -= EdibleItem_OnBiteTaken;
        edibleItem.OnFullyConsumed -= EdibleItem_OnFullyConsumed;
    }

    protected override void OnFrame()
    {
        // Falling is settled before licking, and both look at the attach point anew in each frame.
        UpdateShouldScoopsBeFalling();
        if (lickingMouths.Count > 0 && Time.Now > lastEatTime + eatCooldownTime) Lick(lickingMouths[^1]);
    }

    // ---- scoops ----
    private void ScoopAttached(AttachPoint point, Attachment attachment)
    {
        // The newcomer is the last one attached, so it is Top by now. Every handler added below
        // has its counterpart in ScoopDetached, and the two must be changed together.
        var scoop = Top.WorldItem;
        contentsItem.AddChild(scoop);
        if (scoop.GetPropertyItem<LickableItem>() is { } lickable)
        {
            lickable.OnStartLick += LickableItem_OnStartLick;
            lickable.OnEndLick += LickableItem_OnEndLick;
        }
        if (scoop.GetPropertyItem<IceCreamScoopController>() is { } iceCream) iceCream.OnSauceAdded += IceCreamScoop_OnSauceAdded;
        if (scoop.GetPropertyItem<SnowballController>() is { } snowball)
        {
            snowballs.Add(snowball);
            snowball.ParticleCollectionZone.OnParticleTypeAdded += Snowball_OnParticleAdded;
        }
        // With the edible part off, the cone can't be bitten until ScoopDetached sees the last
        // scoop go.
        if (!allowBitingBaseWhileScoopsAttached) edibleItem.Enabled = false;
        StateChanged();
    }

    private void ScoopDetached(AttachPoint point, Attachment attachment)
    {
        // Taken from the attachment and not from Top, because the scoop that left need not have
        // been the top one, and Top may already be another.
        var scoop = attachment.ChildPoint.AttachItem.WorldItem;
        contentsItem.RemoveChild(scoop);
        if (scoop.GetPropertyItem<LickableItem>() is { } lickable)
        {
            lickable.OnStartLick -= LickableItem_OnStartLick;
            lickable.OnEndLick -= LickableItem_OnEndLick;
            // The end of this lick will no longer be heard, since the handler was just removed.
            // Without this the mouth would stay in the list and go on licking.
            if (lickable.LickingMouth is { } mouth) lickingMouths.Remove(mouth);
        }
        if (scoop.GetPropertyItem<IceCreamScoopController>() is { } iceCream) iceCream.OnSauceAdded -= IceCreamScoop_OnSauceAdded;
        if (scoop.GetPropertyItem<SnowballController>() is { } snowball)
        {
            snowballs.Remove(snowball);
            snowball.ParticleCollectionZone.OnParticleTypeAdded -= Snowball_OnParticleAdded;
        }
        // Only the last scoop to leave frees the cone for biting; with two on it, the first
        // detachment changes nothing.
        if (!attachPoint.HasChildren) edibleItem.Enabled = true;
        StateChanged();
    }

    private void IceCreamScoop_OnSauceAdded(WorldItemData sauce) => contentsItem.AddContent(sauce);
    private void Snowball_OnParticleAdded(ParticleCollectionZone zone, WorldItemData syrup) => contentsItem.AddContent(syrup);

    // ---- eating ----
    private void LickableItem_OnStartLick(LickableItem scoop, MouthController mouth) => lickingMouths.Add(mouth);
    private void LickableItem_OnEndLick(LickableItem scoop, MouthController mouth) => lickingMouths.Remove(mouth);

    /// <summary>Who licks the top one eats all of it.</summary>
    private void Lick(MouthController mouth)
    {
        // Nothing is eaten unless a scoop is there, the top one is being licked, and it is also
        // what lies nearest to this mouth. A mouth at a lower scoop therefore eats nothing, and
        // lastEatTime stays as it was.
        if (!attachPoint.HasChildren
            || Top.WorldItem.GetPropertyItem<LickableItem>() is not { IsBeingLicked: true }
            || GetAttemptedBiteItem(mouth) != Top)
        {
            return;
        }

        var scoop = Top.WorldItem.GetPropertyItem<EdibleItem>();
        // Cut down to a single bite, so that the forced bite below takes the whole scoop, however
        // many bites it had.
        scoop.SetNumberOfBitesAndProgression(1, []);
        mouth.ResetCurrentMouthSoundType();
        mouth.ForceTakeBiteOfEdibleItem(scoop);
        // Starts the cooldown: at 0.25 seconds, a mouth that keeps licking takes at most four
        // scoops a second.
        lastEatTime = Time.Now;
        StateChanged();
    }

    /// <summary>What is nearest to the lips: the cone or one of its scoops.</summary>
    private AttachItem GetAttemptedBiteItem(MouthController mouth)
    {
        // The cone is the first candidate. As the test below is <=, a scoop just as near wins over
        // it, and of two equally near scoops the later in the list wins.
        var (nearest, least) = (attachItem, DistanceTo(attachItem, mouth.Position));
        foreach (var point in attachPoint.AttachedPoints)
        {
            float distance = DistanceTo(point.AttachItem, mouth.Position);
            if (distance <= least) (nearest, least) = (point.AttachItem, distance);
        }
        return nearest;
    }

    private static float DistanceTo(AttachItem item, Vector3 place)
    {
        // Triggers and disabled colliders don't count. An item with no other collider stays
        // infinitely far away, and so loses to anything that can be measured.
        float least = float.PositiveInfinity;
        foreach (var collider in item.SceneObject.All<Collider>())
            if (collider is { IsTrigger: false, Enabled: true }) least = MathF.Min(least, Vector3.Distance(collider.ClosestPoint(place), place));
        return least;
    }

    /// <summary>A bitten cone holds no more ice cream.</summary>
    private void EdibleItem_OnBiteTaken(EdibleItem cone, MouthController mouth)
    {
        // Does nothing while scoops are on, which can happen when biting the base is allowed with
        // them.
        if (!attachPoint.HasChildren) attachPoint.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Scoops still on the cone when its last bite is taken come off, and don't vanish with it.
    /// </summary>
    private void EdibleItem_OnFullyConsumed(EdibleItem cone, MouthController mouth) => attachPoint.ForceDetachChildren(playEffects: false);

    // ---- falling ----
    private float Tilt => Vector3.Angle(Vector3.Up, Transform.Up);

    public void UpdateShouldScoopsBeFalling()
    {
        bool isBeingTaken = attachItem.PickupableItem is { Enabled: false }; // a host turns it on the way to his hand
        // A cone held by a parent keeps its scoops unless allowScoopsToFallWhileConeHasParent is
        // set. Tilt plays no part here; the routine watches it.
        bool shouldFall = scoopsFall && attachPoint.HasChildren && !isBeingTaken && (allowScoopsToFallWhileConeHasParent || !attachItem.HasParent);
        // Reads as shouldFall == (routine is not null). When the two agree there is nothing to do,
        // so calling this in each frame neither restarts the wait nor starts a second routine.
        if (shouldFall == waitForScoopFallRoutine is not null) return;

        Stop(waitForScoopFallRoutine);
        waitForScoopFallRoutine = shouldFall ? Start(DropScoops()) : null;
    }

    private IEnumerator DropScoops()
    {
        yield return Wait.Seconds(TimeBeforeFalling);

        while (attachPoint.HasChildren)
        {
            // The tilt is read anew in each round, so a cone set upright in time keeps the scoops
            // it has left, while the routine goes on watching.
            if (Tilt > scoopFallAngleRange.min)
            {
                Top.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
                // The further it tips, the faster they go. With the defaults, 90 degrees is
                // halfway from 70 to 110, so the wait is halfway from 0.3 to 0.17, or 0.235
                // seconds. Beyond 110 it stays at 0.17.
                yield return Wait.Seconds(Maths.Lerp(slowestFall, fastestFall, Maths.Clamp01(Maths.InverseLerp(scoopFallAngleRange.min, scoopFallAngleRange.max, Tilt))));
            }
            yield return null;
        }
        // Without this the next scoop put on would find a handle still set, and no new fall would
        // begin.
        waitForScoopFallRoutine = null;
    }
}

public class IceCreamConeControllerCollectionZone : GenericPropertyItemCollectionZone<IceCreamConeController>;
