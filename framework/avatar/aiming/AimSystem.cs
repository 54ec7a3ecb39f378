namespace QuillfenVR;

/// <summary>Turns joints, one after the other, until they look at a target: a neck a little, a head more, eyes all the way.</summary>
public class AimSystem : Component
{
    private const float Quickness = 8f; // shares of the way a second

    private static readonly Curve WeightCurve = Curve.Ease(0f, 0f, 1f, 1f);

    [Authored] private Transform target;

    /// <summary>Seconds in which the aim comes and goes.</summary>
    [Authored] private float fadeDuration = 0.25f;
    [Authored] private AimComponent[] aimComponents = [];

    private float effect;

    public Transform Target => target;
    public AimComponent GetAimComponent(int index) => aimComponents[index];

    protected override void OnStarted()
    {
        var first = target;
        target = null;
        SetTarget(first);
    }

    /// <summary>A new aim starts from how everything stands.</summary>
    public void SetTarget(Transform newTarget)
    {
        if (target == null && newTarget != null)
            foreach (var joint in aimComponents) joint.CurrentRotation = joint.OrientedRotation;
        target = newTarget;
    }

    /// <summary>One step, after the frame's animations.</summary>
    public void Calculate()
    {
        float wanted = target == null ? 0f : 1f;
        effect = fadeDuration <= 0f ? wanted : Maths.MoveTowards(effect, wanted, Time.Delta / fadeDuration);
        if (effect <= 0f) return;

        float weight = WeightCurve.Evaluate(effect);
        foreach (var joint in aimComponents)
        {
            if (target != null) joint.Follow(target.Position, Time.Delta * joint.Responsiveness * Quickness);
            joint.Apply(weight);
        }
    }

    /// <summary>A joint, and how far it may turn.</summary>
    public class AimComponent
    {
        public Transform Transform;

        /// <summary>What angles are measured in; none for the parent.</summary>
        public Transform FrameOfReference;

        /// <summary>What is to look at the target, and moves along; none for the joint itself.</summary>
        public Transform Orient;

        /// <summary>Its share of the whole turn.</summary>
        public float Ratio = 1f;
        public float Responsiveness = 1f;

        // Degrees.
        public bool UseYaw = true, LimitYaw, UsePitch = true, LimitPitch;
        public float MinYaw = -180f, MaxYaw = 180f, MinPitch = -90f, MaxPitch = 90f;

        /// <summary>The aim so far, as seen from the frame.</summary>
        public Quaternion CurrentRotation = Quaternion.Identity;

        private Transform Looking => Orient != null ? Orient : Transform;
        private Transform Frame => FrameOfReference != null ? FrameOfReference : Transform.Parent;
        private Quaternion FrameRotation => Frame == null ? Quaternion.Identity : Frame.Rotation;

        public Quaternion OrientedRotation => FrameRotation.Inverse * Looking.Rotation;

        internal void Follow(Vector3 place, float share)
        {
            var now = OrientedRotation.EulerAngles;
            var wanted = Quaternion.LookRotation(Frame == null ? place : Frame.ToLocalPoint(place)).EulerAngles;
            wanted.y = Limit(now.y, wanted.y, UseYaw, LimitYaw, MinYaw, MaxYaw);
            wanted.x = Limit(now.x, wanted.x, UsePitch, LimitPitch, MinPitch, MaxPitch);
            CurrentRotation = Quaternion.Slerp(CurrentRotation, Quaternion.Euler(wanted), Maths.Clamp01(share));
        }

        private static float Limit(float now, float wanted, bool isUsed, bool isLimited, float least, float most) =>
            !isUsed ? now : isLimited ? Math.Clamp(AngleUtils.NormalizedAngle(wanted), least, most) : wanted;

        internal void Apply(float weight)
        {
            var from = Looking.Rotation;
            Transform.Rotation = Quaternion.Slerp(from, FrameRotation * CurrentRotation, Ratio * weight) * (from.Inverse * Transform.Rotation);
        }
    }
}
