using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A yoga class. The teacher's hands go from pose to pose, and guests copy them: slowly on the way, and still while a pose is held.</summary>
/// <remarks>Here: the class. Beside it: Guest (how they do).</remarks>
public partial class YogaManager : BrainControlledModule
{
    private const float SecondsUntilFirst = 4f;

    private static readonly PropertyName Lacking = "_Cutoff";

    [Authored] private YogaNodeManager nodeManager;
    [Authored] private Transform botHandLeft, botHandRight;

    /// <summary>The kind of item for which the class reports what happens.</summary>
    [Authored] private WorldItemData yogaData;

    // Seconds.
    [Authored] private float timeToReachPose = 5f, timeToHoldPose = 1f, timeToReachDefault = 3.5f, timeToHoldDefault = 1f;

    /// <summary>Metres by which the teacher's hands swing ahead on their way.</summary>
    [Authored] private float moveHandsForwardOffset = 0.3f;
    [Authored] private SceneObjectTemplateSpawner[] weightSpawners = [];
    [Authored] private Material weightMeterMaterial;

    private YogaDumbbell[] botWeights = [];
    private Material weightMeterMaterialInstance;
    private Routine yogaRoutine, wayToRest;
    private float currentRoutineScore;

    public bool IsClassRunning => yogaRoutine is { IsRunning: true };

    /// <summary>What is to be copied at this moment; none between two poses.</summary>
    public YogaPose CurrentPose { get; private set; }

    /// <summary>The guest has held the last pose for most of its time, and didn't just stand there: one is like the hands at rest.</summary>
    public bool IsLastPoseCopied { get; private set; }

    /// <summary>How the last class went that came to its end, from 1 to 3.</summary>
    public int Grade { get; private set; }

    protected override void OnStarted()
    {
        weightMeterMaterialInstance = new Material(weightMeterMaterial);
        botWeights = [.. weightSpawners.Select(static s => s.LastSpawnedObject.Get<YogaDumbbell>())];
        foreach (var weight in botWeights) weight.ProgressMeter.SharedMaterial = weightMeterMaterialInstance;
        UpdateWeightMeter(0f);
        ShowWeights(false);
        RestHands();
    }

    protected override void OnEnabled()
    {
        if (botWeights.Length > 0) RestHands(); // the guest may have left in the middle of a class
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (weightMeterMaterialInstance is not null) Destroy(weightMeterMaterialInstance);
    }

    // ---- for brains ----

    public void StartYoga(BrainEffectInstance effect)
    {
        if (!IsClassRunning)
        {
            Stop(wayToRest);
            yogaRoutine = Start(YogaRoutine()).WaitForGuest();
        }
        Complete(effect);
    }

    public void StopYoga(BrainEffectInstance effect)
    {
        if (IsClassRunning)
        {
            Stop(yogaRoutine);
            wayToRest = Start(MoveToPose(nodeManager.GetDefaultPose(), timeToReachDefault, checkHandSpeed: false));
        }
        Complete(effect);
    }

    [BrainEffectOutcomes("true", "false")]
    public void HasCopiedPose(BrainEffectInstance effect) => Complete(effect, IsLastPoseCopied ? "true" : "false");

    // ---- the class ----

    private IEnumerator YogaRoutine()
    {
        (currentRoutineScore, isUnderPenalty) = (0f, false);
        UpdateWeightMeter(0f); // the last class may have been left in the middle of a pose
        ShowWeights(true);
        KeepWeights();
        DesktopPlayer.StrikePoses(nodeManager.Transform);
        var poses = nodeManager.YogaPoseContainers.ToArray();
        MathUtils.Shuffle(poses);
        try
        {
            yield return Wait.Seconds(SecondsUntilFirst);

            for (int i = 0; i < poses.Length; i++)
            {
                CurrentPose = poses[i].PoseData;
                yield return MoveToPose(poses[i], timeToReachPose, checkHandSpeed: true);
                yield return HoldPoseRoutine();

                CurrentPose = null;
                Report(WorldEvents.USED_PARTIALLY);
                yield return MoveToPose(nodeManager.GetDefaultPose(), timeToReachDefault, checkHandSpeed: false);
                yield return Wait.Seconds(timeToHoldDefault);

                if (i == poses.Length - 2) Report(WorldEvents.ACTIVATED);
            }
        }
        finally
        {
            (yogaRoutine, CurrentPose) = (null, null);
            ShowWeights(false);
            GiveBackWeights();
            DesktopPlayer.StrikePoses(null);
        }

        // Whoever hears of it may begin the next class.
        float share = currentRoutineScore / (timeToHoldPose * poses.Length);
        Grade = share < 0.25f ? 1 : share < 0.75f ? 2 : 3;
        WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(yogaData, WorldEvents.SCORED, Grade);
    }

    private IEnumerator MoveToPose(YogaPoseContainer pose, float duration, bool checkHandSpeed)
    {
        var (left, right) = (new Way(botHandLeft, pose.LeftNode), new Way(botHandRight, pose.RightNode));
        UpdateWeightMeter(0f);
        NoteHands();
        yield return Wait.Over(duration, share =>
        {
            var swing = Transform.Forward * (moveHandsForwardOffset * MathF.Sin(share * MathF.PI));
            left.Go(share, swing);
            right.Go(share, swing);
            if (checkHandSpeed)
            {
                CheckHandSpeed();
                CheckEyes();
            }
        });
    }

    private IEnumerator HoldPoseRoutine()
    {
        float poseScore = 0f;
        for (float time = 0f; time < timeToHoldPose;)
        {
            if (IsInPose(CurrentPose)) poseScore += Time.Delta;
            time += Time.Delta;
            UpdateWeightMeter(MathF.Min(1f, time / timeToHoldPose));
            yield return null;
        }
        if (isUnderPenalty) poseScore = MathF.Min(poseScore, timeToHoldPose * MostUnderPenalty);
        isUnderPenalty = false;
        currentRoutineScore += poseScore;
        IsLastPoseCopied = poseScore > timeToHoldPose / 2f && HaveHandsMoved;
    }

    private void RestHands()
    {
        var rest = nodeManager.GetDefaultPose();
        botHandLeft.SetPose(rest.LeftNode.Position, rest.LeftNode.Rotation);
        botHandRight.SetPose(rest.RightNode.Position, rest.RightNode.Rotation);
    }

    private void ShowWeights(bool show)
    {
        foreach (var weight in botWeights) weight.SceneObject.SetActive(show);
    }

    private void UpdateWeightMeter(float fill)
    {
        weightMeterMaterialInstance.SetFloat(Lacking, 1f - fill);
        foreach (var weight in botWeights) weight.ProgressMeter.Enabled = fill > 0f;
    }

    private void Report(string verb) => WorldEventsManager.Instance.EventOccurredSingleItem(yogaData, verb);

    /// <summary>Of a hand, from where it is to a node.</summary>
    private readonly struct Way(Transform hand, Transform node)
    {
        private readonly Vector3 from = hand.Position;
        private readonly Quaternion turnedFrom = hand.Rotation;

        public void Go(float share, Vector3 swing) =>
            hand.SetPose(Vector3.Lerp(from, node.Position, share) + swing, Quaternion.Slerp(turnedFrom, node.Rotation, share));
    }
}
