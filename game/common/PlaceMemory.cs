using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Remembers how the player left its scene: what lies about and where, and what has become of the furniture.</summary>
/// <remarks>What hangs on other things is saved with those.</remarks>
public class PlaceMemory : PropertyItem
{
    // Set in the template. What has left the area is found where the tide washes it up.
    [Authored] private Bounds area;
    [Authored] private Transform washedUp;

    private LooseItem[] savedLooseItems;
    private Fixture[] savedFixtures;

    [SaveAndLoadSupportedClass]
    public class LooseItem
    {
        [SaveAndLoad] public WorldItemState Item;
        [SaveAndLoad] public Vector3 Position;
        [SaveAndLoad] public Quaternion Rotation;

        /// <summary>It may lie on a brink: awake, it would fall at last.</summary>
        [SaveAndLoad] public bool IsAsleep;
    }

    /// <summary>An item that belongs to its place.</summary>
    [SaveAndLoadSupportedClass]
    public class Fixture
    {
        /// <summary>The names that lead to it.</summary>
        [SaveAndLoad] public string Way;
        [SaveAndLoad] public WorldItemState Item;
    }

    [SaveAndLoad]
    public LooseItem[] LooseItems
    {
        get => [.. FindLooseItems().Select(i => new LooseItem
        {
            Item = i.WorldItem.BuildWorldItemState(representsInstance: true),
            Position = Transform.ToLocalPoint(i.Transform.Position),
            Rotation = Transform.Rotation.Inverse * i.Transform.Rotation,
            IsAsleep = i.Rigidbody != null && i.Rigidbody.IsAsleep,
        })];
        set => savedLooseItems = value;
    }

    [SaveAndLoad]
    public Fixture[] Fixtures
    {
        get => [.. FindFixtures().Select(static i => new Fixture { Way = WayTo(i.Transform), Item = i.BuildWorldItemState(representsInstance: false) })];
        set => savedFixtures = value;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (savedLooseItems is not null) PutBack(savedLooseItems);
        if (savedFixtures is not null)
        {
            var states = savedFixtures.DistinctBy(static f => f.Way).ToDictionary(static f => f.Way, static f => f.Item);
            foreach (var fixture in FindFixtures().ToArray())
                if (states.TryGetValue(WayTo(fixture.Transform), out var state)) state.ApplyStateToExistingWorldItem(fixture);
        }
        (savedLooseItems, savedFixtures) = (null, null);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SaveStateManager.Instance.OnPreprocessSave += TakeNewLook;
    }

    protected override void OnDisabled()
    {
        if (SaveStateManager.Instance) SaveStateManager.Instance.OnPreprocessSave -= TakeNewLook;
        base.OnDisabled();
    }

    /// <summary>Nobody says when a thing has rolled elsewhere.</summary>
    private void TakeNewLook(ProposedSave save) => StateChanged();

    private void PutBack(LooseItem[] items)
    {
        foreach (var item in FindLooseItems()) Destroy(item.SceneObject);
        int lost = 0;
        foreach (var item in items)
        {
            bool isHere = area.Contains(item.Position);
            // One above the other, so that they fall onto a heap.
            var position = isHere ? Transform.ToWorldPoint(item.Position) : washedUp.Position + (0.2f * lost++ * Vector3.Up);
            var copy = item.Item.InstantiateItemFromSerializedInfo(position, isHere ? Transform.Rotation * item.Rotation : washedUp.Rotation, this.GetTransientSceneRoot());
            if (copy != null && isHere && item.IsAsleep) copy.PickupableItem.Rigidbody.Sleep();
        }
    }

    private IEnumerable<PickupableItem> FindLooseItems() =>
        FindItems().Select(static i => i.PickupableItem).Where(static i => i != null && !IsPartOfAnother(i) && i.WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: true });

    /// <summary>As a boat is of its rail.</summary>
    private static bool IsPartOfAnother(PickupableItem item) => item.Transform.Parent is { } parent && parent.GetAbove<WorldItem>() != null;

    private IEnumerable<WorldItem> FindFixtures() => FindItems().Where(static i => i.PickupableItem == null);

    private IEnumerable<WorldItem> FindItems() =>
        SceneObject.Scene.Roots.SelectMany(static r => r.AllBelow<WorldItem>()).Where(static i => !i.SceneObject.IsDoomed && i.Get<PersistentItem>() == null && !BelongsToPlayer(i));

    /// <summary>A memory on offer counts already, and the watch is put on anew.</summary>
    private static bool BelongsToPlayer(WorldItem item) => item.Get<MemoryTrophy>() != null || item.Get<WristWatch>() != null;

    private static string WayTo(Transform thing) => thing.Parent is null ? thing.Name : $"{WayTo(thing.Parent)}/{thing.Name}";
}
