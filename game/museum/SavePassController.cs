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

    [Authored] private Picture pictureRenderer;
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

    /// <param name="photo">Of its guest; none for a pass that nobody has used yet, which shows no mark of a job either.</param>
    public void SetPhoto(Texture photo)
    {
        pictureRenderer.Texture = photo;
        filledPassGO.SetActive(photo != null);
        emptyPassGO.SetActive(photo == null);
        if (photo != null) return;

        dlcStoryGO.SetActive(false);
        dlcInfiniteGO.SetActive(false);
    }

    private static string Percent(int percent) => string.Create(CultureInfo.InvariantCulture, $"{percent}%");
}
