/// <summary>A piece of road: straight on, or a quarter of a circle to one side.</summary>
public class DriftyKartTrack : Component
{
    private const float Seam = 0.2f; // pieces overlap a little, so that nobody falls between them

    [Authored] private Transform nextTrackSpawnPos;
    [Authored] private float halfWidth;

    /// <summary>From its start to the middle of its circle, to the right; 0 for a straight one.</summary>
    [Authored] private float bend;

    public Vector3 Exit => nextTrackSpawnPos.Position;

    /// <summary>Degrees from its start to its exit.</summary>
    public float Turn => 90f * MathF.Sign(bend);

    public bool IsBelow(Vector3 place)
    {
        var local = Transform.ToLocalPoint(place);
        if (local.z < -Seam) return false;
        if (bend == 0f) return MathF.Abs(local.x) < halfWidth && local.z < nextTrackSpawnPos.LocalPosition.z + Seam;

        float beyond = (local.x - bend) * MathF.Sign(bend);
        return beyond < Seam && MathF.Abs(new Vector2(beyond, local.z).Length - MathF.Abs(bend)) < halfWidth;
    }
}
