/// <summary>A castle that somebody built before the guest came.</summary>
public class SandcastleData : Asset
{
    [Authored] private SandcastleSerializable castleSerializable = new();
    [Authored] private string castleName = "";

    public SandcastleSerializable CastleSerializable => castleSerializable;

    /// <summary>Its author lists the cubes alone.</summary>
    protected override void OnLoaded()
    {
        foreach (var cube in castleSerializable.SandCubes) castleSerializable.Height = Math.Max(castleSerializable.Height, cube.coordinates.z);
    }

    public void StoreSandcastle(SandcastleSerializable castle) => castleSerializable = castle;
}
