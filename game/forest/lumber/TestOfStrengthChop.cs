/*
 * Measures how hard a log is chopped, moves a weight up a track to match, and puts a prize in the
 * log's place. A chop reaches Log_OnChopped, which starts ChopAsync; that picks woodenItemIndex,
 * sends the weight up and down, and then breaks the log. Log_OnBreak reads the index and attaches
 * the prize to the same point. Watch takes whatever is attached there, and for a prize starts
 * HandOut, which makes it hop off if nobody has taken it. Once the zone is empty, the point is
 * refilled.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>One chop sends a weight up a track, the higher the faster the hand was. The log becomes the prize of that height.</summary>
public class TestOfStrengthChop : Component
{
    private const float SecondsUp = 0.1f, SecondsDown = 0.25f, SecondsToTake = 4f;
    private const float HopAside = 0.9f, HopUp = 2f; // metres a second

    /// <summary>Holds the log, and then the prize.</summary>
    [Authored] private AttachPoint logAttach;
    [Authored] private Transform trackTopPosition, trackBottomPosition, movingWeight;

    /// <summary>Metres a second of the hand, for the bottom and for the top.</summary>
    [Authored] private float minForce = 0.6f, maxForce = 5f;

    /// <summary>Seconds that the weight takes after the weakest chop.</summary>
    [Authored] private float weightDownTime = 0.8f;

    /// <summary>The lowest first.</summary>
    [Authored] private SceneObject[] woodenItems = [];
    [Authored] private BaseCollectionZone baseCollectionZone;
    [Authored] private SoundClip woodBreakingClip;

    /// <summary>Copied for the height of each prize.</summary>
    [Authored] private SceneObject indicatorBase;

    private ChoppableItem logToChop;
    private BreakableItem logBreakableItem;
    private Routine choppingCoroutine, handingOut;
    private int woodenItemIndex;
    /// <summary>
    /// Without this, each enable would add another set of marks.
    /// </summary>
    private bool areMarksSet;

    protected override void OnEnabled()
    {
        logAttach.OnChildAttached += Block_OnChildAttached;
        logAttach.OnChildDetached += Block_OnChildDetached;
        baseCollectionZone.OnItemExitTrigger += Zone_OnItemExited;
        if (!areMarksSet) SetMarks();
        if (logAttach.FirstAttachedItem is { } log) Watch(log);
    }

    protected override void OnDisabled()
    {
        logAttach.OnChildAttached -= Block_OnChildAttached;
        logAttach.OnChildDetached -= Block_OnChildDetached;
        baseCollectionZone.OnItemExitTrigger -= Zone_OnItemExited;
        ForgetLog();
    }

    private void SetMarks()
    {
        areMarksSet = true;
        for (int i = 0; i < woodenItems.Length; i++)
        {
            var mark = SpawnUtils.SpawnFromTemplate(indicatorBase, indicatorBase.Transform.Position, indicatorBase.Transform.Rotation, Transform, spawnDeactivated: true);
            // Five prizes stand at 0, 0.25, 0.5, 0.75 and 1 of the track. A single one would give
            // 0 / 0, so it is put at the bottom.
            float share = woodenItems.Length == 1 ? 0f : i / (woodenItems.Length - 1f);
            mark.Transform.Position = MathUtils.SetY(indicatorBase.Transform.Position, HeightAt(share));
            mark.SetActive(true);
        }
    }

    private float HeightAt(float share) => Maths.Lerp(trackBottomPosition.Position.y, trackTopPosition.Position.y, share);

    // ---- the log ----
    private void Block_OnChildAttached(AttachPoint point, Attachment attachment) => Watch(attachment.ChildItem);
    private void Block_OnChildDetached(AttachPoint point, Attachment attachment) => ForgetLog();

    private void Watch(AttachItem item)
    {
        // The earlier item's events are let go first, so that its chops and breaks are no longer
        // answered here. ForgetLog drops only the chop; the break stays watched after a log is
        // detached, since a chop under way can still break it.
        ForgetLog();
        if (logBreakableItem is not null) logBreakableItem.OnBreak -= Log_OnBreak;
        // What can't be chopped is taken for a prize.
        if (item.TryGet(out logToChop)) logToChop.OnChopped += Log_OnChopped;
        else StartOnce(ref handingOut, HandOut(item));
        if (item.TryGet(out logBreakableItem)) logBreakableItem.OnBreak += Log_OnBreak;
    }

    private void ForgetLog()
    {
        if (logToChop is not null) logToChop.OnChopped -= Log_OnChopped;
        logToChop = null;
    }

    private void Log_OnChopped(ChoppableItem log, Vector3 velocity)
    {
        // While the weight moves, further chops do nothing, so they can't change woodenItemIndex
        // before the log breaks.
        if (choppingCoroutine is { IsRunning: true }) return;

        if (woodBreakingClip != null) AudioManager.Instance?.Play(woodBreakingClip, log.Transform.Position);
        // A hand at 2.8 metres a second, halfway between 0.6 and 5, gives a strength of 0.5.
        choppingCoroutine = Start(ChopAsync(Maths.InverseLerp(minForce, maxForce, velocity.Length)));
    }

    private IEnumerator ChopAsync(float strength)
    {
        // Cut down to a whole number: with five prizes, 0.5 gives 2 and 0.9 gives 3, and the last
        // one takes full strength.
        woodenItemIndex = (int)((woodenItems.Length - 1) * strength);
        var (bottom, top) = (trackBottomPosition.Position, MathUtils.SetY(trackBottomPosition.Position, HeightAt(strength)));
        try
        {
            // A stronger chop sends it up faster as well as higher: 0.8 seconds at strength 0,
            // 0.45 at 0.5 and 0.1 at 1.
            yield return Move(bottom, top, Maths.Lerp(weightDownTime, SecondsUp, strength));
            yield return Move(top, bottom, SecondsDown);
        }
        finally
        {
            // Also puts the weight back when the routine is disposed of halfway; the log then
            // isn't broken, as that step comes after this block.
            movingWeight.Position = bottom;
        }
        if (logBreakableItem) logBreakableItem.Break();
    }

    private IEnumerator Move(Vector3 from, Vector3 to, float seconds)
    {
        yield return Wait.Over(seconds, way => movingWeight.Position = Vector3.Lerp(from, to, way));
    }

    private void Log_OnBreak(BreakableItem log)
    {
        log.OnBreak -= Log_OnBreak;
        logBreakableItem = null;
        if (logAttach.FirstAttachedItem is { } rest) rest.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: true);
        SpawnUtils.SpawnFromTemplate<AttachItem>(woodenItems[woodenItemIndex], logAttach.Transform.Position).ForceAttachTo(logAttach, playEffects: false, mute: true);
    }

    /// <summary>A splinter is easily missed on the block, and would keep it from the next log: it hops to the guest.</summary>
    private IEnumerator HandOut(AttachItem prize)
    {
        yield return Wait.Seconds(SecondsToTake);
        // During the wait the prize may have been destroyed, moved or picked up, and is then left
        // alone.
        if (!prize || prize.ParentPoint != logAttach || prize.GrabbableItem is not PickupableItem { IsCurrInHand: false, Rigidbody: { } body }) yield break;

        prize.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        yield return null;
        // Only the level direction to the head counts, so the guest's height doesn't change the
        // hop.
        var aside = MathUtils.SetY(Rig.Head.Transform.Position - logAttach.Transform.Position, 0f).Normalized;
        if (body) body.Velocity = (aside * HopAside) + (Vector3.Up * HopUp);
    }

    private void Zone_OnItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        // A prize still lying in the zone holds the next log back, too.
        if (!zone.DoesContainAnyActivePhysicsItems) logAttach.RefillIfEmpty(immediate: false, playAudio: true);
    }
}
