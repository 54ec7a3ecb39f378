using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>What one run of the game sets instead of what was authored.</summary>
public readonly record struct RuntimeOverrides
{
    /// <summary>Name of the scene group to begin with.</summary>
    public string LoadSceneGroup { get; init; }
    public ProgressionManager.GameModes? GameMode { get; init; }
    public MultiSceneControllerOverrides MultiSceneController { get; init; }
}

/// <summary>The one place that may override how the game starts.</summary>
public static class RuntimeOverridesManager
{
    private static readonly PerWorld<RuntimeOverrides> Current = new();

    /// <summary>To be set before the game starts.</summary>
    public static RuntimeOverrides Overrides { get => Current.Value; set => Current.Value = value; }
    public static ProgressionManager.GameModes? GameMode => Overrides.GameMode;
    public static MultiSceneControllerOverrides MultiSceneControllerOverrides => Overrides.MultiSceneController;

    /// <summary>The group to begin with; empty for the usual one.</summary>
    public static string LoadSceneGroup
    {
        get
        {
            string group = Overrides.LoadSceneGroup;
            if (string.IsNullOrEmpty(group)) return "";

            if (MultiSceneController.Instance.GetGroupByName(group) is null)
            {
                Log.Error($"Invalid load scene group override specified; ignoring... Scene Group: {group}");
                return "";
            }
            Log.Warning($"Load Scene Group Overridden - Scene Group: {group}");
            return group;
        }
    }
}
