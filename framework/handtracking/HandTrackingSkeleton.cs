using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

/// <summary>How others find the bones of a bare hand in the world.</summary>
public interface IHandTrackingSkeleton
{
    Transform GetBoneTransform(HandBoneId bone);

    /// <summary>Solid, and moved by the hand alone.</summary>
    HandTrackingBoneCollider GetBonePhysics(HandBoneId bone);
    void ApplyPose(HandPose pose);
}

/// <summary>The bones of a bare hand as places in the world, for what follows a fingertip or the
/// wrist, and as solid fingers. The hand that one sees is the rig's own.</summary>
public partial class HandTrackingSkeleton : HandTrackingProcessor, IHandTrackingSkeleton
{
    /// <summary>For developers: the bones as things in the world, to which others can stick, and what of them is solid.</summary>
    public static bool DrawDebugGraphics_Physics { get; set; }

    /// <summary>They go along with the wrist.</summary>
    [Authored] private Transform[] wristFollowTransforms = [];

    private readonly Transform[] boneTransforms = new Transform[(int)HandBoneId.Max];

    /// <summary>After the hand has been found.</summary>
    public override int ExecutionOrder => 3;
    public IReadOnlyList<Transform> BoneTransforms => boneTransforms;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hands.RegisterSkeleton(hand.Side, this);
        hand.HandController.OnHandednessChange += HandController_OnHandednessChange;
        hand.ControllerTypeChanged += Hand_ControllerTypeChanged;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        hand.HandController.OnHandednessChange -= HandController_OnHandednessChange;
        hand.ControllerTypeChanged -= Hand_ControllerTypeChanged;
    }

    private void HandController_OnHandednessChange(Handedness side) => Hands.RegisterSkeleton(side.ToHandSide(), this);

    /// <summary>Made when somebody first asks: most players never lay their controllers down.</summary>
    public Transform GetBoneTransform(HandBoneId bone)
    {
        if (bone is <= HandBoneId.Invalid or >= HandBoneId.Max) return null;

        return boneTransforms[(int)bone] ??= new SceneObject(bone.ToString(), Transform).Transform;
    }

    public override void UpdateProcessor()
    {
        if (Hands.GetPose(hand.Side, ProcessingStage.Final) is { IsTracked: true } pose) ApplyPose(pose);
    }

    /// <summary>A bone that isn't seen stays where it was.</summary>
    public void ApplyPose(HandPose pose)
    {
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
        {
            if (boneTransforms[(int)bone] is not { } place || !pose.GetBoneInfo(bone).IsUsed) continue;

            var seen = pose.GetBonePose(bone, HandCoordinateSpace.World);
            place.SetPose(seen.Position, seen.Rotation);
            if (DrawDebugGraphics_Physics) DebugGraphics.DrawAxes(place, axisThickness: 0.001f, axisLength: 0.015f);
        }
        foreach (var follower in wristFollowTransforms) follower.SetPose(pose.RootPose.Position, pose.RootPose.Rotation);
        if (DrawDebugGraphics_Physics) DrawSolid();
    }
}
