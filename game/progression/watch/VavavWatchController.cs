/*
 * Fills the wrist watch's hologram with the star count, a motivational line and one of two views
 * chosen by progression mode. WristWatch decides when it opens or folds and calls ShowHologram;
 * ShowView then sets the views from isShown and the current mode. Manager events are followed only
 * while enabled, so OnEnabled reads the star count afresh.
 */
using System.Globalization;

/// <summary>Lines that keep the player going.</summary>
public class VavavWatchMotivationalText : Asset
{
    [Authored] private string[] motivationalTexts = [];

    public string[] MotivationalTexts => motivationalTexts;
}

/// <summary>The watch for work: it shows the player's stars, and has a kind word each time.</summary>
public class VavavWatchController : WristWatch
{
    // Set in the template: one view while the story goes on, one for what comes after it.
    [Authored] private SceneObject holoPivotStory, holoPivotInfinite;
    [Authored] private Text motivationalLabel, starCountLabel;
    [Authored] private VavavWatchMotivationalText motivationalTextSO;

    private int currentMotivationalTextIndex;
    private bool isShown;

    private static VEROdiravManager Job => VEROdiravManager.Instance;

    protected override bool Register()
    {
        var manager = TidewickWatchManager.Instance;
        if (manager.ActiveWatchDLC) return false;

        manager._SetActiveWatchDLC(this);
        return true;
    }

    protected override void Unregister()
    {
        // A duplicate that Register refused is destroyed and comes through here too; the reference
        // check keeps it from clearing the registered watch.
        if (TidewickWatchManager.Instance.Alive is { } manager && ReferenceEquals(manager.ActiveWatchDLC, this)) manager._SetActiveWatchDLC(null);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Job.OnStarCountChanged += StarCountChanged;
        Job.OnChangedProgressionMode += ModeChanged;
        ShowStars(Job.StarCount);
    }

    protected override void OnDisabled()
    {
        if (Job)
        {
            Job.OnStarCountChanged -= StarCountChanged;
            Job.OnChangedProgressionMode -= ModeChanged;
        }
        base.OnDisabled();
    }

    private void ShowStars(int count) => starCountLabel.Value = count.ToString(CultureInfo.InvariantCulture);

    private void StarCountChanged(int count)
    {
        if (Job.TaskProgressionMode == VEROdiravManager.ProgressionMode.InfiniteTasks) ShowStars(count);
    }

    private void ModeChanged(VEROdiravManager.ProgressionMode mode)
    {
        if (isShown) ShowView();
    }

    protected override void ShowHologram(bool shown)
    {
        // Compares with the old isShown, so it has to come before the assignment. A watch reopened
        // before FoldHologram runs was never hidden, and keeps its line.
        if (isShown && !shown) NextMotivation();
        isShown = shown;
        ShowView();
    }

    private void ShowView()
    {
        bool isEndless = Job && Job.TaskProgressionMode == VEROdiravManager.ProgressionMode.InfiniteTasks;
        hologram.SceneObject.SetActive(isShown);
        holoPivotStory.SetActive(isShown && !isEndless);
        holoPivotInfinite.SetActive(isShown && isEndless);
    }

    private void NextMotivation()
    {
        // Needs at least one text, since % by zero throws. With three texts, successive closings
        // show 1, 2, 0.
        currentMotivationalTextIndex = (currentMotivationalTextIndex + 1) % motivationalTextSO.MotivationalTexts.Length;
        motivationalLabel.Value = motivationalTextSO.MotivationalTexts[currentMotivationalTextIndex];
    }
}
