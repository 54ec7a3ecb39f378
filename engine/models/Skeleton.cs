namespace Tidewick.Engine;

/// <summary>A joint of a mesh at rest, in the mesh's own space: z runs along the limb, so that x bends it, y swings it and z twists it.</summary>
/// <param name="Parent">Its place in the skeleton, always before this one; -1 for the first.</param>
public readonly record struct Bone(string Name, int Parent, Vector3 Position, Quaternion Rotation);

/// <summary>Collects the bones that a model's parts name, and hangs the parts' points on them.</summary>
internal sealed class Skeleton
{
    // The first bone is the object itself: what no part moves hangs on it.
    private readonly List<Bone> bones = [new("", -1, Vector3.Zero, Quaternion.Identity)];

    /// <summary>Empty when no part names a bone.</summary>
    public Bone[] Bones => bones.Count > 1 ? [.. bones] : [];

    /// <summary>A bone by name, made at its first mention.</summary>
    public int Add(string name, int parent, Vector3 position, Quaternion rotation)
    {
        int known = bones.FindIndex(b => b.Name == name);
        if (known >= 0) return known;

        bones.Add(new(name, parent, position, rotation));
        return bones.Count - 1;
    }

    /// <summary>Bones that share a strand evenly, each the parent of the next. A joint lies where its
    /// share begins; a point names the bone that is there already.</summary>
    public int[] AddChain(string[] names, int parent, Vector3[] strand, Vector3 up, in Matrix4x4 place)
    {
        int[] chain = new int[names.Length];
        for (int i = 0; i < names.Length; i++)
        {
            var (from, to) = (place.Point(On(strand, i / (float)names.Length)), place.Point(On(strand, (i + 1f) / names.Length)));
            if (names[i] != ".") parent = Add(names[i], parent, from, Quaternion.LookRotation(to - from, place.Vector(up)));
            chain[i] = parent;
        }
        return chain;
    }

    /// <summary>What pulls on a point of a surface: its strands' bones, mixed softly where one gives over to the next.</summary>
    /// <param name="chains">The bones of each strand; one chain serves all when there is only one.</param>
    /// <param name="seam">How far the mixing reaches to either side of a joint, in lengths of a bone.</param>
    public static BoneWeight Weigh(BareShape surface, int point, int[][] chains, float seam)
    {
        Span<(int Bone, float Weight)> pulls = stackalloc (int, float)[16];
        int count = 0;
        if (surface.Shares.Count == 0) Pull(pulls, ref count, chains[0], surface.Grades[point], 1);
        else foreach (var share in surface.Shares[point]) Pull(pulls, ref count, chains[Math.Min(share.Strand, chains.Length - 1)], share.Along, share.Share);

        pulls = pulls[..count];
        pulls.Sort(static (a, b) => b.Weight.CompareTo(a.Weight));
        float sum = 0;
        for (int i = 0; i < Math.Min(4, count); i++) sum += pulls[i].Weight;
        var (a, b, c, d) = (Of(pulls, 0), Of(pulls, 1), Of(pulls, 2), Of(pulls, 3));
        return new()
        {
            bone0 = a.Bone, bone1 = b.Bone, bone2 = c.Bone, bone3 = d.Bone,
            weight0 = a.Weight / sum, weight1 = b.Weight / sum, weight2 = c.Weight / sum, weight3 = d.Weight / sum,
        };

        static (int Bone, float Weight) Of(Span<(int, float)> pulls, int i) => i < pulls.Length ? pulls[i] : default;

        void Pull(Span<(int Bone, float Weight)> pulls, ref int count, int[] chain, float along, float share)
        {
            float at = along * chain.Length;
            int joint = (int)MathF.Round(at), own = Math.Clamp((int)at, 0, chain.Length - 1);
            float reach = joint > 0 && joint < chain.Length ? (at - joint) / seam : 1;
            if (MathF.Abs(reach) >= 1) Add(pulls, ref count, chain[own], share);
            else
            {
                float next = Maths.SmoothStep(0, 1, (reach + 1) / 2);
                Add(pulls, ref count, chain[joint - 1], share * (1 - next));
                Add(pulls, ref count, chain[joint], share * next);
            }
        }

        static void Add(Span<(int Bone, float Weight)> pulls, ref int count, int bone, float weight)
        {
            for (int i = 0; i < count; i++)
            {
                if (pulls[i].Bone != bone) continue;

                pulls[i].Weight += weight;
                return;
            }
            if (count < pulls.Length) pulls[count++] = (bone, weight);
        }
    }

    private static Vector3 On(Vector3[] strand, float along)
    {
        float at = along * (strand.Length - 1);
        int i = Math.Min((int)at, strand.Length - 2);
        return i < 0 ? strand[0] : Vector3.Lerp(strand[i], strand[i + 1], at - i);
    }
}
