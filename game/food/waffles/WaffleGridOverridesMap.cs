using QuillfenVR;

/// <summary>Cells that waffles of certain things have, whatever their pictures cover: a fork's prongs, the thin grip of a rolling pin.</summary>
public class WaffleGridOverridesMap : Asset
{
    public class WaffleGridOverrideData
    {
        [Authored] private WorldItemData associatedWID;

        /// <summary>The grid as one sees it, from the top: a # for each cell. What is empty or missing changes nothing.</summary>
        [Authored] private string[] waffleData = [];

        public WorldItemData AssociatedWID => associatedWID;
        public string[] WaffleData => waffleData;
    }

    [Authored] private WaffleGridOverrideData[] overrideDatas = [];

    public void AddCells(WorldItemData kind, bool[,] cells)
    {
        if (Array.Find(overrideDatas, d => d.AssociatedWID == kind) is not { } data) return;

        int width = cells.GetLength(0), top = cells.GetLength(1) - 1;
        for (int row = 0; row < data.WaffleData.Length; row++)
            for (int column = 0; column < data.WaffleData[row].Length; column++)
                if (data.WaffleData[row][column] == '#') cells[width - 1 - column, top - row] = true; // the grid is seen from behind
    }
}
