namespace QuillfenVR;

/// <summary>Marks scenery that never moves: once its place is there it is drawn in one piece with all else that wears the same material and throws the same shadows.</summary>
/// <remarks>What goes to sleep with its place needs a <see cref="RuntimeStaticBatchGroupOverride"/> above it, or it stays in sight.</remarks>
public class RuntimeStaticBatchObject : Component
{
    /// <summary>Pieces with another number are drawn apart: a group is seen as a whole, or not at all.</summary>
    [Authored] private bool useGroupOverrideKey;
    [Authored] private int groupOverrideKey;

    private bool isInitialized;

    public MeshRenderer Renderer { get; private set; }
    public Material MaterialID => Renderer == null ? null : Renderer.SharedMaterial;
    public (Material Material, int Group, ShadowMode Shadows) GroupKey => (MaterialID, useGroupOverrideKey ? groupOverrideKey : -1, Renderer.Shadows);

    protected override void OnCreated() => Init();

    /// <summary>Joins its group; only the first call counts.</summary>
    public void Init()
    {
        if (isInitialized) return;

        isInitialized = true;
        Renderer = GetBelow<MeshRenderer>(includeInactive: true);
        if (Renderer == null) return;

        if (GetAbove<RuntimeStaticBatchGroupOverride>(includeInactive: true) is { } above) above.RegisterBatchObject(this);
        else RuntimeStaticBatchManager.RegisterBatchObject(this);
    }

    internal RuntimeStaticBatchGroup MakeGroup(Transform parent)
    {
        string material = MaterialID == null ? "Plain" : MaterialID.Name;
        return new SceneObject(useGroupOverrideKey ? $"RSBG-{material}_{groupOverrideKey}" : $"RSBG-{material}", parent).Add<RuntimeStaticBatchGroup>();
    }
}
