using System.Runtime.CompilerServices;

namespace Tidewick.Engine;

/// <summary>Collects what renderers want to be drawn, for one camera or one command, and draws equal things together.</summary>
/// <remarks>Solid things go from near to far, so that what is hidden costs little; blended ones from far to near.</remarks>
public sealed class DrawList
{
    private static readonly Material PlainShadow = new(Shader.Lit);

    private Instance[] objects = new Instance[64], sorted = new Instance[64];
    private Entry[] entries = new Entry[64];
    private Batch[] batches = new Batch[16];
    private int[] buckets = new int[64];
    private ulong[] keys = new ulong[64];
    private int[] order = new int[64];
    private readonly List<Run> runs = [];
    private readonly List<JoinedFlats> joinedFlats = [];
    private int count, batchCount, joinedCount;
    private Vector3 eye;
    private bool isForShadows;
    private ObjectBuffer? buffer;

    internal int Count => count;

    /// <summary>Drawn with this shader instead of the materials' own.</summary>
    internal Shader? OverrideShader { get; set; }
    internal Shader? SolidOverrideShader { get; set; }

    /// <summary>Whether what is added next shows its back too.</summary>
    internal bool ShowsBothSides { get; set; }

    /// <summary>Adds one part of a mesh. Nothing happens without a mesh or a material.</summary>
    /// <param name="mesh">What to draw.</param>
    /// <param name="subMesh">Its part.</param>
    /// <param name="material">How to draw it.</param>
    /// <param name="place">Maps the mesh to the world.</param>
    /// <param name="values">Win over the material's values.</param>
    /// <param name="sortingOrder">Breaks ties among blended things.</param>
    /// <param name="tint">Multiplies the material's colour.</param>
    public void Add(Mesh? mesh, int subMesh, Material? material, in Matrix4x4 place, PropertyBlock? values = null, int sortingOrder = 0, Color? tint = null) =>
        Add(mesh, subMesh, material, place, values, sortingOrder, tint, 0);

    /// <summary>Empties the list for a view from a point.</summary>
    internal void Begin(Vector3 from, bool forShadows = false)
    {
        (count, batchCount, joinedCount, eye, isForShadows) = (0, 0, 0, from, forShadows);
        Array.Clear(buckets);
        runs.Clear();
        (OverrideShader, SolidOverrideShader, ShowsBothSides) = (null, null, false);
    }

    /// <param name="number">This object's place in the values' arrays.</param>
    internal void Add(Mesh? mesh, int subMesh, Material? material, in Matrix4x4 place, PropertyBlock? values, int sortingOrder, Color? tint, int number)
    {
        if (mesh == null || material == null) return;

        if (isForShadows)
        {
            if (material!.RenderQueue >= RenderQueue.Transparent) return;
            if (!material.Shader.HasOwnOutline) (material, values) = (PlainShadow, null);
        }
        if (count == entries.Length) Grow();

        ref var thing = ref objects[count];
        thing.SetPlace(place);
        var (x, y, z) = ((Vector3)thing.X, (Vector3)thing.Y, (Vector3)thing.Z);
        var facing = ShowsBothSides ? Facing.Both : Vector3.Dot(Vector3.Cross(x, y), z) < 0 ? Facing.Mirrored : Facing.Usual;
        int batchPlace = FindBatch(mesh!, subMesh, material!, values, facing);
        ref var batch = ref batches[batchPlace];

        (thing.Property0, thing.Property1, thing.Property2) = (batch.Property0, batch.Property1, batch.Property2);
        if (values is not null) Override(ref thing, batch.Shader.ObjectProperties, values, number);
        if (tint is { } t && batch.Shader.ObjectProperties is [var first, ..] && first == PropertyName.Color)
            thing.Property0 = new Vector4(thing.Property0.x * t.r, thing.Property0.y * t.g, thing.Property0.z * t.b, thing.Property0.w * t.a);

        float distance = Vector3.Distance(place.Point(mesh!.Bounds.center), eye);
        batch.Nearest = MathF.Min(batch.Nearest, distance);
        batch.Count++;
        entries[count++] = new Entry { Batch = batchPlace, Distance = distance, Order = sortingOrder };
    }

    /// <summary>Puts everything in order and hands it to the card. Call it once, then <see cref="Draw"/> as often as needed.</summary>
    internal void Finish(GraphicsDevice device)
    {
        if (count == 0) return;

        int placed = PlaceSolid();
        PlaceBlended(placed);
        if (buffer is null || buffer.Device != device) buffer = new ObjectBuffer(device);
        buffer.Fill(sorted.AsSpan(0, count));
    }

    /// <summary>Draws what lies in a range of render queues.</summary>
    internal void Draw(GraphicsDevice device, int fromQueue = 0, int beforeQueue = int.MaxValue)
    {
        int keywords = isForShadows ? Shader.ShadowPass : device.Canvas.Keywords;
        foreach (var run in runs)
        {
            ref var batch = ref batches[run.Batch];
            if (batch.Queue < fromQueue || batch.Queue >= beforeQueue) continue;

            if (device.Canvas.Prepare(batch.Material, batch.Shader, batch.Values, keywords, batch.Facing))
                CardMesh.Of(batch.Mesh, device).Draw(batch.SubMesh, buffer!, run.First, run.Count);
        }
    }

    private static void Override(ref Instance thing, PropertyName[] names, PropertyBlock values, int number)
    {
        if (names.Length > 0 && values.TryGet(names[0].Id, number, out var value)) thing.Property0 = value;
        if (names.Length > 1 && values.TryGet(names[1].Id, number, out value)) thing.Property1 = value;
        if (names.Length > 2 && values.TryGet(names[2].Id, number, out value)) thing.Property2 = value;
    }

    /// <summary>Things that can be drawn in one go share a batch: same mesh, material and facing, and no values that only a whole draw can have.</summary>
    private int FindBatch(Mesh mesh, int subMesh, Material material, PropertyBlock? values, Facing facing)
    {
        var shader = OverrideShader ?? (material.RenderQueue < RenderQueue.Transparent ? SolidOverrideShader : null) ?? material.Shader;
        if (values is not null && values.IsOnly(shader.ObjectProperties)) values = null;

        uint hash = ((uint)mesh.Id * 0x9E3779B1u) ^ ((uint)material.Id * 0x85EBCA77u) ^ ((uint)subMesh << 8) ^ ((uint)facing * 0xC2B2AE3Du);
        if (values is not null) hash ^= (uint)RuntimeHelpers.GetHashCode(values);
        hash ^= hash >> 15;
        uint at = hash;
        for (; buckets[at & (buckets.Length - 1)] is > 0 and var known; at++)
        {
            ref var batch = ref batches[known - 1];
            if (ReferenceEquals(batch.Mesh, mesh)
                && ReferenceEquals(batch.Material, material)
                && batch.SubMesh == subMesh
                && ReferenceEquals(batch.Values, values)
                && batch.Facing == facing)
            {
                return known - 1;
            }
        }

        if (batchCount == batches.Length) Array.Resize(ref batches, batchCount * 2);
        batches[batchCount] = new Batch
        {
            Hash = hash,
            Mesh = mesh,
            SubMesh = subMesh,
            Material = material,
            Shader = shader,
            Values = values,
            Facing = facing,
            Queue = material.RenderQueue,
            Nearest = float.MaxValue,
            Property0 = Common(0),
            Property1 = Common(1),
            Property2 = Common(2),
        };
        buckets[at & (buckets.Length - 1)] = ++batchCount;
        int made = batchCount - 1;
        if (batchCount * 2 > buckets.Length) SpreadBuckets();
        return made;

        Vector4 Common(int place) => place < shader.ObjectProperties.Length ? CardShader.Find(shader.ObjectProperties[place].Id, material, null) : default;
    }

    private void SpreadBuckets()
    {
        buckets = new int[buckets.Length * 4];
        for (int i = 0; i < batchCount; i++)
        {
            uint at = batches[i].Hash;
            while (buckets[at & (buckets.Length - 1)] > 0) at++;
            buckets[at & (buckets.Length - 1)] = i + 1;
        }
    }

    /// <summary>Solid things batch by batch, the one with the nearest thing first.</summary>
    private int PlaceSolid()
    {
        int solid = 0;
        for (int i = 0; i < batchCount; i++)
        {
            if (batches[i].Queue >= RenderQueue.Transparent) continue;

            keys[solid] = ((ulong)batches[i].Queue << 32) | BitConverter.SingleToUInt32Bits(batches[i].Nearest);
            order[solid++] = i;
        }
        keys.AsSpan(0, solid).Sort(order.AsSpan(0, solid));

        int placed = 0;
        for (int i = 0; i < solid; i++)
        {
            ref var batch = ref batches[order[i]];
            runs.Add(new Run(order[i], placed, batch.Count));
            batch.Next = placed;
            placed += batch.Count;
        }
        for (int i = 0; i < count && placed > 0; i++)
        {
            ref var batch = ref batches[entries[i].Batch];
            if (batch.Queue < RenderQueue.Transparent) sorted[batch.Next++] = objects[i];
        }
        return placed;
    }

    /// <summary>Blended things one by one, the farthest first; neighbours of one batch still share a draw, and so do neighbouring signs.</summary>
    private void PlaceBlended(int placed)
    {
        if (placed == count) return;

        int blended = 0;
        for (int i = 0; i < count; i++)
        {
            ref var entry = ref entries[i];
            int queue = batches[entry.Batch].Queue;
            if (queue < RenderQueue.Transparent) continue;

            keys[blended] = ((ulong)queue << 48) | ((ulong)(ushort)(entry.Order + 0x8000) << 32) | ~BitConverter.SingleToUInt32Bits(entry.Distance);
            order[blended++] = i;
        }
        keys.AsSpan(0, blended).Sort(order.AsSpan(0, blended));
        KeepOrderOfEqual(blended);

        for (int i = 0; i < blended; i++, placed++)
        {
            int signs = CountJoined(order.AsSpan(i, blended - i));
            if (signs > 1)
            {
                Join(order.AsSpan(i, signs), placed);
                (i, placed) = (i + signs - 1, placed + signs - 1);
                continue;
            }
            sorted[placed] = objects[order[i]];
            int batch = entries[order[i]].Batch;
            if (i > 0 && runs[^1].Batch == batch) runs[^1] = runs[^1] with { Count = runs[^1].Count + 1 };
            else runs.Add(new Run(batch, placed, 1));
        }
    }

    /// <summary>Where nothing else decides, what came first is painted first: the letters of a panel lie on its buttons.</summary>
    private void KeepOrderOfEqual(int length)
    {
        for (int from = 0, to = 1; to <= length; to++)
        {
            if (to < length && keys[to] == keys[from]) continue;

            if (to - from > 1) order.AsSpan(from, to - from).Sort();
            from = to;
        }
    }

    /// <summary>How many of the next things can be one mesh.</summary>
    private int CountJoined(ReadOnlySpan<int> next)
    {
        ref var first = ref batches[entries[next[0]].Batch];
        if (!first.Mesh.CanBeJoined || first.Values is not null || first.Shader != Shader.Sprite) return 1;

        ref var look = ref objects[next[0]];
        for (int i = 1; i < next.Length; i++)
        {
            ref var batch = ref batches[entries[next[i]].Batch];
            ref var thing = ref objects[next[i]];
            if (!batch.Mesh.CanBeJoined
                || batch.Values is not null
                || !ReferenceEquals(batch.Material, first.Material)
                || !thing.Property0.Equals(look.Property0)
                || !thing.Property1.Equals(look.Property1))
            {
                return i;
            }
        }
        return next.Length;
    }

    private void Join(ReadOnlySpan<int> things, int placed)
    {
        if (joinedCount == joinedFlats.Count) joinedFlats.Add(new JoinedFlats());
        var joined = joinedFlats[joinedCount++];
        joined.Begin();
        foreach (int thing in things) joined.Add(batches[entries[thing].Batch].Mesh, objects[thing]);
        joined.Finish();

        sorted[placed] = objects[things[0]];
        sorted[placed].SetPlace(Matrix4x4.Identity);
        if (batchCount == batches.Length) Array.Resize(ref batches, batchCount * 2);
        batches[batchCount] = batches[entries[things[0]].Batch] with { Mesh = joined.Mesh, SubMesh = 0, Facing = Facing.Usual };
        runs.Add(new Run(batchCount++, placed, 1));
    }

    private void Grow()
    {
        int size = count * 2;
        Array.Resize(ref objects, size);
        Array.Resize(ref entries, size);
        sorted = new Instance[size];
        keys = new ulong[size];
        order = new int[size];
    }

    private struct Entry
    {
        public int Batch, Order;
        public float Distance;
    }

    private struct Batch
    {
        public Mesh Mesh;
        public Material Material;
        public Shader Shader;
        public PropertyBlock? Values;
        public int SubMesh, Queue, Count, Next;
        public uint Hash;
        public Facing Facing;
        public float Nearest;
        public Vector4 Property0, Property1, Property2;
    }

    /// <summary>One draw call.</summary>
    private readonly record struct Run(int Batch, int First, int Count);
}
