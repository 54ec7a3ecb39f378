using QuillfenVR;

/// <summary>Lets one template serve many kinds of item of several parts, each with its own shapes.</summary>
public class MeshReferencesController : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private MeshRenderer[] filtersToChange = [];

    /// <param name="meshes">One for each part; without any, the shapes stay.</param>
    public void Setup(WorldItemData data, Mesh[] meshes)
    {
        if (data != null) worldItem.ManualSetData(data);
        if (meshes is not { Length: > 0 } || filtersToChange is not { Length: > 0 }) return;

        if (meshes.Length != filtersToChange.Length)
        {
            Log.Error($"{meshes.Length} meshes provided to {this} but {filtersToChange.Length} were expected.", this);
            return;
        }
        for (int i = 0; i < meshes.Length; i++) filtersToChange[i].Mesh = meshes[i];
    }
}

/// <summary>Says which shapes one kind of item has.</summary>
public class MeshReferencesPrefabIniter : ComponentTemplateIniter<MeshReferencesController>
{
    [Authored] private WorldItemData widOverride;
    [Authored] private Mesh[] meshes = [];

    protected override void Init(MeshReferencesController copy) => copy.Setup(widOverride, meshes);
}
