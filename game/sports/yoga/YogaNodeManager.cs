using QuillfenVR;

/// <summary>Where a teacher's hands go for one pose.</summary>
public class YogaPoseContainer : Component
{
    public YogaPose PoseData { get; private set; }
    public Transform LeftNode { get; private set; }
    public Transform RightNode { get; private set; }

    public void SetupPoseContainer(YogaPose data, Transform left, Transform right) => (PoseData, LeftNode, RightNode) = (data, left, right);
}

/// <summary>Lays out the poses of a class around the teacher's head, as guests see them in a mirror. It looks the way they look.</summary>
public class YogaNodeManager : Component
{
    [Authored] private YogaPose defaultPose;
    [Authored] private YogaPose[] yogaPoseDatas = [];

    /// <summary>Metres from the middle of the head.</summary>
    [Authored] private float nearDistance = 0.2f, farDistance = 0.42f;

    private readonly List<YogaPoseContainer> yogaPoseContainers = [];
    private YogaPoseContainer defaultPoseContainer;

    public IReadOnlyList<YogaPoseContainer> YogaPoseContainers => yogaPoseContainers;

    protected override void OnCreated()
    {
        AddDefaultPoseContainer(LayOut(defaultPose));
        foreach (var pose in yogaPoseDatas) AddPoseContainer(LayOut(pose));
    }

    public void ClearPoseContainers() => yogaPoseContainers.Clear();
    public void AddPoseContainer(YogaPoseContainer container) => yogaPoseContainers.Add(container);

    /// <summary>Where the hands rest between two poses.</summary>
    public void AddDefaultPoseContainer(YogaPoseContainer container) => defaultPoseContainer = container;
    public YogaPoseContainer GetDefaultPose() => defaultPoseContainer;
    public YogaPoseContainer GetRandomPose() => MathUtils.Random(yogaPoseContainers);

    private YogaPoseContainer LayOut(YogaPose pose)
    {
        var container = new SceneObject(pose.PoseName).Add<YogaPoseContainer>();
        container.Transform.SetParent(Transform, keepWorldPose: false);
        // What guests do with their right hand, who faces them does with the left one.
        container.SetupPoseContainer(pose, Node("Left", pose.RightHand), Node("Right", pose.LeftHand));
        return container;

        Transform Node(string name, RelationalHandPosition hand)
        {
            var node = new SceneObject(name).Transform;
            node.SetParent(container.Transform, keepWorldPose: false);
            node.SetLocalPose(new(Along(hand.HorizontalRelation), Along(hand.VerticalRelation), -Along(hand.DepthRelation)), Quaternion.Euler(0f, 180f, 0f));
            YogaCalibration.MoveObjectWithinReachLocal(node);
            return node;
        }
    }

    private float Along(RelationalPositionData relation) => MathF.Sign(relation.RelationalDirection) * (relation.IsFar ? farDistance : nearDistance);
}
