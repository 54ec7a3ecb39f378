/*
 * Compares the engine's world matrices with a plain multiplication over flat arrays. Prepare
 * builds the same trees for both sides, with parents ahead of their children. Each round shifts
 * the roots a little and reads the x of every part, so that no matrix can be left uncomputed.
 */
using Numerics = System.Numerics;

namespace Tidewick.Bench;

/// <summary>Moves 500 objects with 9 parts each, four levels deep, and reads where every part has got to.</summary>
public class TransformPass : Benchmark
{
    private const int Count = 500, Parts = 9;

    private readonly List<Transform> roots = [], all = [];
    private readonly Numerics.Matrix4x4[] local = new Numerics.Matrix4x4[Count * Parts], toWorld = new Numerics.Matrix4x4[Count * Parts];
    private readonly int[] parents = new int[Count * Parts];
    /// <summary>
    /// Shared by Ours and Bare, and each pushes it on, so the roots get a new place in either.
    /// </summary>
    private float x;
    private float sum;

    public override string Name => "World matrices of 4500 moving transforms";
    public override double Target => 6;

    public override void Prepare()
    {
        for (int i = 0; i < Count; i++)
        {
            Transform parent = null;
            for (int part = 0; part < Parts; part++)
            {
                int at = all.Count;
                // Parts 3 and 6 hang on the root, the others on the part before. In the second
                // tree, which starts at 9, part 3 is 12 with parent 9, and part 4 is 13 with
                // parent 12.
                parents[at] = part == 0 ? -1 : part % 3 == 0 ? at - part : at - 1;
                parent = part == 0 ? null : all[parents[at]];
                var t = new SceneObject("Part", parent, new Vector3(i, part, 0)).Transform;
                t.LocalRotation = Quaternion.Euler(part, i, 0);
                if (part == 0) roots.Add(t);
                all.Add(t);
                local[at] = Matrix4x4.PositionRotationScale(t.LocalPosition, t.LocalRotation, t.LocalScale);
            }
        }
    }

    public override void Ours()
    {
        x += 0.01f;
        foreach (var root in roots) root.LocalPosition = new Vector3(x, 0, 0);
        foreach (var t in all) sum += t.ToWorld.Position.x;
    }

    public override void Bare()
    {
        x += 0.01f;
        for (int i = 0; i < local.Length; i++)
        {
            if (parents[i] < 0) local[i].Translation = new Numerics.Vector3(x, 0, 0);
            // One pass is enough because a parent's index is lower than its child's. The local
            // matrix stands on the left, as System.Numerics multiplies row vectors; M41 is then
            // the x of the position.
            toWorld[i] = parents[i] < 0 ? local[i] : local[i] * toWorld[parents[i]];
            sum += toWorld[i].M41;
        }
    }
}
