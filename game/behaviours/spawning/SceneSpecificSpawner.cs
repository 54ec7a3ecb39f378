/*
 * Looks up the active scene by name in the pairs, and hands the matching template to the spawner
 * and the matching mesh to the highlight, once at the start and again on each change of scene.
 */
using QuillfenVR;

/// <summary>Gives something else in each scene, and shows beforehand what.</summary>
public class SceneSpecificSpawner : Component
{
    public struct ScenePrefabPair
    {
        public string sceneName;
        public SceneObject prefab;
        public Mesh highlight;
    }

    [Authored] private SceneObjectTemplateSpawner _spawner;
    [Authored] private MeshRenderer _highlight;
    [Authored] private ScenePrefabPair[] _scenePrefabPairs = [];

    protected override void OnCreated() => World.Current.Scenes.OnActiveChanged += Scenes_OnActiveChanged;
    protected override void OnStarted() => SetUpFor(World.Current.Scenes.Active);
    protected override void OnDestroyed() => World.Current.Scenes.OnActiveChanged -= Scenes_OnActiveChanged;

    private void Scenes_OnActiveChanged(Scene left, Scene entered) => SetUpFor(entered);

    private void SetUpFor(Scene scene)
    {
        int at = Array.FindIndex(_scenePrefabPairs, p => p.sceneName == scene.Name);
        // Without a pair for this scene, the template and the mesh stay as they were; of two pairs
        // with the same name, the first counts.
        if (at < 0) return;

        _spawner.OverrideTemplate(_scenePrefabPairs[at].prefab);
        _highlight.Mesh = _scenePrefabPairs[at].highlight;
    }
}
