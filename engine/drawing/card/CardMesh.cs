/*
 * Keeps a mesh's vertices and indices in three card buffers and draws its parts instanced. A
 * caller gets the copy through Of, which uploads only what has a new version number, and then
 * calls Draw with a buffer of Instance records. Draw looks up or builds a vertex array for that
 * buffer, so the mesh's own inputs are described once per object buffer. Uploads refill the same
 * buffer names, which keeps existing layouts valid. Instance fixes the memory layout that the
 * per-object inputs read.
 */
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>A mesh's copy on the graphics card: places and normals in one buffer, looks in another, since skinned things change only the first.</summary>
internal sealed unsafe class CardMesh : OnCard
{
    // Places of the vertex stage's inputs; each shader binds its names to them.
    internal const uint Corner = 0, Normal = 1, Color = 2, Finish = 3, Uv = 4, Place = 5, ObjectProperties = 8;

    private readonly uint shapes, surfaces, indices;
    private readonly List<Layout> layouts = [];
    /// <summary>
    /// The version of the mesh that each buffer holds; -1 means never uploaded, which also selects
    /// the first usage hint and the call to Ready.
    /// </summary>
    private int shapeVersion = -1, surfaceVersion = -1, indexVersion = -1;
    /// <summary>
    /// Each part's range in the shared index buffer, counted in indices, not bytes or triangles.
    /// </summary>
    private (int First, int Count)[] parts = [];

    private CardMesh(GraphicsDevice device) : base(device) => (shapes, surfaces, indices) = (Gl.GenBuffer(), Gl.GenBuffer(), Gl.GenBuffer());

    /// <summary>The copy, brought up to date.</summary>
    public static CardMesh Of(Mesh mesh, GraphicsDevice device)
    {
        // The copy lives on the mesh itself and belongs to one device; asking with another device
        // replaces it by a new one, which starts empty and is filled by Update.
        var copy = mesh.CardCopy;
        if (copy is null || copy.Device != device) mesh.CardCopy = copy = new CardMesh(device);
        copy.Update(mesh);
        return copy;
    }

    /// <summary>Draws one part for so many objects, whose places lie in the buffer from the given one on.</summary>
    public void Draw(int part, ObjectBuffer objects, int firstObject, int objectCount)
    {
        if (part >= parts.Length || parts[part].Count == 0) return;

        var layout = LayoutFor(objects);
        Device.State.Bind(layout.Id);
        uint count = (uint)parts[part].Count;
        // Counted before the early return below, so a device that only counts still gets its
        // numbers: 9 indices for 4 objects add one draw and 12 triangles.
        Device.Drawn += new DrawnAmount(1, (long)count / 3 * objectCount);
        if (Device.OnlyCounts) return;

        // With a buffer bound for indices, OpenGL takes this pointer as a byte offset into it: a
        // part whose First is 6 starts at byte 24.
        void* first = (void*)(parts[part].First * sizeof(int));
        if (Device.CanSkipObjects)
        {
            Gl.DrawElementsInstancedBaseInstance(PrimitiveType.Triangles, count, DrawElementsType.UnsignedInt, first, (uint)objectCount, (uint)firstObject);
            return;
        }
        // Without a base instance the starting object has to be baked into the attribute pointers.
        // They are rewritten only when the start differs from the layout's last one, and the
        // layout must already be bound.
        if (layout.FirstObject != firstObject) DescribeObjects(layout, firstObject);
        Gl.DrawElementsInstanced(PrimitiveType.Triangles, count, DrawElementsType.UnsignedInt, first, (uint)objectCount);
    }

    public override void Free()
    {
        foreach (var layout in layouts) Device.State.DeleteLayout(layout.Id);
        Gl.DeleteBuffer(shapes);
        Gl.DeleteBuffer(surfaces);
        Gl.DeleteBuffer(indices);
    }

    /// <summary>One for each buffer of objects that the mesh is drawn from: described once, it needs no word more.</summary>
    private Layout LayoutFor(ObjectBuffer objects)
    {
        foreach (var known in layouts)
            if (ReferenceEquals(known.Objects, objects)) return known;

        var layout = new Layout(objects, Gl.GenVertexArray());
        layouts.Add(layout);
        Device.State.Bind(layout.Id);
        // The vertex array remembers this binding, so it must come after the layout is bound; Draw
        // then needs no index buffer of its own.
        Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices);

        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, shapes);
        Describe(Corner, 3, VertexAttribPointerType.Float, false, sizeof(Shape), 0);
        // Offset 12 skips the three floats of the position; the packed normal fills the last 4 of
        // the 16 bytes.
        Describe(Normal, 4, VertexAttribPointerType.Int2101010Rev, true, sizeof(Shape), 12);

        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, surfaces);
        Describe(Color, 4, VertexAttribPointerType.UnsignedByte, true, sizeof(Surface), 0);
        Describe(Finish, 4, VertexAttribPointerType.UnsignedByte, true, sizeof(Surface), 4);
        // One input of four floats carries both Uv and Uv2, which lie side by side from byte 8.
        Describe(Uv, 4, VertexAttribPointerType.Float, false, sizeof(Surface), 8);

        // Inputs 5 to 10: three rows of the place, then three properties. A divisor of 1 makes
        // them advance once per object instead of once per vertex.
        for (uint i = Place; i < ObjectProperties + Instance.Properties; i++)
        {
            Gl.EnableVertexAttribArray(i);
            Gl.VertexAttribDivisor(i, 1);
        }
        DescribeObjects(layout, 0);
        return layout;

        void Describe(uint input, int size, VertexAttribPointerType type, bool isNormalized, int stride, int offset)
        {
            Gl.EnableVertexAttribArray(input);
            Gl.VertexAttribPointer(input, size, type, isNormalized, (uint)stride, (void*)offset);
        }
    }

    private void DescribeObjects(Layout layout, int first)
    {
        // Attribute pointers go into whichever vertex array is bound and take the buffer bound at
        // that moment, hence the bind before the loop. Object 2 starts at byte 192, as an Instance
        // has 96 bytes.
        layout.FirstObject = first;
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, layout.Objects.Id);
        for (uint i = 0; i < 3 + Instance.Properties; i++)
            Gl.VertexAttribPointer(Place + i, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Instance), (void*)((first * sizeof(Instance)) + (i * 16)));
    }

    private void Update(Mesh mesh)
    {
        if (shapeVersion < 0) mesh.Ready();
        if (shapeVersion != mesh.ShapeVersion)
        {
            // What changes once will change again: tell the card to keep it at hand.
            var usage = shapeVersion < 0 ? BufferUsageARB.StaticDraw : BufferUsageARB.StreamDraw;
            shapeVersion = mesh.ShapeVersion;
            var data = Device.Scratch<Shape>(mesh.VertexCount);
            var positions = mesh.Positions;
            var normals = mesh.Normals;
            for (int i = 0; i < data.Length; i++)
                data[i] = new Shape { Position = positions[i], Normal = i < normals.Length ? Pack(normals[i]) : Pack(Vector3.Up) };
            Fill(BufferTargetARB.ArrayBuffer, shapes, data, usage);
        }
        if (surfaceVersion != mesh.SurfaceVersion)
        {
            var usage = surfaceVersion < 0 ? BufferUsageARB.StaticDraw : BufferUsageARB.StreamDraw;
            surfaceVersion = mesh.SurfaceVersion;
            var data = Device.Scratch<Surface>(mesh.VertexCount);
            var colors = mesh.Colors;
            var finishes = mesh.Finishes;
            var uv = mesh.Uv;
            var uv2 = mesh.Uv2;
            for (int i = 0; i < data.Length; i++)
            {
                // Meshes may have fewer looks than vertices; the rest get defaults. The Engine
                // prefix is needed because Color and Finish name input numbers in this class.
                var color = i < colors.Length ? colors[i] : Engine.Color.White;
                var finish = i < finishes.Length ? finishes[i] : Engine.Finish.Plain;
                data[i] = new Surface
                {
                    Color = Pack(color.r, color.g, color.b, color.a),
                    Finish = Pack(finish.gloss, finish.glow, finish.thin, 0),
                    Uv = i < uv.Length ? uv[i] : default,
                    Uv2 = i < uv2.Length ? uv2[i] : default,
                };
            }
            Fill(BufferTargetARB.ArrayBuffer, surfaces, data, usage);
        }
        if (indexVersion != mesh.IndexVersion)
        {
            indexVersion = mesh.IndexVersion;
            if (parts.Length != mesh.SubMeshCount) parts = new (int, int)[mesh.SubMeshCount];
            int count = 0;
            // Lays the parts end to end, so that parts of 6 and 9 indices become (0, 6) and (6,
            // 9). The total must be known before the scratch space is taken.
            for (int i = 0; i < parts.Length; i++)
            {
                parts[i] = (count, mesh.Triangles(i).Length);
                count += parts[i].Count;
            }
            var data = Device.Scratch<int>(count);
            for (int i = 0; i < parts.Length; i++) mesh.Triangles(i).CopyTo(data[parts[i].First..]);
            // Filled through the array target on purpose: binding to the element target would
            // change the index buffer of whatever vertex array is bound now.
            Fill(BufferTargetARB.ArrayBuffer, indices, data, BufferUsageARB.StaticDraw);
        }
    }

    private void Fill<T>(BufferTargetARB target, uint buffer, ReadOnlySpan<T> data, BufferUsageARB usage) where T : unmanaged
    {
        Gl.BindBuffer(target, buffer);
        Gl.BufferData(target, data, usage);
    }

    private static int Pack(Vector3 n) => (Ten(n.x)) | (Ten(n.y) << 10) | (Ten(n.z) << 20);
    /// <summary>
    /// Signed ten-bit value in two's complement: 1 gives 511, -1 gives 513. The mask keeps a
    /// negative number's upper bits out of the neighbouring components.
    /// </summary>
    private static int Ten(float x) => (int)MathF.Round(Math.Clamp(x, -1f, 1f) * 511f) & 1023;
    private static uint Pack(float x, float y, float z, float w) => Byte(x) | (Byte(y) << 8) | (Byte(z) << 16) | (Byte(w) << 24);
    /// <summary>
    /// Adding a half before the cut rounds to the nearest step: 0.5 gives 128, and 1 gives 255.
    /// </summary>
    private static uint Byte(float x) => (uint)((Math.Clamp(x, 0f, 1f) * 255f) + 0.5f);

    private sealed class Layout(ObjectBuffer objects, uint id)
    {
        public readonly ObjectBuffer Objects = objects;
        public readonly uint Id = id;
        public int FirstObject;
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct Shape
    {
        public Vector3 Position;
        public int Normal;
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct Surface
    {
        public uint Color, Finish;
        public Vector2 Uv, Uv2;
    }
}

/// <summary>One object of a draw, as the card reads it: its place in the world row by row, then the properties that may differ.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct Instance
{
    /// <summary>
    /// Must match the number of Property fields, as CardMesh derives its input count from it and
    /// expects the vectors 16 bytes apart.
    /// </summary>
    public const int Properties = 3;

    public Vector4 X, Y, Z;
    public Vector4 Property0, Property1, Property2;

    public void SetPlace(in Matrix4x4 place)
    {
        // Transposing brings the translation, which System.Numerics keeps in M41 to M43, into the
        // fourth component of X, Y and Z. The remaining row is dropped, being 0, 0, 0, 1 for any
        // affine place.
        var rows = System.Numerics.Matrix4x4.Transpose(place);
        (X, Y, Z) = (new(rows.M11, rows.M12, rows.M13, rows.M14), new(rows.M21, rows.M22, rows.M23, rows.M24), new(rows.M31, rows.M32, rows.M33, rows.M34));
    }
}
