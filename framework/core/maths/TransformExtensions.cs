/*
 * Shorthands for changing one axis of a position or scale, resetting or matching a pose, finding a
 * component upwards and tidying a copy's name. The position setters read the whole vector, swap
 * one part through MathUtils and assign the result back. The flips share one private method that
 * takes the axis as 0, 1 or 2.
 */
namespace QuillfenVR;

public static class TransformExtensions
{
    public static void SetLocalPositionXOnly(this Transform t, float x) => t.LocalPosition = MathUtils.SetX(t.LocalPosition, x);
    public static void SetLocalPositionYOnly(this Transform t, float y) => t.LocalPosition = MathUtils.SetY(t.LocalPosition, y);
    public static void SetLocalPositionZOnly(this Transform t, float z) => t.LocalPosition = MathUtils.SetZ(t.LocalPosition, z);
    /// <summary>
    /// Along a world axis: below a turned parent this can change several parts of the local
    /// position.
    /// </summary>
    public static void SetGlobalPositionXOnly(this Transform t, float x) => t.Position = MathUtils.SetX(t.Position, x);
    public static void SetGlobalPositionYOnly(this Transform t, float y) => t.Position = MathUtils.SetY(t.Position, y);
    public static void SetGlobalPositionZOnly(this Transform t, float z) => t.Position = MathUtils.SetZ(t.Position, z);

    /// <summary>
    /// All three are local, so the object ends up at its parent's origin, turned and scaled like
    /// the parent.
    /// </summary>
    public static void SetToDefaultPosRotScale(this Transform t)
    {
        t.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        t.LocalScale = Vector3.One;
    }

    /// <summary>
    /// Works in world space, so the two may have different parents; the scale is left alone.
    /// </summary>
    public static void MatchPositionAndRotation(this Transform t, Transform other) => t.SetPose(other.Position, other.Rotation);

    // Mirror an axis of the scale, or put it right again.
    public static void SetXScaleFlipped(this Transform t, bool flipped) => t.SetScaleFlipped(0, flipped);
    public static void SetYScaleFlipped(this Transform t, bool flipped) => t.SetScaleFlipped(1, flipped);
    public static void SetZScaleFlipped(this Transform t, bool flipped) => t.SetScaleFlipped(2, flipped);

    /// <summary>The component on this object or else on the nearest above that has one, active or not.</summary>
    public static T SearchUpwardsForComponent<T>(this Transform t) where T : class => t.GetAbove<T>(includeInactive: true);

    /// <summary>Takes the mark of a copy off an object's name.</summary>
    public static void RemoveCloneFromName(this SceneObject copy)
    {
        const string mark = "(Clone)";
        // Takes off one mark at most: Rock(Clone)(Clone) becomes Rock(Clone). A mark in the middle
        // of a name stays.
        if (copy.Name.EndsWith(mark, StringComparison.Ordinal)) copy.Name = copy.Name[..^mark.Length];
    }

    private static void SetScaleFlipped(this Transform t, int axis, bool flipped)
    {
        var scale = t.LocalScale;
        // The sign is set, not toggled, so repeating a call changes nothing: -2 stays -2 when
        // flipped and becomes 2 when not.
        scale[axis] = flipped ? -MathF.Abs(scale[axis]) : MathF.Abs(scale[axis]);
        t.LocalScale = scale;
    }
}
