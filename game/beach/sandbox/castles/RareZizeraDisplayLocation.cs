using System.Collections;
using QuillfenVR;

/// <summary>Shows castles so large that one could live in them.</summary>
public class RareZizeraDisplayLocation : CastleDisplay
{
    private const float WithinReach = 1.6f; // metres

    // Heights in the world: of the table once the castle is seen, and of the castle's top before.
    [Authored] private float targetWorldHeightForBase, startingWorldHeightForTopOfCastle;
    [Authored] private float RarezizeraSizeMultiplier = 20f;

    protected override Vector3 ShownAt => MathUtils.SetY(Table.Position, targetWorldHeightForBase);
    protected override Vector3 HiddenAt(int layers) => MathUtils.SetY(Table.Position, startingWorldHeightForTopOfCastle - (HeightPerCube * layers));
    protected override void MoveTable(Vector3 to) => Table.Position = to;

    protected override IEnumerator Build(SandcastleSerializable castle)
    {
        LoadCastleFromSerializable(castle);
        // Whoever has just put the card in still looks at the slot.
        if (Vector3.Distance(Rig.CameraTransform.Position, Reader) < WithinReach)
            DesktopPlayer.Show(ShownAt + (Vector3.Up * (HeightPerCube * castle.Height * 0.5f)));
        yield break;
    }

    /// <summary>All cubes at once.</summary>
    public void LoadCastleFromSerializable(SandcastleSerializable castle)
    {
        foreach (var _ in Place(castle, RarezizeraSizeMultiplier, raisedBy: 0.5f)) { }
    }
}
