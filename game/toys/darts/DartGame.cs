/*
 * Runs the game from button to score. A push on the button brings up the dispenser, and taking a
 * dart from it starts Play, which raises the board, waits for the clock or for the first bullseye,
 * and then puts things back. Each dart taken reports its hit to DartHit, which scores it or, in a
 * first game, counts the misses. Brains step in through ShowButton and ForfeitGame. gameRoutine
 * tells whether a game is on, and so decides what a push, a dart or a hit does.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Darts against the clock. Whoever has never played may take their time, until they hit the middle.</summary>
/// <remarks>Here: a game, and what hits are worth. Beside it: the parts that come and go.</remarks>
public partial class DartGame : BrainControlledModule
{
    private const int MissesUntilHelp = 2;

    // Set in the template.
    [Authored] private WorldItem worldItem;
    [Authored] private PushableButton actionButton;

    /// <summary>Nobody plays in the cold.</summary>
    [Authored] private GoalData warmCabinGoal;

    /// <summary>Who hasn't reached it plays a first game: with one dart to choose, and without points.</summary>
    [Authored] private GoalData firstPlayGoal;
    [Authored] private float gameTime = 20f; // seconds
    [Authored] private Text pointsText;
    [Authored] private int okayHitPoints = 2, goodHitPoints = 5, bullseyeHitPoints = 10;
    [Authored] private List<Collider> bullseyeColliders = [], goodColliders = [], okayColliders = [];

    private Routine gameRoutine;
    private int points, missedThrows;
    private bool isFirstGame, gameFinished, isOpen;

    private bool IsFirstPlay => !GoalManager.Instance.IsGoalCompleted(firstPlayGoal);
    /// <summary>
    /// Stays true while the board goes down, since Play clears the routine only at its very end.
    /// </summary>
    private bool IsPlaying => gameRoutine is { IsRunning: true };

    protected override void OnEnabled()
    {
        actionButton.OnButtonPushed += ActionButton_OnButtonPushed;
        easyDartAttachPoint.OnChildDetached += DartTaken;
        hardDartAttachPoint.OnChildDetached += DartTaken;
        GoalManager.Instance.OnGoalCompleted += AllowWhenWarm;
        // The goal may have been reached before the event was listened to, so the state is asked
        // for once. The argument isn't used.
        AllowWhenWarm(null);
        // Before the line below: it hides the button, which may then come up again.
        PutAway();
        if (isOpen || !IsFirstPlay) MoveButton(null, show: true);
    }

    protected override void OnDisabled()
    {
        actionButton.OnButtonPushed -= ActionButton_OnButtonPushed;
        easyDartAttachPoint.OnChildDetached -= DartTaken;
        hardDartAttachPoint.OnChildDetached -= DartTaken;
        GoalManager.Instance?.OnGoalCompleted -= AllowWhenWarm;
    }

    private void AllowWhenWarm(GoalData completed) => actionButton.Enabled = GoalManager.Instance.IsGoalCompleted(warmCabinGoal);

    private void ActionButton_OnButtonPushed(PushableButton button)
    {
        if (IsPlaying) return; // it is on its way down

        MoveBigBullseye(show: false, instant: true);
        MoveDispenser(show: true);
        MoveButton(null, show: false);
        worldItem.Report(WorldEvents.OPENED);
    }

    private void DartTaken(AttachPoint point, Attachment attachment)
    {
        // A dart also leaves its point when it is destroyed; that is no throw.
        if (attachment.ChildItem is not { IsBeingDestroyed: false } item || item.Get<DartController>() is not { } dart) return;

        // Off before on, so a dart taken twice without a hit in between still reports only once.
        dart.OnHitCallback -= DartHit;
        dart.OnHitCallback += DartHit;
        // Further darts during a game join it and don't start another.
        if (IsPlaying) return;

        ShowWords(false);
        gameRoutine = Start(Play(isEasy: point == easyDartAttachPoint)).WaitForGuest();
    }

    private IEnumerator Play(bool isEasy)
    {
        (missedThrows, points, isFirstGame, gameFinished) = (0, 0, IsFirstPlay, false);
        easyBoard.SetActive(isEasy);
        hardBoard.SetActive(!isEasy);
        pointsText.SceneObject.SetActive(!isFirstGame);
        pointsText.Value = "0";
        worldItem.Report(WorldEvents.OPENED);
        // Waits for the board to arrive, so its way up doesn't use up any of the playing time.
        yield return MoveBoard(isEasy, show: true);

        if (isFirstGame) yield return Wait.Until(() => gameFinished);
        else yield return Wait.Seconds(gameTime);

        MoveDispenser(show: false);
        // Button and board move at the same time; the game is over when both have arrived.
        var button = MoveButton(null, show: true);
        yield return MoveBoard(isEasy, show: false);
        yield return button;

        gameRoutine = null;
        worldItem.Report(WorldEvents.CLOSED);
    }

    // ---- hits ----
    private void DartHit(DartController dart, Contact contact)
    {
        // A touch while the dart is held doesn't count, and the dart stays signed up for its
        // throw.
        if (dart.GrabbableItem.IsCurrInHand) return;

        // One hit for each taking: a dart picked up from the floor reports nothing until it has
        // left a dispenser point again.
        dart.OnHitCallback -= DartHit;
        if (IsPlaying) worldItem.Report(isFirstGame ? CountFirst(contact.Other) : Count(contact.Other));
    }

    private string Count(Collider hit)
    {
        // Looked up from the middle outwards, and the first match wins. With the default worths, a
        // bullseye and a good hit make 10 + 5 = 15; a collider in no list adds 0.
        var (worth, verb) = bullseyeColliders.Contains(hit) ? (bullseyeHitPoints, WorldEvents.USED) : goodColliders.Contains(hit) ? (goodHitPoints, WorldEvents.USED_PARTIALLY)
            : okayColliders.Contains(hit) ? (okayHitPoints, WorldEvents.USED_PARTIALLY) : (0, WorldEvents.HURT);
        points += worth;
        pointsText.Value = points.ToString();
        return verb;
    }

    private string CountFirst(Collider hit)
    {
        if (bullseyeColliders.Contains(hit))
        {
            gameFinished = true;
            return WorldEvents.USED;
        }
        // Only the second miss gets past this: the first and the third return HURT, so the big
        // bullseye comes up once in a game.
        if (++missedThrows != MissesUntilHelp) return WorldEvents.HURT;

        MoveBigBullseye(show: true);
        return WorldEvents.BURNED;
    }

    // ---- for brains ----
    /// <summary>Whoever is away finds it so.</summary>
    public void ShowButton(BrainEffectInstance effect, bool show, bool instant)
    {
        // Noted even while the module is inactive, as OnEnabled reads it to decide whether the
        // button comes up.
        isOpen = show;
        if (show == buttonShown || !IsActive) Complete(effect);
        else MoveButton(effect, show, instant);
    }

    public void ForfeitGame(BrainEffectInstance effect)
    {
        // Stopped first, or Play would go on and move the same parts later. Clearing the field
        // ends IsPlaying at once.
        Stop(gameRoutine);
        gameRoutine = null;
        MoveBoard(isEasy: true, show: false);
        MoveBoard(isEasy: false, show: false);
        MoveDispenser(show: false);
        MoveButton(null, show: true);
        worldItem.Report(WorldEvents.DEACTIVATED);
        Complete(effect);
    }
}
