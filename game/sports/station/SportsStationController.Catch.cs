/*
 * Runs a round of catch with a thing the guest gave, and supplies the host's lines for it and for
 * cheering. PlayCatch_Async speaks, waits for the line to end, completes the goal and makes the
 * host push the thing out again. That goal also decides whether the next round gets a first-time
 * line or a repeat, and currentCatchPlayingItem lets the same thing come back without the talk.
 */
using System.Collections;
using QuillfenVR;

// With what belongs to no sport, host and guest play catch.
public partial class SportsStationController
{
    private const float SnowballLasts = 5f; // seconds
    private const float ChanceToCheer = 0.2f;

    [Authored] private GoalData hasPlayedCatchGoal;

    /// <summary>There is more to say about these.</summary>
    [Authored] private WorldItemData coconut, snowBall;
    [Authored] private BotActionData firstTimeCatchVO, firstTimeCatchVOCoconut, firstTimeSnowballVO;
    [Authored] private BotActionData[] repeatCatchVO = [], repeatCatchVOCoconut = [], repeatSnowballVO = [];

    /// <summary>During a sport.</summary>
    [Authored] private BotActionData[] encourageVOData = [], basketballEncourageVOData = [];

    private ElementSequence<BotActionData> encourageVOSequence, basketballEncourageVOSequence;
    private WorldItem currentCatchPlayingItem;

    /// <summary>
    /// Has to run before GetRandomEncourageVO, which draws from these sequences.
    /// </summary>
    private void SetUpLines() => (encourageVOSequence, basketballEncourageVOSequence) = (new(encourageVOData), new(basketballEncourageVOData));

    public BotActionData GetRandomEncourageVO(SportController sport) =>
        (sport is BallBasketSport ? basketballEncourageVOSequence : encourageVOSequence).GetNext();

    private IEnumerator PlayCatch_Async(WorldItem itemGiven)
    {
        try
        {
            // A teleport clears the remembered item, so after one the same thing gets a full line
            // again.
            if (itemGiven == currentCatchPlayingItem)
            {
                if (SharedRandom.Value < ChanceToCheer) Say(GetRandomEncourageVO(null));
                yield break;
            }
            var line = FindCatchLine(itemGiven.Data);
            float length = line.GetTotalLength();
            Say(line);
            // With a line of 8 s the snowball is kept from melting for 5 s, then melts in the
            // host's hands while the last 3 s are spoken. With a line of 5 s or less it isn't
            // melted here and is pushed out like other things.
            if (itemGiven.Data == snowBall && length > SnowballLasts)
            {
                yield return KeepFrozen(itemGiven);

                length -= SnowballLasts;
                sportsBot.MeltAllItemsInInventory(null, snowBall);
            }
            yield return Wait.Seconds(length);

            GoalManager.Instance.CompleteGoal(hasPlayedCatchGoal);
            // Set only after the whole line, so a round that was broken off doesn't count as
            // played.
            currentCatchPlayingItem = itemGiven;
        }
        finally
        {
            // The early yield break passes here too, which is how a repeated thing gets back to
            // the guest.
            sportsBot.EjectInventory(null, new EjectionMethodInfo(EjectionMethodInfo.EjectTypes.PhysicsPush, 1f));
        }
    }

    private BotActionData FindCatchLine(WorldItemData kind)
    {
        var (first, repeated) = kind == coconut
            ? (firstTimeCatchVOCoconut, repeatCatchVOCoconut)
            : kind == snowBall
            ? (firstTimeSnowballVO, repeatSnowballVO)
            : (firstTimeCatchVO, repeatCatchVO);
        return GoalManager.Instance.IsGoalCompleted(hasPlayedCatchGoal) ? MathUtils.Random(repeated) : first;
    }

    private static IEnumerator KeepFrozen(WorldItem snowball)
    {
        var melting = snowball.GetPropertyItem<MeltableItem>();
        // Not each thing has this property; without it the method only waits. The finally turns
        // melting on again even if the wait is broken off.
        if (melting) melting.Enabled = false;
        try
        {
            yield return Wait.Seconds(SnowballLasts);
        }
        finally
        {
            if (melting) melting.Enabled = true;
        }
    }
}
