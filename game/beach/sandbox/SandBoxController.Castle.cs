using QuillfenVR;

// The castle as a record that a card can carry, and back.
public partial class SandBoxController
{
    /// <summary>Templates of cubes and of decorations.</summary>
    [Authored] private WorldItemPrefabRelations sandCubeRelations, decoRelations;

    private SandcastleSerializable currentSerializedCastle;
    private bool isDirty = true;

    /// <summary>The castle as it is saved: one record for as long as nobody changes it.</summary>
    public SandcastleSerializable GetSerializedSandcastle()
    {
        if (!isDirty) return currentSerializedCastle;

        isDirty = false;
        return currentSerializedCastle = new()
        {
            SandCubes = [.. allOccupiedSandCubeCells.Select(static c => Record(c))],
            TableDecos = [.. allOccupiedTableDecoCells.Select(static c => new TableDecoSerializable
            {
                coordinates = c.Coords,
                decoItem = c.AttachedTableDeco.BuildWorldItemState(representsInstance: true),
            })],
            Height = allOccupiedSandCubeCells.Count == 0 ? 0 : allOccupiedSandCubeCells.Max(static c => c.Coords.z),
        };
    }

    private static SandCubeSerializable Record(SandCubeCellController cell)
    {
        var record = new SandCubeSerializable { coordinates = cell.Coords };
        cell.AttachedSandCube.PopulateCubeData(record);
        return record;
    }

    /// <summary>Builds a castle around what stands there: taken cells keep what they have.</summary>
    public void LoadCastleFromSerializable(SandcastleSerializable castle)
    {
        isLoadingCastle = true;
        foreach (var record in castle.SandCubes)
        {
            // A card from elsewhere may know cells that this table doesn't have.
            if (!IsInGrid(record.coordinates) || CellAt(record.coordinates).IsOccupied) continue;
            if (sandCubeRelations.GetPrefab(record.sandCubeDataName) is not { } template) continue;

            var cube = SpawnUtils.SpawnFromTemplate<SandCubeController>(template);
            if (Attach(cube.Get<AttachItem>(), CellAt(record.coordinates).AttachPoint)) cube.SetupUsingSerializable(record, decoRelations);
        }
        foreach (var record in castle.TableDecos)
        {
            if (!IsInGrid(record.coordinates)
                || CellAt(record.coordinates).IsOccupied
                || tableDecoCells[record.coordinates.x, record.coordinates.y].IsOccupied)
            {
                continue;
            }

            if (record.decoItem?.InstantiateItemFromSerializedInfo() is { } deco)
                Attach(deco.Get<AttachItem>(), tableDecoCells[record.coordinates.x, record.coordinates.y].AttachPoint);
        }
        isLoadingCastle = false;
    }

    private static bool Attach(AttachItem item, AttachPoint point)
    {
        point.Transform.Parent.SceneObject.SetActive(true);
        if (item.ForceAttachTo(point, playEffects: true, mute: false) != null) return true;

        Destroy(item.SceneObject); // or it would lie where the world begins
        return false;
    }
}
