using Numerics = System.Numerics;

namespace Tidewick.Engine;

/// <summary>A mesh's corners as bones and blend shapes have moved them. Worked out anew only when these have moved.</summary>
/// <remarks>On the processor: a hand takes some hundredths of a millisecond, and only while its fingers move.</remarks>
internal sealed class SkinnedPose(Mesh rest)
{
    // Shared by all: everything here happens on the main thread.
    private static Vector3[] positions = [], normals = [];

    private Mesh? posed; // many are only asked for their box
    private readonly Numerics.Matrix4x4[] bends = new Numerics.Matrix4x4[rest.BindPoses.Length];
    private readonly Numerics.Matrix4x4[] shownBends = new Numerics.Matrix4x4[rest.BindPoses.Length];
    private readonly Bounds[] reaches = Reaches(rest);
    private float[] shownWeights = [];

    /// <summary>The box around all that the bones move.</summary>
    public Bounds Bounds(Transform owner, Transform?[] bones)
    {
        if (reaches.Length == 0) return rest.Bounds;

        Bend(owner, bones);
        Bounds? all = null;
        for (int i = 0; i < reaches.Length; i++)
        {
            if (reaches[i].extents.x < 0) continue;

            var box = reaches[i].Transformed(bends[i]);
            if (all is { } known)
            {
                known.Encapsulate(box);
                all = known;
            }
            else all = box;
        }
        return all ?? rest.Bounds;
    }

    public Mesh Update(Transform owner, Transform?[] bones, float[] shapeWeights)
    {
        Bend(owner, bones);
        if (posed is not null && AreClose() && shapeWeights.AsSpan().SequenceEqual(shownWeights)) return posed;

        posed ??= rest.CopyToMove();
        bends.CopyTo(shownBends, 0);
        if (shownWeights.Length != shapeWeights.Length) shownWeights = new float[shapeWeights.Length];
        shapeWeights.CopyTo(shownWeights, 0);

        int count = rest.VertexCount;
        if (positions.Length < count) (positions, normals) = (new Vector3[count * 2], new Vector3[count * 2]);
        rest.Positions.CopyTo(positions);
        rest.Normals.CopyTo(normals);
        for (int i = 0; i < shapeWeights.Length; i++)
            if (shapeWeights[i] != 0) AddShape(rest.BlendShapes[i], shapeWeights[i] / 100);
        if (bends.Length > 0) MoveCorners(rest.BoneWeights);
        posed.Positions = positions.AsSpan(0, count);
        posed.Normals = normals.AsSpan(0, rest.Normals.Length);
        return posed;
    }

    /// <summary>How each bone moves the mesh away from its rest, in the owner's space.</summary>
    private void Bend(Transform owner, Transform?[] bones)
    {
        if (bends.Length == 0) return;

        var toOwner = owner.ToWorld.Inverse;
        for (int i = 0; i < bends.Length; i++)
        {
            var bone = i < bones.Length ? bones[i] : null;
            bends[i] = bone == null || ReferenceEquals(bone, owner) ? rest.BindPoses[i] : toOwner * bone!.ToWorld * rest.BindPoses[i];
        }
    }

    private void AddShape(BlendShape shape, float weight)
    {
        var (moves, turns) = (shape.Positions, shape.Normals);
        for (int i = 0; i < moves.Length; i++) positions[i] += moves[i] * weight;
        for (int i = 0; i < (turns?.Length ?? 0); i++) normals[i] += turns![i] * weight;
    }

    private void MoveCorners(ReadOnlySpan<BoneWeight> weights)
    {
        for (int i = 0; i < weights.Length; i++)
        {
            ref readonly var pull = ref weights[i];
            var bend = bends[pull.bone0];
            if (pull.weight0 < 0.999f)
            {
                bend *= pull.weight0;
                if (pull.weight1 > 0) bend += bends[pull.bone1] * pull.weight1;
                if (pull.weight2 > 0) bend += bends[pull.bone2] * pull.weight2;
                if (pull.weight3 > 0) bend += bends[pull.bone3] * pull.weight3;
            }
            positions[i] = Numerics.Vector3.Transform(positions[i], bend);
            normals[i] = Numerics.Vector3.TransformNormal(normals[i], bend);
        }
    }

    // A moving owner leaves noise in the last digits.
    private bool AreClose()
    {
        for (int i = 0; i < bends.Length; i++)
        {
            var way = bends[i] - shownBends[i];
            float most = MathF.Max(MathF.Max(Most(way.M11, way.M12, way.M13), Most(way.M21, way.M22, way.M23)), Most(way.M31, way.M32, way.M33));
            if (MathF.Max(most, Most(way.M41, way.M42, way.M43)) > 2e-5f) return false;
        }
        return true;

        static float Most(float x, float y, float z) => MathF.Max(MathF.Abs(x), MathF.Max(MathF.Abs(y), MathF.Abs(z)));
    }

    /// <summary>For each bone the box around the corners that it pulls on, at rest; inside out for a bone that pulls none.</summary>
    private static Bounds[] Reaches(Mesh rest)
    {
        var (low, high) = (new Vector3[rest.BindPoses.Length], new Vector3[rest.BindPoses.Length]);
        Array.Fill(low, Vector3.One * float.MaxValue);
        Array.Fill(high, Vector3.One * float.MinValue);
        for (int i = 0; i < rest.BoneWeights.Length; i++)
        {
            var pull = rest.BoneWeights[i];
            Grow(pull.bone0, pull.weight0, rest.Positions[i]);
            Grow(pull.bone1, pull.weight1, rest.Positions[i]);
            Grow(pull.bone2, pull.weight2, rest.Positions[i]);
            Grow(pull.bone3, pull.weight3, rest.Positions[i]);
        }
        return [.. low.Select((l, i) => l.x > high[i].x ? new Bounds(Vector3.Zero, -Vector3.One) : Engine.Bounds.FromMinMax(l, high[i]))];

        void Grow(int bone, float weight, Vector3 point)
        {
            if (weight > 0) (low[bone], high[bone]) = (Vector3.Min(low[bone], point), Vector3.Max(high[bone], point));
        }
    }
}
