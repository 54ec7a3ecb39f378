using System.Buffers.Binary;

namespace QuillfenVR;

/// <summary>Makes the smallest mesh that carries the same as others do, so that a shader can be tried on it before those are seen.</summary>
public static class VertexLayoutQuadGenerator
{
    public enum VertexAttribute
    {
        Position, Normal, Tangent, Color,
        TexCoord0, TexCoord1, TexCoord2, TexCoord3, TexCoord4, TexCoord5, TexCoord6, TexCoord7,
        BlendWeight, BlendIndices,
    }

    public enum VertexAttributeFormat { Float32, Float16, UNorm8, SNorm8, UNorm16, SNorm16, UInt8, SInt8, UInt16, SInt16, UInt32, SInt32 }

    private static readonly Vector3[] QuadPositions = [new(-0.5f, -0.5f, 0f), new(0.5f, -0.5f, 0f), new(0.5f, 0.5f, 0f), new(-0.5f, 0.5f, 0f)];
    private static readonly Vector3[] QuadNormals = [Vector3.Forward, Vector3.Forward, Vector3.Forward, Vector3.Forward];

    /// <summary>One thing that each corner carries.</summary>
    public struct SerializedVertexAttributeDescriptor(VertexAttribute attribute, VertexAttributeFormat format, int dimension, int stream)
    {
        public VertexAttribute attribute = attribute;
        public VertexAttributeFormat format = format;

        /// <summary>How many numbers.</summary>
        public int dimension = dimension;

        /// <summary>Which buffer they lie in.</summary>
        public int stream = stream;

        internal readonly int Size => GetSizeOfFormat(format) * dimension;

        public override readonly int GetHashCode() => unchecked(((((((17 * 23) + (int)attribute) * 23) + (int)format) * 23) + dimension) * 23) + stream;
    }

    /// <summary>All that each corner carries, in order. Two layouts are the same when their numbers are.</summary>
    public struct VertexLayout : IEquatable<VertexLayout>
    {
        /// <summary>What is stored of it.</summary>
        public SerializedVertexAttributeDescriptor[] serializedDescriptors;

        private int _hashCode;

        public VertexLayout(params SerializedVertexAttributeDescriptor[] descriptors)
        {
            serializedDescriptors = descriptors;
            DeserializeDescriptors();
        }

        /// <summary>The layout of a mesh: its shape is the first stream, its looks are the second.</summary>
        public VertexLayout(Mesh mesh) : this([.. DescriptorsOf(mesh)]) { }

        public SerializedVertexAttributeDescriptor[] Descriptors { get; private set; }

        /// <summary>For a layout that has been read from a text.</summary>
        public void DeserializeDescriptors()
        {
            (Descriptors, _hashCode) = (serializedDescriptors, 17);
            foreach (var descriptor in Descriptors) _hashCode = unchecked((_hashCode * 13) + descriptor.GetHashCode());
        }

        public readonly Dictionary<int, VertexLayout> GetStreamLayouts() =>
            Descriptors.GroupBy(static d => d.stream).ToDictionary(static s => s.Key, static s => new VertexLayout([.. s]));

        public readonly bool Equals(VertexLayout other) => _hashCode == other._hashCode;
        public override readonly bool Equals(object other) => other is VertexLayout layout && Equals(layout);
        public override readonly int GetHashCode() => _hashCode;
        public static bool operator ==(VertexLayout a, VertexLayout b) => a.Equals(b);
        public static bool operator !=(VertexLayout a, VertexLayout b) => !a.Equals(b);
    }

    /// <summary>A square of one metre that looks along z, as exact as the layout's formats are. All else that it carries is zero.</summary>
    public static Mesh Create(VertexLayout layout)
    {
        var quad = new Mesh("Quad") { Positions = QuadPositions };
        quad.SetTriangles([0, 1, 2, 2, 3, 0]);
        foreach (var stream in layout.GetStreamLayouts().Values)
        {
            ReadOnlySpan<byte> buffer = CreateBuffer(stream);
            int stride = buffer.Length / QuadPositions.Length;
            foreach (var descriptor in stream.Descriptors)
            {
                Carry(quad, descriptor, buffer, stride);
                buffer = buffer[descriptor.Size..];
            }
        }
        return quad;
    }

    /// <summary>Tangents and further texture coordinates stay in the buffer: no shader of this engine asks a mesh for them.</summary>
    private static void Carry(Mesh quad, SerializedVertexAttributeDescriptor descriptor, ReadOnlySpan<byte> buffer, int stride)
    {
        int corners = QuadPositions.Length;
        switch (descriptor.attribute)
        {
            case VertexAttribute.Position: quad.Positions = ReadVectors(buffer, stride, descriptor); break;
            case VertexAttribute.Normal: quad.Normals = ReadVectors(buffer, stride, descriptor); break;
            case VertexAttribute.Color: quad.Colors = new Color[corners]; break;
            case VertexAttribute.TexCoord0: quad.Uv = new Vector2[corners]; break;
            case VertexAttribute.TexCoord1: quad.Uv2 = new Vector2[corners]; break;
            case VertexAttribute.BlendWeight or VertexAttribute.BlendIndices: quad.BoneWeights = new BoneWeight[corners]; break;
        }
    }

    /// <summary>The corners as one stream holds them: one after the other, each with all that it carries and no gaps.</summary>
    public static byte[] CreateBuffer(VertexLayout stream)
    {
        byte[] buffer = new byte[stream.Descriptors.Sum(static d => d.Size) * QuadPositions.Length];
        int offset = 0;
        for (int corner = 0; corner < QuadPositions.Length; corner++)
            foreach (var descriptor in stream.Descriptors)
                for (int i = 0; i < descriptor.dimension; i++)
                    offset += WriteAttributeValue(buffer.AsSpan(offset), descriptor.format, i > 2 ? 0f : descriptor.attribute switch
                    {
                        VertexAttribute.Position => QuadPositions[corner][i],
                        VertexAttribute.Normal => QuadNormals[corner][i],
                        _ => 0f,
                    });
        return buffer;
    }

    private static int GetSizeOfFormat(VertexAttributeFormat format) => format switch
    {
        VertexAttributeFormat.UNorm8 or VertexAttributeFormat.SNorm8 or VertexAttributeFormat.UInt8 or VertexAttributeFormat.SInt8 => 1,
        VertexAttributeFormat.Float16 or VertexAttributeFormat.UNorm16 or VertexAttributeFormat.SNorm16
            or VertexAttributeFormat.UInt16 or VertexAttributeFormat.SInt16 => 2,
        _ => 4,
    };

    /// <summary>Whole numbers lose what is behind the point, also those that stand for parts of 1.</summary>
    /// <returns>How many bytes it takes.</returns>
    private static int WriteAttributeValue(Span<byte> to, VertexAttributeFormat format, float value)
    {
        int size = GetSizeOfFormat(format);
        if (format == VertexAttributeFormat.Float16) BinaryPrimitives.WriteHalfLittleEndian(to, (Half)value);
        else if (IsFloat(format)) BinaryPrimitives.WriteSingleLittleEndian(to, value);
        else if (size == 4) BinaryPrimitives.WriteInt32LittleEndian(to, (int)value);
        else if (size == 2) BinaryPrimitives.WriteInt16LittleEndian(to, (short)value);
        else to[0] = (byte)(sbyte)value;
        return size;
    }

    private static Vector3[] ReadVectors(ReadOnlySpan<byte> buffer, int stride, SerializedVertexAttributeDescriptor descriptor)
    {
        var vectors = new Vector3[QuadPositions.Length];
        for (int corner = 0; corner < vectors.Length; corner++)
            for (int i = 0; i < Math.Min(descriptor.dimension, 3); i++)
                vectors[corner][i] = ReadAttributeValue(buffer[((corner * stride) + (i * GetSizeOfFormat(descriptor.format)))..], descriptor.format);
        return vectors;
    }

    private static float ReadAttributeValue(ReadOnlySpan<byte> from, VertexAttributeFormat format) => GetSizeOfFormat(format) switch
    {
        2 when format == VertexAttributeFormat.Float16 => (float)BinaryPrimitives.ReadHalfLittleEndian(from),
        4 when IsFloat(format) => BinaryPrimitives.ReadSingleLittleEndian(from),
        4 => BinaryPrimitives.ReadInt32LittleEndian(from),
        2 => BinaryPrimitives.ReadInt16LittleEndian(from),
        _ => (sbyte)from[0],
    };

    private static bool IsFloat(VertexAttributeFormat format) => format is not (> VertexAttributeFormat.Float32 and <= VertexAttributeFormat.SInt32);

    private static IEnumerable<SerializedVertexAttributeDescriptor> DescriptorsOf(Mesh mesh)
    {
        yield return new(VertexAttribute.Position, VertexAttributeFormat.Float32, 3, 0);
        if (mesh.Normals.Length > 0) yield return new(VertexAttribute.Normal, VertexAttributeFormat.Float32, 3, 0);
        if (mesh.BoneWeights.Length > 0) yield return new(VertexAttribute.BlendWeight, VertexAttributeFormat.Float32, 4, 0);
        if (mesh.BoneWeights.Length > 0) yield return new(VertexAttribute.BlendIndices, VertexAttributeFormat.SInt32, 4, 0);
        if (mesh.Colors.Length > 0) yield return new(VertexAttribute.Color, VertexAttributeFormat.Float32, 4, 1);
        if (mesh.Uv.Length > 0) yield return new(VertexAttribute.TexCoord0, VertexAttributeFormat.Float32, 2, 1);
        if (mesh.Uv2.Length > 0) yield return new(VertexAttribute.TexCoord1, VertexAttributeFormat.Float32, 2, 1);
    }
}
