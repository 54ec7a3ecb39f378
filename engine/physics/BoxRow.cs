using System.Numerics;
using System.Runtime.CompilerServices;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>Boxes side by side, each on a layer: one more is held against several of them at once.</summary>
internal sealed class BoxRow
{
    // For each a row: the three least values, then the three greatest.
    private readonly float[][] rows = [[], [], [], [], [], []];
    private int[] layers = [];
    private int count;

    public void Clear() => count = 0;

    public void Add(in JBoundingBox box, int layer)
    {
        // What is left of the last vector holds nothing, so no box touches it.
        if (count % Vector<float>.Count == 0) Widen();
        (rows[0][count], rows[1][count], rows[2][count]) = (box.Min.X, box.Min.Y, box.Min.Z);
        (rows[3][count], rows[4][count], rows[5][count]) = (box.Max.X, box.Max.Y, box.Max.Z);
        layers[count] = 1 << layer;
        count++;
    }

    /// <summary>Whether a box has anything in common with one of these.</summary>
    /// <param name="mask">One bit for each layer that counts.</param>
    public bool IsTouched(in JBoundingBox box, int mask)
    {
        for (int i = 0; i < count; i += Vector<float>.Count)
            if (Meets(i, box, mask) != Vector<int>.Zero) return true;
        return false;
    }

    /// <summary>Lists the places of those that have anything in common with a box, in their order.</summary>
    public void Find(in JBoundingBox box, int mask, List<int> touched)
    {
        touched.Clear();
        for (int i = 0; i < count; i += Vector<float>.Count)
        {
            var meets = Meets(i, box, mask);
            if (meets == Vector<int>.Zero) continue;

            for (int lane = 0; lane < Vector<int>.Count; lane++)
                if (meets[lane] != 0) touched.Add(i + lane);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private Vector<int> Meets(int i, in JBoundingBox box, int mask) =>
        ~Vector.Equals(new Vector<int>(layers, i) & new Vector<int>(mask), Vector<int>.Zero)
        & Vector.LessThanOrEqual(new Vector<float>(rows[0], i), new Vector<float>(box.Max.X)) & Vector.LessThanOrEqual(new Vector<float>(rows[1], i), new Vector<float>(box.Max.Y))
        & Vector.LessThanOrEqual(new Vector<float>(rows[2], i), new Vector<float>(box.Max.Z))
        & Vector.GreaterThanOrEqual(new Vector<float>(rows[3], i), new Vector<float>(box.Min.X))
        & Vector.GreaterThanOrEqual(new Vector<float>(rows[4], i), new Vector<float>(box.Min.Y))
        & Vector.GreaterThanOrEqual(new Vector<float>(rows[5], i), new Vector<float>(box.Min.Z));

    private void Widen()
    {
        int end = count + Vector<float>.Count;
        if (layers.Length < end) Array.Resize(ref layers, Math.Max(end, layers.Length * 2));
        for (int i = 0; i < rows.Length; i++)
        {
            if (rows[i].Length < end) Array.Resize(ref rows[i], Math.Max(end, rows[i].Length * 2));
            rows[i].AsSpan(count, end - count).Fill(float.NaN);
        }
    }
}
