using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Always has one thing ready in its sphere. What is put back snaps into place; once it is carried off, there is a new one.</summary>
public class HoverSpawnController : Component
{
    private const float RefillDelay = 0.01f, SecondsToSettle = 0.2f;

    /// <summary>There only while the place is empty.</summary>
    [Authored] private Collider occupiedCollider;
    [Authored] private Transform spawnPoint;
    [Authored] private PhysicsItemCollectionZone innerSpawnZone, outerSpawnZone;
    [Authored] private SphereCollider innerSpawnTrigger;
    [Authored] private ParticleSystem burstPFX;
    [Authored] private List<SoundClip> burstClips = [];
    [Authored] private List<PhysicsItem> itemPrefabs = [];

    /// <summary>Kinds that are gone when they are thrown in.</summary>
    [Authored] private List<WorldItemData> datasToDestroyOnHit = [];

    private PhysicsItem trackedItem;

    public event Action<PhysicsItem> OnSpawnedItem = delegate { };

    protected override void OnStarted()
    {
        Refill();
        TimeManager.Invoke(RefillIfGone, SecondsToSettle); // a saved game may have had other plans for it
    }

    protected override void OnEnabled()
    {
        innerSpawnZone.OnPropertyItemEntered += ItemEntered;
        innerSpawnZone.OnPropertyItemExited += ItemExited;
        outerSpawnZone.OnPropertyItemExited += ItemCarriedOff;
        if (trackedItem is not null) TimeManager.Invoke(RefillIfGone, RefillDelay);
    }

    protected override void OnDisabled()
    {
        innerSpawnZone.OnPropertyItemEntered -= ItemEntered;
        innerSpawnZone.OnPropertyItemExited -= ItemExited;
        outerSpawnZone.OnPropertyItemExited -= ItemCarriedOff;
    }

    /// <summary>It ended while nobody was here, left with the player, or lies where it was when the game was saved.</summary>
    private void RefillIfGone()
    {
        if (!IsActive || (trackedItem != null && outerSpawnZone.Get<Collider>().ClosestPoint(trackedItem.Transform.Position) == trackedItem.Transform.Position)) return;

        trackedItem = innerSpawnZone.CollectionList.Find(IsOfItsKinds);
        if (trackedItem == null) Refill();
    }

    private bool IsOfItsKinds(PhysicsItem item) => itemPrefabs.Exists(p => p.WorldItem.Data == item.WorldItem.Data);

    public void Refill()
    {
        if (!IsActive) return;

        trackedItem = MathUtils.Random(itemPrefabs).Copy(spawnPoint.Position, spawnPoint.Rotation, this.GetTransientSceneRoot());
        MarkEmpty(false);
        OnSpawnedItem(trackedItem);
    }

    private void MarkEmpty(bool isEmpty)
    {
        if (occupiedCollider) occupiedCollider.SceneObject.SetActive(isEmpty);
    }

    private void ItemEntered(PhysicsItem item)
    {
        Burst(item.Transform.Position);
        if (trackedItem == null && IsOfItsKinds(item)) trackedItem = item; // that of an earlier day
        if (item == trackedItem) SnapBack(item);
        else if (datasToDestroyOnHit.Contains(item.WorldItem.Data)) Destroy(item.SceneObject);
    }

    private void SnapBack(PhysicsItem item)
    {
        item.WorldItem.GetPropertyItem<GrabbableItem>()?.LeaveHand(applyReleaseForces: true);
        if (item.HasRigidbody) item.PrimaryRigidbody.SetPose(spawnPoint.Position, spawnPoint.Rotation);
        else item.Transform.SetPose(spawnPoint.Position, spawnPoint.Rotation);
        MarkEmpty(false);
    }

    private void ItemExited(PhysicsItem item)
    {
        Burst(item.Transform.Position);
        if (item == trackedItem) MarkEmpty(true);
    }

    private void ItemCarriedOff(PhysicsItem item)
    {
        if (item == trackedItem) TimeManager.Invoke(RefillIfGone, RefillDelay);
    }

    /// <summary>Where something breaks through the sphere's skin.</summary>
    private void Burst(Vector3 point)
    {
        if (ScenePlace.IsOpeningAround(Transform)) return; // it was in there before

        var sphere = innerSpawnTrigger.Transform;
        var fromCenter = sphere.ToLocalPoint(point) - innerSpawnTrigger.Center;
        if (fromCenter.Length < innerSpawnTrigger.Radius) return;

        var place = sphere.ToWorldPoint(innerSpawnTrigger.Center + (fromCenter.Normalized * innerSpawnTrigger.Radius));
        if (burstPFX)
        {
            burstPFX.Transform.Position = place;
            burstPFX.Stop();
            burstPFX.Play();
        }
        if (AudioManager.Instance && burstClips.Count > 0) // mostly at full volume
            AudioManager.Instance.Play(MathUtils.Random(burstClips), place, SharedRandom.Range(0.5f, 7f), SharedRandom.Range(0.9f, 1.1f));
    }
}
