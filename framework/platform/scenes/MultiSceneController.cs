namespace QuillfenVR.SceneManagement;

/// <summary>Scenes that the player visits as one place.</summary>
public class SceneGroupDefinition
{
    public string name;

    public string Name => name;
}

/// <summary>Tells the game when groups of scenes come and go.</summary>
public partial class MultiSceneController : SingletonBehaviour<MultiSceneController>
{
    public delegate void OnSceneGroupTransitionHandler(SceneGroupDefinition fromGroup, SceneGroupDefinition toGroup);

    /// <summary>A scene woke that no group load had asked for, as the first one of a run.</summary>
    public event Action OnSceneAwoke = delegate { };
    public event Action<SceneGroupDefinition> OnSceneGroupReady = delegate { };
    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionBegan = delegate { };

    /// <summary>The new group is there; the player still sees nothing.</summary>
    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionSettlingTimeBegan = delegate { };
    public event OnSceneGroupTransitionHandler OnSceneGroupTransitionEnded = delegate { };
}
