using QuillfenVR.Audio;

/// <summary>What a screen shows: a small scene off-stage with an eye of its own, in which one of the contents below it plays.</summary>
/// <remarks>It sleeps until a device gives the eye a target and switches it on.</remarks>
public class VirodidevController : Component
{
    private const int BinaryCharsPerLine = 4;

    [Authored] private Camera renderCamera;

    /// <summary>Draws one frame in so many.</summary>
    [Authored] private int renderFrameInterval = 3;

    // Devices may bring their own.
    [Authored] private Text subtitleLabel;
    [Authored] private SpriteRenderer subtitleBackground;
    [Authored] private bool enableSubtitles = true;

    private readonly Dictionary<VirodidevContentID, VirodidevContentController> contentsById = [];
    private Vector2 neutralBackgroundSize, neutralCaptionSize;
    private bool overrideCamera;

    public Camera RenderCamera => renderCamera;
    public VirodidevContentID CurrentContentID { get; private set; }
    public VirodidevContentController CurrentContent { get; private set; }

    /// <summary>The device's loudspeakers, one for each layer of sound.</summary>
    public AudioSourceHelper[] AudioSources { get; private set; } = [];

    /// <summary>A content draws with a camera of its own.</summary>
    public bool OverrideCamera
    {
        get => overrideCamera;
        set
        {
            overrideCamera = value;
            renderCamera.Enabled = false;
        }
    }

    protected override void OnCreated()
    {
        renderCamera.Enabled = false;
        MeasureSubtitle();
        SceneObject.SetActive(false);
        foreach (var content in AllBelow<VirodidevContentController>(includeInactive: true))
        {
            contentsById.Add(content.ContentID, content);
            content.SceneObject.SetActive(false);
            content._SetVirodidev(this);
        }
    }

    protected override void OnLateFrame()
    {
        if (!overrideCamera) renderCamera.Enabled = Time.PictureCount % renderFrameInterval == 0;
    }

    public void _SetAudioSources(AudioSourceHelper[] audioSources) => AudioSources = audioSources;

    public void _SetupSubtitleLabel(Text label, SpriteRenderer background)
    {
        (subtitleLabel, subtitleBackground) = (label, background);
        MeasureSubtitle();
    }

    /// <summary>What shows already goes on.</summary>
    /// <returns>What shows now; null for none.</returns>
    public VirodidevContentController ShowContent(VirodidevContentID newContentId)
    {
        if (newContentId == CurrentContentID) return CurrentContent;

        if (CurrentContent != null) CurrentContent.SceneObject.SetActive(false);
        CurrentContent = newContentId == VirodidevContentID.None ? null : contentsById[newContentId];
        CurrentContentID = newContentId;
        if (CurrentContent != null) CurrentContent.SceneObject.SetActive(true);
        return CurrentContent;
    }

    // ---- subtitles ----
    public void SetSubtitleShown(bool shown)
    {
        if (subtitleLabel != null) subtitleLabel.SceneObject.SetActive(shown);
    }

    /// <param name="caption">None empties the label.</param>
    public void SetSubtitleCaption(Caption caption)
    {
        if (subtitleLabel == null) return;

        var manager = CaptionManager.Instance;
        if (manager && manager.CurrentFontAsset != null && subtitleLabel.Font != manager.CurrentFontAsset)
        {
            subtitleLabel.Font = manager.CurrentFontAsset;
            subtitleLabel.SharedMaterial = manager.CurrentFontStandardMaterial;
        }
        bool isBinary = manager && manager.EnableBotStyledCaptions;
        subtitleLabel.Value = caption is null ? "" : isBinary ? CaptionBoxController.ToBinary(caption.Text, BinaryCharsPerLine) : caption.Text;
        ResizeSubtitleBackround();
    }

    public void ResizeSubtitleBackround()
    {
        if (subtitleBackground == null) return;

        var growth = (Vector2)subtitleLabel.TextBounds.Size - neutralCaptionSize;
        subtitleBackground.Size = neutralBackgroundSize + (growth / subtitleBackground.Transform.LocalScale.x);
    }

    /// <summary>The background fits the text that the label is made with, and grows from there.</summary>
    private void MeasureSubtitle()
    {
        if (!enableSubtitles || subtitleLabel == null) return;

        neutralCaptionSize = (Vector2)subtitleLabel.TextBounds.Size;
        if (subtitleBackground != null) neutralBackgroundSize = subtitleBackground.Size;
        subtitleLabel.Value = "";
        SetSubtitleShown(false);
    }
}
