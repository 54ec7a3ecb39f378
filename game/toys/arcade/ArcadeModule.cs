/*
 * Runs the post as a small state machine in which ChangeScreen is the one place that switches
 * screens and starts or stops the two routines. A hand in the zone leads from Idle or Payout to
 * Confirmation; when the bar is full, OnStartSession tells the game and the state becomes
 * Inprogress. The game writes CurrentScore and ends with CompleteSession, which starts the payout.
 * That counts the tickets up, leaves them to be read and returns to Idle.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The post beside an arcade game. Who holds out a hand long enough plays; afterwards it counts out tickets for the score.</summary>
public class ArcadeModule : Component
{
    public enum ScreenState { Idle, Confirmation, Inprogress, Payout }

    private const float LoopEase = 0.2f, LoopFade = 0.1f, TimeToRead = 3f; // seconds

    [Authored] private BodyPartItemCollectionZone bodyPartCollectionZone;
    [Authored] private SceneObject idleScreen, confirmationScreen, inProgressScreen, payoutScreen;

    /// <summary>Grows along x.</summary>
    [Authored] private Transform confirmationBar;
    [Authored] private Text scoreTextMesh, ticketCounterText;

    // In seconds.
    [Authored] private float confirmationDuration = 2f, payoutDuration = 5f, payoutMinTickTime;

    /// <summary>Tickets for each point.</summary>
    [Authored] private float scoreToTicketRatio = 0.1f;
    [Authored] private SoundClip confirmationLoopSound, gameStartSound, ticketSound;

    /// <summary>Whoever had eyes on the post looks there once it begins.</summary>
    [Authored] private Transform game;

    private ScreenState screenState;
    private Routine confirmationRoutine, payoutRoutine;
    private float currentScore;
    private int totalTickets, ticketCounter;

    public event Action<ArcadeModule> OnStartSession;

    public ScreenState State => screenState;

    private float ConfirmationBarScaler { get => confirmationBar.LocalScale.x; set => confirmationBar.LocalScale = new(value, 1f, 1f); }

    /// <summary>Told by the game that runs.</summary>
    public float CurrentScore
    {
        get => currentScore;
        set
        {
            currentScore = value;
            // Padded to five digits: 42 shows as 00042.
            scoreTextMesh.Value = value.ToString("00000");
        }
    }

    public int TicketCounter
    {
        get => ticketCounter;
        set
        {
            ticketCounter = value;
            ticketCounterText.Value = value.ToString();
        }
    }

    protected override void OnStarted()
    {
        bodyPartCollectionZone.OnHandEntered += BodyPartCollectionZone_OnHandEntered;
        bodyPartCollectionZone.OnHandExited += BodyPartCollectionZone_OnHandExited;
    }

    protected override void OnEnabled()
    {
        // Cleared along with the screen, because a counter other than 0 means a payout is still
        // showing.
        TicketCounter = 0;
        ChangeScreen(ScreenState.Idle);
    }

    /// <summary>
    /// The tickets are worked out from CurrentScore during this call, so the game has to set its
    /// final score first.
    /// </summary>
    public void CompleteSession() => ChangeScreen(ScreenState.Payout);

    private void BodyPartCollectionZone_OnHandEntered(BodyPartItem hand)
    {
        // A hand that enters while the bar is filling or a game runs changes nothing.
        if (screenState is ScreenState.Idle or ScreenState.Payout) ChangeScreen(ScreenState.Confirmation);
    }

    private void BodyPartCollectionZone_OnHandExited(BodyPartItem hand)
    {
        // Tickets still on the counter mean the hand came in during a payout, so that screen
        // returns and its count starts over.
        if (screenState == ScreenState.Confirmation) ChangeScreen(TicketCounter == 0 ? ScreenState.Idle : ScreenState.Payout);
    }

    private void ChangeScreen(ScreenState target)
    {
        idleScreen.SetActive(target == ScreenState.Idle);
        confirmationScreen.SetActive(target == ScreenState.Confirmation);
        inProgressScreen.SetActive(target == ScreenState.Inprogress);
        payoutScreen.SetActive(target == ScreenState.Payout);
        screenState = target;

        // Each change ends a running confirmation, so a hand that leaves early can't start the
        // game.
        Stop(confirmationRoutine);
        // Stopped before a new payout so that two routines never raise the same counter.
        // Confirmation isn't named here: the count goes on behind that screen.
        if (target is ScreenState.Inprogress or ScreenState.Payout) Stop(payoutRoutine);
        // Halves go to the even number: at 0.1 a point, 25 points give 2 tickets and 35 give 4.
        if (target == ScreenState.Payout) totalTickets = (int)MathF.Round(CurrentScore * scoreToTicketRatio, MidpointRounding.ToEven);
        if (!IsActive) return;

        if (target == ScreenState.Confirmation) confirmationRoutine = Start(ConfirmationRoutine());
        else if (target == ScreenState.Payout) payoutRoutine = Start(PayoutRoutine());
    }

    private IEnumerator ConfirmationRoutine()
    {
        float start = Time.Now, progress = 0f;
        var loop = AudioManager.Instance.PlayLooping(confirmationLoopSound, Transform.Position);
        if (loop != null) loop.ApplyVolumeCurve(CommonCurves.Ease, LoopEase);
        try
        {
            while (progress < 1f)
            {
                // Taken from the clock and not summed up by frame. With 2 seconds to fill, the bar
                // is at 0.25 after half a second and the loop plays at pitch 1.25.
                progress = MathF.Min((Time.Now - start) / confirmationDuration, 1f);
                ConfirmationBarScaler = progress;
                if (loop != null) loop.PitchScale = 1f + progress;
                yield return null;
            }
        }
        finally
        {
            if (loop != null) loop.FadeOutAndStop(LoopFade);
        }
        // Listeners are called while State is still Confirmation; the change to Inprogress follows
        // once they return.
        OnStartSession?.Invoke(this);
        ChangeScreen(ScreenState.Inprogress);
        this.PlayHere(gameStartSound);
        if (game != null) DesktopPlayer.Show(game.Position);
    }

    private IEnumerator PayoutRoutine()
    {
        // Spreads the tickets over payoutDuration, but no faster than the least tick time: 10
        // tickets in 5 seconds come every 0.5. The 1 avoids a division by zero when there are
        // none.
        float interval = MathF.Max(payoutMinTickTime, payoutDuration / Math.Max(totalTickets, 1));
        // The first ticket shows at once and without a sound, so 10 tickets take nine waits. With
        // none, only the time to read remains.
        TicketCounter = Math.Min(totalTickets, 1);
        while (TicketCounter < totalTickets)
        {
            yield return Wait.Seconds(interval);
            TicketCounter++;
            this.PlayHere(ticketSound);
        }
        yield return Wait.Seconds(TimeToRead);
        TicketCounter = 0;
        ChangeScreen(ScreenState.Idle);
    }
}
