using QuillfenVR;

namespace Painting;

/// <summary>Soft bristles, along its forward axis. On a canvas they spread, bend and trail behind the
/// stroke, and the dab with them; waved in the air they swing.</summary>
public class SquishyPaintbrushController : Component
{
    private const float FirmHold = 4f, FirmTurn = 2f, DragInContact = 5f, TurnPerMetre = 14f, TailReach = 0.4f, FlattestDab = 0.75f, MostStretch = 0.5f, BendsAt = 0.2f;
    private const float LightTouch = 0.85f, FirmTouch = 0.35f;

    /// <summary>A dab: its middle in metres, the angle of its longer axis in degrees, its radius as a part of the canvas's width.</summary>
    public readonly record struct EllipseInfo(Vector2 Center, float Angle, float Radius, float Roundness)
    {
        public static EllipseInfo Lerp(in EllipseInfo a, in EllipseInfo b, float t) =>
            new(Vector2.Lerp(a.Center, b.Center, t), Maths.LerpAngle(a.Angle, b.Angle, t), Maths.Lerp(a.Radius, b.Radius, t), Maths.Lerp(a.Roundness, b.Roundness, t));
    }

    [Authored] private float hairLength = 0.05f;

    /// <summary>How soon they trail behind a new stroke, 0 to 1.</summary>
    [Authored] private float hairStiffness = 0.5f;
    [Authored] private float hairSwingResetFactor = 1000f, hairSwingDrag = 0.5f, hairSwingRadius = 0.05f;

    /// <summary>The dab of a light touch, and of a firm and upright one.</summary>
    [Authored] private float minContactRadius = 0.004f, maxContactRadius = 0.03f;

    /// <summary>Leads the bristles: its forward axis is theirs.</summary>
    [Authored] private Transform hairSwingPivot;
    [Authored] private PickupableItem pickupable;

    /// <summary>Keeps them out of things, except for the canvas that they are to be pressed on.</summary>
    [Authored] private Collider hairCollider;

    private Mesh hairMesh;
    private Vector3[] staticHairVerts, dynamicHairVerts, staticHairNorms, dynamicHairNorms;
    private Vector2 hairSwingVel, tailDir, prevContactPoint;
    private Vector3 prevHairSwingTipPos;
    private Drawing drawingSurface;

    /// <summary>The end of the bristles at rest: a light hand only just sets it down.</summary>
    public Ray Tip => new(Transform.ToWorldPoint(Vector3.Forward * (hairLength * LightTouch)), Transform.Forward);

    /// <summary>How far a firm hand presses them in.</summary>
    public float Give => hairLength * (LightTouch - FirmTouch);
    public bool IsInContact { get; private set; }
    public EllipseInfo ContactEllipse { get; private set; }

    /// <summary>How far it is from the bristles' root to the canvas.</summary>
    public float ContactDistance { get; private set; }

    /// <summary>0 without contact, 1 with the root on the canvas.</summary>
    public float PressRatio => 1f - (ContactDistance / hairLength);

    /// <summary>The canvas before the brush, if there is one.</summary>
    public Drawing DrawingSurface
    {
        get => drawingSurface;
        set
        {
            drawingSurface = value;
            UpdateCollider();
        }
    }

    protected override void OnCreated()
    {
        var look = Get<MeshRenderer>();
        look.Mesh = hairMesh = look.Mesh.Copy();
        (staticHairVerts, staticHairNorms) = (hairMesh.Positions.ToArray(), hairMesh.Normals.ToArray());
        (dynamicHairVerts, dynamicHairNorms) = ([.. staticHairVerts], [.. staticHairNorms]);
        ContactDistance = hairLength;
    }

    protected override void OnStarted()
    {
        pickupable.SetBreakForceMultiplier(FirmHold);
        pickupable.SetBreakTorqueMultiplier(FirmTurn);
    }

    protected override void OnEnabled()
    {
        pickupable.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands += Released;
        pickupable.OnGrabbedLateUpdate += Follow;
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands -= Released;
        pickupable.OnGrabbedLateUpdate -= Follow;
        Rest();
    }

    protected override void OnDestroyed() => Destroy(hairMesh);

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        prevHairSwingTipPos = Transform.ToWorldPoint(Vector3.Forward * hairLength);
        UpdateCollider();
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        Rest();
        UpdateCollider();
    }

    private void Rest()
    {
        (hairSwingVel, hairSwingPivot.LocalRotation) = (default, Quaternion.Identity);
        LeaveCanvas();
        Shape(staticHairVerts, staticHairNorms);
    }

    private void Shape(Vector3[] corners, Vector3[] normals)
    {
        hairMesh.Positions = corners;
        hairMesh.Normals = normals;
    }

    private void LeaveCanvas() => (IsInContact, ContactDistance, tailDir) = (false, hairLength, default);

    private void UpdateCollider()
    {
        bool isSolid = drawingSurface == null || !pickupable.IsCurrInHand;
        if (hairCollider.SceneObject.ActiveSelf == isSolid) return;

        hairCollider.SceneObject.SetActive(isSolid);
        pickupable.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    private void Follow(GrabbableItem item, InteractionHandController hand)
    {
        Swing();
        if (drawingSurface == null || hand.Guide is { IsDrawing: false } || !Touch(drawingSurface.CanvasAnchor)) LeaveCanvas();
        Bend();
    }

    private void Swing()
    {
        var lag = Vector2.ClampLength((Vector2)Transform.ToLocalPoint(prevHairSwingTipPos), hairSwingRadius);
        hairSwingVel -= lag * (Time.Delta * hairSwingResetFactor);
        Vector3 tip = Vector2.ClampLength(lag + (hairSwingVel * Time.Delta), hairSwingRadius);
        hairSwingVel *= MathF.Max(0f, 1f - (Time.Delta * hairSwingDrag * (IsInContact ? DragInContact : 1f)));
        tip.z = hairLength;
        hairSwingPivot.LocalRotation = Quaternion.LookRotation(tip);
        prevHairSwingTipPos = Transform.ToWorldPoint(tip);
    }

    /// <summary>Where the bristles' axis meets the canvas, and what dab they leave there. False if they don't reach it.</summary>
    private bool Touch(Transform canvas)
    {
        var axis = hairSwingPivot.Forward;
        float perpendicularity = Vector3.Dot(canvas.Forward, axis);
        float distance = Vector3.Dot(canvas.Position - hairSwingPivot.Position, canvas.Forward) / perpendicularity;
        if (perpendicularity <= 0f || !(distance > 0f && distance <= hairLength)) return false;

        var place = (Vector2)canvas.ToLocalPoint(hairSwingPivot.Position + (axis * distance));
        if (!new Rect(Vector2.Zero, drawingSurface.CanvasDimensions).Contains(place)) return false;

        if (IsInContact) Trail(place - prevContactPoint, (Vector2)canvas.ToLocalDirection(axis));
        (IsInContact, ContactDistance, prevContactPoint) = (true, distance, place);

        float bend = BendFactor(EndAxis());
        float size = CommonCurves.SteepDeceleration.Evaluate(Maths.Clamp01(perpendicularity * PressRatio));
        ContactEllipse = new(place + (tailDir * ((hairLength - distance) * bend * TailReach)), AngleOf(tailDir),
            Maths.Lerp(minContactRadius, maxContactRadius, size), Maths.Lerp(FlattestDab, 1f, bend));
        return true;
    }

    /// <summary>A slow stroke drags them where the brush leans, a quick one straight behind itself.</summary>
    private void Trail(Vector2 way, Vector2 lean)
    {
        float length = way.Length;
        if (length <= 0f) return;

        lean = lean.Normalized is var leaning && leaning == Vector2.Zero ? Vector2.Up : leaning;
        var behind = Vector2.Lerp(lean, way / -length, length / Time.Delta);
        float angle = tailDir == Vector2.Zero
            ? AngleOf(behind)
            : Maths.LerpAngle(AngleOf(tailDir), AngleOf(behind), length * (1f + (TurnPerMetre * Maths.Clamp01(hairStiffness))));
        tailDir = new(MathF.Cos(angle * Maths.ToRadians), MathF.Sin(angle * Maths.ToRadians));
    }

    private static float AngleOf(Vector2 direction) => MathF.Atan2(direction.y, direction.x) * Maths.ToDegrees;

    /// <summary>Where their ends point: along the canvas, or ahead in the air. Nowhere when they are only pressed down.</summary>
    private Vector3 EndAxis() =>
        IsInContact ? Transform.ToLocalDirection(drawingSurface.CanvasAnchor.ToWorldDirection(tailDir)) : hairSwingPivot.LocalRotation * Vector3.Forward;
    private float BendFactor(Vector3 end) => 1f - Vector3.Dot(hairSwingPivot.LocalRotation * Vector3.Forward, end);

    private void Bend()
    {
        Vector3 start = hairSwingPivot.LocalRotation * Vector3.Forward, end = EndAxis();
        var turn = IsInContact ? Quaternion.FromTo(Vector3.Forward, end) : hairSwingPivot.LocalRotation;
        Vector3 right = turn * Vector3.Right, up = turn * Vector3.Up;
        float press = PressRatio, bend = BendFactor(end), bent = Maths.Clamp01(press / BendsAt);
        var (root, tail) = (start * ContactDistance, end * ((hairLength - ContactDistance) * (1f + (MostStretch * Maths.Clamp01((1f - press) * bend)))));

        for (int i = 0; i < staticHairVerts.Length; i++)
        {
            var rest = staticHairVerts[i];
            float along = Maths.Clamp01(rest.z / hairLength), spread = 1f + Maths.Clamp01(along * press * bend);
            var middle = IsInContact
                ? Vector3.Lerp(root * along, root + (tail * along), along)
                : new Vector3(start.x * hairLength * along * along, start.y * hairLength * along * along, rest.z);
            var side = ((Vector3.Lerp(Vector3.Right, right, along) * rest.x) + (Vector3.Lerp(Vector3.Up, up, along) * rest.y)) * spread;
            bool isOnAxis = side.Normalized == Vector3.Zero;
            dynamicHairVerts[i] = IsInContact ? Vector3.Lerp(rest, middle + side, bent) : middle + side;
            dynamicHairNorms[i] = IsInContact && !isOnAxis ? Vector3.Lerp(staticHairNorms[i], side.Normalized, bent) : staticHairNorms[i];
        }
        Shape(dynamicHairVerts, dynamicHairNorms);
    }
}
