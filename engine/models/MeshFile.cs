/*
 * Writes a mesh as one block of bytes, a fixed head and then corners, triangles, bone weights,
 * bones and blend shapes, and reads it back. Write fills the body first and the head last, since
 * the head holds a sum of the body. ReadBounds takes only the head from the disk, while the public
 * Read loads the file into native memory, checks it and hands it to the private Read. That one
 * must take things in exactly the order Write put them, as nothing in the file names them.
 */
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Keeps a built mesh on the disk: half the size it has in memory, and too short or altered files are noticed.</summary>
internal static unsafe class MeshFile
{
    /// <summary>What a mesh is asked for before its corners. Both parts carry a sum, since either is read alone.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct Head
    {
        public Bounds Bounds;
        public ulong BoundsSum, RestSum;
    }

    /// <summary>A corner in 26 bytes.</summary>
    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    private struct Corner
    {
        /// <summary>
        /// Pack = 1 keeps the size at 12 + 6 + 8 = 26 bytes; the floats' alignment would round it
        /// up to 28. The struct goes to the disk as it lies, so a changed field changes the file's
        /// format.
        /// </summary>
        public Vector3 Position;
        public short X, Y, Z;
        public byte Red, Green, Blue, Shade, Gloss, Glow, Thin, Spare;
    }

    public static void Write(string path, Mesh mesh)
    {
        var data = new MemoryStream();
        data.Write(new byte[sizeof(Head)]);
        using var writer = new BinaryWriter(data);

        var corners = new Corner[mesh.VertexCount];
        for (int i = 0; i < corners.Length; i++) corners[i] = Pack(mesh.Positions[i], mesh.Normals[i], mesh.Colors[i], mesh.Finishes[i]);
        Write<Corner>(writer, corners);
        Write(writer, mesh.Triangles());
        Write(writer, mesh.BoneWeights);
        writer.Write(mesh.Bones.Length);
        foreach (var bone in mesh.Bones)
        {
            writer.Write(bone.Name);
            writer.Write(bone.Parent);
            // Even a single value gets a count of 1 before it, which is why reading takes element
            // [0].
            Write<Vector3>(writer, [bone.Position]);
            Write<Quaternion>(writer, [bone.Rotation]);
        }
        writer.Write(mesh.BlendShapes.Count);
        foreach (var shape in mesh.BlendShapes)
        {
            writer.Write(shape.Name);
            Write<Vector3>(writer, shape.Positions);
            Write<Vector3>(writer, shape.Normals);
        }
        byte[] bytes = data.ToArray();
        // BoundsSum covers the box alone, so ReadBounds can check it without the body. RestSum
        // starts behind the head, as a sum can't cover the bytes it is stored in.
        var head = new Head { Bounds = mesh.Bounds, BoundsSum = SumOf(mesh.Bounds), RestSum = SumOf(bytes.AsSpan(sizeof(Head))) };
        MemoryMarshal.Write(bytes, head);

        // Under another name first, so that nobody ever reads half a file.
        string draft = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
        // The process and thread numbers in the draft's name keep two writers of one path apart.
        // The draft lies in the same folder, so the move is a rename, and the last writer wins.
        File.WriteAllBytes(draft, bytes);
        File.Move(draft, path, overwrite: true);
    }

    /// <summary>The box around the corners, from the file's start. Null when there is no such file, or one that is damaged or can't be read.</summary>
    public static Bounds? ReadBounds(string path)
    {
        if (!File.Exists(path)) return null;

        try
        {
            using var file = File.OpenHandle(path);
            Span<byte> start = stackalloc byte[sizeof(Head)];
            if (RandomAccess.Read(file, start, 0) < sizeof(Head)) return null;

            var head = MemoryMarshal.Read<Head>(start);
            return head.BoundsSum == SumOf(head.Bounds) ? head.Bounds : null;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>Null when the file is damaged.</summary>
    public static Mesh? Read(string path, string name)
    {
        using var file = File.OpenHandle(path);
        int length = (int)RandomAccess.GetLength(file);
        // No array: a pool would keep the largest ones for each thread that has ever read, 20 MB in all.
        byte* bytes = (byte*)NativeMemory.Alloc((nuint)length);
        try
        {
            var all = new Span<byte>(bytes, length);
            // The mesh has to be finished before the finally block frees the memory that the
            // reader's spans point into.
            return RandomAccess.Read(file, all, 0) == length && IsWhole(all) ? Read(new UnmanagedMemoryStream(bytes, length), name) : null;
        }
        finally
        {
            NativeMemory.Free(bytes);
        }
    }

    /// <summary>
    /// The length is tested first, because reading a head from fewer bytes would throw. An empty
    /// file is turned away here too: 0 bytes of 0 were read, which the caller's own test lets pass.
    /// </summary>
    private static bool IsWhole(ReadOnlySpan<byte> bytes) =>
        bytes.Length >= sizeof(Head) && MemoryMarshal.Read<Head>(bytes).RestSum == SumOf(bytes[sizeof(Head)..]);

    private static Mesh Read(UnmanagedMemoryStream file, string name)
    {
        file.Position = sizeof(Head);
        using var reader = new BinaryReader(file);
        var mesh = new Mesh(name);
        Unpack(Read<Corner>(reader), mesh);
        mesh.SetTriangles(Read<int>(reader));
        mesh.BoneWeights = Read<BoneWeight>(reader);
        var bones = new Bone[reader.ReadInt32()];
        for (int i = 0; i < bones.Length; i++)
            bones[i] = new(reader.ReadString(), reader.ReadInt32(), Read<Vector3>(reader)[0], Read<Quaternion>(reader)[0]);
        mesh.SetBones(bones);
        int shapes = reader.ReadInt32();
        for (int i = 0; i < shapes; i++)
            mesh.BlendShapes.Add(new BlendShape(reader.ReadString(), Read<Vector3>(reader).ToArray(), Read<Vector3>(reader).ToArray()));
        return mesh;
    }

    private static ulong SumOf(Bounds bounds) => SumOf(MemoryMarshal.AsBytes(new ReadOnlySpan<Bounds>(in bounds)));

    private static ulong SumOf(ReadOnlySpan<byte> bytes)
    {
        var sum = new Fingerprint();
        sum.Add(bytes);
        return sum.Value;
    }

    private static Corner Pack(Vector3 position, Vector3 normal, Color color, Finish finish) => new()
    {
        Position = position,
        X = Short(normal.x), Y = Short(normal.y), Z = Short(normal.z),
        Red = Byte(color.r), Green = Byte(color.g), Blue = Byte(color.b), Shade = Byte(color.a),
        Gloss = Byte(finish.gloss), Glow = Byte(finish.glow), Thin = Byte(finish.thin),
    };

    private static void Unpack(ReadOnlySpan<Corner> packed, Mesh mesh)
    {
        var corners = mesh.MakeCorners(packed.Length);
        for (int i = 0; i < packed.Length; i++)
        {
            ref readonly var c = ref packed[i];
            corners.Positions[i] = c.Position;
            // Undoes Short: a normal's 0.5 was kept as 16384 and comes back as 0.50002.
            corners.Normals[i] = new Vector3(c.X, c.Y, c.Z) / short.MaxValue;
            corners.Colors[i] = new Color(c.Red / 255f, c.Green / 255f, c.Blue / 255f, c.Shade / 255f);
            corners.Finishes[i] = new Finish(c.Gloss / 255f, c.Glow / 255f, c.Thin / 255f);
        }
    }

    private static short Short(float x) => (short)MathF.Round(x * short.MaxValue);
    /// <summary>
    /// Clamped first, so that 1.2 gives 255 and doesn't overflow the byte; 0.5 gives 127.5, which
    /// rounds to the even 128.
    /// </summary>
    private static byte Byte(float x) => (byte)MathF.Round(Maths.Clamp01(x) * 255);

    private static void Write<T>(BinaryWriter writer, ReadOnlySpan<T> values) where T : unmanaged
    {
        // Counts elements, not bytes: three corners are a 3 and then 78 bytes.
        writer.Write(values.Length);
        writer.Write(MemoryMarshal.AsBytes(values));
    }

    /// <summary>Values as they lie in the buffer: to be copied before that is given back.</summary>
    private static ReadOnlySpan<T> Read<T>(BinaryReader reader) where T : unmanaged
    {
        int bytes = reader.ReadInt32() * sizeof(T);
        var stream = (UnmanagedMemoryStream)reader.BaseStream;
        // Goes round the reader to the stream's pointer, which works because BinaryReader takes no
        // bytes in advance. The position is then moved by hand, so that the reader goes on behind
        // the values. A count that reaches past the end makes the slice throw.
        var rest = new ReadOnlySpan<byte>(stream.PositionPointer, (int)(stream.Length - stream.Position));
        stream.Position += bytes;
        return MemoryMarshal.Cast<byte, T>(rest[..bytes]);
    }
}
