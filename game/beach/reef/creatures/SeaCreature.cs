using Corvane.Paths;
using QuillfenVR;

/// <summary>Swims along a path, after a point that runs ahead of it. What it looks like is a template of its own.</summary>
public partial class SeaCreature : Component
{
    private const int NearestPointSteps = 10;

    /// <summary>Degrees that it leans when its way leads off at a right angle.</summary>
    private const float LeanIntoTurn = 160f;

    [Authored] private WorldItem worldItem;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private float maxLean = 50f;
    [Authored] private PriorityPhotoSubject priorityPhotoSubject;

    // Of its kind.
    private float moveSpeed = 5f;

    /// <summary>The share of the path that the point ahead covers in a second.</summary>
    private readonly float splineWalkRate = 0.27f;

    private float currentLean, normalizedDistanceAlongSpline;
    private bool isMovingAlongSpline;
    private SplinePath splinePath;
    private Vector3 desiredPosition;
    private Quaternion desiredRotation = Quaternion.Identity;

    /// <summary>It has reached the end of a path that has one.</summary>
    public event Action<SeaCreature> OnFinishedSpline = delegate { };

    public WorldItem WorldItem => worldItem;
    public bool IsMovingAlongSpline => isMovingAlongSpline;

    /// <summary>How far the point ahead has come, 0 to 1.</summary>
    public float DistanceAlongSpline => normalizedDistanceAlongSpline;

    /// <summary>For who wants one to be slower here and faster there.</summary>
    public Curve MoveSpeedCurve { get; private set; } = new();

    private Body Body => physicsItem.PrimaryRigidbody;

    /// <summary>Set, it is there at once.</summary>
    public Vector3 Position
    {
        get => desiredPosition;
        set
        {
            desiredPosition = value;
            Body.Position = value;
            cullingGroup?.SetWorldPosition(value);
        }
    }

    public Quaternion Rotation
    {
        get => desiredRotation;
        set => Body.Rotation = desiredRotation = value;
    }

    /// <summary>Gives a new one its kind, before it wakes.</summary>
    public void Setup(SceneObject bodyTemplate, WorldItemData kind, float speed, Curve speedCurve, float lean)
    {
        body = SpawnUtils.SpawnFromTemplate(bodyTemplate, Transform.Position, Transform.Rotation, Transform);
        body.Transform.SetToDefaultPosRotScale();
        worldItem.ManualSetData(kind);
        physicsItem.AddColliders(SceneObject.AllBelow<Collider>(), recalculate: true);
        (moveSpeed, MoveSpeedCurve, maxLean) = (speed, speedCurve, lean);
        if (priorityPhotoSubject != null && body.TryGet(out SeaCreatureBody look))
        {
            priorityPhotoSubject.SetRaycastTarget(look.PhotoRaycastTarget);
            priorityPhotoSubject.SetAllowedOffscreenAngle(look.AllowedOffscreenAngleForPhotos);
            priorityPhotoSubject.SetAllowSubjectWithLowScore(look.AllowSubjectWithLowScore);
        }
        (desiredPosition, desiredRotation) = (Transform.Position, Transform.Rotation);
    }

    /// <summary>It swims there from where it is.</summary>
    /// <param name="path">What it follows from now on.</param>
    /// <param name="forceToStartPoint">To the path's beginning, not to its nearest point.</param>
    public void MoveAlongPath(SplinePath path, bool forceToStartPoint)
    {
        splinePath = path;
        normalizedDistanceAlongSpline = forceToStartPoint ? 0f : GoSplineUtils.GetProgressAlongSpline(path.GetSpline(), desiredPosition, NearestPointSteps);
        isMovingAlongSpline = true;
    }

    public void RestartCurrentPath() => (normalizedDistanceAlongSpline, isMovingAlongSpline) = (0f, true);

    protected override void OnPhysicsStep()
    {
        if (isMovingAlongSpline) Follow();
        if (RefreshVisibility()) Body.MoveTo(desiredPosition, desiredRotation);
    }

    private void Follow()
    {
        var path = splinePath.GetOptimizedPath();
        float step = moveSpeed * Time.Delta, run = splineWalkRate * Time.Delta;
        var target = path.GetPoint(normalizedDistanceAlongSpline);

        // A path that lies within one step would never lead away: one lap is enough.
        for (float looked = 0f; looked < 1f && Vector3.Distance(desiredPosition, target) < step; looked += run)
        {
            normalizedDistanceAlongSpline += run;
            if (path.IsLooping && normalizedDistanceAlongSpline > 1f) normalizedDistanceAlongSpline--;
            else if (!path.IsLooping && normalizedDistanceAlongSpline >= 1f)
            {
                isMovingAlongSpline = false;
                OnFinishedSpline(this);
                return;
            }
            target = path.GetPoint(normalizedDistanceAlongSpline);
        }
        SwimTowards(target, step);
    }

    private void SwimTowards(Vector3 target, float step)
    {
        var way = target - desiredPosition;
        float distance = way.Length;
        if (distance <= 0.00001f) return;

        way /= distance;
        float turn = Vector3.Dot(Vector3.Cross(desiredRotation * Vector3.Forward, way), Vector3.Up);
        currentLean = Math.Clamp(-turn * LeanIntoTurn, -maxLean, maxLean);
        desiredPosition += way * MathF.Min(step, distance);
        var heading = Quaternion.LookRotation(way, Quaternion.AngleAxis(currentLean, way) * Vector3.Up);
        desiredRotation = Quaternion.Lerp(desiredRotation, heading, step);
        cullingGroup?.SetWorldPosition(desiredPosition);
    }
}
