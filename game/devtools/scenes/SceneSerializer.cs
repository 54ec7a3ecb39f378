/*
 * Turns cameras, lights, mesh renderers and particle systems, with the objects that carry them,
 * into JSON and back. Writing numbers the objects in GameObjectDatabase first, then collects one
 * state per object and component. Reading builds all objects, hangs them on their parents and only
 * then fills in components, telling OnAppliedComponentState after each. Both ways clear and refill
 * the same database, so numbers from an earlier run don't outlast the next.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace QuillfenVR.RuntimeSceneSerialization;

/// <summary>Writes down what can be seen of the loaded scenes, and builds the same again: to look at, not to play with.</summary>
public static class SceneSerializer
{
    /// <summary>
    /// The states keep their data in public fields, which System.Text.Json leaves out unless told
    /// otherwise. Named literals let NaN and the infinities through, where writing them would
    /// otherwise throw.
    /// </summary>
    private static readonly JsonSerializerOptions
        Plain = new() { IncludeFields = true, IgnoreReadOnlyProperties = true, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals },
        Pretty = new(Plain) { WriteIndented = true };

    /// <summary>A component has been rebuilt; with how far its kind had got before it, from 0 to 1.</summary>
    public static event Action<Component, float> OnAppliedComponentState = delegate { };

    public static string SerializeScene(bool activeSceneOnly, bool includeInactive, bool prettyPrint)
    {
        // Numbering has to be finished before any state is taken, because a state refers to its
        // object and parent by number.
        GameObjectDatabase.RemoveAllIdentifiers();
        GameObjectDatabase.AddIdentifiers<Camera>(activeSceneOnly, includeInactive);
        GameObjectDatabase.AddIdentifiers<Light>(activeSceneOnly, includeInactive);
        GameObjectDatabase.AddIdentifiers<MeshRenderer>(activeSceneOnly, includeInactive);
        GameObjectDatabase.AddIdentifiers<ParticleSystem>(activeSceneOnly, includeInactive);

        var state = new SceneState { SceneName = World.Current.Scenes.Active.Name, LightingAmbientColor = SceneLook.Active.Ambient };
        foreach (long identifier in GameObjectDatabase.GetAllIdentifiers())
        {
            var thing = GameObjectDatabase.GetSceneObject(identifier);
            state.GameObjects.Add(GameObjectState.Of(thing));
            GetComponentState<MeshRenderer, MeshFilterState>(state.MeshFilters, thing);
            GetComponentState<MeshRenderer, MeshRendererState>(state.MeshRenderers, thing);
            GetComponentState<Camera, CameraState>(state.Cameras, thing);
            GetComponentState<Light, LightState>(state.Lights, thing);
            GetComponentState<ParticleSystem, ParticleSystemState>(state.ParticleSystems, thing);
        }
        return JsonSerializer.Serialize(state, prettyPrint ? Pretty : Plain);
    }

    /// <param name="assets">Of the scene that the text is about; without them, only shared models are found.</param>
    /// <returns>What hangs on nothing else.</returns>
    public static SceneObject[] DeserializeScene(string json, SceneAssetList assets) =>
        DeserializeScene(JsonSerializer.Deserialize<SceneState>(json, Plain), assets);

    public static SceneObject[] DeserializeScene(SceneState state, SceneAssetList assets)
    {
        GameObjectDatabase.RemoveAllIdentifiers();
        // This changes the look of the running scene, not just of the objects built here.
        SceneLook.Active.Ambient = state.LightingAmbientColor;
        // A child is usually numbered before its parent, so its parent may come later in the list.
        // That is why all objects are built before any is hung. A number that occurs twice throws
        // here.
        var built = state.GameObjects.ConvertAll(static o => o.Build());
        foreach (var thing in state.GameObjects)
            Hang(GameObjectDatabase.GetSceneObject(thing.Identifier).Transform, GameObjectDatabase.GetSceneObject(thing.ParentIdentifier));
        ApplyComponentState<Camera, CameraState>(state.Cameras, null);
        ApplyComponentState<Light, LightState>(state.Lights, null);
        // Mesh and material states both aim at a MeshRenderer: the second call finds the one that
        // the first has added.
        ApplyComponentState<MeshRenderer, MeshFilterState>(state.MeshFilters, assets);
        ApplyComponentState<MeshRenderer, MeshRendererState>(state.MeshRenderers, assets);
        ApplyComponentState<ParticleSystem, ParticleSystemState>(state.ParticleSystems, assets);
        return [.. built.Where(static o => o.Transform.Parent is null)];
    }

    /// <summary>Texts from outside may name a parent that hangs on its own child.</summary>
    private static void Hang(Transform child, SceneObject parent)
    {
        // A root names Nobody as its parent, finds no object and stays a root.
        if (parent == null) return;

        // Starting at the parent itself also catches an object that names itself. If A already
        // hangs on B and B names A, the walk goes from A to B, meets the child and leaves B where
        // it is.
        for (var above = parent.Transform; above is not null; above = above.Parent)
        {
            if (above != child) continue;

            Log.Warning($"{child.Name} can't hang on itself");
            return;
        }
        child.SetParent(parent.Transform, keepWorldPose: false);
    }

    private static void GetComponentState<T, TState>(List<TState> states, SceneObject thing) where T : Component where TState : ComponentState<T>, new()
    {
        if (!thing.TryGet(out T component)) return;

        var state = new TState();
        state.Retrieve(component);
        states.Add(state);
    }

    private static void ApplyComponentState<T, TState>(List<TState> states, SceneAssetList assets) where T : Component, new() where TState : ComponentState<T>
    {
        // A list that is null in the text counts as empty.
        for (int i = 0; i < (states?.Count ?? 0); i++)
        {
            // States whose number belongs to no built object are passed over.
            if (GameObjectDatabase.GetSceneObject(states[i].GameObjectIdentifier) is not { } thing) continue;

            var component = thing.Get<T>() ?? thing.Add<T>();
            states[i].Apply(component, assets);
            // Progress is taken before the step is counted: four states report 0, 0.25, 0.5 and
            // 0.75.
            OnAppliedComponentState(component, (float)i / states.Count);
        }
    }
}
