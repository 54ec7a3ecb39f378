using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>The way between two zones sounds, and takes, as a goal says.</summary>
public class ChangeZoneLinkAudioDataOnGoal : Component
{
    [Authored] private GoalData goal;
    [Authored] private TeleportZoneData zoneA, zoneB;

    // Seconds in the dark, and what is heard meanwhile: before the goal is complete, and afterwards.
    [Authored] private float initBlackScreenTime, postCompleteBlackScreenTime;
    [Authored] private SoundClip[] initClipAtoB = [], postCompleteClipAtoB = [];

    protected override void OnEnabled()
    {
        if (TeleportManager.Instance.GetLinkByDatas(zoneA, zoneB) is not { } link)
        {
            Log.Warning($"{Name} found no way between its zones", this);
            return;
        }
        if (GoalManager.Instance.IsGoalCompleted(goal)) link.ChangeWay(postCompleteBlackScreenTime, postCompleteClipAtoB);
        else link.ChangeWay(initBlackScreenTime, initClipAtoB);
    }
}
