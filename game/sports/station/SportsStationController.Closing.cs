/*
 * Takes a sport from its start to the host's last words. Registering shows the pipe and notes
 * where balls lie; each ending unregisters and calls BecomeIdle in the end. A finished game, or a
 * cancel that returns the ball, goes through Close, whose routine speaks, gives out things and
 * trophies and updates the board. The silent cancel and StopAtOnce do without that routine, so
 * they unregister before CancelGame raises its event. activeSport stays set through the last
 * words, while isInPlay covers only the game itself.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// However a sport ends, the host says something to it, and gives back what he was given.
public partial class SportsStationController
{
    private const float PipeOut = 1f, PipeIn = 0.5f, UntilSecondBoard = 2f, SecondsToArrive = 1.5f;
    /// <summary>
    /// Serves twice: a thing nearer than this blocks a return point, and a shelf ball that moved
    /// farther than this is put back.
    /// </summary>
    private const float BesideBall = 0.28f; // metres

    [Authored] private SceneObject[] objectsToDisableWhileSporting = [];

    /// <summary>A pipe that is only there while somebody plays, and where it hides.</summary>
    [Authored] private Renderer pipeTween;
    [Authored] private Transform pipeTweenTarget;
    [Authored] private BotActionData[] cancelVOData = [], highScoreVODatas = [], postHighScoreVODatasNotReceivingMemory = [];
    [Authored] private BotActionData[] notHighScoreVODatas = [], notHighNeverClearedVODatas = [];
    [Authored] private BotActionData firstSportCompletedClipData;

    private Vector3 pipeOriginalPosition;
    private Quaternion pipeOriginalRotation;
    private bool isInPlay;

    /// <summary>Where the guest's balls lay before the game, whose own ones may strike them.</summary>
    private readonly List<(PickupableItem Ball, Vector3 Place)> onShelves = [];

    // ---- while somebody plays ----

    private void RegisterEventsForCurrentSport()
    {
        isInPlay = true;
        activeSport.OnGameComplete += CurrentSport_OnGameComplete;
        activeSport.OnGameCancelled += CurrentSport_GameCancelled;
        activeSport.OnPlayerScored += CurrentSport_PlayerScored;
        NoteShelves();
        objectsToDisableWhileSporting.SetActive(false);
        pipeTween.Enabled = true;
        MovePipe(pipeOriginalPosition, pipeOriginalRotation, PipeOut, Easing.QuintOut);
    }

    private void UnRegisterEventsForCurrentSport()
    {
        // During the last words activeSport is still set though the game is unregistered, and a
        // silent cancel may come then. The events and the pipe must not be handled twice.
        if (!isInPlay) return;

        isInPlay = false;
        activeSport.OnGameComplete -= CurrentSport_OnGameComplete;
        activeSport.OnGameCancelled -= CurrentSport_GameCancelled;
        activeSport.OnPlayerScored -= CurrentSport_PlayerScored;
        objectsToDisableWhileSporting.SetActive(true);
        MovePipe(pipeTweenTarget.Position, pipeTweenTarget.Rotation, PipeIn, Easing.QuintIn).OnComplete(PipeHideTweenComplete);
    }

    /// <summary>
    /// Has to run before the first game, while the pipe still stands where it should be seen: the
    /// pose noted here is the one each game brings it back to.
    /// </summary>
    private void HidePipe()
    {
        (pipeOriginalPosition, pipeOriginalRotation) = (pipeTween.Transform.Position, pipeTween.Transform.Rotation);
        pipeTween.Enabled = false;
        pipeTween.Transform.MatchPositionAndRotation(pipeTweenTarget);
    }

    private Tween MovePipe(Vector3 position, Quaternion rotation, float seconds, Easing ease)
    {
        // A game that starts within the half second of hiding would otherwise have two moves
        // pulling at the pipe.
        pipeTween.Transform.StopTweens();
        pipeTween.Transform.TurnTo(rotation, seconds).Ease(ease);
        return pipeTween.Transform.MoveTo(position, seconds).Ease(ease);
    }

    private void PipeHideTweenComplete(Tween tween) => pipeTween.Enabled = false;

    private void CurrentSport_PlayerScored(int score) =>
        WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(WorldItem.Data, WorldEvents.SCORED, score);

    // ---- ends ----

    private void CurrentSport_OnGameComplete(bool newHighScore)
    {
        UnRegisterEventsForCurrentSport();
        HandBackGivenItem();
        MusicManager.Instance.ReturnToDefaultMusic(1f, 1f);
        // GameComplete raises this event before SetHighScore, so HighScore below is still the old
        // one. If the initial score is 5 and the guest gets 7, it reads 5, and the win goes on to
        // CountAsBeaten unless the first-sport branch took it. If 9 follows, it reads 7 and gets
        // just a high-score line.
        if (!newHighScore) Close(MathUtils.Random(beatSportsGoalSequence.Contains(activeSport.GoalOnBeat) ? notHighScoreVODatas : notHighNeverClearedVODatas));
        else if (!firstSportCompleted && activeSport == firstSport.sport)
        {
            firstSportCompleted = true;
            Close(firstSportCompletedClipData);
        }
        else if (activeSport.HighScore != activeSport.InitialHighScore)
            Close(MathUtils.Random(highScoreVODatas), next: MathUtils.Random(postHighScoreVODatasNotReceivingMemory));
        else if (CountAsBeaten(activeSport) is { } completedSet) Close(completedSet.CompletionVO, completedSet, playProgressEffect: true);
        else Close(MathUtils.Random(highScoreVODatas), playProgressEffect: true, next: MathUtils.Random(postHighScoreVODatasNotReceivingMemory));
    }

    /// <param name="returnBall">Without it the host keeps silent, too, and the thing is gone.</param>
    public void CancelCurrentGame(bool returnBall)
    {
        if (!activeSport) return;

        // Keeps CancelGame's event from reaching CurrentSport_GameCancelled, which would hand the
        // thing back and speak. With returnBall that handler is wanted and does the rest, hence
        // the early return below.
        if (!returnBall) UnRegisterEventsForCurrentSport();
        activeSport.CancelGame();
        MusicManager.Instance.ReturnToDefaultMusic(1f, 1f);
        if (returnBall) return;

        ForgetGivenItem();
        BecomeIdle();
    }

    private void CurrentSport_GameCancelled()
    {
        UnRegisterEventsForCurrentSport();
        HandBackGivenItem();
        Close(MathUtils.Random(cancelVOData));
    }

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from)
    {
        // The same thing given again after a teleport starts a new round of catch.
        currentCatchPlayingItem = null;
        bool isLeaving = from != null && from.TeleportZoneData == gameplayZoneData;
        // Only coming to the station's zone or leaving it matters. from may be null, which counts
        // as not leaving.
        if (!isLeaving && to.TeleportZoneData != gameplayZoneData) return;

        // If the guest arrives while things are still on their way into the host's hands, the
        // deadline is set: at time 20 it becomes 21.5. Otherwise 0 puts it in the past.
        givenElsewhereUntil = !isLeaving && Hands.CallbackState == BrainCallback_BotInventoryState.States.TweeningItems ? Time.Now + SecondsToArrive : 0f;
        // Has to precede RemoveBalls and needs activeSport, which the closing routine clears only
        // at its end.
        if (isLeaving && isInPlay) CancelCurrentGame(returnBall: true);
        if (activeSport) activeSport.RemoveBalls(); // or one that lies on a shelf pushes off what belongs there
        // The host follows guests to the places near by: nothing is thrown back from there, and what he took there lies here, too.
        TidyShelves();
        // Passes a function, not a position, so that the free place is looked up when it is
        // called, with the things that lie there then.
        Hands.LayInventory(() => ReturnPlace);
    }

    /// <summary>The guest has left, or nobody may play any more.</summary>
    private void StopAtOnce()
    {
        if (!isInPlay) return;

        // Comes before CancelGame so that its event starts no closing routine. What that routine
        // would do is done directly below.
        UnRegisterEventsForCurrentSport();
        activeSport.CancelGame();
        MusicManager.Instance?.ReturnToDefaultMusic(1f, 1f);
        HandBackGivenItem();
        // HandBackGivenItem may just have put the thing into the host's hands, and nothing later
        // would throw it out.
        if (sportsBot) EjectOpponentInventory();
        if (SceneObject.ActiveInHierarchy) Say(MathUtils.Random(cancelVOData));
        BecomeIdle();
    }

    private void HandBackGivenItem()
    {
        // Skipped if nothing was given or its object is gone.
        if (itemGivenToBot?.SceneObject.Alive is { } given)
        {
            given.Transform.SetParent(this.GetTransientSceneRoot());
            given.SetActive(true);
            // The host gets it first, so that the closing routine can throw it back. Without an
            // active host it is laid at the return place itself.
            if (sportsBot && sportsBot.IsActive) Hands.AddItemToInventory(itemGivenToBot.WorldItem, instant: true);
            else given.Transform.Position = ReturnPlace;
        }
        // A second call then finds nothing to hand back.
        itemGivenToBot = null;
    }

    public void EjectOpponentInventory() =>
        Hands.EjectInventory(new EjectionMethodInfo(EjectionMethodInfo.EjectTypes.ThrowToLocation, FindFreeReturnPoint(), 2f, false, 1f));

    private Vector3 ReturnPlace => UniqueObjectManager.Instance.GetObjectByUniqueObjectData(FindFreeReturnPoint()).Transform.Position;

    /// <summary>A ball that lands on another one rolls away, to where nobody gets it.</summary>
    private UniqueObjectData FindFreeReturnPoint()
    {
        var things = World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.IsActive).ToArray();
        // Tries the main point first, then the others in their order. If all are taken, the main
        // one is used all the same, so a throw still has a target.
        return otherReturnPoints.Prepend(itemReturnPointData).FirstOrDefault(IsFree) ?? itemReturnPointData;

        bool IsFree(UniqueObjectData point)
        {
            var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(point).Transform.Position;
            // Something 0.2 m away makes the point taken; at 0.3 m it is free.
            return !Array.Exists(things, i => Vector3.Distance(i.Transform.Position, place) < BesideBall);
        }
    }

    private void NoteShelves()
    {
        onShelves.Clear();
        // Only resting balls of a kind that belongs to a sport, less than StepAway from this
        // point, are noted. Others are not touched by the tidying.
        var tray = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(itemReturnPointData).Transform.Position;
        foreach (var ball in World.Current.Scenes.FindAll<PickupableItem>())
            if (LiesThere(ball) && itemToSportDictionary.ContainsKey(ball.WorldItem.Data) && Vector3.Distance(ball.Transform.Position, tray) < StepAway)
                onShelves.Add((ball, ball.Transform.Position));
    }

    private void TidyShelves()
    {
        foreach (var (ball, place) in onShelves)
        {
            // A ball that was destroyed, picked up or attached to something since then is no
            // longer the shelf's to put back.
            if (!ball || !LiesThere(ball)) continue;

            // A ball pushed 0.1 m stays where it is, one that rolled 0.5 m goes back to its noted
            // place. Both are halted.
            if (Vector3.Distance(ball.Transform.Position, place) > BesideBall) ball.Rigidbody.SetPose(place, Quaternion.Identity);
            ball.Rigidbody.Halt(); // it may still have been flying
        }
        // Each noting is tidied once. BecomeIdle may call this again after an earlier tidying and
        // then moves nothing.
        onShelves.Clear();
    }

    /// <summary>Also asleep, once the guest has left.</summary>
    private static bool LiesThere(PickupableItem ball) => ball is { SceneObject.ActiveSelf: true, IsCurrInHand: false, Rigidbody: not null } && !AttachItem.IsItemAttachedToParent(ball.WorldItem);

    private void BecomeIdle()
    {
        TidyShelves();
        if (sportsBot) Hands.SetRadiusMultiplier(OpenHands);
        // Cleared before the event, so that listeners who look at the station find no sport there.
        // The null they get is also what ends a wait for the sport's end.
        activeSport = null;
        OnChangedActiveSport(null);
    }

    // ---- last words ----

    private void Close(BotActionData line, SportSet completedSet = null, bool playProgressEffect = false, BotActionData next = null) =>
        Start(PlayFinalVOAndReturnObject(line, completedSet, playProgressEffect, next));

    private IEnumerator PlayFinalVOAndReturnObject(BotActionData line, SportSet completedSet, bool playProgressEffect, BotActionData botActionToPlayNext)
    {
        // owesMemory makes sure the trophy comes once: EjectMemory clears it before ejecting, so
        // the loop and the finally can't both do it. isOver tells the finally whether the regular
        // ending was reached.
        bool owesMemory = completedSet != null, isOver = false;
        try
        {
            Hands.SetRadiusMultiplier(ClosedHands);
            if (owesMemory)
            {
                // With a trophy to come, the given thing leaves the hands first. That is why the
                // later throw is only for endings without a completed set.
                EjectOpponentInventory();
                yield return Wait.Seconds(0.2f);
            }
            Say(line);
            // Goes frame by frame because the trophy may be due in mid-line. If it is due at 2 s
            // and frames take 0.02 s, it comes in the frame where time + 0.02 reaches 2. If it is
            // due after the line has ended, the finally ejects it.
            for (float time = 0f, length = line.VoClip.Length + 0.2f; time < length; time += Time.Delta)
            {
                if (owesMemory && time + Time.Delta >= completedSet.TimeIntoVOToEjectMemory) EjectMemory();
                yield return null;
            }
            if (botActionToPlayNext != null && completedSet == null)
            {
                Say(botActionToPlayNext);
                yield return Wait.Seconds(botActionToPlayNext.VoClip.Length);
            }
            // No wait lies between here and BecomeIdle, so a routine stopped later has nothing
            // left to throw out or reset.
            isOver = true;
            ShowProgress(playProgressEffect);
            TidyShelves(); // before the host looks for a free place there
            if (completedSet == null) EjectOpponentInventory();
            BecomeIdle();
            // Another set is current now, so the board's lower half is opened before the progress
            // is shown again.
            if (completedSet != null && completedSet != CurrentSportSet)
            {
                yield return Wait.Seconds(UntilSecondBoard);
                yield return sportsBoard.RevealSecondBoard(immediate: false);

                ShowProgress(playsEffect: false);
            }
            WorldItem.Report(WorldEvents.DELIVERED);
        }
        finally
        {
            if (owesMemory) EjectMemory(); // a guest who has left has earned it all the same
            // Broken off during the speech: the thing must still leave the host's hands, and
            // activeSport would otherwise stay set and the station look busy.
            if (!isOver)
            {
                EjectOpponentInventory();
                BecomeIdle();
            }
        }

        void EjectMemory()
        {
            owesMemory = false;
            sportsBot.EjectMemoryTrophy(null, completedSet.CompletionGoal, new EjectionMethodInfo(EjectionMethodInfo.EjectTypes.HoverToLocation, completedSet.HandOverMemoryPose));
        }
    }

    private void Say(BotActionData line) => sportsBot.PlayBotAction(null, line, BotVoiceController.VOImportance.OverrideAllSpeakers);
}
