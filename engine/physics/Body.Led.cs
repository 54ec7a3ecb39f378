namespace Tidewick.Engine;

/// <summary>How a body goes along when its object is moved, by an animation or by whatever it hangs on.</summary>
public sealed partial class Body
{
    /// <summary>Metres, and radians, per second. What is faster wasn't led there, but put.</summary>
    private const float FastestLead = 5f, FastestTurn = 10f;

    // Between two steps it is where its object is. The next one sets out from where the last one left it.
    private bool isLed;
    private int ledIn = -1; // the last frame in which it went a short way
    private (Vector3 Position, Quaternion Rotation) leftAt;

    /// <summary>Somebody moved the object, or something above it: the body goes there.</summary>
    internal void FollowTransform()
    {
        foreach (var link in Links) link.FollowSize();
        var pose = (Transform.Position, Transform.Rotation);
        if (Native is null || pose.Equals(shown)) return;

        if (!isLed && (isKinematic || BodiesAbove > 0)) (isLed, leftAt) = (true, (Position, Rotation));
        shown = pose;
        if (isLed)
        {
            Stir();
            Shift(shown);
        }
        else Teleport(pose.Position, pose.Rotation);
    }

    /// <summary>The solver moved a body above, and this object with it.</summary>
    internal void AnswerDrag()
    {
        if (Native is null || (Transform.Position, Transform.Rotation).Equals(shown)) return;

        if (!isKinematic) ShowPose();
        else
        {
            shown = (Transform.Position, Transform.Rotation);
            Teleport(shown.Position, shown.Rotation);
        }
    }

    /// <summary>Goes back, to take the same way within the frame's steps: only so does it push what is in its way, and carry what lies on it.</summary>
    private void SetOut(float h)
    {
        int steps = isKinematic ? Math.Max(Time.StepsLeft, 1) : 1;
        bool isNear = IsNear(leftAt, h * steps);
        // A single move is a correction: at its speed, a cup would jump off a shelf that is put right by a centimetre.
        isLed = isNear && ledIn >= Time.FrameCount - 1 && moveTarget is null && turnTarget is null;
        if (isNear) ledIn = Time.FrameCount;
        if (isLed)
        {
            Shift(leftAt);
            (moveTarget, turnTarget) = steps == 1 ? shown
                : (Vector3.Lerp(leftAt.Position, shown.Position, 1f / steps), Quaternion.Slerp(leftAt.Rotation, shown.Rotation, 1f / steps));
        }
        else Place(shown.Position, shown.Rotation);
    }

    private void Arrive()
    {
        isLed = Time.StepsLeft > 1;
        before = leftAt = (moveTarget!.Value, turnTarget!.Value); // shown on its way, it would slip from what it hangs on
        (Native!.Data.Velocity, Native.Data.AngularVelocity) = (default, default); // of its own it has none
    }

    private bool IsNear((Vector3 Position, Quaternion Rotation) from, float seconds) =>
        (shown.Position - from.Position).Length <= FastestLead * seconds
        && (shown.Rotation * from.Rotation.Inverse).RotationVector().Length <= FastestTurn * seconds;

    /// <summary>What it touches, it still touches.</summary>
    private void Shift((Vector3 Position, Quaternion Rotation) pose)
    {
        ref var data = ref Native!.Data;
        data.Orientation = pose.Rotation.ToSolver();
        data.Position = (pose.Position + (pose.Rotation * center)).ToSolver();
        foreach (var collider in Colliders) physics!.Refresh(collider.Parts[0]);
    }
}
