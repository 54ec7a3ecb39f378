/*
 * Holds what a videotape shows and for how long, which VCRController reads when it plays the tape.
 * VHSTapePrefabIniter carries the values for one film and hands them to the tape through Setup.
 */
using QuillfenVR;

/// <summary>A videotape, with its title on the spine.</summary>
public class VHSTapeController : Component
{
    [Authored] private WorldItem myWorldItem;
    [Authored] private Text titleText;
    [Authored] private VirodidevContentID contentId;
    /// <summary>
    /// The recorder waits this long and then ejects, without asking whether the film is over.
    /// </summary>
    [Authored] private float duration;

    public VirodidevContentID ContentID => contentId;

    /// <summary>Seconds that it plays.</summary>
    public float Duration => duration;

    /// <summary>
    /// Replaces the content and duration authored on the tape itself, so it must run before the
    /// tape is played.
    /// </summary>
    public void Setup(WorldItemData worldItemData, string title, VirodidevContentID contentId, float duration)
    {
        myWorldItem.ManualSetData(worldItemData);
        titleText.Value = title;
        (this.contentId, this.duration) = (contentId, duration);
    }
}

/// <summary>Stands for a tape with a certain film.</summary>
public class VHSTapePrefabIniter : ComponentTemplateIniter<VHSTapeController>
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private string title = "";
    [Authored] private VirodidevContentID virodidevContentId;
    [Authored] private float duration = 5f;

    protected override void Init(VHSTapeController tape) => tape.Setup(worldItemData, title, virodidevContentId, duration);
}
