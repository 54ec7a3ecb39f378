namespace QuillfenVR.Audio;

/// <summary>A board that is read, also while somebody speaks or with full hands: captions and what is held stay beside it.</summary>
public class KeptClear : Component, IKeptClear
{
    /// <summary>Metres, across and up; its middle is here.</summary>
    [Authored] private Vector2 size;
    [Authored] private float farthestReader = 5f;
    [Authored] private bool isBeforeEyes, isFace;

    Vector3 IKeptClear.Middle => Transform.Position;
    Vector2 IKeptClear.HalfSize => size / 2f;
    float IKeptClear.FarthestReader => farthestReader;
    bool IKeptClear.IsBeforeEyes => isBeforeEyes;
    bool IKeptClear.IsFace => isFace;

    /// <summary>Somebody looks at it along this line.</summary>
    public bool IsMetBy(Ray sight)
    {
        var (from, way) = (Transform.ToLocalPoint(sight.origin), Transform.ToLocalDirection(sight.direction));
        if (from.z * way.z >= 0f) return false;

        var met = from - (way * (from.z / way.z));
        return MathF.Abs(met.x) < size.x / 2f && MathF.Abs(met.y) < size.y / 2f;
    }

    protected override void OnEnabled() => CaptionManager.Instance.KeptClear.Add(this);

    protected override void OnDisabled()
    {
        CaptionManager.Instance?.KeptClear.Remove(this);
    }
}
