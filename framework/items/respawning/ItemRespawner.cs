using System.Collections;

namespace QuillfenVR;

/// <summary>A place that holds one item, and has a new one ready once that has been taken. It appears when somebody asks.</summary>
public class ItemRespawner : Component
{
    private const float Reach = 0.02f;
    private const int ItemLayer = 1 << Layers.INTERACTABLE_INT;
    private const float DIST_FAR_ENOUGH_TO_ALLOW_RESPAWN = 0.25f;

    [Authored] private BaseTemplateSpawner spawnerInScene;

    private readonly Collider[] found = new Collider[1];
    private PickupableItem lastItemSpawned;
    private bool isRespawnAvailable = true, isWaitingOnGrab;

    public PickupableItem LastItemSpawned => lastItemSpawned;

    private bool IsRespawnRequired =>
        isRespawnAvailable
            && (lastItemSpawned == null || lastItemSpawned.WorldItem.IsLeftover
                ? LyingHere is null or { IsLeftover: true }
                : Vector3.Distance(lastItemSpawned.Transform.Position, Transform.Position) > DIST_FAR_ENOUGH_TO_ALLOW_RESPAWN);

    /// <summary>A saved game puts its own item here, and the one that was there is gone.</summary>
    private WorldItem LyingHere =>
        Physics.OverlapSphere(Transform.Position + (Transform.Up * Reach), Reach, found, ItemLayer) == 0 ? null : found[0].GetAbove<WorldItem>();

    protected override void OnCreated()
    {
        if (spawnerInScene == null) spawnerInScene = Get<BaseTemplateSpawner>();
    }

    protected override void OnStarted() => RespawnIfRequired();

    protected override void OnDisabled()
    {
        if (isWaitingOnGrab) MakeAvailable();
    }

    /// <summary>Nothing happens while the last item still lies near.</summary>
    public void RespawnIfRequired()
    {
        if (isWaitingOnGrab && lastItemSpawned == null) MakeAvailable(); // it ended where it was
        if (IsRespawnRequired) RespawnItem();
    }

    /// <summary>The same after so many seconds, if it is needed now and still is then.</summary>
    public void RespawnIfRequired(float delay)
    {
        if (delay <= 0f) RespawnIfRequired();
        else if (IsRespawnRequired) Start(RespawnLater(delay));
    }

    private IEnumerator RespawnLater(float delay)
    {
        yield return Wait.Seconds(delay);

        RespawnIfRequired();
    }

    public void RespawnItem()
    {
        if (!isRespawnAvailable) return;

        if (isWaitingOnGrab) Log.Warning("Should never be waiting on a grab when you are respawning, event issue", this);
        isRespawnAvailable = false;
        if (LyingHere is { IsLeftover: true } rest) Destroy(rest.SceneObject);
        var spawned = spawnerInScene.SpawnObject();
        lastItemSpawned = spawned == null ? null : spawned.Get<PickupableItem>();
        ItemRetrievalManager.Instance?.NoteRenewal(spawned);
        if (lastItemSpawned == null)
        {
            Log.Error($"'{(spawned == null ? "" : spawned.Name)}' doesn't have a pickupable so it shouldn't be used in a respawner: {Name}", this);
            return;
        }
        lastItemSpawned.Transform.SetParent(Transform);
        lastItemSpawned.Transform.SetPose(Transform.Position, Transform.Rotation);
        isWaitingOnGrab = true;
        lastItemSpawned.OnGrabbed += LastItem_OnGrabbed;
    }

    private void LastItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (item == lastItemSpawned) MakeAvailable();
        else Log.Error("Should never be a case where the item pickedup in the respawner isn't the last item spawned, error in event handling", this);
    }

    /// <summary>It went without being grabbed, as when it falls out.</summary>
    public void LastItemRemovedFromContainer() => MakeAvailable();

    private void MakeAvailable()
    {
        if (lastItemSpawned is not null) lastItemSpawned.OnGrabbed -= LastItem_OnGrabbed;
        (isRespawnAvailable, isWaitingOnGrab) = (true, false);
    }
}
