/// <summary>A castle that somebody built before the guest came.</summary>
public class SandcastleData : Asset
{
    [Authored] private SandcastleSerializable castleSerializable = new();
    [Authored] private string castleName = "";

    public SandcastleSerializable CastleSerializable => castleSerializable;

    public void StoreSandcastle(SandcastleSerializable castle) => castleSerializable = castle;
}
