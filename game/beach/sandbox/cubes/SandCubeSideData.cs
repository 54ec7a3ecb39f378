/// <summary>What one face of a kind of cube looks like: a region is sand if either of its two layers has it.</summary>
/// <remarks>
/// Written as it looks, in four rows of four and the spot in the middle; what both layers share is written once:
/// <code>
/// Arch: { SandCubeSideData: ["####" "#..#" "#..#" "#..#" "."] }
/// </code>
/// </remarks>
public class SandCubeSideData : Asset
{
    [Authored] private SandCubeSide primarySide = new(), secondarySide = new();

    public SandCubeSide PrimarySide => primarySide;
    public SandCubeSide SecondarySide => secondarySide;
    public bool FillsAnySpace => Array.Exists(GetSpaceFillList(), static isFilled => isFilled);
    public bool HasNoHoles => Array.TrueForAll(GetSpaceFillList(), static isFilled => isFilled);

    protected override void Read(ValueReader values, Sheet sheet)
    {
        if (!sheet.IsList)
        {
            base.Read(values, sheet);
            return;
        }
        string drawing = string.Concat(sheet.Items.Select(static row => row.Text));
        if (drawing.Length != SandCubeSide.Regions) throw new SheetException(sheet.Line, "a face has four rows of four regions, and one in the middle");

        primarySide = SandCubeSide.Draw(drawing);
    }

    public bool[] GetSpaceFillList() => [.. primarySide.spaces.Zip(secondarySide.spaces, static (first, second) => first || second)];

    /// <summary>Adds all that another face covers, as it is turned.</summary>
    public void FillAnyHolesCoveredBy(SandCubeSideDataInstance instance)
    {
        Cover(primarySide.spaces, instance.Primary);
        Cover(secondarySide.spaces, instance.Secondary);

        static void Cover(bool[] own, bool[] added)
        {
            for (int i = 0; i < own.Length; i++) own[i] |= added[i];
        }
    }

    public void SetContentsToFalse() => (primarySide, secondarySide) = (new(), new());

    // ---- for authors ----
    public void SetAllPrimaryTrue() => primarySide = new() { spaces = [.. Enumerable.Repeat(true, SandCubeSide.Regions)] };
    public void SetAllPrimaryFalse() => primarySide = new();
    public void SetSecondaryToInverseOfPrimary() => secondarySide = new() { spaces = Array.ConvertAll(primarySide.spaces, static isFilled => !isFilled) };
    public void CopyPrimaryToSecondary() => secondarySide = new() { spaces = [.. primarySide.spaces] };
}
