namespace QuillfenVR.SceneManagement;

/// <summary>A scene as a part of a group.</summary>
public class SceneDefinition
{
    [Authored] private string sceneName;

    /// <summary>Its delayed objects are switched on together with the group.</summary>
    [Authored] private bool startsActive = true;

    public SceneDefinition() { }
    public SceneDefinition(string sceneName) => this.sceneName = sceneName;

    public string SceneName => sceneName;
    public bool StartsActive => startsActive;
    public string SceneNameWithLayout => SceneController.GetSceneNameWithLayoutAppendIfNeeded(sceneName);
}

public enum SceneGroupLoadBehaviour { RemainLoaded, AllowUnloading }

/// <summary>Scenes that the player visits as one place.</summary>
public class SceneGroupDefinition
{
    [Authored] public string name;
    [Authored] private SceneGroupLoadBehaviour loadBehaviour;
    [Authored] private List<SceneDefinition> scenes = [];

    /// <summary>Groups that are loaded, hidden, while the player is in this one.</summary>
    [Authored] private List<string> otherGroupsToLoad = [];
    [Authored] private Asset saveFileToLoadOnCleanSave;
    [Authored] private bool showLoadingDispaly;

    public SceneGroupDefinition() { }

    /// <summary>A group of one scene, with its name.</summary>
    public SceneGroupDefinition(string scene) => (name, scenes) = (scene, [new SceneDefinition(scene)]);

    public string Name => name;
    public SceneGroupLoadBehaviour LoadBehaviour => loadBehaviour;
    public IReadOnlyList<SceneDefinition> Scenes => scenes;
    public IReadOnlyList<string> OtherGroupsToLoad => otherGroupsToLoad;
    public Asset SaveFileToLoadOnCleanSave => saveFileToLoadOnCleanSave;

    /// <summary>The way here takes long enough for the rig to show its loading display.</summary>
    public bool ShowLoadingDisplay => showLoadingDispaly;
}

/// <summary>What has become of a group that is loaded, or on its way.</summary>
public class SceneGroupStatus(SceneGroupDefinition group)
{
    public SceneGroupDefinition GroupDefinition { get; } = group;

    /// <summary>The player is in it.</summary>
    public bool IsActive { get; private set; }

    /// <summary>The player came here while it was already loaded.</summary>
    public bool HasBeenVisited { get; private set; }

    public void SetIsActive(bool active) => IsActive = active;
    public void SetHasBeenVisited() => HasBeenVisited = true;
}
