/*
 * Checks the drawing aids for developers and the mesh building around them: shapes that vanish
 * after a time, boxes joined into one mesh, the corners of a camera's view, and quads made to a
 * given vertex layout. Shapes are counted as elements in the scene, while meshes and corners are
 * compared by numbers worked out from their sizes.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class DebugGraphicsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Counts the elements now found in the scenes, so a shape made of several counts several
    /// times.
    /// </summary>
    private int Shown => world.Scenes.FindAll<DebugGraphicElement>().Length;

    [Fact]
    public void ShapesLastTheirTime()
    {
        DebugGraphics.DrawLine(Vector3.Zero, Vector3.One);
        Assert.Equal(0, Shown); // nobody draws here

        Assets.Load<DebugGraphics>("DevTools/DebugGraphics").Copy();
        DebugGraphics.SetMatrix(Matrix4x4.PositionRotationScale(Vector3.Up, Quaternion.Identity, Vector3.One));
        DebugGraphics.DrawAxes(Vector3.Zero, Quaternion.Identity);
        DebugGraphics.DrawLabel(Vector3.Zero, "here", duration: 0.1f);
        Assert.Equal(5, Shown);
        // The axis ends at (0.05, 0, 0), and the matrix set before lifts it by 1.
        Assert.Equal(new Vector3(0.05f, 1, 0), world.Scenes.FindAll<DebugGraphicElement_Line>()[0].Get<Line>()[1]);

        world.Step(2);
        Assert.Equal(1, Shown);
        // With the clock stopped the label still goes: its 0.1 seconds run on unscaled time, and
        // ten frames at 90 a second are about 0.11.
        Time.Scale = 0f;
        world.Step(10);
        Assert.Equal(0, Shown);
        DebugGraphics.DrawBox(Vector3.Zero, Vector3.One, Quaternion.Identity);
        DebugGraphics.DrawSphere(Vector3.Zero, 1f, Quaternion.Identity);
        Assert.Equal(15, Shown);
    }

    [Fact]
    public void BoxesJoinMeshes()
    {
        var mesh = new Mesh();
        DebugMeshes.AddCubeToMesh(mesh, 0, Vector3.Zero, Vector3.One);
        DebugMeshes.AddWireBoxToMesh(mesh, 1, new Vector3(3, 0, 0), new Vector3(1, 2, 4), 0.1f);
        // One solid cube and twelve beams, one for each edge of the wire box, make 13 boxes of 8
        // corners. Each box has 12 triangles, so 36 indices.
        Assert.Equal((13 * 8, 36, 12 * 36), (mesh.VertexCount, mesh.Triangles(0).Length, mesh.Triangles(1).Length));
        // The low x is the cube's, the rest the wire box's: 3 + 0.5, and half of 2 and 4. The
        // beams lie inside the given size, else their thickness of 0.1 would show here.
        Assert.Equal((new Vector3(-0.5f, -1, -2), new Vector3(3.5f, 1, 2)), (mesh.Bounds.Min, mesh.Bounds.Max));
        // The first eight vertices are the cube's. It is centred on zero, so a corner's position
        // also points outwards.
        for (int i = 0; i < 8; i++) Assert.True(Vector3.Dot(mesh.Normals[i], mesh.Positions[i]) > 0.5f); // outwards
    }

    [Fact]
    public void ACameraSeesSoFar()
    {
        var camera = world.Make<Camera>();
        var corners = new Vector3[8];
        // An inset of 0.5 in x halves the width of the view and leaves its height, hence the
        // division by 2 for x alone. Corner 5 is the far one at the upper right. The results are
        // compared as ratios, so 0.01 means one percent.
        CustomCullingMatrix.CalculateFrustumPoints(corners, CustomCullingMatrix.CreateInsetProjection(camera, new Vector2(0.5f, 0f)));
        float high = camera.Far * MathF.Tan(camera.FieldOfView * Maths.ToRadians / 2f);
        Assert.Equal(1f, corners[5].z / camera.Far, 0.01f);
        Assert.Equal(1f, corners[5].y / high, 0.01f);
        Assert.Equal(1f, corners[5].x / (high * camera.Aspect / 2f), 0.01f);
        Assert.Throws<ArgumentException>(() => CustomCullingMatrix.CalculateFrustumPoints(new Vector3[7], Matrix4x4.Identity));
    }

    [Fact]
    public void AQuadCarriesWhatItsModelDoes()
    {
        var model = new Mesh { Positions = [default], Normals = [Vector3.Up], Uv = [default] };
        var layout = new VertexLayoutQuadGenerator.VertexLayout(model);
        var quad = VertexLayoutQuadGenerator.Create(layout);
        Assert.Equal((4, 4, 0, 4), (quad.Positions.Length, quad.Normals.Length, quad.Colors.Length, quad.Uv.Length));
        Assert.Equal(layout, new VertexLayoutQuadGenerator.VertexLayout(quad));
        // Position and normal share the first stream, and the texture coordinates have the second
        // to themselves.
        Assert.Equal([2, 1], layout.GetStreamLayouts().Values.Select(s => s.Descriptors.Length));
    }

    [Theory] // how its places are stored, bytes of a corner, then how wide the square and how long its normals are
    [InlineData("Float32", 24, 1f, 1f)]
    [InlineData("Float16", 12, 1f, 1f)]
    [InlineData("SInt16", 12, 0f, 1f)]
    [InlineData("UNorm8", 6, 0f, 1f)]
    public void AQuadIsAsExactAsItsLayout(string format, int bytes, float width, float normal)
    {
        world.WriteContent("Quad.asset", $$"""
            StoredLayout: { layout: { serializedDescriptors: [{ attribute: Position format: {{format}} dimension: 3 } { attribute: Normal format: {{format}} dimension: 3 } { attribute: TexCoord5 dimension: 2 stream: 1 }] } }
            """);
        var layout = Assets.Load<StoredLayout>("Quad").layout;
        layout.DeserializeDescriptors();
        var streams = layout.GetStreamLayouts();
        // Four corners each time. Three components for position and three for normal give 24 bytes
        // at four bytes each, 12 at two and 6 at one. The second stream names no format and gets
        // floats: 2 × 4 = 8.
        Assert.Equal((4 * bytes, 4 * 8), (VertexLayoutQuadGenerator.CreateBuffer(streams[0]).Length, VertexLayoutQuadGenerator.CreateBuffer(streams[1]).Length));
        var quad = VertexLayoutQuadGenerator.Create(layout);
        Assert.Equal((width, normal), (quad.Bounds.Size.x, quad.Normals[3].z));
    }
}

/// <summary>
/// Gives the loader an asset class whose text can hold a vertex layout, as Quad.asset does above.
/// </summary>
public class StoredLayout : Asset
{
    [Authored] public VertexLayoutQuadGenerator.VertexLayout layout;
}
