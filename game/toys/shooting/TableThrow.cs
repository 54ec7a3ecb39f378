/// <summary>A fast hand is often past the rim when it lets go of what it throws over a table.</summary>
public static class TableThrow
{
    private const float Farthest = 1f; // metres past the rim; beyond, something else was meant

    /// <summary>False for a throw that has nothing to do with the table.</summary>
    /// <param name="least">With <paramref name="most"/>, where a thing may begin to fall, as the table sees it.</param>
    public static bool BringBackOver(Transform table, Body body, Vector3 least, Vector3 most)
    {
        var thrown = table.ToLocalPoint(body.Position);
        var inside = new Vector3(Math.Clamp(thrown.x, least.x, most.x), Math.Clamp(thrown.y, least.y, most.y), Math.Clamp(thrown.z, least.z, most.z));
        if (Vector3.Distance(thrown, inside) > Farthest) return false;

        body.Position = table.ToWorldPoint(inside);
        return true;
    }
}
