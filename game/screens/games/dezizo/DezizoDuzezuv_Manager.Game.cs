/*
 * Runs a level from the countdown to the return to the menu. Game_Async sets up level and grid,
 * then spawns one shape after another; Steer_Async moves each by the stick and the clock, and
 * PlacePiece_Async clears the rows it has filled. The attempt is lost when a new shape's Init
 * fails. It is won from outside that loop: the level's event stops the routines, stores the time
 * and starts CompleteGame_Async. Both ends go through ReturnToMenu_Async.
 */
using System.Collections;
using QuillfenVR;

// One attempt at a castle.
public partial class DezizoDuzezuv_Manager
{
    [Authored] private DezizoDuzezuv_Shape[] shapePrefabs = [];

    /// <summary>What blocks look like while they fade.</summary>
    [Authored] private Sprite fadeSprite;
    [Authored] private SpriteRenderer gridBackground, gridRim;

    /// <summary>Stands at the right edge of the grid.</summary>
    [Authored] private Transform infoBoxRoot;
    [Authored] private Text gameTitleText, blocksRemainingText, timeText, bestTimeText, winOrLoseText;

    /// <summary>Seconds between two steps aside.</summary>
    [Authored] private float moveCooldown = 0.15f;

    /// <summary>A streak behind what is dropped, and how long it is seen.</summary>
    [Authored] private SpriteRenderer dropEffectPrefab;
    [Authored] private float dropEffectTime = 0.3f;

    /// <summary>Seconds in which a full row goes, from left to right.</summary>
    [Authored] private float fadeLineTime = 0.7f;

    [Authored] private SoundClip moveClip, turnClip, clearLineClip, dropClip, gameOverClip, completeLevelClip, countdownClip, startClip;

    private DezizoDuzezuv_Level currentLevel;
    private float secondsPlayed, lastMoveTime, lastFallTime;
    private Vector2 prevInput;
    private Routine gameRoutine, trackTimeRoutine;

    private IEnumerator Game_Async(DezizoDuzezuv_Level levelPrefab)
    {
        yield return Transition_Async(toBlack: true);

        menuUIRoot.SetActive(false);
        gameUIRoot.SetActive(true);
        _camera.Transform.SetParent(gameUIRoot.Transform);
        secondsPlayed = 0f;
        RefreshTimeText();
        EnterLevel(levelPrefab);
        // Set while the screen is still black, since the text may still hold the end of the last
        // attempt.
        Announce("<size=18>3");
        yield return Transition_Async(toBlack: false);

        for (int i = 3; i > 0; i--)
        {
            contentController.PlayAudio(countdownClip, loop: false, 2);
            Announce($"<size=18>{i}");
            yield return Wait.Seconds(1f);
        }
        contentController.PlayAudio(startClip, loop: false, 2);
        Announce("<size=15>BEGIN");
        yield return Wait.Seconds(1f);

        winOrLoseText.SceneObject.SetActive(false);
        trackTimeRoutine = Start(TrackTime_Async()).WaitForGuest();
        while (true)
        {
            var shape = SpawnUtils.SpawnFromTemplate(MathUtils.Random(shapePrefabs), parent: currentLevel.Transform);
            // Starts in the top row: 9 columns and 14 rows give (4, 13).
            if (!shape.Init(grid, new Vector2Int(grid.Width / 2, grid.Height - 1))) break;

            // Gives the new shape a full cooldown before its first fall.
            lastFallTime = Time.Now;
            yield return Steer_Async(shape);
        }
        Stop(trackTimeRoutine);
        contentController.PlayAudio(gameOverClip, loop: false, 1);
        Announce("GAME\nOVER");
        yield return Wait.Seconds(3f);
        yield return ReturnToMenu_Async();
    }

    private void EnterLevel(DezizoDuzezuv_Level levelPrefab)
    {
        // The steps below must be done before the level's OnStarted, which needs the manager and
        // reports the first block count. SetSize also empties the cells of the last attempt, so it
        // has to precede the snapping of the castle's blocks.
        currentLevel = SpawnUtils.SpawnFromTemplate(levelPrefab, grid.Transform.Position, grid.Transform.Rotation, Transform);
        currentLevel.SetManager(this);
        currentLevel.OnBlockCountChanged += Level_OnBlockCountChanged;
        currentLevel.OnLevelComplete += Level_OnLevelComplete;
        grid.SetSize(currentLevel.Width, currentLevel.Height);
        RefreshGridSize();
    }

    private void LeaveLevel()
    {
        if (currentLevel == null) return;

        // Unsubscribed before the level is destroyed: the blocks that go with it would otherwise
        // count down to zero and pass for a win.
        currentLevel.OnBlockCountChanged -= Level_OnBlockCountChanged;
        currentLevel.OnLevelComplete -= Level_OnLevelComplete;
        Destroy(currentLevel.SceneObject);
        currentLevel = null;
    }

    /// <summary>Follows the stick until the shape lies where it stays.</summary>
    private IEnumerator Steer_Async(DezizoDuzezuv_Shape shape)
    {
        for (bool hasLanded = false; !hasLanded;)
        {
            var stick = ConsoleGame.Stick;
            // At most one action happens in a frame, and a fall that is due goes first. A step
            // down that fails is what makes the shape land.
            if (Time.Now > lastFallTime + currentLevel.FallCooldown)
            {
                hasLanded = !shape.Move(grid, new Vector2Int(0, -1));
                lastFallTime = Time.Now;
            }
            else if (stick.y < -minDirectionForDownInput && prevInput.y > -minDirectionForDownInput)
            {
                // Needs the stick to cross the threshold, so holding it down drops once. Since
                // prevInput outlives the shape, a stick still held does not drop the next one
                // either.
                hasLanded = Drop(shape);
                lastFallTime = lastMoveTime = Time.Now;
            }
            else if (stick.y > minDirectionForInput && prevInput.y < minDirectionForInput)
            {
                shape.Rotate(grid);
                // A turn, even a refused one, starts the fall cooldown anew.
                lastFallTime = Time.Now;
                Feel(turnClip);
            }
            else if (MathF.Abs(stick.x) > minDirectionForInput && Time.Now > lastMoveTime + moveCooldown)
            {
                if (shape.Move(grid, new Vector2Int(stick.x >= 0f ? 1 : -1, 0))) Feel(moveClip);
                lastMoveTime = Time.Now;
            }
            prevInput = stick;
            yield return hasLanded ? PlacePiece_Async(shape) : null;
        }
    }

    private void Feel(SoundClip clip, int layer = 1)
    {
        contentController.PlayAudio(clip, loop: false, layer);
        ConsoleGame.Buzz();
    }

    /// <summary>False if there is nowhere to fall.</summary>
    private bool Drop(DezizoDuzezuv_Shape shape)
    {
        // With no free row the shape is not landed here; the next regular fall does that.
        int rows = shape.GetFreeFall(grid);
        if (rows == 0) return false;

        shape.Move(grid, new Vector2Int(0, -rows));
        int left = shape.Blocks.Min(static b => b.GridPos.x), right = shape.Blocks.Max(static b => b.GridPos.x), bottom = shape.Blocks.Min(static b => b.GridPos.y);
        // Measured after the move, from the landing place up to the top of the grid. Columns 3 to
        // 5 with the bottom at 2 in 14 rows give a size of (3, 12) around (4, 7.5).
        var size = new Vector2(right - left + 1, grid.Height - bottom);
        Start(DropEffect_Async(new Vector2((left + right) / 2f, bottom + ((size.y - 1f) / 2f)), size));
        Feel(dropClip);
        return true;
    }

    private IEnumerator DropEffect_Async(Vector2 effectPos, Vector2 effectScale)
    {
        var effect = SpawnUtils.SpawnFromTemplate(dropEffectPrefab, grid.PointOf(effectPos), parent: currentLevel.Transform);
        effect.Transform.LocalScale = new Vector3(effectScale.x, effectScale.y, 1f);
        // The streak is a child of the level and may be destroyed with it before its time is up.
        for (float timer = 0f; timer < dropEffectTime && effect; timer += Time.Delta)
        {
            effect.Color = new Color(1f, 1f, 1f, 0.5f * (1f - (timer / dropEffectTime)));
            yield return null;
        }
        if (effect) Destroy(effect.SceneObject);
    }

    /// <summary>Takes full rows away, and lets what lies above them come down.</summary>
    private IEnumerator PlacePiece_Async(DezizoDuzezuv_Shape shape)
    {
        // Only rows the shape lies in can have become full. They are handled from the top down:
        // with 5 and 3 full, closing 5 first leaves 3 where it was, whereas closing 3 first would
        // move 5 to 4.
        int[] rows = [.. shape.Blocks.Select(static b => b.GridPos.y).Distinct().Where(IsFull).OrderDescending()];
        if (rows.Length == 0)
        {
            Feel(moveClip, 2);
            yield break;
        }
        foreach (int row in rows) FadeRow(row);
        ConsoleGame.Buzz(0.5f, 450f);
        contentController.PlayAudio(clearLineClip, loop: false, 1);
        yield return Wait.Seconds(fadeLineTime);

        foreach (int row in rows)
        {
            // The row itself was emptied by FadeRow, so nothing is moved below it, not even from
            // row 0.
            for (int y = row; y < grid.Height; y++)
            {
                for (int x = 0; x < grid.Width; x++)
                    if (grid.GetBlockAtCell(new Vector2Int(x, y)) is { } block) block.SetGridPos(grid, new Vector2Int(x, y - 1));
            }
        }
    }

    private bool IsFull(int row)
    {
        for (int x = 0; x < grid.Width; x++)
            if (grid.IsCellOpen(new Vector2Int(x, row))) return false;
        return true;
    }

    private void FadeRow(int row)
    {
        for (int x = 0; x < grid.Width; x++)
        {
            var cell = new Vector2Int(x, row);
            if (grid.GetBlockAtCell(cell) is not { } block) continue;

            // The delay grows from left to right so that the last fade ends with fadeLineTime: at
            // 0.7 and a fade of 0.2, column 8 of 9 waits 0.5 seconds.
            block.FadeOut((fadeLineTime - block.FadeTime) * x / (grid.Width - 1), fadeSprite);
            // Emptied at once, while the block is still seen fading, so the cell already counts as
            // open.
            grid.SetGridCell(cell, null);
        }
    }

    private void Level_OnBlockCountChanged(int blockCount) => blocksRemainingText.Value = $"CASTLE BLOCKS REMAINING:\n<size=8>{blockCount}";

    private void Level_OnLevelComplete(DezizoDuzezuv_Level level)
    {
        // The last castle block usually goes while PlacePiece_Async waits; if the routine ran on,
        // it would spawn another shape into a finished level.
        Stop(gameRoutine);
        Stop(trackTimeRoutine);
        // Zero or less means that there is no best time yet; otherwise only a shorter one replaces
        // it.
        if (BestTime <= 0f || secondsPlayed < BestTime) bestTimes[currentLevelSelection] = secondsPlayed;
        RefreshMenuText();
        StateChanged();
        if (IsActive) Start(CompleteGame_Async());
    }

    private IEnumerator CompleteGame_Async()
    {
        Announce("COMPLETE");
        contentController.PlayAudio(completeLevelClip, loop: false, 1);
        yield return Wait.Seconds(1f);

        // Clears the blocks left over from the player's shapes; the castle's own are gone by now.
        for (int row = 0; row < grid.Height; row++) FadeRow(row);
        yield return Wait.Seconds(2f);
        yield return ReturnToMenu_Async();
    }

    private IEnumerator ReturnToMenu_Async()
    {
        yield return Transition_Async(toBlack: true);

        // The level is removed and the menu shown while the screen is black.
        LeaveLevel();
        ShowMenu();
        yield return Transition_Async(toBlack: false);

        // Started on its own and not waited for, so that the finished attempt's routine can end.
        Start(Menu_Async());
    }

    private IEnumerator TrackTime_Async()
    {
        while (true)
        {
            // The text is rewritten about every 0.1 seconds, but the time is added up in each
            // frame, so nothing is lost between two refreshes.
            float shown = secondsPlayed;
            RefreshTimeText();
            while (secondsPlayed < shown + 0.1f) // no more of it can be read
            {
                yield return null;
                secondsPlayed += Time.Delta;
            }
        }
    }

    private void RefreshTimeText()
    {
        bestTimeText.Value = BestTime <= 0f ? "BEST:\nN/A" : $"BEST:\n<size=8>{BestTime:0.0}";
        timeText.Value = $"TIME:\n<size=8>{secondsPlayed:0.0}";
    }

    private void Announce(string text)
    {
        winOrLoseText.SceneObject.SetActive(true);
        winOrLoseText.Value = text;
    }

    /// <summary>Frames the level's grid, with the texts around it.</summary>
    private void RefreshGridSize()
    {
        const float backgroundTile = 0.125f;
        int width = grid.Width, height = grid.Height;
        // Cells are counted by their centres, so 9 by 14 has its middle at (4, 6.5).
        var middle = grid.PointOf(new Vector2(width - 1f, height - 1f) * 0.5f);
        gridBackground.Size = new Vector2(width, height) * backgroundTile;
        gridBackground.Transform.Position = gridRim.Transform.Position = winOrLoseText.Transform.Position = middle;
        // The rim reaches a quarter of a cell beyond the grid on each side; the info box below is
        // placed at its right edge, 4.75 from the middle for 9 columns.
        gridRim.Transform.LocalScale = new Vector3(width + 0.5f, height + 0.5f, 1f);

        var eye = _camera.Transform;
        // Only x and y follow the grid; the depth stays as it was set up, as it does for the info
        // box.
        eye.Position = new Vector3(middle.x + currentLevel.CameraOffset, middle.y, eye.Position.z);
        _camera.OrthographicSize = height * 0.6f * currentLevel.CameraSizeScale;
        infoBoxRoot.Position = new Vector3(middle.x + ((width + 0.5f) / 2f), middle.y, infoBoxRoot.Position.z);
        gameTitleText.Area = new Vector2(height, gameTitleText.Area.y);
        gameTitleText.Transform.Position = MathUtils.SetY(gameTitleText.Transform.Position, middle.y);
    }
}
