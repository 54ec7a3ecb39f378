/*
 * Plays a race from throw to throw: the die's Rolled event starts ProcessDieRoll, which waits for
 * the die to lie still and then either lays a new board or walks the piece along boardCells. The
 * gameStarted flag decides which, and playerCellIndex keeps the piece's place between throws.
 * Reaching the end cell clears the flag, so the next throw begins another game on a new path.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A race for one over a board of cells. The first throw lays it out, the others move the piece by what the die shows.</summary>
public partial class GetToTheEnd : Component
{
    private const float SecondsPerCell = 0.7f;

    [Authored] private PlayerPiece playerPiece;
    [Authored] private Die diePrefab;

    /// <summary>Gives a new die to the hand that takes it. It is there from the first throw on.</summary>
    [Authored] private GrabbableItem dieReclaimer;
    [Authored] private SoundClip stepSound, penaltySound, endSound;

    private Transform boardCellsParent;
    private Die die;
    private bool gameStarted;
    private int playerCellIndex;
    private Routine dieRoll;

    public BoardCell PlayerCell => gameStarted ? boardCells[playerCellIndex] : null;

    protected override void OnCreated()
    {
        boardCellsParent = new SceneObject("BoardCells", Transform).Transform;
        playerPiece.Hide();
    }

    protected override void OnStarted()
    {
        if (die) return;

        CreateDie();
        dieReclaimer.SceneObject.SetActive(false);
    }

    protected override void OnEnabled()
    {
        // A die that was never made is a plain null and is left to OnStarted. CreateDie subscribes
        // by itself, so only a surviving die is hooked up again here.
        if (die) die.Rolled += OnDieRolled;
        else if (die is not null) CreateDie(); // the guest has taken it to another place
        dieReclaimer.OnGrabbed += DieReclaimer_OnGrabbed;
    }

    protected override void OnDisabled()
    {
        if (die) die.Rolled -= OnDieRolled;
        dieReclaimer.OnGrabbed -= DieReclaimer_OnGrabbed;
    }

    public void StartGame()
    {
        // Has to come first: boardCells is empty before the first build, and the piece needs two
        // cells below.
        BuildBoard();
        die.HideStartPrompt();
        playerCellIndex = 0;
        playerPiece.ShowAtStart(boardCells[0].Position, boardCells[1].Position);
        gameStarted = true;
    }

    // ---- the die ----

    private void CreateDie()
    {
        var place = dieReclaimer.Transform;
        die = diePrefab.Copy(place.Position, place.Rotation, Transform);
        die.Name = nameof(Die);
        die.Rolled += OnDieRolled;
        if (gameStarted) die.HideStartPrompt();
    }

    private void DieReclaimer_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        hand.TryRelease(applyReleaseForces: true, forced: true);
        if (die)
        {
            die.Rolled -= OnDieRolled;
            Destroy(die.SceneObject);
        }
        CreateDie();
        die.Transform.SetPose(hand.GetGrabPointPos(), SharedRandom.Rotation);
        hand.ReGrabGrabbable(die.Get<GrabbableItem>());
    }

    private void OnDieRolled()
    {
        StartOnce(ref dieRoll, ProcessDieRoll(die));
        dieReclaimer.SceneObject.SetActive(true);
    }

    // ---- the piece ----

    private IEnumerator ProcessDieRoll(Die thrown)
    {
        while (thrown && !thrown.Held && !thrown.IsResting) yield return null;
        if (!thrown || thrown.Held) yield break;

        if (!gameStarted)
        {
            StartGame();
            yield break;
        }
        yield return MovePlayerPiece(thrown.GetUpFace(), forward: true);
        var cell = boardCells[playerCellIndex];
        if (cell.Type == BoardCell.CellType.End)
        {
            AudioManager.Instance.Play(endSound, cell.Position);
            // The die may have been exchanged during the walk, so the current one gets the prompt,
            // not the thrown one.
            if (die) die.ShowStartPrompt();
            gameStarted = false;
        }
        else if (cell.Type == BoardCell.CellType.MoveBack)
        {
            AudioManager.Instance.Play(penaltySound, cell.Position);
            // The cell it ends on isn't looked at again: a penalty of 2 on cell 6 leads to cell 4,
            // whatever its type.
            yield return MovePlayerPiece(cell.SpacePenalty, forward: false);
        }
    }

    private IEnumerator MovePlayerPiece(int cells, bool forward)
    {
        int step = forward ? 1 : -1;
        for (; cells > 0; cells--)
        {
            // A throw too high still reaches the end: from cell 22, with 24 as the last, a 5 takes
            // two steps and stops.
            if (!IsOnBoard(playerCellIndex + step)) yield break;

            playerCellIndex += step;
            // Whoever goes back turns round at the end.
            int ahead = playerCellIndex + (cells == 1 ? 1 : step);
            // Going back 3 from cell 10, it looks at 8, then at 7, and from cell 7 at 8 again.
            // Beyond either end it gets its own position, which MoveTo doesn't turn to.
            playerPiece.MoveTo(boardCells[playerCellIndex].Position, boardCells[IsOnBoard(ahead) ? ahead : playerCellIndex].Position);
            AudioManager.Instance.Play(stepSound, playerPiece.Transform.Position, 1f, forward ? 1f : 0.8f);
            yield return Wait.Seconds(SecondsPerCell);
        }
    }

    /// <summary>
    /// A path that ended early leaves unused cells in the list, so the index alone doesn't tell.
    /// </summary>
    private bool IsOnBoard(int index) => index >= 0 && index < boardCells.Count && boardCells[index].Type != BoardCell.CellType.None;
}
