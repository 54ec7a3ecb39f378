/*
 * Gives brains their general verbs: ending or cancelling parts of a brain, running another one,
 * waiting, rolling chances, logging, and reading input and platform. Quick verbs do their work and
 * call Complete before they return. Verbs that wait hand a BrainCallback to RegisterCallback, or
 * use CompleteAfter for a plain delay. What an effect waits for is kept by the base class, which
 * cancels it when the effect's node is stopped.
 */
using System.Collections;

namespace QuillfenVR.Brain;

/// <summary>From when on a wait for causes counts them.</summary>
public enum CauseGroupTrackingType { StartTrackingWhenEffectFires, StartTrackingWhenBrainStarts }

/// <summary>The verbs that every brain has: its own flow, time and chance, variables, and what it asks of the world.</summary>
[BrainModuleSettings(PreviewPrefix = "")]
public partial class BrainControlledModule_Core : BrainControlledModule
{
    private const string Debugging = "Debug";
    /// <summary>
    /// Searched from left to right by GetPlayspaceType; the first name found inside the layout's
    /// name wins.
    /// </summary>
    private static readonly string[] PlayspaceTypes = ["PSVR", "Small", "Medium", "Large"];
    private const string True = "true", False = "false";
    private const string EndOfBrain = "This brain's execution will end and the effect that called it via RunBrain will complete. "
        + "If this brain is never run via RunBrain, it's not necessary to use a CompleteThisBrain.";

    private BrainInstanceStatusController Instance => ParentInstance.CurrentRuntimeStatusController;

    private void Answer(BrainEffectInstance effect, bool answer) => Complete(effect, answer ? True : False);

    // ---- flow ----

    [BrainEffectSettings(IsDefault = true)]
    public void GOTO(BrainEffectInstance requestingEffect) => Complete(requestingEffect);

    [BrainEffectSettings(Comment = EndOfBrain)]
    public void CompleteThisBrain(BrainEffectInstance requestingEffect) => CompleteThisBrainWithOutcome(requestingEffect, null);

    [BrainEffectSettings(Comment = EndOfBrain)]
    public void CompleteThisBrainWithOutcome(BrainEffectInstance requestingEffect, string outcome)
    {
        // The outcome belongs to the brain, and a RunBrain effect waiting for that brain ends with
        // it. The requesting effect itself ends with an empty one.
        Instance.CompleteBrainsContainingEffect(requestingEffect, outcome);
        Complete(requestingEffect);
    }

    /// <summary>
    /// The callback's constructor starts the brain, and cancelling the callback stops it again.
    /// Null settings mean that no caller is passed, so the brain doesn't run as a template.
    /// </summary>
    [BrainEffectSettings(Comment = "This effect will only complete once the brain that was run reaches a CompleteThisBrain effect.")]
    public void RunBrain(BrainEffectInstance requestingEffect, BrainData brainToStart) =>
        RegisterCallback(new BrainCallback_BrainComplete(requestingEffect, AutoUnregisterCallbackAndComplete, Instance, brainToStart, settings: null));

    /// <summary>
    /// With settings the callback passes the requesting brain as the caller, so the template's
    /// "local to self" variables are looked up there. templateSettings must not be null, since
    /// TemplateBrain is read here.
    /// </summary>
    [BrainEffectSettings(Comment = "This effect will only complete once the template that was run reaches a CompleteThisBrain effect.")]
    public void RunTemplate(BrainEffectInstance requestingEffect, BrainTemplateExecutionSettings templateSettings) =>
        RegisterCallback(new BrainCallback_BrainComplete(requestingEffect, AutoUnregisterCallbackAndComplete, Instance, templateSettings.TemplateBrain, templateSettings));

    public void CancelNode(BrainEffectInstance requestingEffect, int nodeIDnumber)
    {
        // FindBrain has already logged a missing brain, so there is no else for it. Complete
        // follows in either case, so a failed lookup doesn't hold up the flow.
        if (FindBrain(requestingEffect) is { } brain)
        {
            if (brain.GetNodeStatusByID(nodeIDnumber) is { } node) node.CancelExecution();
            else Log.Error(BuildDebugMessageWithStack(requestingEffect, $"Could not find a node ID # '{nodeIDnumber}' to cancel!", formatHeader: false));
        }
        Complete(requestingEffect);
    }

    public void CancelAllNodesExceptThis(BrainEffectInstance requestingEffect) => CancelNodes(requestingEffect, static _ => true, alsoCancelThisNode: false);

    /// <summary>
    /// Say nodes 1 and 2 are in group 2 and node 3 is in group 1. Called from node 1 for group 2,
    /// it cancels only node 2, or both 1 and 2 when alsoCancelThisNode is true.
    /// </summary>
    public void CancelAllNodesInGroup(BrainEffectInstance requestingEffect, int nodeGroupID, bool alsoCancelThisNode) =>
        CancelNodes(requestingEffect, node => node.Group == nodeGroupID, alsoCancelThisNode);

    /// <summary>
    /// alsoCancelThisNode matters only when the calling node is outside the group; inside it, the
    /// predicate spares the node anyway.
    /// </summary>
    public void CancelAllNodesExceptForGroup(BrainEffectInstance requestingEffect, int nodeGroupID, bool alsoCancelThisNode) =>
        CancelNodes(requestingEffect, node => node.Group != nodeGroupID, alsoCancelThisNode);

    private void CancelNodes(BrainEffectInstance effect, Predicate<BrainNode> which, bool alsoCancelThisNode)
    {
        // Without a brain the list is empty, so nothing is cancelled and the effect still
        // completes. The calling node has to pass both tests, the predicate and the flag.
        foreach (var node in FindBrain(effect)?.NodeStatusControllers ?? [])
            if (which(node.Node) && (alsoCancelThisNode || node != effect.ParentNodeStatus)) node.CancelExecution();
        Complete(effect);
    }

    private BrainDataStatusController FindBrain(BrainEffectInstance effect)
    {
        var brain = Instance.GetBrainForEffect(effect);
        if (brain is null) Log.Error(BuildDebugMessageWithStack(effect, "Could not find a Brain containing the requestingEffect", formatHeader: false));
        return brain;
    }

    // ---- time and chance ----

    [BrainEffectSettings(PreviewText = "{0}-{1}s")]
    public void WaitForRandomAmountOfTime(BrainEffectInstance requestingEffect, float minimumSeconds, float maximumSeconds) =>
        CompleteAfter(requestingEffect, SharedRandom.Range(minimumSeconds, maximumSeconds));

    /// <summary>
    /// The roll lies between 0 and 100 and fails only when it is above the chance: with 30, a roll
    /// of 25 or exactly 30 succeeds and 31 fails.
    /// </summary>
    [BrainEffectSettings(PreviewText = "{0}%")]
    [BrainEffectOutcomes("success", "failure")]
    public void RandomChance(BrainEffectInstance requestingEffect, float chanceOutOf100) =>
        Complete(requestingEffect, SharedRandom.Range(0f, 100f) > chanceOutOf100 ? "failure" : "success");

    // ---- causes ----

    [BrainEffectSettings(PreviewText = "{1}")]
    public void WaitForCauseGroup(
        BrainEffectInstance requestingEffect,
        BrainCauseGroup causeGroup,
        CauseGroupTrackingType trackingType = CauseGroupTrackingType.StartTrackingWhenEffectFires)
    {
        if (trackingType == CauseGroupTrackingType.StartTrackingWhenEffectFires)
        {
            RegisterCallback(new BrainCallback_CauseGroup(requestingEffect, AutoUnregisterCallbackAndComplete, causeGroup));
            return;
        }
        // Here the causes have been watched since the brain started, in an inline variable that
        // the brain keeps for this effect. If they came true before the effect fired, it completes
        // at once; otherwise the callback waits for the variable's completion event.
        var brain = requestingEffect.ParentNodeStatus.ParentDataStatus;
        if (brain.GetInlineVariableForEffect(requestingEffect) is not { } tracked)
        {
            Log.Error(BuildDebugMessageWithStack(requestingEffect, $"An inline variable was never generated for a causeGroup in {brain.Data.Name}", formatHeader: false));
            // Without a variable there is nothing to wait for, so the effect ends rather than
            // holding the brain here.
            Complete(requestingEffect);
        }
        else if (tracked.IsCompleted) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_InlineVar(requestingEffect, AutoUnregisterCallbackAndComplete, tracked));
    }

    // ---- log ----

    [BrainEffectSettings(Category = Debugging)]
    public void DebugLog(BrainEffectInstance requestingEffect, string msg) => Report(requestingEffect, msg, Log.Info);

    [BrainEffectSettings(Category = Debugging)]
    public void DebugLogWarning(BrainEffectInstance requestingEffect, string msg) => Report(requestingEffect, msg, Log.Warning);

    [BrainEffectSettings(Category = Debugging)]
    public void DebugLogError(BrainEffectInstance requestingEffect, string msg) => Report(requestingEffect, msg, Log.Error);

    /// <summary>
    /// A null object is written as [NULL]: prefix "Got" and suffix "here" give "Got [NULL] here".
    /// DebugLog completes the effect.
    /// </summary>
    [BrainEffectSettings(Category = Debugging, Comment = "Intended to be used by setting 'obj' to a template value to debug what is being fed into a template.")]
    public void DebugLogNameOfObject(BrainEffectInstance requestingEffect, string prefix, EngineObject obj, string suffix) =>
        DebugLog(requestingEffect, $"{prefix} {(obj == null ? "[NULL]" : obj)} {suffix}");

    /// <summary>
    /// The log delegate sets the severity, and the brain's data goes along as its second argument.
    /// </summary>
    private void Report(BrainEffectInstance effect, string message, Action<string, object> log)
    {
        log(BuildDebugMessageWithStack(effect, message, formatHeader: true), effect.ParentNodeStatus.ParentDataStatus.Data);
        Complete(effect);
    }

    // ---- input ----

    public void WaitForKeyPressed(BrainEffectInstance requestingEffect, Key key, bool requireShift = false, bool requireCtrl = false, bool requireAlt = false) =>
        WaitForRoutine(requestingEffect, WaitForKeyPressedAsync(key, requireShift, requireCtrl, requireAlt));

    /// <summary>A button that is held already counts.</summary>
    public void WaitForButtonPressed(BrainEffectInstance requestingEffect, TrackedController.ControllerButton controllerButton, Handedness handedness = Handedness.Unknown) =>
        WaitForRoutine(requestingEffect, WaitForButtonPressedAsync(controllerButton, handedness));

    /// <summary>
    /// The key going down and the required modifiers must be seen in the same check, so a press
    /// without a required Shift doesn't end the wait. Modifiers that aren't required are ignored,
    /// even when held.
    /// </summary>
    private static IEnumerator WaitForKeyPressedAsync(Key key, bool requireShift, bool requireCtrl, bool requireAlt)
    {
        var keys = Input.Keys;
        while (!keys[key].WentDown
            || (requireShift && !keys.Shift)
            || (requireCtrl && !keys.Control)
            || (requireAlt && !keys.Alt))
        {
            yield return null;
        }
    }

    private static IEnumerator WaitForButtonPressedAsync(TrackedController.ControllerButton button, Handedness handedness)
    {
        // Unknown stands for either hand; any other value asks only that hand's controller.
        while (handedness == Handedness.Unknown ? !Rig.GetButtonEitherHand(button) : !Rig.GetHand(handedness).TrackedController.GetButton(button))
            yield return null;
    }

    /// <summary>On the manager, so that the wait goes on while this object is off.</summary>
    private void WaitForRoutine(BrainEffectInstance effect, IEnumerator steps)
    {
        var host = BrainManager.Instance;
        // The routine is started before the callback is made, but the callback waits for it only
        // from WasRegistered on, so it can't complete before the module knows it. Cancelling stops
        // the routines on this same host.
        RegisterCallback(new BrainCallback_Coroutine(effect, AutoUnregisterCallbackAndComplete, host, host.Start(steps)));
    }

    // ---- platform ----

    [BrainEffectOutcomes(True, False)]
    public void IfBuild(BrainEffectInstance requestingEffect) => Answer(requestingEffect, true);

    /// <summary>
    /// The outcome is the platform value's own text, so a listed name must match it letter for
    /// letter.
    /// </summary>
    [BrainEffectSettings(Comment = "This effect's outcomes must be manually updated in code if new platforms are added.")]
    [BrainEffectOutcomes("SteamVR", "Oculus", "PSVR", "None", "Daydream", "PSVR2", "Pico", "Moohan", "ViveWave", "Apple")]
    public void GetVRSDK(BrainEffectInstance effect) => Complete(effect, FenPlatformManager.GetCurrentPlatform().ToString());

    [BrainEffectSettings(Comment = "This effect's outcomes must be manually updated in code if new hardware types are added.")]
    [BrainEffectOutcomes(
        "None", "SteamVRCompatible", "Rift", "PSVR", "DaydreamView", "WindowsMR", "Quest",
        "Vive", "PSVR2", "Pico4", "PicoNeo3", "Moohan", "ViveXRElite", "visionOS")]
    public void GetVRHardware(BrainEffectInstance effect) => Complete(effect, FenPlatformManager.GetCurrentHardware().ToString());

    [BrainEffectOutcomes(True, False)]
    public void IsUsingHandTracking(BrainEffectInstance requestingEffect) => Answer(requestingEffect, Rig.IsUsingHandTracking);

    /// <summary>The size of the play area, as its layout is called.</summary>
    [BrainEffectOutcomes("PSVR", "Small", "Medium", "Large")]
    public void GetPlayspaceType(BrainEffectInstance effect)
    {
        // No default layout counts as an empty name, which contains none of the types, so the
        // outcome is empty too.
        string layout = PSC.Room.DefaultLayoutToLoad == null ? "" : PSC.Room.DefaultLayoutToLoad.Name;
        // The match is case-sensitive: a layout named "MediumRoom" gives "Medium", while a name
        // holding none of the types is returned whole.
        Complete(effect, Array.Find(PlayspaceTypes, layout.Contains) ?? layout);
    }
}
