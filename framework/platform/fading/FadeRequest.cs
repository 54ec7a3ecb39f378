/*
 * Holds one colour and strength, and raises an event only when a setter really changes one of
 * them, so that ScreenFadeVisualController can recombine its requests without polling.
 */
namespace QuillfenVR;

/// <summary>Somebody's wish to cover the player's view with a colour.</summary>
public interface IFadeRequest
{
    event Action<IFadeRequest> OnFadeColorChange;
    event Action<IFadeRequest> OnFadeAlphaChange;

    Color FadeColor { get; }

    /// <summary>How much of it, 0 to 1.</summary>
    float FadeAlpha { get; }

    /// <summary>Who wishes it.</summary>
    EngineObject Context { get; }
}

/// <inheritdoc cref="IFadeRequest"/>
public class FadeRequest(Color fadeColor, float alpha, EngineObject context = null) : IFadeRequest
{
    public event Action<IFadeRequest> OnFadeColorChange;
    public event Action<IFadeRequest> OnFadeAlphaChange;

    public Color FadeColor { get; private set; } = Opaque(fadeColor);
    public float FadeAlpha { get; private set; } = alpha;
    public EngineObject Context { get; } = context;

    public void SetColor(Color color)
    {
        if (Opaque(color) == FadeColor) return;

        FadeColor = Opaque(color);
        OnFadeColorChange?.Invoke(this);
    }

    /// <summary>
    /// Clamps before comparing, so 1.2 on a request that already stands at 1 raises nothing.
    /// </summary>
    public void SetAlpha(float alpha)
    {
        alpha = Maths.Clamp01(alpha);
        if (alpha == FadeAlpha) return;

        FadeAlpha = alpha;
        OnFadeAlphaChange?.Invoke(this);
    }

    /// <summary>
    /// Drops the colour's own alpha, which leaves the strength to FadeAlpha; in SetColor, a colour
    /// that differs only in alpha counts as unchanged.
    /// </summary>
    private static Color Opaque(Color color) => new(color.r, color.g, color.b);
}
