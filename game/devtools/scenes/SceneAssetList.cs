/*
 * Remembers the mesh and material of each renderer in a loaded scene under the path of names from
 * its root, inactive objects included. The constructor fills both maps once, so later changes to
 * the scene don't show; a path without an entry gives null.
 */
namespace QuillfenVR.RuntimeSceneSerialization;

/// <summary>Which meshes and materials the objects of a loaded scene wear, by their paths.</summary>
public sealed class SceneAssetList
{
    private readonly Dictionary<string, Mesh> pathToMesh = [];
    private readonly Dictionary<string, Material> pathToMaterial = [];

    public SceneAssetList(Scene scene)
    {
        if (scene is not { IsValid: true, IsLoaded: true }) throw new ArgumentException($"Scene {scene?.Name} is invalid");

        foreach (var renderer in scene.Roots.SelectMany(static r => r.AllBelow<MeshRenderer>(includeInactive: true)))
        {
            string path = PathOf(renderer.Transform);
            // Objects with the same path share one entry, and the last one that has a mesh wins.
            if (renderer.Mesh is { } mesh) pathToMesh[path] = mesh;
            if (renderer.SharedMaterial is { } material) pathToMaterial[path] = material;
        }
    }

    /// <summary>
    /// The path follows the parents of the moment, so hang an object in its place before asking.
    /// </summary>
    public Mesh MeshForGameObject(SceneObject thing) => MeshForGameObjectPath(PathOf(thing.Transform));
    public Mesh MeshForGameObjectPath(string path) => pathToMesh.GetValueOrDefault(path);
    public Material MaterialForGameObject(SceneObject thing) => MaterialForGameObjectPath(PathOf(thing.Transform));
    public Material MaterialForGameObjectPath(string path) => pathToMaterial.GetValueOrDefault(path);

    /// <summary>As in /House/Room/Lamp.</summary>
    private static string PathOf(Transform at) => (at.Parent is { } parent ? PathOf(parent) : "") + "/" + at.Name;
}
