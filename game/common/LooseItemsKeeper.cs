using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Remembers what lies about in its scene: after a break, each thing is where the player left it.</summary>
/// <remarks>Things that hang on others are saved with those.</remarks>
public class LooseItemsKeeper : PropertyItem
{
    // Set in the template. What has left the area is found where the tide washes it up.
    [Authored] private Bounds area;
    [Authored] private Transform washedUp;

    private LooseItem[] saved;

    [SaveAndLoadSupportedClass]
    public class LooseItem
    {
        [SaveAndLoad] public WorldItemState Item;
        [SaveAndLoad] public Vector3 Position;
        [SaveAndLoad] public Quaternion Rotation;

        /// <summary>It may lie on a brink: awake, it would fall at last.</summary>
        [SaveAndLoad] public bool IsAtRest;
    }

    [SaveAndLoad]
    public LooseItem[] LooseItems
    {
        get => [.. FindLooseItems().Select(i => new LooseItem
        {
            Item = i.WorldItem.BuildWorldItemState(representsInstance: true),
            Position = Transform.ToLocalPoint(i.Transform.Position),
            Rotation = Transform.Rotation.Inverse * i.Transform.Rotation,
            IsAtRest = i.Rigidbody.Velocity.Length < 0.01f && i.Rigidbody.AngularVelocity.Length < 0.05f,
        })];
        set => saved = value;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (saved is null) return;

        foreach (var item in FindLooseItems()) Destroy(item.SceneObject);
        int lost = 0;
        foreach (var item in saved)
        {
            bool isHere = area.Contains(item.Position);
            // One above the other, so that they fall onto a heap.
            var position = isHere ? Transform.ToWorldPoint(item.Position) : washedUp.Position + (0.2f * lost++ * Vector3.Up);
            var copy = item.Item.InstantiateItemFromSerializedInfo(position, isHere ? Transform.Rotation * item.Rotation : washedUp.Rotation, this.GetTransientSceneRoot());
            if (copy != null && isHere && item.IsAtRest) copy.PickupableItem.Rigidbody.Sleep();
        }
        saved = null;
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

    private IEnumerable<PickupableItem> FindLooseItems() => SceneObject.Scene.Roots.SelectMany(static r => r.AllBelow<PickupableItem>())
        .Where(static i => !i.IsDoomed && i.Get<PersistentItem>() == null && i.WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: true });
}
