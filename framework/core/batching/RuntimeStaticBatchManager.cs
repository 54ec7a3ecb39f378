using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>The groups of scenery in the open, for each scene and material one.</summary>
public static class RuntimeStaticBatchManager
{
    private static readonly PerWorld<List<(Scene Scene, (Material, int, ShadowMode) Key, RuntimeStaticBatchGroup Group)>> Groups = new(static () => []);

    /// <summary>Whether a place is not yet as it is to be seen.</summary>
    public static bool AreAnyBatchesInProgress => Groups.Value.Exists(static g => g.Group != null && g.Group.IsBatching);

    public static void RegisterBatchObject(RuntimeStaticBatchObject piece)
    {
        var groups = Groups.Value;
        groups.RemoveAll(static g => g.Group == null); // gone with their scenes
        var (scene, key) = (piece.SceneObject.Scene, piece.GroupKey);
        var group = groups.Find(g => g.Scene == scene && g.Key == key).Group;
        if (group == null)
        {
            group = piece.MakeGroup(piece.GetTransientSceneRoot());
            groups.Add((scene, key, group));
        }
        group.RegisterBatchObject(piece);
    }
}
