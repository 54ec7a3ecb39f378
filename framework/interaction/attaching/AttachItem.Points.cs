namespace QuillfenVR;

/// <summary>The side by which an item hangs that has no point made for it: one chosen by its bounds, or a certain one.</summary>
public enum ProceduralAttachPointType
{
    LargestSide, SmallestSide, SquarestSide, BackSide, BottomSide, LeftSide, RightSide, TopSide, FrontSide,

    /// <summary>A largest side, too, but the one that nobody wants to see: a photo shows its picture, and a book its title.</summary>
    FaceOut,
}

public enum ProceduralAttachPointDirection { Right, Left, Top, Bottom, Front, Back }

// Points made at run time: of any shape where code wants them, and on the sides of items that were never made to hang.
public partial class AttachItem
{
    // By so much one side must beat another: rounding doesn't decide.
    public const float PROCEDURAL_ATTACH_POINT_SIDE_AREA_EPSILON = 0.000001f;
    public const float PROCEDURAL_ATTACH_POINT_SIDE_SQUARENESS_EPSILON = 0.0001f;

    public delegate void AttachPointPreprocessor<T>(AttachPoint point, T detectionTrigger, T forceAttachTrigger) where T : Collider;

    private readonly Dictionary<ProceduralAttachPointDirection, AttachPoint> proceduralAttachPointsByDirection = [];

    // Several types can mean the same side.
    private readonly Dictionary<ProceduralAttachPointType, AttachPoint> proceduralAttachPointsByType = [];
    private bool needProceduralAttachPointRearrangement;

    // ---- any shape ----
    public AttachPoint CreateSphereAttachPoint(string attachPointName, Vector3 localPos, Quaternion localRot, float triggerRadius, Vector3 triggerCenter) =>
        CreateAttachPoint<SphereCollider>(attachPointName, localPos, localRot, (_, detection, force) =>
        {
            (detection.Center, detection.Radius) = (triggerCenter, triggerRadius);
            (force.Center, force.Radius) = (Vector3.Zero, triggerRadius * AttachPoint.FORCE_ATTACH_TRIGGER_SCALE);
        });

    /// <summary>Attaches at once in the hindmost part of the box.</summary>
    public AttachPoint CreateBoxAttachPoint(string attachPointName, Vector3 localPos, Quaternion localRot, Vector3 triggerSize, Vector3 triggerCenter) =>
        CreateAttachPoint<BoxCollider>(attachPointName, localPos, localRot, (_, detection, force) =>
        {
            const float part = AttachPoint.FORCE_ATTACH_TRIGGER_SCALE;
            (detection.Center, detection.Size) = (triggerCenter, triggerSize);
            force.Size = MathUtils.SetZ(triggerSize, triggerSize.z * part);
            force.Center = triggerCenter + (Vector3.Back * ((1f - part) * 0.5f * triggerSize.z));
        });

    /// <param name="triggerDirection">The capsule's axis: 0 for x, 1 for y, 2 for z.</param>
    public AttachPoint CreateCapsuleAttachPoint(
        string attachPointName, Vector3 localPos, Quaternion localRot, float triggerRadius, float triggerHeight, Vector3 triggerCenter, int triggerDirection) =>
        CreateAttachPoint<CapsuleCollider>(attachPointName, localPos, localRot, (_, detection, force) =>
        {
            (detection.Center, detection.Radius, detection.Height, detection.Axis) = (triggerCenter, triggerRadius, triggerHeight, triggerDirection);
            (force.Center, force.Height, force.Axis) = (triggerCenter, triggerHeight, triggerDirection);
            force.Radius = triggerRadius * AttachPoint.FORCE_ATTACH_TRIGGER_SCALE;
        });

    /// <summary>A point with triggers of one shape. The preprocessor sees all three before they wake.</summary>
    public AttachPoint CreateAttachPoint<T>(string attachPointName, Vector3 localPos, Quaternion localRot, AttachPointPreprocessor<T> preprocessor) where T : Collider, new()
    {
        var home = new SceneObject(attachPointName) { Layer = Layers.ATTACH_POINT_INT };
        home.SetActive(false);
        home.Transform.SetParent(Transform, keepWorldPose: false);
        home.Transform.SetLocalPose(localPos, localRot);
        var point = home.Add<AttachPoint>();
        point._SetAttachItem(this);

        var detection = MakeTrigger(home);
        var force = MakeTrigger(new SceneObject("ForceAttachTrigger", home.Transform) { Layer = Layers.ATTACH_POINT_INT });
        point._SetDetectionTrigger(detection);
        point._SetForceAttachTrigger(force);
        preprocessor?.Invoke(point, detection, force);
        home.SetActive(true);
        return point;

        static T MakeTrigger(SceneObject on)
        {
            var trigger = on.Add<T>();
            trigger.IsTrigger = true;
            return trigger;
        }
    }

    // ---- sides of the item ----

    /// <summary>The point on the side that the type means; made when it is first wanted. It allows no relation yet.</summary>
    public AttachPoint GetProceduralAttachPoint(ProceduralAttachPointType pointType)
    {
        if (proceduralAttachPointsByType.TryGetValue(pointType, out var known)) return known;

        return proceduralAttachPointsByType[pointType] = GetProceduralAttachPoint(GetDesiredProceduralAttachPointDirection(pointType));
    }

    public AttachPoint GetProceduralAttachPoint(ProceduralAttachPointDirection direction)
    {
        if (proceduralAttachPointsByDirection.TryGetValue(direction, out var known)) return known;

        var point = CreateAttachPoint<BoxCollider>($"ProceduralAttachPoint_{direction}", Vector3.Zero, Quaternion.Identity, (made, detection, force) =>
        {
            made._MarkAsProcedural();
            made.UseOneSidedDetection = false;
            SetProceduralAttachPointDirection(made, direction, detection, force);
            proceduralAttachPointsByDirection[direction] = made;
        });
        StateChanged();
        return point;
    }

    /// <summary>Near-equal sides resolve to the back, then to the bottom.</summary>
    public ProceduralAttachPointDirection GetDesiredProceduralAttachPointDirection(ProceduralAttachPointType pointType)
    {
        var size = physicsItem != null ? physicsItem.LocalBounds.Size : Vector3.Zero;
        switch (pointType)
        {
            case ProceduralAttachPointType.LargestSide:
                return Greatest(size.y * size.z, size.x * size.z, size.x * size.y, PROCEDURAL_ATTACH_POINT_SIDE_AREA_EPSILON);
            case ProceduralAttachPointType.FaceOut:
                // Faces and texts are at the back, as models see it, and the title of a shut book on its left.
                return GetDesiredProceduralAttachPointDirection(ProceduralAttachPointType.LargestSide) switch
                {
                    ProceduralAttachPointDirection.Back => ProceduralAttachPointDirection.Front,
                    ProceduralAttachPointDirection.Left => ProceduralAttachPointDirection.Right,
                    var bottom => bottom,
                };
            case ProceduralAttachPointType.SmallestSide:
                return Greatest(-size.y * size.z, -size.x * size.z, -size.x * size.y, PROCEDURAL_ATTACH_POINT_SIDE_AREA_EPSILON);
            case ProceduralAttachPointType.SquarestSide:
                return Greatest(GetSquareness(size.y, size.z), GetSquareness(size.x, size.z), GetSquareness(size.x, size.y), PROCEDURAL_ATTACH_POINT_SIDE_SQUARENESS_EPSILON);
            case ProceduralAttachPointType.BottomSide: return ProceduralAttachPointDirection.Bottom;
            case ProceduralAttachPointType.LeftSide: return ProceduralAttachPointDirection.Left;
            case ProceduralAttachPointType.RightSide: return ProceduralAttachPointDirection.Right;
            case ProceduralAttachPointType.TopSide: return ProceduralAttachPointDirection.Top;
            case ProceduralAttachPointType.FrontSide: return ProceduralAttachPointDirection.Front;
            default: return ProceduralAttachPointDirection.Back;
        }

        static ProceduralAttachPointDirection Greatest(float left, float bottom, float back, float margin)
        {
            bool isBottom = bottom - back >= margin;
            if (left - (isBottom ? bottom : back) >= margin) return ProceduralAttachPointDirection.Left;

            return isBottom ? ProceduralAttachPointDirection.Bottom : ProceduralAttachPointDirection.Back;
        }
    }

    /// <summary>1 for a square, towards 0 for a strip.</summary>
    public static float GetSquareness(float width, float height) =>
        width == 0f || height == 0f ? 0f : MathF.Min(width, height) / MathF.Max(width, height);

    public static Vector3 CheckIfAnyPartInfinity(Vector3 inputVector, Vector3 returnVectorIfInfinity) =>
        float.IsInfinity(inputVector.x) || float.IsInfinity(inputVector.y) || float.IsInfinity(inputVector.z) ? returnVectorIfInfinity : inputVector;

    /// <summary>Puts a point on a side, looking out, and fits its triggers to the item.</summary>
    public void SetProceduralAttachPointDirection(
        AttachPoint attachPoint, ProceduralAttachPointDirection direction, BoxCollider detectionTrigger, BoxCollider forceAttachTrigger)
    {
        var bounds = physicsItem != null ? physicsItem.LocalBounds : default;
        var center = CheckIfAnyPartInfinity(bounds.center, Vector3.Zero);
        var size = CheckIfAnyPartInfinity(bounds.Size, Vector3.One * 0.1f);
        var (outwards, rotation) = direction switch
        {
            ProceduralAttachPointDirection.Right => (Vector3.Right, Quaternion.Euler(0f, 90f, 0f)),
            ProceduralAttachPointDirection.Left => (Vector3.Left, Quaternion.Euler(0f, -90f, 0f)),
            ProceduralAttachPointDirection.Top => (Vector3.Up, Quaternion.Euler(-90f, 0f, 0f)),
            ProceduralAttachPointDirection.Bottom => (Vector3.Down, Quaternion.Euler(90f, 0f, 0f)),
            ProceduralAttachPointDirection.Front => (Vector3.Forward, Quaternion.Identity),
            _ => (Vector3.Back, Quaternion.Euler(0f, 180f, 0f)),
        };
        attachPoint.Transform.SetLocalPose(center + (Vector3.Scale(outwards, size) * 0.5f), rotation);
        attachPoint.Thickness = Vector3.Dot(Vector3.Abs(outwards), size);

        // It fills the item, as the point sees it: a long thing fits wherever a round one does.
        if (detectionTrigger != null)
            (detectionTrigger.Center, detectionTrigger.Size) = (Vector3.Back * (attachPoint.Thickness * 0.5f), Vector3.Abs(rotation.Inverse * size));

        // Nothing gets into it: such a point never attaches before the hand lets go.
        if (forceAttachTrigger != null) (forceAttachTrigger.Center, forceAttachTrigger.Size) = (Vector3.Zero, Vector3.Zero);
    }

    private void PhysicsItem_OnObjectSpaceBoundsRecalculated(PhysicsItem item)
    {
        if (!needProceduralAttachPointRearrangement) RearrangeProceduralAttachPoints();
    }

    /// <summary>After a change of the bounds: the points move with their sides, and relations go to the side that is now theirs.
    /// What hangs by whichever side is down goes on doing so.</summary>
    public void RearrangeProceduralAttachPoints()
    {
        if (proceduralAttachPointsByDirection.Count == 0) return;

        // Moving the points can change the bounds again; that is no reason to start anew.
        needProceduralAttachPointRearrangement = true;
        var relations = new List<AttachRelationData>();
        foreach (var (direction, point) in proceduralAttachPointsByDirection)
        {
            foreach (var entry in point._AllowedRelations) relations.Add(entry.RelationData);
            point.ClearAllowedRelations();
            SetProceduralAttachPointDirection(point, direction, point.DetectionTrigger as BoxCollider, point.ForceAttachTrigger as BoxCollider);
        }
        proceduralAttachPointsByType.Clear();
        foreach (var relation in relations)
        {
            if (relations.FindAll(r => r == relation).Count < AttachItemAllFacesAssimilator.NumberOfSides)
                GetProceduralAttachPoint(relation.ProceduralChildPointType).AddAllowedRelation(relation, AttachRelationRole.Child);
            else foreach (var side in proceduralAttachPointsByDirection.Values) side.AddAllowedRelation(relation, AttachRelationRole.Child);
        }
        if (HasParent && ParentAttachment.ChildPoint.IsProcedural) HangByTheRightSide();
        needProceduralAttachPointRearrangement = false;
    }

    private void HangByTheRightSide()
    {
        var (old, relation) = (ParentAttachment, ParentAttachment.RelationData);
        var point = old.ChildPoint.HasAllowedRelation(relation) ? old.ChildPoint : GetProceduralAttachPoint(relation.ProceduralChildPointType);
        if (point != old.ChildPoint)
        {
            ParentAttachment = new Attachment(old.ParentPoint, point, relation) { FitScale = old.FitScale };
            old.ChildPoint._ForceSetParentAttachment(null);
            point._ForceSetParentAttachment(ParentAttachment);
            old.ParentPoint._ForceReplaceChildAttachment(old, ParentAttachment);
            (old.ChildPoint.Enabled, point.Enabled) = (true, false);
        }
        ParentAttachment.QuickRealign();
    }
}
