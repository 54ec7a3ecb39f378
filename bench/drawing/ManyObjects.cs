/*
 * Times a drawn frame of the engine against the same picture made by hand. Prepare builds the
 * scene once and keeps what both sides share: device, meshes and shadow map. Ours only steps the
 * world, while Bare fills one buffer with the stored places and walks the passes in order, the
 * shadow map first because the later passes read it. Both wait for the graphics card at the end,
 * so its work counts in the time.
 */
using Silk.NET.OpenGL;
using Shader = Tidewick.Engine.Shader;

namespace Tidewick.Bench;

/// <summary>A frame of the engine against straight OpenGL calls with the same meshes and shaders, and all places ready in one buffer.</summary>
public sealed class ManyObjects : Benchmark
{
    /// <summary>
    /// Kinds has to divide Objects: each mesh gets 2000 / 20 = 100 places, and Bare draws runs of
    /// just that length.
    /// </summary>
    private const int Objects = 2000, Kinds = 20, Sides = 5; // 100,000 triangles

    private readonly World world = new();
    private readonly GraphicsDevice device = GraphicsDevice.Open(1280, 720, "Bench", isHidden: true);
    private readonly Mesh[] meshes = new Mesh[Kinds];
    private readonly Instance[] places = new Instance[Objects];
    private Pass[] passes;
    private ShadowMap shadows;
    private ObjectBuffer buffer;

    public override string Name => "2,000 objects with shadow map and one in-world camera";
    public override double Target => 1.2;
    public override int Rounds => 60;

    public override void Prepare()
    {
        var drawing = new WorldDrawing(world, device) { Quality = Quality.Lean };
        for (int i = 0; i < Kinds; i++) meshes[i] = Ball(0.06f + (i * 0.003f));
        // A block of 50 by 8 by 5 things: x runs from -5 to 4.8, y from 0 to 1.75 and z from 3 to
        // 6.2.
        for (int i = 0; i < Objects; i++)
        {
            var thing = new SceneObject("Thing", null, new Vector3((i % 50 * 0.2f) - 5f, i / 50 % 8 * 0.25f, (i / 400 * 0.8f) + 3f)).Add<MeshRenderer>();
            // Kind by kind, as the bare side draws them.
            thing.Mesh = meshes[i * Kinds / Objects];
            // Taken once, as nothing moves the things later; whoever makes them move must refresh
            // these places too, or the two sides draw different pictures.
            places[i].SetPlace(thing.Transform.ToWorld);
            (places[i].Property0, places[i].Property1) = (Vector4.One, new Vector4(1, 1, 0, 0));
        }
        var (main, small) = (Eye(null), Eye(new RenderTarget(512, 288)));
        world.Step(1 / 60f);

        shadows = drawing.ShadowMap;
        buffer = new ObjectBuffer(device);
        // The inverse turns the sun's place in the world into a view matrix. The near plane lies
        // at -40, so things behind the sun's position cast shadows as well.
        var sun = new CameraView(
            Matrix4x4.PositionRotationScale(new Vector3(0, 1, 5), Quaternion.Euler(40, 50, 0), Vector3.One).Inverse,
            Projections.Orthographic(-6, 6, -6, 6, -40, 40));
        passes =
        [
            new Pass(null, drawing.ValuesFor(sun, device.Screen), Shader.ShadowPass),
            new Pass(small.Target.SurfaceOn(device), drawing.ValuesFor(small.View, small.Target.SurfaceOn(device)), Shader.Lean),
            new Pass(device.Screen, drawing.ValuesFor(main.View, device.Screen), Shader.Lean),
        ];
    }

    public override void Ours()
    {
        world.Step(1 / 60f);
        device.Gl.Finish();
    }

    public override void Bare()
    {
        var gl = device.Gl;
        buffer.Fill(places);
        foreach (var pass in passes)
        {
            if (pass.Into is null)
            {
                shadows.Begin();
            }
            else
            {
                // Runs before both camera passes, so the second time no Begin has come between.
                shadows.End();
                device.Canvas.DrawInto(pass.Into);
                // Only after DrawInto, since a clear hits whatever surface is bound at that
                // moment.
                gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
                shadows.Bind();
            }
            device.Canvas.Use(pass.Values);
            device.Canvas.Prepare(Material.Plain, Shader.Lit, null, pass.Keywords);
            // Kind 3 starts at place 300 and covers 100, which fits the order in which Prepare
            // gave out the meshes.
            for (int i = 0; i < Kinds; i++) CardMesh.Of(meshes[i], device).Draw(0, buffer, i * Objects / Kinds, Objects / Kinds);
            if (pass.Keywords == Shader.Lean) device.Canvas.Cover(sky);
        }
        gl.Finish();
    }

    private readonly Material sky = new(Shader.Find("Sky"));

    private static Camera Eye(RenderTarget target)
    {
        var eye = new SceneObject("Camera", null, new Vector3(0, 1.6f, -2)).Add<Camera>();
        (eye.FieldOfView, eye.Target) = (60, target);
        return eye;
    }

    /// <summary>
    /// A grid of 6 by 6 corners bent round a sphere. The first and last columns meet at 0 and 360
    /// degrees, and the first and last rows shrink to the poles, so corners there share a position.
    /// </summary>
    private static Mesh Ball(float radius)
    {
        var corners = new Vector3[(Sides + 1) * (Sides + 1)];
        var quads = new List<int>();
        for (int i = 0; i < corners.Length; i++)
        {
            int column = i % (Sides + 1), row = i / (Sides + 1);
            corners[i] = Quaternion.Euler((row * 180f / Sides) - 90f, column * 360f / Sides, 0) * Vector3.Forward * radius;
            // Corner 7 (column 1, row 1) closes the quad 0, 6, 7, 1. The first row and column
            // close none, which leaves 25 quads or 50 triangles.
            if (column > 0 && row > 0) quads.AddRange([i - Sides - 2, i - 1, i, i - Sides - 1]);
        }
        var ball = new Mesh { Positions = corners };
        ball.SetQuads(quads.ToArray());
        ball.ComputeNormals();
        return ball;
    }

    /// <param name="Into">Null for the shadow map.</param>
    private sealed record Pass(Surface Into, FrameValues Values, int Keywords);
}
