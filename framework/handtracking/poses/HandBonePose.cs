namespace QuillfenVR.HandTracking;

/// <summary>Where a bone is, and how it is turned.</summary>
public struct HandBonePose(Vector3 position, Quaternion rotation)
{
    private const float EqualWithin = 1e-10f, EqualTurn = 0.999999f;

    public Vector3 Position = position;
    public Quaternion Rotation = rotation;

    public static HandBonePose Default => new(Vector3.Zero, Quaternion.Identity);

    public static HandBonePose operator *(in HandBonePose a, in HandBonePose b) =>
        new(a.Position + (a.Rotation * b.Position), (a.Rotation * b.Rotation).Normalized);

    public readonly HandBonePose LocalToWorld(in HandBonePose local) => this * local;
    public readonly HandBonePose WorldToLocal(in HandBonePose world) =>
        new(Rotation.Inverse * (world.Position - Position), (Rotation.Inverse * world.Rotation).Normalized);

    public readonly HandBonePose LerpTowards(in HandBonePose other, float t, bool rotationOnly = false) =>
        new(rotationOnly ? Position : Vector3.Lerp(Position, other.Position, t), Quaternion.Slerp(Rotation, other.Rotation, Maths.Clamp01(t)).Normalized);

    /// <summary>Equal within a hundredth of a millimetre.</summary>
    public readonly bool IsNear(in HandBonePose other) =>
        (Position - other.Position).LengthSquared < EqualWithin && Quaternion.Dot(Rotation, other.Rotation) > EqualTurn;
}

/// <summary>What a source knows of a bone.</summary>
public struct HandBoneInfo
{
    public HandBoneId Id;

    /// <summary>Metres from the bone to the skin.</summary>
    public float Radius;

    /// <summary>Seen at this moment.</summary>
    public bool IsTracking;

    /// <summary>The source has this bone at all.</summary>
    public bool IsUsed;

    public static HandBoneInfo Default => new() { Id = HandBoneId.Invalid };
    public readonly bool IsValid => Id != HandBoneId.Invalid;
}
