/// <summary>A piece of road: straight on, or a quarter of a circle to one side.</summary>
public class DriftyKartTrack : Component
{
    private const float Seam = 0.2f; // pieces overlap a little, so that nobody falls between them

    [Authored] private Transform nextTrackSpawnPos;
    [Authored] private float halfWidth;

    /// <summary>How far the middle of its circle is to the right of its start; 0 for a straight one.</summary>
    [Authored] private float bend;

    public Vector3 Exit => nextTrackSpawnPos.Position;

    /// <summary>Degrees from its start to its exit.</summary>
    public float Turn => 90f * MathF.Sign(bend);

    public bool IsBelow(Vector3 place)
    {
        var local = Transform.ToLocalPoint(place);
        bool isPast = bend == 0f ? local.z > nextTrackSpawnPos.LocalPosition.z + Seam : (local.x - bend) * MathF.Sign(bend) > Seam;
        return local.z > -Seam && !isPast && MathF.Abs(FindWay(place).aside) < halfWidth;
    }

    /// <summary>Which way it leads there, and how far to the right of its middle that is.</summary>
    public (Vector3 way, float aside) FindWay(Vector3 place)
    {
        var local = Transform.ToLocalPoint(place);
        if (bend == 0f) return (Transform.Forward, local.x);

        float side = MathF.Sign(bend);
        var arm = new Vector3(local.x - bend, 0f, local.z); // from the middle of its circle
        return (Transform.ToWorldDirection(new Vector3(arm.z, 0f, -arm.x).Normalized * side), (MathF.Abs(bend) - arm.Length) * side);
    }
}
