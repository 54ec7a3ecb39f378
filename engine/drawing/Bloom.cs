namespace Tidewick.Engine;

/// <summary>Lets what is bright in a camera's picture glow beyond its edges. Costs nothing while its intensity is 0.</summary>
[Needs(typeof(Camera))]
public sealed class Bloom : Component
{
    /// <summary>The glow is soft, and a quarter of the picture's size enough for it.</summary>
    private const int Coarseness = 4;

    private static readonly PropertyName ThresholdName = new("_Threshold"), StepName = new("_Step");

    // What is darker doesn't glow; 0 lets everything.
    [Authored] private float threshold = 0.75f;
    [Authored] private float intensity;

    /// <summary>How far it spreads, in hundredths of the picture's height.</summary>
    [Authored] private float blurSize = 1f;

    private readonly CommandList glowing = new("Bloom");
    private readonly Material across = new(Shader.Find("Blur")!), down = new(Shader.Find("Blur")!), over = new(Shader.Find("Glow")!);
    private bool isListed;

    public float Threshold { get => threshold; set => threshold = value; }
    public float Intensity { get => intensity; set => intensity = value; }
    public float BlurSize { get => blurSize; set => blurSize = value; }

    protected internal override void OnBeforeDraw(Camera camera)
    {
        if (camera.SceneObject != SceneObject) return;

        bool isWanted = intensity > 0f;
        if (isWanted) Write(camera);
        if (isWanted == isListed) return;

        isListed = isWanted;
        if (isWanted) camera.AddCommands(CameraMoment.AfterAll, glowing);
        else camera.RemoveCommands(CameraMoment.AfterAll, glowing);
    }

    protected internal override void OnDisabled()
    {
        if (isListed) Get<Camera>()!.RemoveCommands(CameraMoment.AfterAll, glowing);
        isListed = false;
    }

    private void Write(Camera camera)
    {
        var (width, height) = (Math.Max(camera.PixelWidth / Coarseness, 1), Math.Max(camera.PixelHeight / Coarseness, 1));
        var (bright, blurred) = (RenderTarget.Borrow(width, height), RenderTarget.Borrow(width, height));
        float step = blurSize * 0.01f / 4f;
        across.SetFloat(ThresholdName, threshold);
        across.SetVector(StepName, new Vector4(step * height / width, 0f, 0f, 0f));
        down.SetVector(StepName, new Vector4(0f, step, 0f, 0f));
        over.Color = new Color(intensity, intensity, intensity);
        over.MainTexture = bright;

        glowing.Clear();
        glowing.Grab(bright);
        glowing.Copy(bright, blurred, across);
        glowing.Copy(blurred, bright, down);
        glowing.SetTarget(camera.Target);
        glowing.Cover(over);
        RenderTarget.GiveBack(bright);
        RenderTarget.GiveBack(blurred);
    }
}
