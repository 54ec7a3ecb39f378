using System.Collections;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Colours to choose from.</summary>
public class ColorPalette : Asset
{
    [Authored] private Color[] colors = [];

    public Color[] Colors => colors;
}

/// <summary>Wears a colour over that of its materials, effects and lights, and takes on the colours of fluids that meet it.</summary>
public class ColorableItem : PropertyItem
{
    /// <summary>The share of a new colour in a <see cref="Time.UsualStep"/> of pouring.</summary>
    private const float FluidStrength = 0.01f;
    private static readonly PropertyName[] TintedProperties = ["_Color", "_DiffColor", "_TintColor"];

    // Set in the template: what wears the colour.
    [Authored] private MeshRenderer[] meshRenderers = [];
    [Authored] private SkinnedMeshRenderer[] skinnedMeshRenderers = [];
    [Authored] private ParticleSystem[] particles = [];
    [Authored] private Light[] lights = [];
    [Authored] private Trail[] trailRenderers = [];

    /// <summary>Where fluids reach the item.</summary>
    [Authored] private ParticleImpactZone[] particleImpactZone = [];
    [Authored] private Color defaultColor = Color.White;
    [Authored] private bool startRandomFromPalette;
    [Authored] private ColorPalette palette;

    protected readonly PropertyBlock propertyBlock = new();
    private Color currentColor;
    private Color? restoredColor;
    private bool hasCurrentColorBeenSet;
    private Routine colorAnimation;
    private bool isAnimationReplaced;
    private Color? colorAfterwards; // while an animation runs

    public event Action<Color> OnColorChanged;

    public Color CurrentColor => currentColor;

    /// <summary>Also who saves amid an animation finds the colour that it leaves.</summary>
    [SaveAndLoad(nameof(CurrentColor))]
    public Color LastingColor
    {
        get => Animated.colorAfterwards ?? currentColor;
        set
        {
            restoredColor = value;
            ChangeColor(value);
        }
    }

    /// <summary>Worn from the beginning, unless the item was given another one by then.</summary>
    public Color DefaultColor => defaultColor;

    public void SetDefaultColor(Color color) => defaultColor = color;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        if (!hasCurrentColorBeenSet) ChangeColor(defaultColor);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var zone in particleImpactZone) zone.OnSpecificParticleAppliedUpdate += TakeOnColor;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var zone in particleImpactZone) zone.OnSpecificParticleAppliedUpdate -= TakeOnColor;
    }

    protected override void OnStarted()
    {
        if (!startRandomFromPalette) return;

        if (palette is { Colors.Length: > 0 }) ChangeColor(palette.Colors[SharedRandom.Range(0, palette.Colors.Length)]);
        else Log.Error($"Item wants to set a random color from palette, but no palette is specified: {Name}", SceneObject);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        startRandomFromPalette = false; // it has its colour from an earlier day
    }

    /// <summary>Food and others color an item again as they come back, by what it is made of. It was painted after that.</summary>
    internal void KeepRestoredColor()
    {
        if (restoredColor is { } color && color != currentColor) ChangeColor(color);
        restoredColor = null;
    }

    public virtual void ChangeColor(Color color)
    {
        hasCurrentColorBeenSet = true;
        currentColor = color;
        propertyBlock.Clear();
        foreach (var renderer in meshRenderers) Tint(renderer, color);
        foreach (var renderer in skinnedMeshRenderers) Tint(renderer, color);
        foreach (var effect in particles)
            if (effect != null) effect.Color = WithAlpha(color, effect.Color.Color.a);
        foreach (var light in lights)
            if (light != null) light.Color = WithAlpha(color, light.Color.a);
        foreach (var trail in trailRenderers)
            if (trail != null) trail.StartColor = WithAlpha(color, trail.StartColor.a);
        StateChanged();
        OnColorChanged?.Invoke(color);
    }

    /// <summary>White is no colour of its own: the materials show as they are.</summary>
    protected void Tint(Renderer renderer, Color color)
    {
        if (renderer == null) return;

        propertyBlock.Clear();
        if (color is not { r: 1f, g: 1f, b: 1f }) AssignColorsToPropertyBlock(renderer, color);
        renderer.SetPropertyBlock(propertyBlock);
    }

    protected virtual void AssignColorsToPropertyBlock(Renderer renderer, Color color)
    {
        var material = renderer.SharedMaterial != null ? renderer.SharedMaterial : Material.Plain;
        foreach (var property in TintedProperties)
            if (material.Has(property)) propertyBlock.SetColor(property, WithAlpha(color, material.GetColor(property).a));
    }

    private static Color WithAlpha(Color color, float alpha) => new(color.r, color.g, color.b, alpha);

    private void TakeOnColor(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 position) =>
        ChangeColor(Color.Lerp(currentColor, fluid.OverallColor, 1f - MathF.Pow(1f - FluidStrength, Time.Delta / Time.UsualStep)));

    // ---- animations: seconds of game time ----

    /// <summary>Shows the present colour, then fades towards another.</summary>
    public void FadeFromColor(Color color, float duration, float holdTime) => Animated.Animate(Animated.FadeFromColorRoutine(color, duration, holdTime));

    /// <summary>Fades to a colour, shows it for a while, and comes back.</summary>
    public void PingPongColor(Color color, float duration, float holdTime) => Animated.Animate(Animated.PingPongColorRoutine(color, duration, holdTime));

    /// <summary>What shares one colour is animated as one.</summary>
    protected virtual ColorableItem Animated => this;

    private void Animate(IEnumerator steps)
    {
        if (colorAnimation is { IsRunning: true })
        {
            Log.Warning("Tried to start a color animation while one was in progress");
            isAnimationReplaced = true;
            colorAnimation.Stop();
            isAnimationReplaced = false;
        }
        colorAnimation = Start(steps);
    }

    /// <summary>An item that is put away meanwhile wears the last colour at once; another animation goes on from the one it finds.</summary>
    private void EndAnimation(Color last)
    {
        if (isAnimationReplaced) return;

        colorAfterwards = null;
        ChangeColor(last);
    }

    private IEnumerator FadeFromColorRoutine(Color target, float duration, float holdTime)
    {
        var start = currentColor;
        colorAfterwards = target;
        try
        {
            yield return Wait.Seconds(holdTime);

            yield return Wait.Over(duration, way => ChangeColor(Color.Lerp(start, target, way)));
        }
        finally
        {
            EndAnimation(target);
        }
    }

    private IEnumerator PingPongColorRoutine(Color target, float duration, float holdTime)
    {
        var (start, last) = (currentColor, colorAfterwards ?? currentColor);
        colorAfterwards = last;
        try
        {
            yield return Go(start, target);
            yield return Wait.Seconds(holdTime);
            yield return Go(target, last);
        }
        finally
        {
            EndAnimation(last);
        }

        IEnumerator Go(Color from, Color to)
        {
            float began = Time.Now, way;
            do
            {
                way = Maths.Clamp01((Time.Now - began) / duration);
                ChangeColor(Color.Lerp(from, to, way));
                yield return null;
            }
            while (way < 1f);
        }
    }
}
