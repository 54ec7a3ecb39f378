/// <summary>The faces that one sees along a line, the nearest first.</summary>
public class SandCubeSideDataArrayContainer(SandCubeSideDataInstance[] cubeSideDatas)
{
    public SandCubeSideDataInstance[] cubeSideDatas = cubeSideDatas;

    public SandCubeSideDataArrayContainer() : this([]) { }

    public bool ContainsAnything => Array.Exists(cubeSideDatas, static face => face.sideData.FillsAnySpace);
}

/// <summary>A castle from one side: what is seen along each line. Lines that nobody judges have no entry.</summary>
public class SandCastleSide
{
    public SandCubeSideDataArrayContainer[] cubeArrays = [];

    public string ToDebugString(int xCount, int yCount)
    {
        var text = new System.Text.StringBuilder();
        for (int x = 0; x < xCount; x++)
        {
            for (int y = 0; y < yCount; y++)
                text.Append(cubeArrays[(x * yCount) + y] is not { } line ? 'N' : line.ContainsAnything ? 'X' : 'O');
            text.Append('\n');
        }
        return text.ToString();
    }
}
