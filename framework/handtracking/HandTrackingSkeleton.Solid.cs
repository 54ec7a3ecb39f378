using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

// A bare hand as physics knows it: each finger is solid from joint to joint. It takes the place of the body that goes with a controller.
public partial class HandTrackingSkeleton
{
    private const float SameLength = 0.0005f; // metres

    [Authored] private HandTrackingBoneCollider bonePrefab;

    /// <summary>At the wrist, and only there while the hand is seen well.</summary>
    [Authored] private HandTrackingBoneCollider[] ancillaryPrefabs = [];

    private readonly HandTrackingBoneCollider[] bonePhysics = new HandTrackingBoneCollider[(int)HandBoneId.Max]; // by the joint where each ends
    private HandTrackingBoneCollider[] ancillaryBonePhysics = [];
    private PhysicsItem solidHand;

    public IReadOnlyList<HandTrackingBoneCollider> BonePhysics => bonePhysics;
    public IReadOnlyList<HandTrackingBoneCollider> AncillaryBonePhysics => ancillaryBonePhysics;

    /// <summary>The piece that ends at a joint. Null for the wrist, where none does, and until the hand was bare.</summary>
    public HandTrackingBoneCollider GetBonePhysics(HandBoneId bone) => bone is > HandBoneId.WristRoot and < HandBoneId.Max ? bonePhysics[(int)bone] : null;
    public Collider GetBoneCollider(HandBoneId bone) => GetBonePhysics(bone)?.Collider;
    public Body GetBoneRigidbody(HandBoneId bone) => GetBonePhysics(bone)?.Rigidbody;

    private void Hand_ControllerTypeChanged()
    {
        var interaction = hand.HandController.InteractionHandController;
        if (hand.IsUsingHand)
        {
            if (solidHand == null) MakeSolid();
            interaction.OverrideHandPhysics(solidHand.SceneObject, solidHand);
        }
        else if (solidHand != null)
        {
            interaction.ClearHandPhysicsOverride();
            solidHand.SceneObject.SetActive(false); // or it would stay in the air
        }
    }

    private void MakeSolid()
    {
        solidHand = new SceneObject("BareHand").Add<PhysicsItem>();
        World.Current.Scenes.Keep(solidHand.SceneObject);
        for (int i = 1; i < bonePhysics.Length; i++) bonePhysics[i] = Make(bonePrefab);
        ancillaryBonePhysics = Array.ConvertAll(ancillaryPrefabs, Make);
        solidHand.AddColliders([.. bonePhysics.Skip(1).Concat(ancillaryBonePhysics).Select(static b => b.Collider)], recalculate: true);
    }

    private HandTrackingBoneCollider Make(HandTrackingBoneCollider prefab)
    {
        var piece = prefab.Copy(solidHand.Transform);
        piece.Configure(hand.HandController, piece.Collider, piece.Rigidbody);
        piece.Get<BodyPartItem>().ConfigureHandTrackingBone(piece);
        piece.SceneObject.SetActive(false);
        return piece;
    }

    protected override void OnPhysicsStep()
    {
        if (!hand.IsUsingHand || solidHand == null) return;

        var pose = Hands.GetPose(hand.Side, ProcessingStage.Final);
        bool isSolid = pose is { IsTracked: true } && solidHand.SceneObject.ActiveSelf; // what a hand holds isn't pushed by it
        for (var bone = HandBoneId.WristRoot + 1; bone < HandBoneId.Max; bone++)
        {
            if (isSolid && pose.GetBoneInfo(bone).IsUsed && pose.GetBoneInfo(bone.Parent()).IsUsed) MoveBone(bone, pose);
            else bonePhysics[(int)bone].SceneObject.SetActive(false);
        }
        foreach (var piece in ancillaryBonePhysics)
        {
            if (isSolid && pose.IsPoseHighConfidence) piece.MoveTo(pose.RootPose.Position, pose.RootPose.Rotation);
            else piece.SceneObject.SetActive(false);
        }
    }

    private void MoveBone(HandBoneId bone, HandPose pose)
    {
        var (from, to) = (pose.GetBonePose(bone.Parent(), HandCoordinateSpace.World).Position, pose.GetBonePose(bone, HandCoordinateSpace.World).Position);
        var piece = bonePhysics[(int)bone];
        var form = (CapsuleCollider)piece.Collider;
        float length = Vector3.Distance(from, to);
        if (MathF.Abs(form.Height - length) > SameLength) form.Height = length;
        piece.MoveTo((from + to) / 2f, Quaternion.LookRotation(to - from));
    }

    /// <summary>Green where it is solid at this moment.</summary>
    private void DrawSolid()
    {
        foreach (var piece in solidHand.AllColliders)
        {
            DebugGraphics.SetColor(piece.IsActive ? Color.Green : Color.Grey);
            DebugGraphics.DrawCollider(piece, thickness: 0.001f);
        }
    }
}
