using QuillfenVR;

namespace Painting;

/// <summary>One tip of a paint tool: knows what it touches, and the paint that it carries.</summary>
public class PaintBrush : Component
{
    /// <summary>The size of a dab, as a part of the canvas's width.</summary>
    [Authored] private float brushScalingFactor = 1f;
    [Authored] private bool usePressureForBrushSize, invertPressureForBrushSize = true;
    [Authored] private float minimumBrushScalingFactor;

    /// <summary>None on a stiff one.</summary>
    [Authored] private SquishyPaintbrushController squishyPaintbrushController;

    /// <summary>Looks ahead along its forward axis, so far.</summary>
    [Authored] private Transform brushTip;
    [Authored] private float brushRangeCheck = 0.05f;

    /// <summary>How many dabs may join two places.</summary>
    [Authored] private int maxInterpolationSteps = 8;
    [Authored] private Renderer[] brushTipRenderers = [];
    [Authored] private int brushTipRendererMaterialIndex;

    /// <summary>What somebody left on it, so that the first stroke can be seen.</summary>
    [Authored] private Color firstColor = Color.White;

    /// <summary>The middle of its soft end.</summary>
    public Ray Tip =>
        squishyPaintbrushController != null
        ? squishyPaintbrushController.Tip
        : new(brushTip.Position + (brushTip.Forward * (brushRangeCheck * 0.5f)), brushTip.Forward);
    public float Give => squishyPaintbrushController != null ? squishyPaintbrushController.Give : 0f;
    public SquishyPaintbrushController SquishyPaintbrushController => squishyPaintbrushController;
    public float BrushRangeCheck => brushRangeCheck;
    public int MaxInterpolationSteps => maxInterpolationSteps;

    /// <summary>Where it last touched, in metres from the anchor of what it touched.</summary>
    public Vector2 CursorPositionOnCanvas { get; private set; } = Nowhere;
    public bool IsUsingSimpleColor { get; private set; }
    public Color CurrentSimpleColor { get; private set; }
    public Texture CurrentTexture { get; private set; }

    /// <summary>The colour on a palette that it touches: a palette's note.</summary>
    public PaintPaletteController.SwatchInfo LastSwatch { get; set; }

    private PhysicsItem tool;

    /// <summary>What is let go leaves no line on its way down.</summary>
    private bool IsFalling => tool != null && tool.HasRigidbody && !tool.IsBeingHeld && !tool.PrimaryRigidbody.IsKinematic;

    private static Vector2 Nowhere => new(float.NegativeInfinity, float.NegativeInfinity);

    protected override void OnCreated()
    {
        tool = GetAbove<PhysicsItem>(includeInactive: true);
        SetSimpleColorToUseForBrush(firstColor, colorBrushTipToMatch: true);
    }

    /// <summary>The dab that it leaves on a canvas, and how far it is from there. False without contact.</summary>
    public bool Touches(Transform anchor, Collider canvas, out SquishyPaintbrushController.EllipseInfo dab, out float distance)
    {
        if (squishyPaintbrushController != null)
        {
            (dab, distance) = (squishyPaintbrushController.ContactEllipse, squishyPaintbrushController.ContactDistance);
            return squishyPaintbrushController.IsInContact;
        }
        distance = CanvasContactDistance(anchor, canvas);
        dab = new(CursorPositionOnCanvas, Angle: 0f, GetBrushScalingFactor(distance), Roundness: 1f);
        return distance < brushRangeCheck;
    }

    /// <summary>How far the tip is from a surface: less than 0 behind it, infinite without contact.</summary>
    public float CanvasContactDistance(Transform anchor, Collider collider)
    {
        CursorPositionOnCanvas = Nowhere;
        if (IsFalling) return float.PositiveInfinity;
        if (!World.Current.Physics.Raycast(brushTip.Position, brushTip.Forward, out var hit, brushRangeCheck) || hit.Collider != collider)
            return float.PositiveInfinity;

        var local = anchor.ToLocalPoint(hit.Point);
        CursorPositionOnCanvas = new(local.x, local.y);
        var away = brushTip.Position - hit.Point;
        return Vector3.Dot(away, anchor.Forward) > 0f ? -away.Length : away.Length;
    }

    public float GetBrushScalingFactor(float distance)
    {
        if (!usePressureForBrushSize) return brushScalingFactor;

        float away = Maths.Clamp01(MathF.Max(distance, 0f) / brushRangeCheck);
        return Maths.Lerp(minimumBrushScalingFactor, brushScalingFactor, invertPressureForBrushSize ? 1f - away : away);
    }

    public void SetSimpleColorToUseForBrush(Color color, bool colorBrushTipToMatch)
    {
        (CurrentSimpleColor, CurrentTexture, IsUsingSimpleColor) = (color, null, true);
        if (colorBrushTipToMatch) TintTip(color, null);
    }

    public void SetUsingTextureForBrush(Texture texture, bool colorBrushTipToMatch)
    {
        (CurrentSimpleColor, CurrentTexture, IsUsingSimpleColor) = (default, texture, false);
        if (colorBrushTipToMatch) TintTip(Color.White, texture);
    }

    private void TintTip(Color color, Texture texture)
    {
        foreach (var renderer in brushTipRenderers)
        {
            if (renderer is MeshRenderer { SharedMaterial: null } plain) plain.SharedMaterial = Material.Plain;
            var materials = renderer.Materials;
            if (brushTipRendererMaterialIndex < materials.Length)
                (materials[brushTipRendererMaterialIndex].Color, materials[brushTipRendererMaterialIndex].MainTexture) = (color, texture);
        }
    }
}
