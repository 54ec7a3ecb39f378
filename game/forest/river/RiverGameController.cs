using System.Collections;
using QuillfenVR;

/// <summary>A game that is played on the river: it comes and goes, and the river rises for it.</summary>
public class RiverGameController : Component
{
    [Authored] private WorldItemData gameWID;
    [Authored] private ClipPlayer gameAnimation;
    [Authored] private AnimationClip loadGameAnimation, unloadGameAnimation;
    [Authored] private List<SceneObject> activeObjectsWhenLoaded = [];
    [Authored] private UniqueObjectData riverHeightAdjusterUOD;

    /// <summary>Metres over the usual.</summary>
    [Authored] private float riverHeightDuringGame;

    public event Action<RiverGameController> OnGameLoaded = delegate { };
    public event Action<RiverGameController> OnGameUnloaded = delegate { };
    public event Action<RiverGameController> OnGameFinished = delegate { };

    public WorldItemData GameWID => gameWID;

    /// <summary>It can be played, also after a place of its own has slept meanwhile.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>Gives the seconds that it takes.</summary>
    public float LoadGame()
    {
        AdjustRiver(riverHeightDuringGame);
        Start(Load());
        return LengthOf(loadGameAnimation);
    }

    /// <summary>Gives the seconds that it takes.</summary>
    public float UnloadGame()
    {
        AdjustRiver(0f);
        Start(Unload());
        return LengthOf(unloadGameAnimation);
    }

    /// <summary>The game itself says when it is over.</summary>
    public void DoGameFinishedEvent() => OnGameFinished(this);

    private static float LengthOf(AnimationClip clip) => clip == null ? 0f : clip.Length;
    private void AdjustRiver(float height) =>
        UniqueObjectManager.Instance.GetComponentByUniqueObjectData<RiverHeightAdjuster>(riverHeightAdjusterUOD).SetHeight(height);

    private IEnumerator Load()
    {
        if (Play(loadGameAnimation)) yield return Wait.Seconds(loadGameAnimation.Length);
        foreach (var thing in activeObjectsWhenLoaded) thing.SetActive(true);
        IsLoaded = true;
        OnGameLoaded(this);
    }

    private IEnumerator Unload()
    {
        IsLoaded = false;
        foreach (var thing in activeObjectsWhenLoaded) thing.SetActive(false);
        if (Play(unloadGameAnimation)) yield return Wait.Seconds(unloadGameAnimation.Length);
        OnGameUnloaded(this);
    }

    private bool Play(AnimationClip clip)
    {
        if (gameAnimation == null || clip == null) return false;

        if (gameAnimation[clip.Name] is null) gameAnimation.AddClip(clip);
        return gameAnimation.Play(clip.Name);
    }
}
