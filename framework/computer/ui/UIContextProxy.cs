namespace QuillfenVR.UI;

/// <summary>A context as seen from outside: its picture, how often that may change, and where it can be pointed at.</summary>
public class UIContextProxy : Component
{
    [Authored] private RenderTarget texture;

    /// <summary>One picture of the display in so many may bring a new one here.</summary>
    [Authored] private int renderCycleLength = 1;

    /// <summary>Which one of such a cycle.</summary>
    [Authored] private int frameToRenderOn;

    /// <summary>The part of the proxy's own plane that stands for the whole screen.</summary>
    [Authored] private Rect inputRect = new(0f, 0f, 1f, 1f);

    public RenderTarget SourceTexture { get; private set; }
    public RenderTarget Texture => SourceTexture;
    public int RenderCycleLength { get => Math.Max(renderCycleLength, 1); set => renderCycleLength = value; }
    public int FrameToRenderOn { get => frameToRenderOn; set => frameToRenderOn = value; }
    public Rect InputRect => inputRect;
    public bool ShouldRenderThisFrame => Time.FramesLeft == 1 && Time.PictureCount % RenderCycleLength == frameToRenderOn;

    public void SetRenderTexture(RenderTarget target, bool autoCreated)
    {
        SourceTexture = target;
        if (!autoCreated) texture = target;
    }

    public Vector3 LocalPointToNormalizedInputPoint(Vector3 local) =>
        new((local.x - inputRect.x) / inputRect.width, (local.y - inputRect.y) / inputRect.height, local.z);

    protected override void OnCreated()
    {
        if (SourceTexture == null) SourceTexture = texture;
    }
}
