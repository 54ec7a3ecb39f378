using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A gate between two places that opens for whoever reaches a goal. Its rail tells
/// whether it is open, and lights up for who aims through it.</summary>
public class ResortGateController : Component
{
    [Authored] private GoalData goalToUnlock;
    [Authored] private ClipPlayer gateAnimation;
    [Authored] private AnimationClip unlockAnimationClip;
    [Authored] private TeleportEnvironmentConnection teleportConnection;
    [Authored] private MeshRenderer railRenderer;
    [Authored] private Material railMatLocked, railMatUnlocked, railMatHighlighted;

    /// <summary>Runs along the rail for who aims through an open gate.</summary>
    [Authored] private UVScroll uvScroll;
    [Authored] private SoundClip unlockSound;
    [Authored] private ParticleSystem confetti;

    /// <summary>Seconds from the goal to the opening.</summary>
    [Authored] private float effectDelay;

    private Routine opening;

    /// <summary>For a gate that is made from a template.</summary>
    public void Setup(GoalData goal, TeleportZoneData zoneA, TeleportZoneData zoneB, float delay)
    {
        teleportConnection.ManuallySetZonesAndInit(zoneA, zoneB);
        (goalToUnlock, effectDelay) = (goal, delay);
        if (IsActive) ShowState();
    }

    protected override void OnEnabled()
    {
        teleportConnection.OnHighlightBegan += HighlightChanged;
        teleportConnection.OnHighlightEnded += HighlightChanged;
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        ShowState();
    }

    protected override void OnDisabled()
    {
        teleportConnection.OnHighlightBegan -= HighlightChanged;
        teleportConnection.OnHighlightEnded -= HighlightChanged;
        GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;
    }

    private void ShowState()
    {
        if (goalToUnlock == null) return;

        gateAnimation.SetToNormalizedTimeAndSample(unlockAnimationClip, goalToUnlock.IsComplete ? 1f : 0f);
        UpdateRailMaterial();
    }

    private void HighlightChanged(TeleportEnvironmentConnection connection) => UpdateRailMaterial();

    private void UpdateRailMaterial()
    {
        bool isOpen = goalToUnlock.IsComplete, isAimedThrough = isOpen && teleportConnection.IsBeingHighlighted;
        railRenderer.SharedMaterial = isAimedThrough ? railMatHighlighted : isOpen ? railMatUnlocked : railMatLocked;
        uvScroll.Enabled = isAimedThrough;
        if (isAimedThrough) uvScroll.UpdateMaterial();
    }

    private void GoalCompleted(GoalData goal)
    {
        if (goal == goalToUnlock) StartOnce(ref opening, Open());
    }

    private IEnumerator Open()
    {
        if (effectDelay > 0f) yield return Wait.Seconds(effectDelay);

        gateAnimation.PlayForwards(unlockAnimationClip);
        this.PlayHere(unlockSound);
        confetti.Play();
        UpdateRailMaterial();
    }
}

/// <summary>Says where a gate stands, and what opens it.</summary>
public class ResortGatePrefabIniter : ComponentTemplateIniter<ResortGateController>
{
    [Authored] private TeleportZoneData zoneA, zoneB;
    [Authored] private GoalData goalToUnlock;
    [Authored] private float unlockEffectDelay;

    protected override void Init(ResortGateController gate) => gate.Setup(goalToUnlock, zoneA, zoneB, unlockEffectDelay);
}
