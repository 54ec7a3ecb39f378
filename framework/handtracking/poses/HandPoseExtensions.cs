/*
 * Draws a HandPose in the world with DebugGraphics, either in full with axes and colours or as
 * bare points. Both walk the bones in the order of HandBoneId and read world poses, which lets the
 * pose rebuild its cache if needed.
 */
namespace QuillfenVR.HandTracking;

public static class HandPoseExtensions
{
    /// <summary>Shows developers every bone: green as it is seen, red as it is guessed.</summary>
    public static void DrawDebugGraphics(this HandPose pose, float duration = 0f)
    {
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
        {
            var info = pose.GetBoneInfo(bone);
            if (!info.IsUsed) continue;

            var (position, rotation) = (pose.GetBonePose(bone, HandCoordinateSpace.World).Position, pose.GetBonePose(bone, HandCoordinateSpace.World).Rotation);
            DebugGraphics.DrawAxes(position, rotation, axisThickness: 0.001f, axisLength: 0.01f, duration: duration);
            DebugGraphics.SetColor((info.IsTracking ? Color.Green : Color.Red) with { a = 0.5f });
            DebugGraphics.DrawPoint(position, 0.01f, duration);
        }
        DebugGraphics.DrawAxes(pose.RootPose.Position, pose.RootPose.Rotation, axisThickness: 0.002f, axisLength: 0.02f, alpha: 0.25f, duration: duration);
        // One mark for the whole hand, 5 cm from the wrist along its back direction: red as soon
        // as a used bone is missing.
        DebugGraphics.SetColor(pose.IsComplete ? Color.Green : Color.Red);
        DebugGraphics.DrawPoint(pose.RootPose.Position + (pose.RootPose.Rotation * (Vector3.Back * 0.05f)), 0.015f, duration);
    }

    /// <summary>Only where the bones are.</summary>
    public static void DrawDebugGraphicsSimple(this HandPose pose, float duration = 0f)
    {
        // Bones the source lacks are drawn too, on top of their parent if their local pose is the
        // default. No colour is set here.
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
            DebugGraphics.DrawPoint(pose.GetBonePose(bone, HandCoordinateSpace.World).Position, 0.01f, duration);
    }
}
