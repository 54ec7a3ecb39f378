using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Tidewick.Engine;

/// <summary>Keeps a built mesh on the disk: half the size it has in memory, and too short or altered files are noticed.</summary>
internal static class MeshFile
{
    private const int ChecksumBytes = 16;

    /// <summary>A corner in 26 bytes.</summary>
    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    private struct Corner
    {
        public Vector3 Position;
        public short X, Y, Z;
        public byte Red, Green, Blue, Shade, Gloss, Glow, Thin, Spare;
    }

    public static void Write(string path, Mesh mesh)
    {
        var data = new MemoryStream();
        data.Write(new byte[ChecksumBytes]);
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
        SHA256.HashData(bytes.AsSpan(ChecksumBytes)).AsSpan(0, ChecksumBytes).CopyTo(bytes);

        // Under another name first, so that nobody ever reads half a file.
        string draft = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
        File.WriteAllBytes(draft, bytes);
        File.Move(draft, path, overwrite: true);
    }

    /// <summary>Null when the file is damaged.</summary>
    public static Mesh? Read(string path, string name)
    {
        byte[] bytes = File.ReadAllBytes(path);
        if (bytes.Length < ChecksumBytes) return null;
        if (!SHA256.HashData(bytes.AsSpan(ChecksumBytes)).AsSpan(0, ChecksumBytes).SequenceEqual(bytes.AsSpan(0, ChecksumBytes))) return null;

        using var reader = new BinaryReader(new MemoryStream(bytes, ChecksumBytes, bytes.Length - ChecksumBytes));
        var mesh = new Mesh(name);
        Unpack(Read<Corner>(reader), mesh);
        mesh.SetTriangles(Read<int>(reader));
        mesh.BoneWeights = Read<BoneWeight>(reader);
        var bones = new Bone[reader.ReadInt32()];
        for (int i = 0; i < bones.Length; i++)
            bones[i] = new(reader.ReadString(), reader.ReadInt32(), Read<Vector3>(reader)[0], Read<Quaternion>(reader)[0]);
        mesh.SetBones(bones);
        int shapes = reader.ReadInt32();
        for (int i = 0; i < shapes; i++) mesh.BlendShapes.Add(new BlendShape(reader.ReadString(), Read<Vector3>(reader), Read<Vector3>(reader)));
        return mesh;
    }

    private static Corner Pack(Vector3 position, Vector3 normal, Color color, Finish finish) => new()
    {
        Position = position,
        X = Short(normal.x), Y = Short(normal.y), Z = Short(normal.z),
        Red = Byte(color.r), Green = Byte(color.g), Blue = Byte(color.b), Shade = Byte(color.a),
        Gloss = Byte(finish.gloss), Glow = Byte(finish.glow), Thin = Byte(finish.thin),
    };

    private static void Unpack(Corner[] corners, Mesh mesh)
    {
        var positions = new Vector3[corners.Length];
        var normals = new Vector3[corners.Length];
        var colors = new Color[corners.Length];
        var finishes = new Finish[corners.Length];
        for (int i = 0; i < corners.Length; i++)
        {
            ref readonly var c = ref corners[i];
            positions[i] = c.Position;
            normals[i] = new Vector3(c.X, c.Y, c.Z) / short.MaxValue;
            colors[i] = new Color(c.Red / 255f, c.Green / 255f, c.Blue / 255f, c.Shade / 255f);
            finishes[i] = new Finish(c.Gloss / 255f, c.Glow / 255f, c.Thin / 255f);
        }
        mesh.Positions = positions;
        mesh.Normals = normals;
        mesh.Colors = colors;
        mesh.Finishes = finishes;
    }

    private static short Short(float x) => (short)MathF.Round(x * short.MaxValue);
    private static byte Byte(float x) => (byte)MathF.Round(Maths.Clamp01(x) * 255);

    private static void Write<T>(BinaryWriter writer, ReadOnlySpan<T> values) where T : unmanaged
    {
        writer.Write(values.Length);
        writer.Write(MemoryMarshal.AsBytes(values));
    }

    private static T[] Read<T>(BinaryReader reader) where T : unmanaged
    {
        var values = new T[reader.ReadInt32()];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
        return values;
    }
}
