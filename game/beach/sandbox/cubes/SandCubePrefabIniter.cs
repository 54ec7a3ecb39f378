/*
 * Turns a copy of the common cube template into one kind by passing the authored values to
 * SandCubeController.Initialize.
 */
using QuillfenVR;

/// <summary>Says what a kind of sand cube is like.</summary>
public class SandCubePrefabIniter : ComponentTemplateIniter<SandCubeController>
{
    [Authored, WorldItemDataOverride] private WorldItemData worldItemData;
    [Authored] private Mesh cubeMesh;
    [Authored] private Material cubeMaterial;
    [Authored] private SandCubeDecoLayout decoLayout = new();
    /// <summary>
    /// If empty, the copy keeps the template's colliders; otherwise Initialize destroys those and
    /// parents this root to the copy.
    /// </summary>
    [Authored] private Transform optionalAlternateColliderSetup;

    public WorldItemData ItemData => worldItemData;
    public SandCubeDecoLayout DecoLayout => decoLayout;

    protected override void Init(SandCubeController copy) => copy.Initialize(worldItemData, cubeMesh, decoLayout, cubeMaterial, optionalAlternateColliderSetup);
}
