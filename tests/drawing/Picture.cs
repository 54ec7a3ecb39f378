namespace Tidewick.Tests;

/// <summary>A test that draws. It is skipped only where nothing at all can draw.</summary>
public sealed class DrawingFactAttribute : FactAttribute
{
    public DrawingFactAttribute() => Skip = NoDrawing.Reason;
}

/// <inheritdoc cref="DrawingFactAttribute"/>
public sealed class DrawingTheoryAttribute : TheoryAttribute
{
    public DrawingTheoryAttribute() => Skip = NoDrawing.Reason;
}

internal static class NoDrawing
{
    public static readonly string Reason = Find();

    private static string Find()
    {
        try
        {
            GraphicsDevice.Open(16, 16, "Test", isHidden: true).Dispose();
            return null;
        }
        catch (NoGraphicsException fault)
        {
            return fault.Message;
        }
    }
}

/// <summary>A small window's worth of a test world, in plain colours that are easy to check.</summary>
public sealed class Picture : IDisposable
{
    public const int Width = 64, Height = 32;

    public static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    private readonly GraphicsDevice device = GraphicsDevice.Open(Width, Height, "Test", isHidden: true);
    private readonly WorldDrawing drawing;

    public Picture()
    {
        World = new TestWorld();
        drawing = new WorldDrawing(Engine.World.Current, device);
    }

    public TestWorld World { get; }
    public WorldDrawing Drawing => drawing;

    /// <summary>A camera at the origin that looks along z and sees 2 m of height at any distance.</summary>
    public Camera Camera(RenderTarget target = null)
    {
        var camera = World.Make<Camera>("Camera");
        (camera.IsOrthographic, camera.OrthographicSize) = (true, 1f);
        (camera.Clear, camera.ClearColor, camera.Target) = (ClearMode.Color, Color.Black, target);
        return camera;
    }

    /// <summary>A square of 1 m that faces the camera.</summary>
    public MeshRenderer Square(Color color, float x = 0, float z = 5)
    {
        var square = World.Make<MeshRenderer>("Square", new Vector3(x, 0, z));
        square.Mesh = new Mesh { Positions = [new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)] };
        square.Mesh.SetQuads([0, 1, 2, 3]);
        square.SharedMaterial = new Material(Shader.Unlit) { Color = color };
        return square;
    }

    /// <summary>The window's colour so many metres right of and above its middle, after one more frame.</summary>
    public Color Draw(float x = 0, float y = 0)
    {
        World.Step();
        return Seen(x, y);
    }

    /// <summary>The window's colour there, in the picture that it shows already.</summary>
    public Color Seen(float x = 0, float y = 0) => At(device.ReadPicture(), x, y);

    /// <summary>The colour in a target's last picture.</summary>
    public static Color In(RenderTarget target, float x = 0, float y = 0)
    {
        target.Read();
        return At(target, x, y);
    }

    public void Dispose()
    {
        World.Dispose();
        drawing.Dispose();
        device.Dispose();
    }

    private static Color At(Texture picture, float x, float y) =>
        picture.GetPixel((int)((picture.Width * 0.5f) + (x * picture.Height * 0.5f)), (int)((y + 1f) * picture.Height * 0.5f));
}
