using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Dresses the player like a mannequin. Only the looks are copied: hands and physics know nothing of them.</summary>
public class AvatarController : PropertyItem
{
    /// <summary>A thing that hung on the mannequin, and where, as seen from that.</summary>
    [SaveAndLoadSupportedClass]
    public class Piece
    {
        [SaveAndLoad] public WorldItemState Item;
        [SaveAndLoad] public Vector3 Position;
        [SaveAndLoad] public Quaternion Rotation;
    }

    /// <summary>The player's body, which is where the mannequin's origin is on the mannequin.</summary>
    [Authored] private Replica bust;

    private Piece[] pieces = [];

    public Replica Bust => bust;

    /// <summary>The next day begins far from the mannequin, which still sleeps.</summary>
    [SaveAndLoad]
    public Piece[] Pieces { get => pieces; set => pieces = value ?? []; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SaveStateManager.Instance.OnWillLoadSaveState += SaveStateManager_OnWillLoadSaveState;
    }

    protected override void OnDisabled()
    {
        SaveStateManager.Instance?.OnWillLoadSaveState -= SaveStateManager_OnWillLoadSaveState;
        base.OnDisabled();
    }

    /// <summary>Another guest has another mannequin.</summary>
    private void SaveStateManager_OnWillLoadSaveState(SaveState state)
    {
        pieces = [];
        bust.Clear();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (pieces.Length == 0) return;

        // Made only to be looked at. What there is only one of comes with its place.
        var things = pieces.Where(static p => p.Item is { IsUnique: false }).Select(p => p.Item.InstantiateItemFromSerializedInfo(
            Transform.ToWorldPoint(p.Position), Transform.Rotation * p.Rotation)).Where(static i => i != null).ToArray();
        Wear(Transform, [.. things.Select(static i => i.Transform)]);
        foreach (var thing in things) DestroyNow(thing.SceneObject);
    }

    /// <summary>In place of what the player wore before.</summary>
    public void OnMannequinChanged(MannequinController mannequin)
    {
        if (mannequin == null) return;

        var origin = mannequin.Transform;
        var worn = mannequin.Get<AttachItem>().AttachPoints.Where(static p => p.HasChildren).Select(static p => p.FirstAttachedItem).ToArray();
        Wear(origin, [.. worn.Select(static i => i.Transform)]);
        pieces = Array.ConvertAll(worn, i => new Piece
        {
            Item = i.WorldItem.BuildWorldItemState(representsInstance: true).Copy(),
            Position = origin.ToLocalPoint(i.Transform.Position),
            Rotation = origin.Rotation.Inverse * i.Transform.Rotation,
        });
        StateChanged();
    }

    private void Wear(Transform origin, Transform[] things)
    {
        bust.CopyFrom(origin, things);
        // Unseen by the player's own eyes.
        foreach (var renderer in bust.AllBelow<Renderer>()) renderer.SceneObject.Layer = Layers.EXTERNAL_CAMERA_ONLY_INT;
    }
}
