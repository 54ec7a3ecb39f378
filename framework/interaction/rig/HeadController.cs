namespace QuillfenVR;

/// <summary>The player's head: where it is, how fast it moves, and the body by which things bump into it.</summary>
public class HeadController : Component
{
    /// <summary>Squared: faster than 10 m/s is a jump of the tracking.</summary>
    public const float MAX_VELOCITY = 100f;

    [Authored] private HeadFollower headFollowerPrefab;
    [Authored] private Transform[] transformsToMoveToFollower = [];
    [Authored] private WorldItem worldItem;

    private Vector3 prevHeadPos;
    private PlayerAvatarController avatar;

    public HeadFollower HeadFollower { get; private set; }
    public Vector3 HeadVelocity { get; private set; }
    public WorldItem WorldItem => worldItem;

    /// <summary>It goes with the head's body, so that food can touch it.</summary>
    public MouthController Mouth => HeadFollower == null ? null : HeadFollower.Get<MouthController>();

    public GazeHeadController Gaze => field ??= Get<GazeHeadController>();

    /// <summary>None while the player has no body to show.</summary>
    public PlayerAvatarController Avatar => avatar != null ? avatar : avatar = GetBelow<PlayerAvatarController>();

    protected override void OnCreated()
    {
        if (headFollowerPrefab == null) return;

        HeadFollower = SpawnUtils.SpawnFromTemplate(headFollowerPrefab);
        World.Current.Scenes.Keep(HeadFollower.SceneObject);
        HeadFollower.SetupFollowerForHead(this);
    }

    protected override void OnStarted()
    {
        prevHeadPos = Transform.Position;
        if (HeadFollower == null) return;

        HeadFollower.Transform.SetPose(Transform.Position, Transform.Rotation);
        foreach (var moved in transformsToMoveToFollower) moved.SetParent(HeadFollower.Transform);
    }

    protected override void OnFrame()
    {
        var velocity = (Transform.Position - prevHeadPos) / Time.Delta;
        if (velocity.LengthSquared <= MAX_VELOCITY) HeadVelocity = velocity;
        prevHeadPos = Transform.Position;
    }
}

/// <summary>The head as physics knows it.</summary>
public class HeadFollower : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private TrackedRigidbodyMover trackedRBMover;
    [Authored] private BodyPartItem bodyPartItem;
    [Authored] private CollisionEvents collisionEvents;

    public WorldItem WorldItem => worldItem;
    public PhysicsItem PhysicsItem => physicsItem;
    public TrackedRigidbodyMover TrackedRigidbodyMover => trackedRBMover;
    public CollisionEvents CollisionEvents => collisionEvents;

    public void SetupFollowerForHead(HeadController head)
    {
        trackedRBMover.SetTrackedTransform(head.Transform);
        bodyPartItem.SetAsHeadFollower(head);
    }
}
