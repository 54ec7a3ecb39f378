namespace Tidewick.Engine;

/// <summary>Keeps a body and its object together: the object shows where the solver has the body, and the body goes along when the
/// object is moved, by an animation or by whatever it hangs on.</summary>
internal struct Tether()
{
    /// <summary>Metres, and radians, per second. What is faster wasn't led there, but put.</summary>
    private const float FastestLead = 5f, FastestTurn = 10f;

    private (Vector3 Position, Quaternion Rotation) before; // the step, for bodies that are shown on their way

    // Between two steps it is where its object is. The next one sets out from where the last one left it.
    private (Vector3 Position, Quaternion Rotation) leftAt;
    private int ledIn = -1; // the last frame in which it went a short way

    /// <summary>Where the object is, as far as the body knows.</summary>
    public (Vector3 Position, Quaternion Rotation) Shown { get; private set; }

    /// <summary>The object went ahead, and the body is to take the same way.</summary>
    public bool IsLed { get; private set; }

    public void LetGo() => IsLed = false;

    // ---- the body follows its object ----

    /// <summary>Tells whether the object was moved since the two were last together.</summary>
    public bool Heed(Transform transform)
    {
        var pose = (transform.Position, transform.Rotation);
        if (pose.Equals(Shown)) return false;

        Shown = pose;
        return true;
    }

    /// <summary>Somebody moved the object, or something above it: the body goes there.</summary>
    public void Follow(Body body)
    {
        if (body.Native is null || !Heed(body.Transform)) return;

        if (!IsLed && (body.IsKinematic || body.BodiesAbove > 0)) (IsLed, leftAt) = (true, (body.Position, body.Rotation));
        if (IsLed)
        {
            body.Stir();
            body.Shift(Shown);
        }
        else body.Teleport(Shown.Position, Shown.Rotation);
    }

    /// <summary>The solver moved a body above, and this object with it.</summary>
    public void AnswerDrag(Body body)
    {
        if (body.Native is null || !Heed(body.Transform)) return;

        if (body.IsKinematic) body.Teleport(Shown.Position, Shown.Rotation);
        else Show(body);
    }

    /// <summary>Goes back, to take the same way within the frame's steps: only so does it push what is in its way, and carry what lies on it.</summary>
    public void SetOut(Body body, ref Errand errand, float h)
    {
        int steps = body.IsKinematic ? Math.Max(Time.StepsLeft, 1) : 1;
        bool isNear = IsNear(leftAt, h * steps);
        // A single move is a correction: at its speed, a cup would jump off a shelf that is put right by a centimetre.
        IsLed = isNear && ledIn >= Time.FrameCount - 1 && !errand.IsGiven;
        if (isNear) ledIn = Time.FrameCount;
        if (IsLed)
        {
            body.Shift(leftAt);
            leftAt = steps == 1 ? Shown
                : (Vector3.Lerp(leftAt.Position, Shown.Position, 1f / steps), Quaternion.Slerp(leftAt.Rotation, Shown.Rotation, 1f / steps));
            (errand.Position, errand.Rotation) = leftAt;
        }
        else body.Place(Shown.Position, Shown.Rotation);
    }

    public void Arrive()
    {
        IsLed = Time.StepsLeft > 1;
        before = leftAt; // shown on its way, it would slip from what it hangs on
    }

    private readonly bool IsNear((Vector3 Position, Quaternion Rotation) from, float seconds) =>
        (Shown.Position - from.Position).Length <= FastestLead * seconds
        && (Shown.Rotation * from.Rotation.Inverse).RotationVector().Length <= FastestTurn * seconds;

    /// <summary>A body whose place or speed is no number any more would take all that it meets along, and the solver with it.</summary>
    public readonly void PutBackIfLost(Body body)
    {
        ref var data = ref body.Native!.Data;
        float sum = data.Position.LengthSquared() + data.Velocity.LengthSquared() + data.AngularVelocity.LengthSquared() + data.Orientation.LengthSquared();
        if (float.IsFinite(sum)) return;

        (data.Velocity, data.AngularVelocity, data.DeltaVelocity, data.DeltaAngularVelocity) = (default, default, default, default);
        body.Place(Shown.Position, Shown.Rotation);
        Log.Error($"{body.Name} got lost in the physics: it is back where it last was, and rests", body);
    }

    // ---- the object follows its body ----

    public void BeginStep(Body body) => before = (body.Position, body.Rotation);

    public void Show(Body body) => Show(body.Transform, body.Position, body.Rotation);

    /// <param name="share">Of the way that the body took in the last step.</param>
    public void ShowBetween(Body body, float share) =>
        Show(body.Transform, Vector3.Lerp(before.Position, body.Position, share), Quaternion.Slerp(before.Rotation, body.Rotation, share));

    public void Show(Transform transform, Vector3 position, Quaternion rotation)
    {
        transform.SetPose(position, rotation);
        // Read back: under a scaled parent the digits differ, and only a true change may count as one.
        Shown = (transform.Position, transform.Rotation);
    }
}
