/*
 * Takes the rank name from VEROdiravManager once, on waking, and saves it, so later promotions
 * leave the plate as it is.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Bears the title that the player had when it was made.</summary>
public class NameplateController : PropertyItem
{
    [Authored] private Text subRankText;

    [SaveAndLoad] private string rankText = "";

    protected override void FlexibleAwake()
    {
        if (VEROdiravManager.Instance.Alive is { } job) SetRankText(job.GetRankName());
    }

    public void SetRankText(string subRank)
    {
        rankText = subRankText.Value = subRank;
        StateChanged();
    }

    /// <summary>
    /// The saved title is back in rankText by now and only has to be shown.
    /// </summary>
    public override void DeserializationCompleted() => subRankText.Value = rankText;
}
