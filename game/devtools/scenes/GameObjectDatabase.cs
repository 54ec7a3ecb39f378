/*
 * Keeps two maps in step, from object to number and back, so that a scene written as text can say
 * what hangs on what. AddIdentifiers finds the components of one kind and numbers their objects
 * and parents; AddIdentifierToSceneObject takes a number already known, such as one read from a
 * text. Clear the maps before each new round, or old numbers stay in force.
 */
namespace QuillfenVR.RuntimeSceneSerialization;

/// <summary>Numbers scene objects, and finds them again.</summary>
public static class GameObjectDatabase
{
    /// <summary>What has no number has this one.</summary>
    public const long Nobody = -1;

    private static readonly PerWorld<Dictionary<SceneObject, long>> numbers = new(static () => []);
    private static readonly PerWorld<Dictionary<long, SceneObject>> objects = new(static () => []);

    private static readonly PerWorld<Dictionary<Type, IReadOnlyList<Component>>> typeToComponents = new(static () => []);

    /// <summary>
    /// Null counts as having no number, so the missing parent of a root comes out as Nobody.
    /// </summary>
    public static long GetIdentifier(SceneObject thing) => thing != null && numbers.Value.TryGetValue(thing, out long number) ? number : Nobody;
    public static SceneObject GetSceneObject(long identifier) => objects.Value.GetValueOrDefault(identifier);

    /// <summary>In the order in which they were given.</summary>
    public static long[] GetAllIdentifiers() => [.. objects.Value.Keys];

    public static void RemoveAllIdentifiers()
    {
        numbers.Value.Clear();
        objects.Value.Clear();
    }

    public static void AddIdentifierToSceneObject(SceneObject thing, long identifier)
    {
        if (numbers.Value.ContainsKey(thing)) throw new ArgumentException($"SceneObject {thing.Name} already has an identifier");
        // A refused object or number leaves both maps as they were, since nothing is written until
        // both checks have passed.
        if (!objects.Value.TryAdd(identifier, thing)) throw new ArgumentException($"Identifier {identifier} is already assigned");

        numbers.Value.Add(thing, identifier);
    }

    /// <summary>Numbers all that carry such a component, each followed by what it hangs on.</summary>
    public static void AddIdentifiers<T>(bool activeSceneOnly, bool includeInactive) where T : Component
    {
        T[] components = [.. GetComponentsInLoadedScenes<T>(activeSceneOnly, includeInactive)];
        typeToComponents.Value[typeof(T)] = components;
        // The walk up ends at the first numbered object. With Lamp in Room in House and empty
        // maps, Lamp gets 0, Room 1, House 2, and a second lamp in Room gets 3. The count is sure
        // to be free only while numbers run from 0 without gaps.
        foreach (var component in components)
            for (var at = component.Transform; at is not null && !numbers.Value.ContainsKey(at.SceneObject); at = at.Parent)
                AddIdentifierToSceneObject(at.SceneObject, numbers.Value.Count);
    }

    /// <summary>Those that were numbered last; null before that.</summary>
    public static IReadOnlyList<T> GetPreidentifiedComponents<T>() where T : Component =>
        typeToComponents.Value.GetValueOrDefault(typeof(T)) as IReadOnlyList<T>;

    public static IEnumerable<T> GetComponentsInLoadedScenes<T>(bool activeSceneOnly, bool includeInactive) where T : Component
    {
        var scenes = World.Current.Scenes;
        return (activeSceneOnly ? [scenes.Active] : scenes.Loaded).SelectMany(static s => s.Roots).SelectMany(r => r.AllBelow<T>(includeInactive));
    }
}
