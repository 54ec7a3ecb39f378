/*
 * Moves the parts of the game, each by its own clip player. Every movement goes through Move,
 * which keeps the latest routine for each clip in moves and stops it before starting another. The
 * methods around it decide what is visible at the start and at the end of a way. PutAway brings
 * everything to its hidden state and is called on enabling, before the button may come up.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

// Button, dispenser and boards come up one after the other. A part that is sent back turns round where it is.
public partial class DartGame
{
    [Authored] private SceneObject easyBoard, hardBoard;

    /// <summary>The words on the dispenser.</summary>
    [Authored] private Text[] difficultyTexts = [];
    [Authored] private AttachPoint easyDartAttachPoint, hardDartAttachPoint;
    [Authored] private ClipPlayer showButtonAnim, showDispenserAnim, showEasyBoardAnimation, showHardBoardAnimation, showBigBullseyeAnimation;

    private readonly Dictionary<ClipPlayer, Routine> moves = [];
    private bool buttonShown;

    /// <summary>As it is found.</summary>
    private void PutAway()
    {
        gameRoutine = null;
        moves.Clear();
        pointsText.SceneObject.SetActive(false);
        MoveDispenser(show: false, instant: true);
        MoveButton(null, show: false, instant: true);
        MoveBoard(isEasy: true, show: false, instant: true);
        MoveBoard(isEasy: false, show: false, instant: true);
        easyBoard.SetActive(false);
        hardBoard.SetActive(false);
    }

    private Routine Move(ClipPlayer part, IEnumerator way)
    {
        // A part that hasn't moved yet has no entry and gives null here.
        Stop(moves.GetValueOrDefault(part));
        return moves[part] = Start(way);
    }

    private Routine MoveButton(BrainEffectInstance effect, bool show, bool instant = false)
    {
        // Holds where the button is bound for, not where it is; ShowButton compares with this.
        buttonShown = show;
        return Move(showButtonAnim, Go());

        IEnumerator Go()
        {
            try
            {
                yield return showButtonAnim.PoseOverItsLength(show, instant);
            }
            finally
            {
                // In the finally block, so that an error in the clip doesn't leave the brain
                // waiting for its effect.
                Complete(effect);
            }
        }
    }

    private void MoveDispenser(bool show, bool instant = false)
    {
        // On the way up the words show at once and the darts only on arrival. On the way down the
        // darts stay until it is over, unless it is instant.
        if (show || instant) ShowDarts(false);
        if (show) ShowWords(true);
        Move(showDispenserAnim, Go());

        IEnumerator Go()
        {
            yield return showDispenserAnim.PoseOverItsLength(show, instant);
            ShowDarts(show);
            ShowWords(show);
        }
    }

    private void ShowWords(bool areShown)
    {
        foreach (var text in difficultyTexts) text.SceneObject.SetActive(areShown && !IsFirstPlay);
    }

    private void ShowDarts(bool areShown)
    {
        easyDartAttachPoint.SceneObject.SetActive(areShown);
        hardDartAttachPoint.SceneObject.SetActive(areShown && !IsFirstPlay);
    }

    private Routine MoveBoard(bool isEasy, bool show, bool instant = false)
    {
        var (board, part) = isEasy ? (easyBoard, showEasyBoardAnimation) : (hardBoard, showHardBoardAnimation);
        return Move(part, Go());

        IEnumerator Go()
        {
            // A clip player that isn't active is posed at once. ForfeitGame sends both boards
            // away, though a game activates only one.
            yield return part.PoseOverItsLength(show, instant || !part.IsActive);
            if (show) yield break;

            // Darts that stuck to the board hang below it. They are cleared once it is away, so
            // the next game finds it empty.
            foreach (var dart in board.Transform.AllBelow<DartController>(includeInactive: true)) Destroy(dart.SceneObject);
        }
    }

    private void MoveBigBullseye(bool show, bool instant = false) => Move(showBigBullseyeAnimation, showBigBullseyeAnimation.PoseOverItsLength(show, instant));
}
