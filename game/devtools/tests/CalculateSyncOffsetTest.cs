/*
 * A slider's change either turns and shifts the child's parent, so that the child meets the
 * target, or puts the parent back where it was. The parent's pose is stored just before it is
 * moved, and the way back relies on that. Gizmos are drawn after the move, so they show the new
 * poses in the same frame.
 */
using Experimental;
using QuillfenVR;

/// <summary>Moves a parent so that its child comes to lie on a target, face to face with it.</summary>
public class CalculateSyncOffsetTest : Component
{
    private const float AxisLength = 0.5f, BallRadius = 0.0625f;

    [Authored] private Transform targetTransform, childTransform;

    /// <summary>On No, the parent is where it was before.</summary>
    [Authored] private BoolSlider toggleRecalculate;

    private Vector3 previousParentPosition;
    private Quaternion previousParentRotation;
    private bool isMoved;

    protected override void OnLateFrame()
    {
        // Acts on a change alone; otherwise the stored pose would be overwritten by the moved one.
        if (toggleRecalculate.Value != isMoved) Toggle();
        if (!DebugGraphics.ShouldRun) return;

        DrawTransformGizmo(targetTransform, new Color(1f, 1f, 1f, 0.5f));
        DrawTransformGizmo(childTransform, Color.Green);
        DrawTransformGizmo(childTransform.Parent, Color.Red);
    }

    private void Toggle()
    {
        isMoved = toggleRecalculate.Value;
        var parent = childTransform.Parent;
        if (isMoved)
        {
            (previousParentPosition, previousParentRotation) = (parent.Position, parent.Rotation);
            OrientParent(targetTransform, childTransform);
        }
        else parent.SetPose(previousParentPosition, previousParentRotation);
    }

    public static void OrientParent(Transform target, Transform child)
    {
        var parent = child.Parent;
        var faceToFace = Quaternion.AngleAxis(180f, target.Up) * target.Rotation;
        // The child's turn within its parent stays fixed, so the parent's must be the wanted turn
        // times the inverse of that: P' = F * C⁻¹ * P, which gives P' * (P⁻¹ * C) = F.
        parent.Rotation = faceToFace * child.Rotation.Inverse * parent.Rotation;
        // Comes after the turn, which swings the child around the parent and so changes the gap
        // still to be closed.
        parent.Position += target.Position - child.Position;
    }

    private static void DrawTransformGizmo(Transform shown, Color color)
    {
        DebugGraphics.DrawAxes(shown, axisLength: AxisLength);
        DebugGraphics.SetColor(color);
        DebugGraphics.DrawSphere(shown.Position, BallRadius, shown.Rotation, 0.004f);
    }
}
