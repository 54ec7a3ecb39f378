namespace Tidewick.Engine;

public enum ClearMode
{
    /// <summary>The scene's sky.</summary>
    Sky,
    Color,

    /// <summary>Draws over the picture that is there.</summary>
    DepthOnly,
    Nothing,
}

/// <summary>The moments of a camera's drawing at which a command list can join in.</summary>
public enum CameraMoment { BeforeSolid, AfterSolid, BeforeBlended, AfterAll }

/// <summary>An eye in the world: draws what it sees to the window or to a target.</summary>
/// <remarks>What is visible is found anew for each camera, after its first call: objects, layers and materials may be switched for it alone.</remarks>
public sealed class Camera : Component
{
    // Set in the template.
    [Authored] private float fieldOfView = 60f;
    [Authored] private bool isOrthographic;
    [Authored] private float orthographicSize = 5f;
    [Authored] private float near = 0.05f;
    [Authored] private float far = 900f;
    [Authored] private int layers = -1;
    [Authored] private int order;
    [Authored] private ClearMode clear;
    [Authored] private Color clearColor = Color.Black;
    [Authored] private Rect viewport = new(0, 0, 1, 1);
    [Authored] private float smallestSeen = 3f;

    private readonly List<(CameraMoment Moment, CommandList List)> commands = [];
    [Authored] private RenderTarget? target;
    private float aspect;

    /// <summary>The first active camera that draws to the window.</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in World.Current.Stage.Cameras)
                if (camera.Target == null) return camera;
            return null;
        }
    }

    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView { get => fieldOfView; set => fieldOfView = value; }
    public bool IsOrthographic { get => isOrthographic; set => isOrthographic = value; }

    /// <summary>Half the height of the view, in metres.</summary>
    public float OrthographicSize { get => orthographicSize; set => orthographicSize = value; }
    public float Near { get => near; set => near = value; }
    public float Far { get => far; set => far = value; }

    /// <summary>Width by height; follows the target until it is set. Set 0 to let it follow again.</summary>
    public float Aspect
    {
        get => aspect > 0 ? aspect : PixelWidth / (float)Math.Max(PixelHeight, 1);
        set => aspect = value;
    }

    /// <summary>The picture's size, of which the viewport may be a part.</summary>
    public int PixelWidth => (int)((target != null ? target!.Width : WorldDrawing.Current?.Width ?? 1280) * viewport.width);
    public int PixelHeight => (int)((target != null ? target!.Height : WorldDrawing.Current?.Height ?? 720) * viewport.height);

    /// <summary>A bit for each layer that it sees.</summary>
    public int Layers { get => layers; set => layers = value; }

    /// <summary>For each layer, how far it is seen; 0 is up to the far plane.</summary>
    public float[] LayerDistances { get; } = new float[32];

    /// <summary>Smaller things aren't drawn: half their size, in dots of the picture. A window counts as one of the usual height.</summary>
    public float SmallestSeen { get => smallestSeen; set => smallestSeen = value; }

    /// <summary>The part of the target it fills, 0 to 1.</summary>
    public Rect Viewport { get => viewport; set => viewport = value; }

    /// <summary>Null is the window.</summary>
    public RenderTarget? Target
    {
        get => target;
        set
        {
            target = value;
            World.Current.Stage.SortCameras();
        }
    }

    public ClearMode Clear { get => clear; set => clear = value; }
    public Color ClearColor { get => clearColor; set => clearColor = value; }

    /// <summary>Lower draws first.</summary>
    public int Order
    {
        get => order;
        set
        {
            order = value;
            World.Current.Stage.SortCameras();
        }
    }

    /// <summary>Lets blended things read how far the solid ones lie, as <c>_DepthTexture</c>.</summary>
    public bool HasDepthTexture { get; set; }

    /// <summary>Whether edges are smoothed, where the target has samples for it.</summary>
    public bool IsSmooth { get; set; } = true;

    /// <summary>Drawn with this shader instead of the materials' own.</summary>
    public Shader? OverrideShader { get; set; }

    /// <summary>Solid things alone are drawn with this shader: signs, glass and whatever else is blended keep their own look.</summary>
    public Shader? SolidOverrideShader { get; set; }

    /// <summary>Maps the world to the camera: x right, y up, z forward. The object's scale doesn't count.</summary>
    public Matrix4x4 WorldToCamera => Matrix4x4.PositionRotationScale(Transform.Position, Transform.Rotation, Vector3.One).Inverse;

    public Matrix4x4 Projection =>
        isOrthographic ? Projections.Orthographic(-orthographicSize * Aspect, orthographicSize * Aspect, -orthographicSize, orthographicSize, near, far)
        : NearPlane is { } start ? Projections.Perspective(fieldOfView, Aspect, far, new Plane(Transform.Rotation.Inverse * start.normal, start.DistanceTo(Transform.Position)))
        : Projections.Perspective(fieldOfView, Aspect, near, far);

    /// <summary>What lies behind this plane of the world isn't drawn, though it is before the camera: a mirror shows
    /// nothing of its own wall. Null for one straight across, <see cref="Near"/>.</summary>
    public Plane? NearPlane { get; set; }

    /// <summary>Things outside this projection aren't drawn, though the picture may reach farther; null to draw all that it holds.</summary>
    public Matrix4x4? CullingProjection { get; set; }

    /// <summary>The last frame in which it drew.</summary>
    internal int DrawnInFrame { get; set; } = -1;

    internal CameraView View => new(WorldToCamera, Projection, CullingProjection);

    /// <summary>x and y from 0 to 1 across the view, z in metres ahead.</summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var local = WorldToCamera.Point(point);
        var (x, y) = HalfView(local.z);
        return new Vector3((local.x / x * 0.5f) + 0.5f, (local.y / y * 0.5f) + 0.5f, local.z);
    }

    /// <summary>The opposite of <see cref="WorldToViewport"/>.</summary>
    public Vector3 ViewportToWorld(Vector3 point)
    {
        var (x, y) = HalfView(point.z);
        return Transform.Position + (Transform.Rotation * new Vector3(((point.x * 2f) - 1f) * x, ((point.y * 2f) - 1f) * y, point.z));
    }

    /// <summary>From the near plane into the world, through a point of the view (0 to 1).</summary>
    public Ray ViewportRay(Vector2 point)
    {
        var start = ViewportToWorld(new Vector3(point.x, point.y, near));
        return new Ray(start, ViewportToWorld(new Vector3(point.x, point.y, near + 1f)) - start);
    }

    /// <summary>Draws now, with every change made so far in this frame, whether the camera is enabled or not.</summary>
    public void Render()
    {
        DrawnInFrame = -1; // a picture of its own, even if the frame before has one, or the next
        WorldDrawing.Current?.Draw(this);
        DrawnInFrame = -1;
    }

    /// <summary>Runs the list each time at this moment of the camera's drawing.</summary>
    public void AddCommands(CameraMoment moment, CommandList list) => commands.Add((moment, list));
    public void RemoveCommands(CameraMoment moment, CommandList list) => commands.Remove((moment, list));

    internal void RunCommands(CameraMoment moment)
    {
        for (int i = 0; i < commands.Count; i++)
            if (commands[i].Moment == moment) commands[i].List.Run();
    }

    protected internal override void OnEnabled() => World.Current.Stage.Add(this);
    protected internal override void OnDisabled() => World.Current.Stage.Remove(this);

    /// <summary>Half the width and height of what is seen so far ahead.</summary>
    private (float X, float Y) HalfView(float distance)
    {
        float y = isOrthographic ? orthographicSize : MathF.Tan(fieldOfView * MathF.PI / 360f) * MathF.Max(MathF.Abs(distance), 1e-6f);
        return (y * Aspect, y);
    }
}
