/*
 * Shows one fact of a list and moves on to the next when the page closes after being seen. The
 * openness event of the page drives this, isFactVisible remembers whether the present fact has
 * been seen, and factIndex is saved. RefreshFact also gives the opposite page the number of the
 * fact, counted from 1.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A page with a fact, and another one each time the book is opened.</summary>
public class BookFactPageController : PropertyItem
{
    private const float Visible = 0.2f, Hidden = 0.01f;
    /// <summary>
    /// An index counted from 0, so the opposite page shows 10 for it.
    /// </summary>
    private const int TenthFact = 9;

    [Authored] private BookContentController content;
    [Authored] private Text factText;
    /// <summary>
    /// Needs at least one entry, since the index and the remainders are taken from it.
    /// </summary>
    [Authored] private string[] facts = [];

    [SaveAndLoad] private int factIndex;
    private bool isFactVisible;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        RefreshFact();
        content.OnOpenUpdate += Content_OnOpenUpdate;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        factIndex %= facts.Length; // a saved game may know more facts than there are now
        RefreshFact();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        content.OnOpenUpdate -= Content_OnOpenUpdate;
        // A page disabled while open won't see itself close, so the step is made here and
        // OnEnabled shows the new fact.
        if (isFactVisible) IncrementFact();
        isFactVisible = false;
    }

    public void RefreshFact()
    {
        factText.Value = facts[factIndex];
        if (content.OppositeContent.Alive is { } opposite && opposite.TryGet(out BookFactNumberPageController number)) number.SetFactNumber(factIndex + 1);
    }

    public void IncrementFact() => factIndex = (factIndex + 1) % facts.Length;

    private void Content_OnOpenUpdate(BookContentController page, float openness)
    {
        // Two limits keep a wavering page from skipping facts: once it has reached 0.2 it counts
        // as seen until it falls below 0.01, so 0.15 changes nothing either way.
        if (!isFactVisible && openness >= Visible)
        {
            isFactVisible = true;
            RefreshFact();
            AnalyticsManager.CustomEvent("Read_Fact", "Fact_Number", factIndex);
            if (factIndex == TenthFact) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.DidYouKnow);
        }
        else if (isFactVisible && openness < Hidden)
        {
            isFactVisible = false;
            IncrementFact();
            RefreshFact();
            StateChanged();
        }
    }
}

public class BookFactNumberPageController : Component
{
    [Authored] private Text factNumberText;

    public void SetFactNumber(int number) => factNumberText.Value = $"{number}";
}
