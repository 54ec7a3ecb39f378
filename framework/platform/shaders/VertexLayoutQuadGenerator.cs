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

    /// <summary>One thing that each corner carries.</summary>
    public record struct SerializedVertexAttributeDescriptor(VertexAttribute attribute, VertexAttributeFormat format, int dimension, int stream)
    {
        public override readonly int GetHashCode() => unchecked(((((((17 * 23) + (int)attribute) * 23) + (int)format) * 23) + dimension) * 23) + stream;
    }

    /// <summary>All that each corner carries, in order. Two layouts are the same when their numbers are.</summary>
    public readonly struct VertexLayout : IEquatable<VertexLayout>
    {
        private readonly int _hashCode;

        public VertexLayout(params SerializedVertexAttributeDescriptor[] descriptors)
        {
            (Descriptors, _hashCode) = (descriptors, 17);
            foreach (var descriptor in descriptors) _hashCode = unchecked((_hashCode * 13) + descriptor.GetHashCode());
        }

        /// <summary>The layout of a mesh: its shape is the first stream, its looks are the second.</summary>
        public VertexLayout(Mesh mesh) : this([.. DescriptorsOf(mesh)]) { }

        public SerializedVertexAttributeDescriptor[] Descriptors { get; }

        public Dictionary<int, VertexLayout> GetStreamLayouts() =>
            Descriptors.GroupBy(static d => d.stream).ToDictionary(static s => s.Key, static s => new VertexLayout([.. s]));

        public bool Equals(VertexLayout other) => _hashCode == other._hashCode;
        public override bool Equals(object other) => other is VertexLayout layout && Equals(layout);
        public override int GetHashCode() => _hashCode;
        public static bool operator ==(VertexLayout a, VertexLayout b) => a.Equals(b);
        public static bool operator !=(VertexLayout a, VertexLayout b) => !a.Equals(b);
    }

    /// <summary>A square of one metre that looks along z. Where it stands and faces is set; all else that it carries is zero.</summary>
    public static Mesh Create(VertexLayout layout)
    {
        var quad = new Mesh("Quad") { Positions = [new(-0.5f, -0.5f, 0f), new(0.5f, -0.5f, 0f), new(0.5f, 0.5f, 0f), new(-0.5f, 0.5f, 0f)] };
        quad.SetTriangles([0, 1, 2, 2, 3, 0]);
        foreach (var descriptor in layout.Descriptors)
        {
            switch (descriptor.attribute)
            {
                case VertexAttribute.Normal: quad.Normals = [Vector3.Forward, Vector3.Forward, Vector3.Forward, Vector3.Forward]; break;
                case VertexAttribute.Color: quad.Colors = new Color[4]; break;
                case VertexAttribute.TexCoord0: quad.Uv = new Vector2[4]; break;
                case VertexAttribute.TexCoord1: quad.Uv2 = new Vector2[4]; break;
                case VertexAttribute.BlendWeight: quad.BoneWeights = new BoneWeight[4]; break;
            }
        }
        return quad;
    }

    private static IEnumerable<SerializedVertexAttributeDescriptor> DescriptorsOf(Mesh mesh)
    {
        yield return new(VertexAttribute.Position, VertexAttributeFormat.Float32, 3, 0);
        if (mesh.Normals.Length > 0) yield return new(VertexAttribute.Normal, VertexAttributeFormat.Float32, 3, 0);
        if (mesh.BoneWeights.Length > 0) yield return new(VertexAttribute.BlendWeight, VertexAttributeFormat.Float32, 4, 0);
        if (mesh.Colors.Length > 0) yield return new(VertexAttribute.Color, VertexAttributeFormat.Float32, 4, 1);
        if (mesh.Uv.Length > 0) yield return new(VertexAttribute.TexCoord0, VertexAttributeFormat.Float32, 2, 1);
        if (mesh.Uv2.Length > 0) yield return new(VertexAttribute.TexCoord1, VertexAttributeFormat.Float32, 2, 1);
    }
}
