using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>A recycling bin, and the litter that belongs into it. It counts what it gets, destroys all
/// else that nobody would miss, and lays out only what is still missing on later visits.</summary>
public class BeachTrashController : PropertyItem
{
    private const float Settling = 0.3f, SwallowDelay = 0.1f; // seconds

    /// <summary>Metres a second, with which it hands back what somebody would miss.</summary>
    private static readonly Vector3 HandedBack = new(0f, 3.4f, -0.9f);

    /// <summary>One for each piece. Their order tells which are recycled.</summary>
    [Authored] private SceneObjectTemplateSpawner[] trashSpawnersInOrder = [];
    [Authored] private SceneObjectTemplateSpawner[] trashSpawnersForDemo = [];
    [Authored] private BaseCollectionZone trashCollectionZone;
    [Authored] private Text trashLabel;
    [Authored] private GoalData trashGoal;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private SoundClip successClip, itemRejectedClip;
    [Authored] private SoundClip[] itemAcceptedClips = [];

    /// <summary>Swings in, about its x axis, while a hand is near.</summary>
    [Authored] private Body lid;
    [Authored] private float moveLidTime = 0.25f;
    [Authored] private Curve moveLidCurve = Curve.Ease(0f, 0f, 1f, 1f);
    [Authored] private BodyPartItemCollectionZone lidDetectionZone;
    [Authored] private float pushedInAngle = 70f;

    /// <summary>None before the first visit.</summary>
    [SaveAndLoad] private bool[] recycledTrash = [];

    private bool[] isRecycled = [];
    private Body[] spawnedTrash = [];
    private bool isLaidOut;
    private Quaternion lidBaseRotation;
    private Routine lidRoutine;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        lidDetectionZone.OnHandEntered += HandEntered;
        lidDetectionZone.OnHandExited += HandExited;
        trashCollectionZone.OnItemEnterTrigger += ItemEntered;
        if (!isLaidOut) Start(LayOut());
    }

    protected override void OnDisabled()
    {
        lidDetectionZone.OnHandEntered -= HandEntered;
        lidDetectionZone.OnHandExited -= HandExited;
        trashCollectionZone.OnItemEnterTrigger -= ItemEntered;
        if (lidRoutine is not null) lid.Transform.Rotation = lidBaseRotation; // the hand that held it open is gone
        base.OnDisabled();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        lidBaseRotation = lid.Rotation;
    }

    /// <summary>Once it is known what has been recycled before. A demo begins anew each time.</summary>
    private IEnumerator LayOut()
    {
        yield return Wait.Seconds(Settling);

        isLaidOut = true;
        var spawners = ProgressionManager.IsDemo ? trashSpawnersForDemo : trashSpawnersInOrder;
        isRecycled = ProgressionManager.IsDemo || recycledTrash.Length == 0 ? new bool[spawners.Length] : recycledTrash;
        if (isRecycled.Length != spawners.Length)
        {
            Log.Error("Trash recycle data doesn't match the number of spawners!", this);
            yield break;
        }
        if (!ProgressionManager.IsDemo) recycledTrash = isRecycled;
        spawnedTrash = new Body[spawners.Length];
        for (int i = 0; i < spawners.Length; i++)
            if (!isRecycled[i]) spawnedTrash[i] = spawners[i].SpawnObject().Get<Body>();
        Count();
    }

    /// <summary>Before the first piece, the label says what to do; in a demo it counts from 0.</summary>
    private void Count()
    {
        int recycled = isRecycled.Count(static r => r), total = isRecycled.Length;
        if (recycled == 0 && !ProgressionManager.IsDemo) return;

        bool isClean = recycled == total;
        trashLabel.Value = isClean ? "Beach is clean!" : $"{recycled} out of {total}\n Recycled";
        if (isClean) GoalManager.Instance.CompleteGoal(trashGoal);
        if (recycled > 0) audioSource.Play(isClean ? successClip : MathUtils.Random(itemAcceptedClips));
    }

    private void ItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        int piece = Array.IndexOf(spawnedTrash, item.PrimaryRigidbody);
        if (piece >= 0 && item.PrimaryRigidbody != null)
        {
            Destroy(item.SceneObject, SwallowDelay);
            (spawnedTrash[piece], isRecycled[piece]) = (null, true);
            StateChanged();
            Count();
        }
        else if (item.WorldItem?.PickupableItem is { } other) Start(Reject(other));
    }

    /// <summary>Once it has been let go. What only passes over the bin, on its way to a host, is left alone.</summary>
    private IEnumerator Reject(PickupableItem item)
    {
        while (item != null && (item.IsCurrInHand || item.Rigidbody is { IsKinematic: true })) yield return null;
        if (item == null
            || item.Rigidbody == null
            || !trashCollectionZone.ActivePhysicsItemsTriggerInfo.Any(i => i.PhysicsItem == item.PhysicsItem))
        {
            yield break;
        }

        if (StowableItem.IsExpendable(item.WorldItem))
        {
            LivingThingController.DetachLivingThingsInChildren(item.PhysicsItem);
            Destroy(item.SceneObject);
        }
        else item.Rigidbody.Velocity = Transform.ToWorldDirection(HandedBack);
        audioSource.Play(itemRejectedClip);
    }

    // ---- the flap ----

    private void HandEntered(BodyPartItem hand)
    {
        if (lidDetectionZone.DetectedHandControllers.Count == 1) MoveLid(pushedInAngle);
    }

    private void HandExited(BodyPartItem hand)
    {
        if (lidDetectionZone.DetectedHandControllers.Count == 0) MoveLid(0f);
    }

    private void MoveLid(float angle)
    {
        lidRoutine?.Stop();
        lidRoutine = Start(TurnLid(angle));
    }

    private IEnumerator TurnLid(float angle)
    {
        var (now, to) = (lid.Rotation, lidBaseRotation * Quaternion.AngleAxis(angle, Vector3.Right));
        var from = angle > 0f ? lidBaseRotation : now; // half open, it has only half the way to go
        for (float progress = angle > 0f ? Quaternion.Angle(from, now) / angle : 0f; progress < 1f; progress += Time.Delta / moveLidTime)
        {
            lid.TurnTo(Quaternion.Slerp(from, to, moveLidCurve.Evaluate(progress)));
            yield return null;
        }
        lid.TurnTo(to);
    }
}
