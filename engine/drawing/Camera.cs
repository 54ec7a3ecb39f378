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
    [Authored] private RenderTarget? target;
    [Authored] private ClearMode clear;
    [Authored] private Color clearColor = Color.Black;

    private float aspect;

    /// <summary>The first active camera that draws to the window.</summary>
    public static Camera? Main => null;

    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView { get => fieldOfView; set => fieldOfView = value; }
    public bool IsOrthographic { get => isOrthographic; set => isOrthographic = value; }

    /// <summary>Half the height of the view, in metres.</summary>
    public float OrthographicSize { get => orthographicSize; set => orthographicSize = value; }
    public float Near { get => near; set => near = value; }
    public float Far { get => far; set => far = value; }

    /// <summary>Width by height; follows the target until it is set. 0 lets it follow again.</summary>
    public float Aspect { get => aspect; set => aspect = value; }

    /// <summary>A bit for each layer that it sees.</summary>
    public int Layers { get => layers; set => layers = value; }

    /// <summary>For each layer, how far it is seen; 0 is up to the far plane.</summary>
    public float[] LayerDistances { get; } = new float[32];

    /// <summary>The part of the target it fills, 0 to 1.</summary>
    public Rect Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>Null is the window.</summary>
    public RenderTarget? Target { get => target; set => target = value; }
    public ClearMode Clear { get => clear; set => clear = value; }
    public Color ClearColor { get => clearColor; set => clearColor = value; }

    /// <summary>Lower draws first.</summary>
    public int Order { get => order; set => order = value; }

    /// <summary>Offers shaders the distance of what is drawn, as <c>_DepthTexture</c>.</summary>
    public bool HasDepthTexture { get; set; }

    /// <summary>Drawn with this shader instead of the materials' own.</summary>
    public Shader? OverrideShader { get; set; }

    /// <summary>Maps the world to the camera: x right, y up, z forward.</summary>
    public Matrix4x4 WorldToCamera => Transform.ToWorld.Inverse;
    public Matrix4x4 Projection => Matrix4x4.Identity;

    /// <summary>x and y from 0 to 1 across the view, z in metres ahead.</summary>
    public Vector3 WorldToViewport(Vector3 point) => default;
    public Vector3 ViewportToWorld(Vector3 point) => default;
    public Ray ViewportRay(Vector2 point) => default;

    /// <summary>Draws now, with every change made so far in this frame, whether the camera is enabled or not.</summary>
    public void Render() { }

    /// <summary>Runs the list each time at this moment of the camera's drawing.</summary>
    public void AddCommands(CameraMoment moment, CommandList list) { }
    public void RemoveCommands(CameraMoment moment, CommandList list) { }
}

public enum CameraMoment { BeforeSolid, AfterSolid, BeforeTransparent, AfterAll }
