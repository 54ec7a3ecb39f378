/// <summary>For developers, with a free mouse: the left button dabs paint onto a canvas, the right one fills it up to the pointer.</summary>
public class GPUPaintTest : Component
{
    private const float FarthestCanvas = 100f;

    [Authored] private GPUPaint paint;

    /// <summary>Shows the canvas, and bears its collider.</summary>
    [Authored] private Picture quad;

    protected override void OnStarted() => quad.Texture = paint.CanvasRenderTexture;

    protected override void OnFrame()
    {
        var mouse = Input.Mouse;
        var (dabs, fills) = (mouse[MouseControl.Left].IsDown, mouse[MouseControl.Right].IsDown);
        if ((!dabs && !fills) || Camera.Main is not { } camera) return;

        var ray = camera.ViewportRay(new(mouse.Position.x / camera.PixelWidth, mouse.Position.y / camera.PixelHeight));
        if (!Physics.Raycast(ray.origin, ray.direction, out var hit, FarthestCanvas) || hit.Collider.SceneObject != quad.SceneObject) return;

        var place = quad.Transform.ToLocalPoint(hit.Point) + new Vector3(0.5f, 0.5f, 0f);
        if (dabs) paint.Paint(place.x, place.y);
        else paint.Fill(new(0f, 0f, place.x, 1f), opacity: 1f);
        paint.CommitToCanvas();
    }
}
