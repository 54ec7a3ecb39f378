using System.Collections;
using QuillfenVR;

/// <summary>Fills a block of a sand table with any cubes, at the press of the semicolon key.</summary>
public class TestSandCastleBuilder : Component
{
    /// <summary>Rows and columns left free in front and on the left.</summary>
    [Authored] private Vector2Int offset;

    /// <summary>Rows, columns and layers.</summary>
    [Authored] private Vector3Int size = new(3, 3, 3);
    [Authored] private SceneObject[] sandCubePrefabs = [];

    /// <summary>The box to build in; without one, the first that there is.</summary>
    [Authored] private SandBoxController sandBox;

    protected override void OnFrame()
    {
        if (Input.Keys[Key.Semicolon].WentDown) Start(Build());
    }

    private IEnumerator Build()
    {
        if (sandBox == null) sandBox = World.Current.Scenes.FindAll<SandBoxController>().FirstOrDefault();
        if (sandBox == null) yield break;

        for (int row = 0; row < size.x; row++)
            for (int column = 0; column < size.y; column++)
                for (int layer = 0; layer < size.z; layer++)
                {
                    var cell = sandBox.GetSandCubeCell(row + offset.x, column + offset.y, layer);
                    if (!cell.IsOccupied)
                        SpawnUtils.SpawnFromTemplate<SandCubeController>(MathUtils.Random(sandCubePrefabs)).CellAttachPoint.ForceAttachTo(
                            cell.AttachPoint, playEffects: false, mute: false);
                    yield return null;
                }
    }
}
