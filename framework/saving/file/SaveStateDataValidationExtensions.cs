/*
 * Answers for each kind of saved part whether it is worth writing; as extension methods, these can
 * be called on null, which counts as empty.
 */
namespace QuillfenVR.Saving;

/// <summary>Whether a part of a saved game holds anything. What doesn't is left out of the file.</summary>
public static class SaveStateDataValidationExtensions
{
    public static bool HasData(this BrainVariableListState list) => list is not null && list.Variables.HasData();
    public static bool HasData(this BrainVariableState variable) => !string.IsNullOrEmpty(variable?.ID);
    public static bool HasData(this WorldItemState item) => item is not null;
    public static bool HasData(this PropertyItemState behaviour) => behaviour is not null;
    public static bool HasData(this ObjectWithKey entry) => entry?.Object is not null && !string.IsNullOrEmpty(entry.Key);
    /// <summary>
    /// One filled list is enough; a scene with a name alone is empty.
    /// </summary>
    public static bool HasData(this SceneState scene) => scene is not null && (scene.BrainInstanceStates.HasData() || scene.PersistentItems.HasData());
    public static bool HasData(this BrainInstanceState brain) =>
        !string.IsNullOrEmpty(brain?.InstanceObjectName) && brain.ContainedDatasLocalVariableStates.HasData();
    /// <summary>
    /// Only the length counts: an array of one null element has data, an empty one has none.
    /// </summary>
    public static bool HasData<T>(this T[] parts) where T : class => parts is { Length: > 0 };
}
