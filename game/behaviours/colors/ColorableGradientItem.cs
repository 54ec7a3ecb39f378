/*
 * Keeps two colours, a pattern and a shimmer, and writes them to a set of renderers through a
 * property block. The setters store a value at once and report the change, but an active item is
 * redrawn a frame later, so that several changes share one redraw. Waking and loading redraw
 * without delay. All these paths end in UpdateStyleNow, which also tells the listeners.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Runs from one colour into another, with a pattern over it if wanted, and a shimmer.</summary>
public class ColorableGradientItem : PropertyItem
{
    private static readonly PropertyName Color1 = new("_Color"), Color2 = new("_Color2"),
        PatternIndex = new("_PatternIndex"), PatternTint = new("_PatternColor"), Shimmer = new("_Iridescence");

    [Authored] private MeshRenderer[] meshRenderers = [];
    [Authored, SaveAndLoad] private Color colorA, colorB;

    /// <summary>0 is none.</summary>
    [Authored, SaveAndLoad] private int pattern;
    [Authored, SaveAndLoad] private Color patternColor;

    /// <summary>0 to 1.</summary>
    [Authored, SaveAndLoad] private float iridescence;

    /// <summary>Starts in one of these colours.</summary>
    [Authored] private ColorPalette randomizationPalette;

    /// <summary>
    /// Shared by all the renderers, so it is cleared before each one is filled in.
    /// </summary>
    private readonly PropertyBlock propertyBlock = new();
    private Routine updateStyleCoroutine;

    /// <summary>
    /// Raised after the redraw, so for an active item it comes a frame after the setter.
    /// </summary>
    public event Action<ColorableGradientItem> OnStyleChanged = delegate { };

    public Color ColorA { get => colorA; set => Set(ref colorA, value); }
    public Color ColorB { get => colorB; set => Set(ref colorB, value); }
    public int Pattern { get => pattern; set => Set(ref pattern, value); }
    public Color PatternColor { get => patternColor; set => Set(ref patternColor, value); }
    public float Iridescence { get => iridescence; set => Set(ref iridescence, value); }

    public static bool IsMultiColor(WorldItem worldItem)
    {
        // Distance over red, green, blue and alpha together: 0.04 apart in red alone counts as one
        // colour, but 0.04 in both red and green makes about 0.057 and counts as two.
        const float visible = 0.05f;
        var item = worldItem.GetPropertyItem<ColorableGradientItem>();
        var (a, b) = (item.colorA, item.colorB);
        return (new Vector4(a.r, a.g, a.b, a.a) - new Vector4(b.r, b.g, b.b, b.a)).Length > visible;
    }

    /// <summary>
    /// Like IsMultiColor, it needs an item that has a ColorableGradientItem.
    /// </summary>
    public static bool HasPattern(WorldItem worldItem) => worldItem.GetPropertyItem<ColorableGradientItem>().pattern != 0;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        // One draw goes to all three, so the item starts in a single colour. The fields are
        // written directly, which reports no change of state.
        if (randomizationPalette != null) colorA = colorB = patternColor = MathUtils.Random(randomizationPalette.Colors);
        UpdateStyleNow();
    }

    /// <summary>What was saved wins over what was drawn.</summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        UpdateStyleNow();
    }

    private void Set<T>(ref T member, T value)
    {
        // Stored before anything else, so a getter gives the new value even while the renderers
        // still show the old one. Setting an equal value also reports and redraws.
        member = value;
        StateChanged();
        // An inactive item is drawn at once instead of waiting for a frame.
        if (!IsActive) UpdateStyleNow();
        else StartOnce(ref updateStyleCoroutine, UpdateStyleNextFrame());
    }

    /// <summary>Who changes several things at once causes one update.</summary>
    private IEnumerator UpdateStyleNextFrame()
    {
        yield return null;

        UpdateStyleNow();
    }

    public void UpdateStyleNow()
    {
        foreach (var renderer in meshRenderers)
        {
            if (renderer == null) continue;

            // A renderer without a material is treated as wearing the plain one, so the checks
            // below have something to ask.
            var worn = renderer.SharedMaterial ?? Material.Plain;
            // Otherwise a value set for the previous renderer would go along to one whose material
            // lacks that property.
            propertyBlock.Clear();
            if (worn.Has(Color1)) propertyBlock.SetColor(Color1, colorA);
            if (worn.Has(Color2)) propertyBlock.SetColor(Color2, colorB);
            if (worn.Has(PatternIndex)) propertyBlock.SetFloat(PatternIndex, pattern);
            if (worn.Has(PatternTint)) propertyBlock.SetColor(PatternTint, patternColor);
            if (worn.Has(Shimmer)) propertyBlock.SetFloat(Shimmer, iridescence);
            renderer.SetPropertyBlock(propertyBlock);
        }
        OnStyleChanged(this);
    }
}
