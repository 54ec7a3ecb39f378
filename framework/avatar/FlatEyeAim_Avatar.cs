namespace QuillfenVR;

/// <summary>Lets pupils that are painted flat on a face slide towards what they look at.</summary>
public class FlatEyeAim_Avatar : Component
{
    /// <summary>Both eyes may share one, if their pupils are one piece.</summary>
    public class Eye
    {
        public Transform eye, pupil, target;
        internal Vector3 AtRest;
    }

    [Authored] private Eye[] eyes = [];

    /// <summary>With the depth at which the eye is taken to turn: how far it sees to the sides.</summary>
    [Authored] private float eyeDiscRadius = 0.1f, focalDepth = 0.1f;
    [Authored] private Curve pupilMovementCurve = CommonCurves.Linear;

    /// <summary>Metres that a pupil moves, for each of the radius.</summary>
    [Authored] private float scaleForRTex;

    private float maxAngleToTarget;

    protected override void OnCreated()
    {
        maxAngleToTarget = MathF.Atan(eyeDiscRadius / focalDepth) * Maths.ToDegrees;
        foreach (var eye in eyes) eye.AtRest = MathUtils.SetZ(eye.pupil.LocalPosition, 0f);
    }

    protected override void OnFrame()
    {
        foreach (var eye in eyes)
        {
            var way = eye.eye.ToLocalPoint(eye.target.Position);
            float angle = Vector3.Angle(Vector3.Forward, way + (Vector3.Forward * focalDepth));
            float amount = pupilMovementCurve.Evaluate(MathF.Min(1f, angle / maxAngleToTarget));
            eye.pupil.LocalPosition = eye.AtRest + (MathUtils.SetZ(way, 0f).Normalized * (amount * eyeDiscRadius * scaleForRTex));
        }
    }
}
