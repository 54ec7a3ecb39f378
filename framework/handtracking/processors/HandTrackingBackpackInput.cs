using System.Collections;

namespace QuillfenVR.HandTracking;

/// <summary>A hand that reaches over the shoulder is out of sight there: where it vanished tells what it wants.</summary>
public class HandTrackingBackpackInput : HandTrackingProcessor
{
    private const float SeenFor = 0.02f, RemembersFor = 3.5f, PauseAfterRelease = 0.5f;

    [Authored] private float grabThreshold = 0.6f, stowingDelay = 0.6f;

    // Metres around the head.
    [Authored] private float backpackPlaneDistanceFromCameraForward = 0.17f, downCutOff = 0.2f, sideOfHeadDistance = 0.13f, topOfHeadDistance = 0.15f;
    [Authored] private float faceForward = 0.12f, validDistanceFromHead = 0.45f;
    [Authored] private bool shouldDetectStowings = true;

    /// <summary>What is the backpack itself can't be put into it.</summary>
    [Authored] private WorldItemData[] backpackWorldItemDatas = [];

    private bool checkMade, intentPending;
    private float timeOfLastBackpackIntent;
    private Routine stowing;

    /// <summary>A hand that holds something has gone behind the shoulder, and stays there.</summary>
    public static event Action<WorldItem, InteractionHandController> StowAttempted = delegate { };

    /// <summary>A hand has been behind the shoulder, empty or with the backpack, and comes back closed.</summary>
    public static event Action<InteractionHandController> GrabAttempted = delegate { };

    public override int ExecutionOrder => 6;

    private InteractionHandController Interaction => hand.HandController.InteractionHandController;

    public override void UpdateProcessor()
    {
        if (!hand.Tracking.HandEverTrackedHighQuality) return;

        bool grabs = false;
        if (hand.Tracking.ValidPose.Seconds > SeenFor)
        {
            Stop(stowing);
            grabs = intentPending && hand.GetGrabPercentage() < grabThreshold && Time.Now - timeOfLastBackpackIntent < RemembersFor;
            checkMade = intentPending = false;
        }
        else if (!checkMade)
        {
            checkMade = true;
            if (IsBehindShoulder()) Notice();
        }
        hand.GrabBackpack.Set(grabs);
        if (hand.GrabBackpack.WentDown && Interaction.CurrGrabbedItem == null) GrabAttempted(Interaction);
    }

    private void Notice()
    {
        var held = Interaction.CurrGrabbedItem;
        if (held != null && !shouldDetectStowings) return;

        if (held != null && !backpackWorldItemDatas.Contains(held.WorldItem.Data)) stowing = Start(StowAfterDelay(held.WorldItem));
        else if (Time.Now - Interaction.TimeOfLastReleaseSuccess > PauseAfterRelease) (intentPending, timeOfLastBackpackIntent) = (true, Time.Now);
    }

    private IEnumerator StowAfterDelay(WorldItem item, float additionalDelay = 0f)
    {
        yield return Wait.Seconds(stowingDelay + additionalDelay);

        StowAttempted(item, Interaction);
    }

    private bool IsBehindShoulder()
    {
        var head = Rig.CameraTransform;
        var ahead = MathUtils.SetY(head.Forward, 0f).Normalized;
        var fromHead = Interaction.Transform.Position - head.Position;
        bool isBeside = MathUtils.SetY(fromHead - (head.Forward * faceForward), 0f).Length > sideOfHeadDistance;
        return fromHead.y > -downCutOff && (isBeside || fromHead.y > topOfHeadDistance) && fromHead.Length < validDistanceFromHead
            && Vector3.Dot(fromHead, ahead) <= backpackPlaneDistanceFromCameraForward;
    }
}
