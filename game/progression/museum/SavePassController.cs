using System.Globalization;
using QuillfenVR;

/// <summary>Which part of the job a saved game is in.</summary>
public enum PassMode { DLCStory, DLCInfinite }

/// <summary>A guest pass: it stands for a saved game, and shows how far that has come.</summary>
public class SavePassController : Component
{
    [Authored] private WorldItem worldItem;

    // A pass that nobody has used yet has an empty face.
    [Authored] private SceneObject emptyPassGO, filledPassGO;

    /// <summary>What its owner has done last.</summary>
    [Authored] private SpriteRenderer pictureRenderer;
    [Authored] private Renderer pictureBack;
    [Authored] private Text gameCompletionText, dlcStoryCompletionText, starRatingText;
    [Authored] private SceneObject dlcStoryGO, dlcInfiniteGO;

    public WorldItem WorldItem => worldItem;

    public void SetPassMode(PassMode mode)
    {
        dlcStoryGO.SetActive(mode == PassMode.DLCStory);
        dlcInfiniteGO.SetActive(mode == PassMode.DLCInfinite);
    }

    public void SetMainGameCompletion(int percent) => gameCompletionText.Value = Percent(percent);
    public void SetDLCCompletion(int percent) => dlcStoryCompletionText.Value = Percent(percent);
    public void SetStarCount(int count) => starRatingText.Value = count.ToString(CultureInfo.InvariantCulture);

    /// <param name="memory">The picture on the pass; none without any memory.</param>
    public void SetPhoto(bool hasData, GoalData memory)
    {
        filledPassGO.SetActive(hasData);
        emptyPassGO.SetActive(!hasData);
        if (memory == null) return;

        if (memory.MemorySprite != null) pictureRenderer.Sprite = memory.MemorySprite;
        MemoryTrophy.SetRendererColor(pictureBack, memory.MemoryBackgroundColor);
    }

    private static string Percent(int percent) => string.Create(CultureInfo.InvariantCulture, $"{percent}%");
}
