/*
 * Holds the liquids, colour, name and picture of a lidded cup, and passes the liquids on to the
 * dispenser that pours them. A new cup gets everything at once through SetLiquidAndLabel, which
 * the initer calls with its authored values. A loaded cup gets its saved members one by one, and
 * the dispenser is filled when loading is complete. Static checks let conditions ask what is
 * inside.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A cup to go: its lid stays on, its colour and its label say what is in it, and that pours out of the spout when it is tipped.</summary>
public class SealedCupController : PropertyItem
{
    /// <summary>Coloured by the drink.</summary>
    [Authored] private MeshRenderer cupRenderer;
    [Authored] private Picture label;
    [Authored] private Text labelName;
    [Authored] private GravityDispensingItem gravityDispensingItem;

    [SaveAndLoad] private List<WorldItemData> liquids = [];
    private Color cupColor;
    private string labelText;
    /// <summary>
    /// Only a picture decoded from saved bytes is kept here, as the cup owns that one and must
    /// destroy it. A picture handed to SetLiquidAndLabel is never destroyed by the cup.
    /// </summary>
    private Texture savedPicture;

    [SaveAndLoad]
    public Color CupColor
    {
        get => cupColor;
        set => cupRenderer.Tint = cupColor = value;
    }

    [SaveAndLoad]
    public string LabelText
    {
        get => labelText;
        set
        {
            // Null becomes empty text, and empty text takes the affix off the item's name instead
            // of adding a blank one.
            labelText = labelName.Value = value ?? "";
            if (labelText.Length == 0) WorldItem.RemoveNameAffixes(this);
            else WorldItem.SetNameAffix(new AffixAndType(labelText, NameAffixes.Label), this);
        }
    }

    /// <summary>The picture, as the content of a PNG file.</summary>
    [SaveAndLoad]
    public byte[] ImageData
    {
        get => label.Texture != null ? label.Texture.ToPng() : null;
        set
        {
            // A cup saved without a picture keeps the label it has.
            if (value is null) return;

            if (Texture.FromPng(value) is not { } picture) Log.Error("A cup's label holds no picture that can be shown", this);
            else
            {
                // The earlier decoded picture goes first, or loading again would leak it.
                if (savedPicture != null) Destroy(savedPicture);
                SetLabel(savedPicture = picture);
            }
        }
    }

    // For conditions on items.
    public static bool ContainsFluid(WorldItem item, WorldItemData fluid) =>
        item.GetPropertyItem<SealedCupController>() is { } cup && cup.liquids.Contains(fluid);
    /// <summary>
    /// Naming the same liquid twice asks for it only once.
    /// </summary>
    public static bool ContainsBothFluids(WorldItem item, WorldItemData one, WorldItemData other) => ContainsFluid(item, one) && ContainsFluid(item, other);
    public static bool ContainsAllFluids(WorldItem item, WorldItemData a, WorldItemData b, WorldItemData c) =>
        ContainsBothFluids(item, a, b) && ContainsFluid(item, c);

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (savedPicture != null) Destroy(savedPicture);
    }

    /// <summary>Come back from a saved game, it pours what it held.</summary>
    public override void DeserializationCompleted() => FillDispenser();

    public void SetLiquidAndLabel(IReadOnlyList<WorldItemData> liquidDatas, IReadOnlyList<Color> liquidColors, Texture picture, string text)
    {
        // Bad input is refused before anything changes, so the cup keeps its former state. The
        // check for zero also guards the division below.
        if (liquidDatas.Count == 0 || liquidDatas.Count != liquidColors.Count)
        {
            Log.Error("Invalid data provided to SetLiquidAndLabel", this);
            return;
        }
        LabelText = text;
        // A copy, so later changes to the caller's list don't reach the cup.
        liquids = [.. liquidDatas];
        FillDispenser();
        var sum = default(Vector4);
        foreach (var color in liquidColors) sum += new Vector4(color.r, color.g, color.b, color.a);
        // The plain mean of each channel: red (1, 0, 0, 1) and blue (0, 0, 1, 1) give (0.5, 0,
        // 0.5, 1).
        sum /= liquidColors.Count;
        CupColor = new(sum.x, sum.y, sum.z, sum.w);
        SetLabel(picture);
        StateChanged();
    }

    private void FillDispenser()
    {
        // Emptied first, so that filling again replaces the mixture instead of adding to it.
        gravityDispensingItem.RemoveMixedFluidTypes();
        gravityDispensingItem.SetFluidToDispense(null);
        foreach (var liquid in liquids) gravityDispensingItem.AddMixedFluidTypeToDispense(liquid);
    }

    private void SetLabel(Texture picture)
    {
        if (picture != null) label.Texture = picture;
    }
}

/// <summary>Says what is in a cup, and what is on it.</summary>
public class SealedCupPrefabIniter : ComponentTemplateIniter<SealedCupController>
{
    [Authored] private WorldItemData[] liquids = [];
    [Authored] private Texture picture;
    [Authored] private string text = "";

    /// <summary>
    /// Colours are derived from the liquids, so the two counts always match; an empty list is still
    /// refused, and then text and picture aren't applied either.
    /// </summary>
    protected override void Init(SealedCupController cup) =>
        cup.SetLiquidAndLabel(liquids, Array.ConvertAll(liquids, static l => l.OverallColor), picture, text);
}
