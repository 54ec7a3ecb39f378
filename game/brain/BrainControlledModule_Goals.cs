/*
 * Turns the state of the goals, which GoalManager holds, into outcomes and waits for brains. The
 * asking methods read the manager and complete their effect at once with a string that must match
 * one of the outcomes declared above them. The two waits test the manager first and register a
 * callback only if the condition doesn't hold yet; the callback then listens to the manager's
 * events and finishes the effect later. Missing goals and shares out of range are logged, but the
 * effect is still answered or left waiting as the manager's reply demands.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains complete goals, ask for them and wait for them. Shares of completion run from 0 to 1.</summary>
public class BrainControlledModule_Goals : BrainControlledModule
{
    /// <summary>
    /// Constants, because attribute arguments must be known at compile time. The same strings go to
    /// Complete, which keeps declared and reported outcomes alike.
    /// </summary>
    private const string True = "true", False = "false", Greater = "greaterThanTarget", Less = "lessThanTarget";

    private static GoalManager Goals => GoalManager.Instance;

    /// <summary>The manager misses the goal, too, but can't say whose brain forgot it.</summary>
    private bool Expect(BrainEffectInstance effect, GoalData goal)
    {
        // This only reports, and the caller decides what follows. CompleteGoalAndEjectMemory stops
        // on false because it reads members of the goal itself; the other callers ignore the
        // result and pass the null on to the manager.
        if (goal != null) return true;

        Log.Error(BuildDebugMessageWithStack(effect, $"{effect.Effect.FunctionToCall} called with no goalData assigned", formatHeader: false), SceneObject);
        return false;
    }

    [BrainEffectSettings(IsDefault = true)]
    [BrainEffectOutcomes("firstTime", "wasAlreadyComplete")]
    public void CompleteGoal(BrainEffectInstance requestingEffect, GoalData goal)
    {
        Expect(requestingEffect, goal);
        // This must be read before the goal is completed, or the first time could no longer be
        // told from later ones.
        bool wasComplete = Goals.IsGoalCompleted(goal);
        Goals.CompleteGoal(goal);
        Complete(requestingEffect, wasComplete ? "wasAlreadyComplete" : "firstTime");
    }

    /// <summary>The first time, the bot hands the player the memory.</summary>
    [BrainEffectOutcomes("firstTime", "wasAlreadyComplete")]
    public void CompleteGoalAndEjectMemory(BrainEffectInstance requestingEffect, GoalData goal, UniqueObjectData botToEject, EjectionMethodInfo ejectionMethod)
    {
        if (!Expect(requestingEffect, goal))
        {
            // The effect needs an outcome even without a goal, or the brain would go on waiting;
            // this one tells it that nothing was newly completed.
            Complete(requestingEffect, "wasAlreadyComplete");
            return;
        }
        bool wasComplete = Goals.IsGoalCompleted(goal);
        Goals.CompleteGoal(goal);
        // The goal is complete by now whether or not it gives a memory. A goal without one is
        // reported, and the effect still gets its usual outcome below.
        if (!goal.GivesMemory)
            Log.Error($"CompleteGoalAndEjectMemory was called for the '{goal.Name}' goal, which does not grant a memory. Use CompleteGoal instead.", goal);
        else if (!wasComplete)
        {
            // The trophy belongs to the call that completes the goal, and only a bot that is found
            // can eject it; otherwise the failure is logged and the effect completes all the same.
            if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botToEject).Alive is { } bot)
                bot.EjectMemoryTrophy(null, goal, ejectionMethod);
            else Log.Error($"Memory trophy not ejected because bot '{botToEject.UniqueName}' was not found.");
        }
        Complete(requestingEffect, wasComplete ? "wasAlreadyComplete" : "firstTime");
    }

    [BrainEffectOutcomes(True, False)]
    public void IfGoalComplete(BrainEffectInstance requestingEffect, GoalData goal)
    {
        Expect(requestingEffect, goal);
        Complete(requestingEffect, Goals.IsGoalCompleted(goal) ? True : False);
    }

    /// <summary>
    /// The outcome is spelled goal by goal, in the order of the parameters: A complete and B not
    /// gives "A" + "NotB", so "ANotB".
    /// </summary>
    [BrainEffectOutcomes("AB", "ANotB", "NotAB", "NotANotB")]
    public void IfGoalCompleteTwoWayOptions(BrainEffectInstance requestingEffect, GoalData goalA, GoalData goalB) =>
        Complete(requestingEffect, Spell(goalA, "A") + Spell(goalB, "B"));

    /// <summary>
    /// Three goals make eight outcomes. With A and C complete and B not, the parts join to
    /// "ANotBC".
    /// </summary>
    [BrainEffectOutcomes("ABC", "NotABC", "ANotBC", "ABNotC", "ANotBNotC", "NotABNotC", "NotANotBC", "NotANotBNotC")]
    public void IfGoalCompleteThreeWayOptions(BrainEffectInstance requestingEffect, GoalData goalA, GoalData goalB, GoalData goalC) =>
        Complete(requestingEffect, Spell(goalA, "A") + Spell(goalB, "B") + Spell(goalC, "C"));

    /// <summary>
    /// One letter for each goal, T for complete and F for not, from goalA to goalD: with only goalA
    /// and goalC complete the outcome is "TFTF". Swapping two calls would still give declared
    /// outcomes, but wrong ones.
    /// </summary>
    [BrainEffectOutcomes("TTTT", "TTTF", "TTFT", "TTFF", "TFTT", "TFTF", "TFFT", "TFFF", "FTTT", "FTTF", "FTFT", "FTFF", "FFTT", "FFTF", "FFFT", "FFFF")]
    public void IfGoalCompleteFourWayOptions(BrainEffectInstance requestingEffect, GoalData goalA, GoalData goalB, GoalData goalC, GoalData goalD) =>
        Complete(requestingEffect, Spell(goalA, "T", "F") + Spell(goalB, "T", "F") + Spell(goalC, "T", "F") + Spell(goalD, "T", "F"));

    /// <summary>
    /// The prefix "Not" is part of the declared outcomes of the two-way and three-way questions, so
    /// it can't be changed here alone.
    /// </summary>
    private static string Spell(GoalData goal, string letter) => Spell(goal, letter, "Not" + letter);
    private static string Spell(GoalData goal, string ifComplete, string ifNot) => Goals.IsGoalCompleted(goal) ? ifComplete : ifNot;

    [BrainEffectSettings(Comment = "DEPRECATED. The targetCompletion value should be between 0 and 1.")]
    [BrainEffectOutcomes(Greater, Less)]
    public void IfGoalListCompletionPercent(BrainEffectInstance requestingEffect, GoalListData goalList, float targetCompletion) =>
        Compare(requestingEffect, Goals.GetGoalListCompletionAmount(goalList), targetCompletion);

    /// <summary>
    /// The manager answers in percent, so its result is divided by 100 before it is compared: 50
    /// becomes 0.5.
    /// </summary>
    [BrainEffectSettings(Comment = "The targetCompletion value should be between 0 and 1.")]
    [BrainEffectOutcomes(Greater, Less)]
    public void IfSubgoalCompletionPercent(BrainEffectInstance requestingEffect, GoalData goal, float targetCompletion) =>
        Compare(requestingEffect, Goals.GetPercentageOfSubgoalsComplete(goal, recursive: false, onlyMemories: false) / 100f, targetCompletion);

    /// <summary>
    /// Equality counts as reached: a completion of 0.5 against a target of 0.5 gives
    /// "greaterThanTarget". A target out of range is logged by CheckShare and then compared as it
    /// is.
    /// </summary>
    private void Compare(BrainEffectInstance effect, float completion, float target)
    {
        CheckShare(effect, target, "targetCompletion");
        Complete(effect, completion < target ? Less : Greater);
    }

    /// <summary>
    /// Both ends, 0 and 1, are allowed. The value is neither clamped nor refused, so callers go on
    /// with what they were given.
    /// </summary>
    private static void CheckShare(BrainEffectInstance effect, float share, string argument)
    {
        if (share is < 0f or > 1f)
            Log.Error($"{effect.Effect.FunctionToCall}'s {argument} amount should be between 0 and 1, but it was set to {share} ({effect})");
    }

    /// <summary>
    /// One completed subgoal is enough for "true"; with none the answer is "false".
    /// </summary>
    [BrainEffectOutcomes(True, False)]
    public void HaveAnySubgoalsBeenCompleted(BrainEffectInstance requestingEffect, GoalData goal) =>
        Complete(requestingEffect, Goals.GetNumCompletedSubgoals(goal, recursive: false, onlyMemories: false) > 0 ? True : False);

    [BrainEffectSettings(Comment = "The minimumCompletion value should be between 0 and 1.")]
    public void WaitForGoalListCompletionPercent(BrainEffectInstance requestingEffect, GoalListData goalList, float minimumCompletion)
    {
        CheckShare(requestingEffect, minimumCompletion, nameof(minimumCompletion));
        // The same "at least" test is used here and in the callback, so a list that is already far
        // enough completes without waiting for another change.
        if (Goals.GetGoalListCompletionAmount(goalList) >= minimumCompletion) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_GoalListCompletion(requestingEffect, AutoUnregisterCallbackAndComplete, goalList, minimumCompletion));
    }

    public void WaitForGoalComplete(BrainEffectInstance requestingEffect, GoalData goal)
    {
        Expect(requestingEffect, goal);
        // The callback hears only of goals completed from now on, so one that is already complete
        // has to be answered here.
        if (Goals.IsGoalCompleted(goal)) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_GoalComplete(requestingEffect, AutoUnregisterCallbackAndComplete, goal));
    }
}

/// <summary>Waits until a goal is complete.</summary>
public class BrainCallback_GoalComplete : BrainCallback
{
    public BrainCallback_GoalComplete(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, GoalData goal) : base(effect, complete)
    {
        // Kept in a local so that the handler is taken off the same manager it was added to, even
        // if Instance has changed by then.
        var goals = GoalManager.Instance;
        // The event reports whichever goal was completed, so others are passed over until the
        // awaited one comes.
        Listen<Action<GoalData>>(completed => FinishIf(completed == goal), h => goals.OnGoalCompleted += h, h => goals.OnGoalCompleted -= h);
    }
}

/// <summary>Waits until so much of a list of goals is complete.</summary>
public class BrainCallback_GoalListCompletion : BrainCallback
{
    public BrainCallback_GoalListCompletion(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, GoalListData goalList, float desiredCompletion)
        : base(effect, complete)
    {
        var goals = GoalManager.Instance;
        // This event carries no goal, so the share of the whole list is worked out anew at each
        // change of state.
        Listen<Action>(() => FinishIf(goals.GetGoalListCompletionAmount(goalList) >= desiredCompletion), h => goals.OnStateChanged += h, h => goals.OnStateChanged -= h);
    }
}
