namespace QuillfenVR;

/// <summary>Small chores with numbers, vectors, lists and chance.</summary>
public static class MathUtils
{
    public static Vector2 SetX(Vector2 v, float x) => new(x, v.y);
    public static Vector2 SetY(Vector2 v, float y) => new(v.x, y);

    public static Vector3 SetX(Vector3 v, float x) => new(x, v.y, v.z);
    public static Vector3 SetY(Vector3 v, float y) => new(v.x, y, v.z);
    public static Vector3 SetZ(Vector3 v, float z) => new(v.x, v.y, z);

    public static Vector4 SetX(Vector4 v, float x) => new(x, v.y, v.z, v.w);
    public static Vector4 SetY(Vector4 v, float y) => new(v.x, y, v.z, v.w);
    public static Vector4 SetZ(Vector4 v, float z) => new(v.x, v.y, z, v.w);
    public static Vector4 SetW(Vector4 v, float w) => new(v.x, v.y, v.z, w);

    public static Color SetR(Color c, float r) => new(r, c.g, c.b, c.a);
    public static Color SetG(Color c, float g) => new(c.r, g, c.b, c.a);
    public static Color SetB(Color c, float b) => new(c.r, c.g, b, c.a);
    public static Color SetA(Color c, float a) => new(c.r, c.g, c.b, a);

    public static Vector3 Abs(Vector3 v) => Vector3.Abs(v);

    /// <summary>Where a value lies in one range, carried over to another. Both may run downwards; the value is clamped.</summary>
    public static float Map(float value, float inMinimum, float inMaximum, float outMinimum, float outMaximum) =>
        Maths.Lerp(outMinimum, outMaximum, Maths.InverseLerp(inMinimum, inMaximum, value));

    public static bool IsInRangeInclusive(float x, float min, float max) => min <= x && x <= max;
    public static bool IsInRangeInclusive(int x, int min, int max) => min <= x && x <= max;
    public static bool IsInRangeExclusive(float x, float min, float max) => min < x && x < max;
    public static bool IsInRangeExclusive(int x, int min, int max) => min < x && x < max;

    public static bool IsIndexInRange<T>(IReadOnlyCollection<T> list, int index) => index >= 0 && index < list.Count;

    /// <summary>Of things in a ring: the one after the last is the first, and the one before that the last.</summary>
    public static int WrapIndex(int index, int count) => ((index % count) + count) % count;

    /// <summary>The first place of a value; -1 when it isn't there.</summary>
    public static int IndexOf<T>(IReadOnlyList<T> list, T value)
    {
        for (int i = 0; i < list.Count; i++)
            if (EqualityComparer<T>.Default.Equals(list[i], value)) return i;
        return -1;
    }

    /// <summary>One of the elements, all as likely.</summary>
    public static T Random<T>(IReadOnlyList<T> list) => list[SharedRandom.Range(0, list.Count)];

    public static void Shuffle<T>(IList<T> list)
    {
        for (int i = 0; i < list.Count - 1; i++)
        {
            int other = SharedRandom.Range(i, list.Count);
            (list[i], list[other]) = (list[other], list[i]);
        }
    }

    /// <summary>1 or -1.</summary>
    public static float RSign() => RBool() ? 1f : -1f;
    public static bool RBool() => SharedRandom.Value > 0.5f;

    // ---- division part by part; whole numbers are cut off towards zero ----

    /// <exception cref="DivideByZeroException">A part of the denominator is zero.</exception>
    public static Vector2 ScaleDivision(Vector2 numerator, Vector2 denominator)
    {
        RefuseZero(numerator, denominator, denominator.x, denominator.y);
        return new(numerator.x / denominator.x, numerator.y / denominator.y);
    }

    /// <inheritdoc cref="ScaleDivision(Vector2, Vector2)"/>
    public static Vector2Int ScaleDivision(Vector2Int numerator, Vector2Int denominator)
    {
        RefuseZero(numerator, denominator, denominator.x, denominator.y);
        return new(numerator.x / denominator.x, numerator.y / denominator.y);
    }

    /// <inheritdoc cref="ScaleDivision(Vector2, Vector2)"/>
    public static Vector3 ScaleDivision(Vector3 numerator, Vector3 denominator)
    {
        RefuseZero(numerator, denominator, denominator.x, denominator.y, denominator.z);
        return new(numerator.x / denominator.x, numerator.y / denominator.y, numerator.z / denominator.z);
    }

    /// <inheritdoc cref="ScaleDivision(Vector2, Vector2)"/>
    public static Vector3Int ScaleDivision(Vector3Int numerator, Vector3Int denominator)
    {
        RefuseZero(numerator, denominator, denominator.x, denominator.y, denominator.z);
        return new(numerator.x / denominator.x, numerator.y / denominator.y, numerator.z / denominator.z);
    }

    /// <inheritdoc cref="ScaleDivision(Vector2, Vector2)"/>
    public static Vector4 ScaleDivision(Vector4 numerator, Vector4 denominator)
    {
        RefuseZero(numerator, denominator, denominator.x, denominator.y, denominator.z, denominator.w);
        return new(numerator.x / denominator.x, numerator.y / denominator.y, numerator.z / denominator.z, numerator.w / denominator.w);
    }

    /// <summary>The rotation of a matrix that only turns and moves.</summary>
    public static Quaternion GetRotation(Matrix4x4 m)
    {
        return new(
            _copysign(Half(m[0, 0] - m[1, 1] - m[2, 2]), m[2, 1] - m[1, 2]),
            _copysign(Half(m[1, 1] - m[0, 0] - m[2, 2]), m[0, 2] - m[2, 0]),
            _copysign(Half(m[2, 2] - m[0, 0] - m[1, 1]), m[1, 0] - m[0, 1]),
            Half(m[0, 0] + m[1, 1] + m[2, 2]));

        static float Half(float trace) => MathF.Sqrt(MathF.Max(0f, 1f + trace)) / 2f;
    }

    /// <summary>The size of one number with the sign of another, where -0 counts as positive.</summary>
    public static float _copysign(float sizeval, float signval) => signval >= 0f ? MathF.Abs(sizeval) : -MathF.Abs(sizeval);

    /// <summary>Moves the scale of a collider's object into the collider's own measures.</summary>
    public static void NormalizeScale(Collider collider)
    {
        if (collider == null || collider.Transform.LocalScale == Vector3.One) return;

        var scale = collider.Transform.LocalScale;
        var size = Vector3.Abs(scale);
        switch (collider)
        {
            case BoxCollider box:
                box.Center = Vector3.Scale(box.Center, scale);
                box.Size = Vector3.Abs(Vector3.Scale(box.Size, scale));
                break;
            case SphereCollider sphere:
                sphere.Center = Vector3.Scale(sphere.Center, scale);
                sphere.Radius *= size.Largest;
                break;
            case CapsuleCollider capsule:
                capsule.Center = Vector3.Scale(capsule.Center, scale);
                if (!IsInRangeInclusive(capsule.Axis, 0, 2)) break;

                capsule.Height *= size[capsule.Axis];
                capsule.Radius *= MathF.Max(size[(capsule.Axis + 1) % 3], size[(capsule.Axis + 2) % 3]);
                break;
        }
        collider.Transform.LocalScale = Vector3.One;
    }

    private static void RefuseZero<T>(T numerator, T denominator, params ReadOnlySpan<float> parts)
    {
        int zero = parts.IndexOf(0f);
        if (zero < 0) return;

        char part = "XYZW"[zero];
        throw new DivideByZeroException(
            $"Attempted to divide the '{part}' component of the vector {numerator} by the '{part}' component of the vector {denominator}. Division by zero is not allowed.");
    }
}
