/*
 * Puts the plant's style index onto its materials, colour and name. SetStyle stores the index and
 * goes through ReflectStyle, which calls the overridable UpdateRenderers, then passes the index to
 * the registered stylables and makes the plant hop. Waking and loading enter at ReflectStyle,
 * without reporting a change.
 */
using QuillfenVR;
using QuillfenVR.Saving;

// One kind of plant in several colours.
public partial class PlantableItem
{
    private const float PopScale = 1.05f;

    [Authored] private MeshRenderer[] styledRenderers = [];
    [Authored] private MaterialAndColor[] styleMaterials = [];

    /// <summary>Seconds of the hop that shows a new style.</summary>
    [Authored] private float scaleTweenTime = 0.15f;

    [SaveAndLoad] protected int styleIndex;

    private readonly List<IPlantStylable> stylables = [];

    public int StyleIndex => styleIndex;
    public float StyleValue => styleIndex;

    public void SetStyle(int newStyleIndex)
    {
        styleIndex = newStyleIndex;
        if (TryGet(out BloomingItem blooming)) blooming.ForgetStems();
        ReflectStyle();
        StateChanged();
    }

    /// <summary>It follows from now on, beginning with the present style.</summary>
    public void RegisterStylable(IPlantStylable stylable)
    {
        if (stylables.Contains(stylable)) return;

        stylables.Add(stylable);
        // Told at once, because ReflectStyle may not run again for long.
        stylable.ApplyPlantStyle(styleIndex);
    }

    public void UnregisterStylabe(IPlantStylable stylable) => stylables.Remove(stylable);

    public virtual void ReflectStyle()
    {
        if (!TryGet(out ShrubItem _)) UpdateRenderers(); // a shrub is green whatever its style
        foreach (var stylable in stylables) stylable.ApplyPlantStyle(styleIndex);
        if (!IsAwake || attachItem.ParentPoint is { IsRefilling: true }) return; // it is just growing into view

        Transform.StopTweens();
        // A hop may be cut off by the next one, so each starts from full size.
        Transform.LocalScale = Vector3.One;
        // Half the time up and half back: 0.075 seconds each way with the default.
        Transform.ScaleTo(PopScale, scaleTweenTime * 0.5f).Repeat(2, pingPong: true);
    }

    public virtual void UpdateRenderers()
    {
        // An index without a material leaves materials, colour and name as they were.
        if (!MathUtils.IsIndexInRange(styleMaterials, styleIndex)) return;

        var style = styleMaterials[styleIndex];
        foreach (var renderer in styledRenderers)
            if (renderer != null) renderer.SharedMaterial = style.material;
        WearColor(style.color);
        NameAfterStyle();
    }

    protected void WearColor(Color color)
    {
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(color, this);
    }

    protected void NameAfterStyle()
    {
        // Checked again for subclasses that choose their looks from another array: an index beyond
        // styleMaterials takes the affix away.
        if (MathUtils.IsIndexInRange(styleMaterials, styleIndex))
            WorldItem.SetNameAffix(new AffixAndType(styleMaterials[styleIndex].coloring.ToString(), NameAffixes.Color), this);
        else WorldItem.RemoveNameAffixes(this);
    }
}
