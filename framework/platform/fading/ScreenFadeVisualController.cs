/*
 * Keeps a list of fade requests and turns it into one colour: their colours multiplied together,
 * with the largest of their alphas. Adding, removing or changing a request recomputes it, hands it
 * to the world's drawing and raises ChangedFadeColor; Enabled then follows whether the alpha is
 * above zero. ScreenFadeVisualMirror listens to both events and mixes the same list again without
 * the play space warning, for its own camera.
 */
namespace QuillfenVR;

/// <summary>Covers what the player sees with one colour, in which everybody's requests are combined. Sits on the headset's camera.</summary>
/// <remarks>Enabled exactly while there is something to cover.</remarks>
public class ScreenFadeVisualController : Component
{
    private static readonly Color DefaultFadeColor = Color.Black;

    private readonly List<IFadeRequest> fadeRequests = [];

    public event Action<bool> EnableChanged;
    public event Action<Color> ChangedFadeColor;

    public IReadOnlyList<IFadeRequest> FadeRequests => fadeRequests;
    public Color FadeColor { get; private set; } = Color.Clear;

    public IFadeRequest AddFadeRequest(IFadeRequest request)
    {
        // A second subscription would call the handlers twice per change, and one removal would
        // leave the other behind.
        if (fadeRequests.Contains(request))
        {
            Log.Warning("Unable to add existing fade request", this);
            return request;
        }
        request.OnFadeColorChange += FadeColorChange;
        request.OnFadeAlphaChange += FadeAlphaChange;
        fadeRequests.Add(request);
        Combine();
        return request;
    }

    public void RemoveFadeRequest(IFadeRequest request)
    {
        if (!fadeRequests.Remove(request))
        {
            Log.Warning("Unable to remove unadded fade request", this);
            return;
        }
        request.OnFadeColorChange -= FadeColorChange;
        request.OnFadeAlphaChange -= FadeAlphaChange;
        Combine();
    }

    /// <summary>
    /// Somebody may have added a request before this runs, so the list decides.
    /// </summary>
    protected override void OnCreated() => Enabled = fadeRequests.Count > 0;
    protected override void OnEnabled() => EnableChanged?.Invoke(true);

    protected override void OnDisabled()
    {
        Paint(Color.Clear);
        EnableChanged?.Invoke(false);
    }

    private void FadeColorChange(IFadeRequest request) => Change(Blend(fadeRequests, null, DefaultFadeColor) with { a = FadeColor.a });

    private void FadeAlphaChange(IFadeRequest request)
    {
        // The colour goes out before Enabled changes, so the mirror has repainted by the time
        // EnableChanged lets it draw.
        Change(FadeColor with { a = Strongest(fadeRequests, null) });
        Enabled = FadeColor.a > 0f;
    }

    /// <summary>
    /// Both handlers work from the whole list and ignore their argument, so null will do. Each
    /// replaces one part of FadeColor and keeps the other, so listeners hear twice: first the new
    /// colour with the old alpha, then both new.
    /// </summary>
    private void Combine()
    {
        FadeColorChange(null);
        FadeAlphaChange(null);
    }

    private void Change(Color color)
    {
        FadeColor = color;
        Paint(color);
        ChangedFadeColor?.Invoke(color);
    }

    // Over the whole window and after all cameras, so that it also covers while the headset's camera rests.
    private static void Paint(Color color)
    {
        if (WorldDrawing.Current is { } drawing) drawing.Fade = color;
    }

    /// <summary>Colours darken each other, as filters do.</summary>
    internal static Color Blend(IReadOnlyList<IFadeRequest> requests, EngineObject exceptOf, Color ofNone)
    {
        bool isAny = false;
        var color = Color.White;
        for (int i = 0; i < requests.Count; i++)
        {
            if (exceptOf is not null && ReferenceEquals(requests[i].Context, exceptOf)) continue;

            isAny = true;
            color *= requests[i].FadeColor;
        }
        return isAny ? color : ofNone;
    }

    /// <summary>
    /// Strengths don't add up: 0.3 and 0.8 give 0.8, and an empty list gives 0.
    /// </summary>
    internal static float Strongest(IReadOnlyList<IFadeRequest> requests, EngineObject exceptOf)
    {
        float alpha = 0f;
        for (int i = 0; i < requests.Count; i++)
            if (exceptOf is null || !ReferenceEquals(requests[i].Context, exceptOf)) alpha = MathF.Max(alpha, requests[i].FadeAlpha);
        return alpha;
    }
}

/// <summary>Repeats the player's fades on another camera, such as that of the onlookers. Where the play space ends is none of their business.</summary>
[Needs(typeof(Camera))]
public class ScreenFadeVisualMirror : Component
{
    private readonly Material fadeMaterial = new(Shader.Find("Fade"));
    private readonly CommandList painting = new("Fade of another view");
    private ScreenFadeVisualController screenFadeVisualController;
    private PlaySpaceWarningDisplay playSpaceWarningDisplay;
    private bool active;

    public bool Active
    {
        get => active;
        // EnableChanged tells only of later switches, so the controller's present state is read
        // here. Until OnCreated has found the controller, this stays disabled.
        set
        {
            if (active == value) return;

            active = value;
            Enabled = value && screenFadeVisualController != null && screenFadeVisualController.Enabled;
        }
    }

    protected override void OnCreated()
    {
        painting.Cover(fadeMaterial);
        screenFadeVisualController = Rig.ScreenFader.ScreenFadeVisualController;
        playSpaceWarningDisplay = screenFadeVisualController.Get<PlaySpaceWarningDisplay>();
        screenFadeVisualController.EnableChanged += Follow;
        screenFadeVisualController.ChangedFadeColor += Repaint;
        Repaint(screenFadeVisualController.FadeColor);
        Enabled = screenFadeVisualController.Enabled;
    }

    protected override void OnEnabled() => Get<Camera>().AddCommands(CameraMoment.AfterAll, painting);
    protected override void OnDisabled() => Get<Camera>().RemoveCommands(CameraMoment.AfterAll, painting);

    protected override void OnDestroyed()
    {
        if (screenFadeVisualController == null) return;

        screenFadeVisualController.EnableChanged -= Follow;
        screenFadeVisualController.ChangedFadeColor -= Repaint;
    }

    private void Follow(bool isFading) => Enabled = active && isFading;

    private void Repaint(Color color)
    {
        // The warning passes itself as its request's Context, which is how it is recognised here.
        // With the warning at 0.96 and a script's fade at 0.5, the mirror shows 0.5; with the
        // warning alone, white at alpha 0.
        if (playSpaceWarningDisplay != null)
        {
            var requests = screenFadeVisualController.FadeRequests;
            color = ScreenFadeVisualController.Blend(requests, playSpaceWarningDisplay, Color.White)
                with
            { a = ScreenFadeVisualController.Strongest(requests, playSpaceWarningDisplay) };
        }
        fadeMaterial.Color = color;
    }
}
