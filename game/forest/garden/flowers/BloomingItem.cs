using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Blossoms and tufts that grew on an item. They are saved with it.</summary>
public class BloomingItem : PropertyItem
{
    private readonly List<PhysicsItem> blooms = [];
    private Bloom[] savedBlooms;

    /// <summary>Path of the material that all but the blossoms wears.</summary>
    [SaveAndLoad] private string stems;

    /// <summary>Where one grows, as the item sees it.</summary>
    [SaveAndLoadSupportedClass]
    public class Bloom
    {
        [SaveAndLoad] public WorldItemState Item;
        [SaveAndLoad] public Vector3 Position;
        [SaveAndLoad] public Quaternion Rotation;
        [SaveAndLoad] public float Scale;
    }

    public IReadOnlyList<PhysicsItem> Blooms => blooms;
    public Material Stems => string.IsNullOrEmpty(stems) ? null : Assets.Load<Material>(stems);

    [SaveAndLoad]
    public Bloom[] SavedBlooms
    {
        get => [.. blooms.Where(static b => b).Select(static b => new Bloom
        {
            Item = b.WorldItem.BuildWorldItemState(representsInstance: true),
            Position = b.Transform.LocalPosition,
            Rotation = b.Transform.LocalRotation,
            Scale = b.Transform.LocalScale.x,
        })];
        set => savedBlooms = value;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        Clear();
        if (Stems is { } worn && TryGet(out ShrubItem _)) WearStems(worn); // without leaves it is itself again
        foreach (var saved in savedBlooms ?? [])
        {
            if (saved.Item.InstantiateItemFromSerializedInfo(Vector3.Zero, Quaternion.Identity, Transform) is not { } item) continue;

            (item.Transform.LocalPosition, item.Transform.LocalRotation, item.Transform.LocalScale) = (saved.Position, saved.Rotation, Vector3.One * saved.Scale);
            Grow(item.Get<PhysicsItem>());
        }
        savedBlooms = null;
    }

    /// <summary>Covers the item and the shrub's small flowers, but nothing that was planted in it. To be called before blossoms grow.</summary>
    public void WearStems(Material material)
    {
        stems = material.AssetPath;
        foreach (var renderer in AllBelow<MeshRenderer>())
        {
            if (renderer.GetAbove<AttachItem>() is { HasParent: true } planted && planted.Transform != Transform) continue;

            var worn = renderer.SharedMaterials;
            Array.Fill(worn, material);
            renderer.SharedMaterials = worn;
        }
        StateChanged();
    }

    /// <summary>The small flowers get another colour.</summary>
    public void ForgetStems()
    {
        stems = null;
        StateChanged();
    }

    /// <summary>From now on it is part of the item, and nothing that one could take.</summary>
    public void Grow(PhysicsItem bloom)
    {
        bloom.Transform.SetParent(Transform);
        if (bloom.TryGet(out Body body)) Destroy(body);
        foreach (var collider in bloom.AllBelow<Collider>(includeInactive: true)) collider.Enabled = false;
        blooms.Add(bloom);
        StateChanged();
    }

    public void Clear()
    {
        foreach (var bloom in blooms)
            if (bloom) Destroy(bloom.SceneObject);
        blooms.Clear();
        StateChanged();
    }
}
