/*
 * Runs a sliding-number game on the joystick, from the title screen to a win or a loss and on to a
 * new game. OnFrame turns the stick into a start or a move, InputMove has the grid work out the
 * slide, and MoveTiles animates it, settles the grid and decides between winning, losing and going
 * on. UpdateGameState dresses the screen to suit gameState, so it has to be called after a change
 * of state. Two flags hold input back: joystickReset until the stick is let go, isAnimating while
 * tiles slide.
 */
using System.Collections;

public enum VozaRGameState { title, game, lose, win }

/// <summary>A game with numbers: equal tiles that are pushed together become one of twice the value, up to 4096.</summary>
public class VozaRVirodidevContentController : VirodidevContentController
{
    private const int Goal = 4096, Effects = 1;
    private const float MOVE_ANIM_DURATION = 0.33f, SCREEN_HOLD_TIME = 2f;
    private const float CrouchTime = 0.075f, SecondsToSettle = 0.01f, SecondsToSeeGoal = 0.66f;
    private const float ChanceOfFour = 0.1f;

    // Of the joystick.
    private const float Centred = 0.75f, Started = 0.5f, Pushed = 0.9f;

    /// <summary>
    /// Way is compared with the stick, Move goes to the grid. A stick at (0.95, 0.2) gives 0.95
    /// against right and so the step (1, 0); at (1, 1) two ways pass, and the first in this order,
    /// up, wins.
    /// </summary>
    private static readonly (Vector2 Way, Vector2Int Move)[] Moves =
        [(Vector2.Up, new(0, 1)), (-Vector2.Up, new(0, -1)), (-Vector2.Right, new(-1, 0)), (Vector2.Right, new(1, 0))];

    [Authored] private VirodidevContentID contentId;
    [Authored] private VozaRGrid grid;

    /// <summary>Covers the board, but not while one plays.</summary>
    [Authored] private SpriteRenderer fullScreenOverlay;
    [Authored] private SpriteRenderer backgroundSpriteRenderer;
    [Authored] private Sprite titleScreen, winScreen, loseScreen;
    [Authored] private Color titleScreenColor, winScreenColor, loseScreenColor, gameScreenColor;
    [Authored] private SoundClip titleClip, playGameClip, winClip, loseClip, moveClip, noMoveClip, spawnClip;

    private VozaRGameState gameState;
    private float timeTillActive;
    private bool isAnimating, joystickReset = true;

    public override VirodidevContentID ContentID => contentId;
    public VozaRGameState GameState => gameState;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var speaker in Virodidev.AudioSources) speaker.Stop();
        // A slide that was cut short would leave this set, and InputMove would then refuse to
        // move.
        isAnimating = false;
        gameState = VozaRGameState.title;
        UpdateGameState();
    }

    protected override void OnFrame()
    {
        var stick = GameConsoleManager.Instance.GetJoystickInputVector();
        // Both axes must fall back to 0.75 before another push counts, well below the 0.9 that
        // makes a move, so a stick trembling at the edge gives one move.
        if (MathF.Abs(stick.x) <= Centred && MathF.Abs(stick.y) <= Centred) joystickReset = true;
        if (!joystickReset) return;

        if (gameState == VozaRGameState.game)
        {
            foreach (var (way, move) in Moves)
            {
                if (Vector2.Dot(stick, way) <= Pushed) continue;

                InputMove(move);
                return;
            }
            return;
        }
        // The return above skips this while the stick is still held from the last move, so the
        // hold time starts to run once it is let go.
        timeTillActive -= Time.Delta;
        if (timeTillActive > 0f || (stick.x <= Started && stick.y <= Started)) return;

        joystickReset = false;
        StartGame();
    }

    /// <summary>
    /// Does not clear the grid itself: it relies on UpdateGameState having reset it for the screen
    /// before.
    /// </summary>
    public void StartGame()
    {
        gameState = VozaRGameState.game;
        UpdateGameState();
        AddRandomTiles();
    }

    // ---- moves ----

    /// <param name="move">One step: x to the right, y up.</param>
    public void InputMove(Vector2Int move)
    {
        // Leaves joystickReset as it is, so a push made during a slide and still held is taken up
        // when the slide ends.
        if (isAnimating) return;

        joystickReset = false;
        if (!grid.Slide(move))
        {
            PlayAudio(noMoveClip, loop: false, Effects);
            return;
        }
        PlayAudio(moveClip, loop: false, Effects);
        Start(MoveTiles(move));
    }

    /// <summary>They crouch, and slide.</summary>
    private IEnumerator MoveTiles(Vector2Int move)
    {
        isAnimating = true;
        var crouch = new Vector3(MathF.Abs(move.x), MathF.Abs(move.y), 0f) * -0.01f;
        foreach (var tile in grid.ActiveTiles)
        {
            tile.Transform.ScaleBy(crouch, CrouchTime).Ease(Easing.CubicIn).Repeat(2, pingPong: true);
            tile.Transform.MoveLocalTo(grid.GetTilePosition(tile.GridPosition), MOVE_ANIM_DURATION).After(CrouchTime).Ease(Easing.QuartIn);
        }
        // 0.075 + 0.33 + 0.01 = 0.415 seconds, so the grid is settled just after the last tile has
        // arrived.
        yield return Wait.Seconds(CrouchTime + MOVE_ANIM_DURATION + SecondsToSettle);

        grid.UpdateGridPositions();
        isAnimating = false;
        if (grid.ActiveTiles.Exists(static t => t.Value >= Goal))
        {
            // Keeps moves out while the winning tile is on view; End lets go again.
            isAnimating = true;
            yield return Wait.Seconds(SecondsToSeeGoal);

            End(VozaRGameState.win);
            yield break;
        }
        // Comes before the check for moves, as the new tiles may fill the last gaps.
        AddRandomTiles();
        if (!grid.MovesAvailable()) End(VozaRGameState.lose);
    }

    private void End(VozaRGameState state)
    {
        isAnimating = false;
        gameState = state;
        UpdateGameState();
    }

    /// <summary>Two, if there is room.</summary>
    public void AddRandomTiles()
    {
        // Read once for both tiles; a cell that is used leaves the list, so the second tile cannot
        // land on the first. One empty cell gives one tile, a full board none.
        var empty = grid.GetEmptyGridLocations();
        for (int i = 0; i < 2 && empty.Count > 0; i++)
        {
            int place = SharedRandom.Range(0, Math.Max(empty.Count - 1, 1));
            PlaceRandomTile(empty[place]);
            empty.RemoveAt(place);
        }
    }

    private void PlaceRandomTile(Vector2Int cell)
    {
        PlayAudio(spawnClip, loop: false, Effects);
        grid.InsertTileWithValue(cell.x, cell.y, SharedRandom.Value < ChanceOfFour ? 4 : 2);
    }

    // ---- screens ----
    private void UpdateGameState()
    {
        timeTillActive = SCREEN_HOLD_TIME;
        var (screen, color, clip) = gameState switch
        {
            VozaRGameState.title => (titleScreen, titleScreenColor, titleClip),
            VozaRGameState.lose => (loseScreen, loseScreenColor, loseClip),
            VozaRGameState.win => (winScreen, winScreenColor, winClip),
            _ => (null, gameScreenColor, playGameClip),
        };
        fullScreenOverlay.SceneObject.SetActive(screen != null);
        fullScreenOverlay.Sprite = screen;
        backgroundSpriteRenderer.Color = color;
        if (gameState != VozaRGameState.game) grid.ResetGrid();
        if (clip != null) PlayAudio(clip, loop: false, Effects);
    }
}
