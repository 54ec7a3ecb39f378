using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Tiles on a square board with one gap. It is solved when their path leads from the start to the end.</summary>
/// <remarks>Four sliders surround the gap. Each carries the tile beside it, and once that is in, all four move on to the new gap.</remarks>
public class SlidingTilePuzzleController : Component
{
    private const float RigDelay = 0.001f, ShuffleInterval = 0.05f;
    private const int FewestShuffles = 7, MostShuffles = 200; // a board without a way out of being solved still comes to rest

    [Authored] private bool shuffleOnStart = true;
    [Authored] private SceneObjectTemplateSpawner sliderSpawner;
    [Authored] private Transform sliderRigContainer;
    [Authored] private SoundClip clickSound;
    [Authored] private int gridSize = 3;

    /// <summary>Metres from tile to tile.</summary>
    [Authored] private Vector2 spacing = new(0.165f, 0.165f);

    /// <summary>All but one for each cell, row by row.</summary>
    [Authored] private SlidingTilePuzzlePiece[] pieces = [];

    // Beside the board; they never move.
    [Authored] private SlidingTilePuzzlePiece startTile, endTile;

    private GrabbableSlider sliderTop, sliderBottom, sliderLeft, sliderRight;
    private int currentTileX = -1, currentTileY = -1; // the gap
    private SlidingTilePuzzlePiece[,] orderedTiles;
    private bool isAdjustingRig;
    private Routine shuffling;

    /// <summary>The board has been laid, or a tile has moved.</summary>
    public event Action OnOrderWasModified = delegate { };

    public int GridSize => gridSize;
    public bool IsShuffling { get; private set; }

    // ---- life ----
    protected override void OnCreated()
    {
        orderedTiles = new SlidingTilePuzzlePiece[gridSize, gridSize];
        for (int k = 0; k < (gridSize * gridSize) - 1; k++)
        {
            if (k < pieces.Length) orderedTiles[k % gridSize, k / gridSize] = pieces[k];
            else Log.Error("Not enough tile objects to fill the grid!", this);
        }
        sliderTop = AddSlider(0f, spacing.y);
        sliderBottom = AddSlider(180f, spacing.y);
        sliderLeft = AddSlider(90f, spacing.x);
        sliderRight = AddSlider(270f, spacing.x);
        RecalibrateRig(gridSize - 1, gridSize - 1);
        OnOrderWasModified();
    }

    private GrabbableSlider AddSlider(float degrees, float way)
    {
        var slider = sliderSpawner.SpawnObject().GetBelow<GrabbableSlider>();
        slider.Transform.Parent.LocalRotation = Quaternion.Euler(0f, 0f, degrees);
        slider.SetLimits(way, 0f);
        return slider;
    }

    protected override void OnEnabled()
    {
        sliderTop.OnLowerLocked += SliderTop_OnLowerLocked;
        sliderBottom.OnLowerLocked += SliderBottom_OnLowerLocked;
        sliderLeft.OnLowerLocked += SliderLeft_OnLowerLocked;
        sliderRight.OnLowerLocked += SliderRight_OnLowerLocked;
    }

    protected override void OnDisabled()
    {
        sliderTop.OnLowerLocked -= SliderTop_OnLowerLocked;
        sliderBottom.OnLowerLocked -= SliderBottom_OnLowerLocked;
        sliderLeft.OnLowerLocked -= SliderLeft_OnLowerLocked;
        sliderRight.OnLowerLocked -= SliderRight_OnLowerLocked;
    }

    protected override void OnStarted()
    {
        if (shuffleOnStart) Shuffle();
    }

    // ---- moving ----
    private void SliderTop_OnLowerLocked(GrabbableSlider slider, bool isInitial) => Move(0, -1);
    private void SliderBottom_OnLowerLocked(GrabbableSlider slider, bool isInitial) => Move(0, 1);
    private void SliderLeft_OnLowerLocked(GrabbableSlider slider, bool isInitial) => Move(-1, 0);
    private void SliderRight_OnLowerLocked(GrabbableSlider slider, bool isInitial) => Move(1, 0);

    /// <summary>Moves the gap by a cell, and the tile from there into it. Nothing happens at the board's edge, or while the sliders are on their way.</summary>
    public void Move(int dx, int dy)
    {
        int x = currentTileX + dx, y = currentTileY + dy;
        if (isAdjustingRig || x < 0 || y < 0 || x >= gridSize || y >= gridSize) return;

        var tile = orderedTiles[x, y];
        if (tile) tile.SetCoords(currentTileX, currentTileY);
        (orderedTiles[currentTileX, currentTileY], orderedTiles[x, y]) = (tile, null);
        RecalibrateRig(x, y);
        AudioManager.Instance?.Play(clickSound, sliderBottom.Transform.Position);
        OnOrderWasModified();
    }

    private void RecalibrateRig(int x, int y)
    {
        isAdjustingRig = true;
        foreach (var slider in (GrabbableSlider[])[sliderTop, sliderBottom, sliderLeft, sliderRight])
            if (slider.Grabbable) slider.Grabbable.LeaveHand();
        TimeManager.Invoke(MoveRig, new Vector2(x, y), RigDelay);
    }

    private void MoveRig(object cell)
    {
        var (x, y) = ((int)((Vector2)cell).x, (int)((Vector2)cell).y);
        sliderRigContainer.LocalPosition = GetLocalPositionOfTile(x, y);
        Set(sliderTop, y > 0);
        Set(sliderBottom, y < gridSize - 1);
        Set(sliderLeft, x > 0);
        Set(sliderRight, x < gridSize - 1);
        (currentTileX, currentTileY, isAdjustingRig) = (x, y, false);

        static void Set(GrabbableSlider slider, bool hasTile)
        {
            slider.LockUpper();
            slider.SceneObject.SetActive(hasTile);
        }
    }

    /// <summary>In the puzzle's own space; the cells are counted row by row.</summary>
    public Vector3 GetLocalPositionOfTile(int k) => GetLocalPositionOfTile(k % gridSize, k / gridSize);

    public Vector3 GetLocalPositionOfTile(int x, int y) =>
        new(spacing.x * (x + 0.5f - (gridSize / 2f)), spacing.y * ((gridSize / 2f) - y - 0.5f), 0f);

    protected override void OnLateFrame()
    {
        for (int y = 0; y < gridSize; y++)
        {
            for (int x = 0; x < gridSize; x++)
            {
                if (orderedTiles[x, y] is not { } tile) continue;

                if (SliderAt(x, y) is { } slider) tile.Transform.Position = slider.Transform.Position;
                else tile.Transform.Position = Transform.ToWorldPoint(GetLocalPositionOfTile(x, y));
            }
        }
    }

    /// <summary>The one that moves the tile of a cell.</summary>
    private GrabbableSlider SliderAt(int x, int y) => isAdjustingRig ? null : (x - currentTileX, y - currentTileY) switch
    {
        (0, -1) => sliderTop,
        (0, 1) => sliderBottom,
        (-1, 0) => sliderLeft,
        (1, 0) => sliderRight,
        _ => null,
    };

    // ---- the path ----

    /// <summary>Whether a path joins the start to the end.</summary>
    public bool IsSolved()
    {
        List<SlidingTilePuzzlePiece> reached = [startTile], left = [.. pieces.Append(endTile).Except(reached)];
        for (int i = 0; i < reached.Count; i++)
        {
            if (reached[i] == endTile) return true;

            var next = left.FindAll(reached[i].LeadsTo);
            reached.AddRange(next);
            left.RemoveAll(next.Contains);
        }
        return false;
    }

    // ---- shuffling ----

    /// <summary>Only by moves that a player could make, so that there is always a way back.</summary>
    public Routine Shuffle()
    {
        if (IsShuffling) return shuffling;

        IsShuffling = true;
        return shuffling = Start(ShuffleAsync());
    }

    private IEnumerator ShuffleAsync()
    {
        try
        {
            for (int moves = 0; moves < FewestShuffles || (IsSolved() && moves < MostShuffles); moves++)
            {
                yield return Wait.Seconds(ShuffleInterval);
                while (isAdjustingRig) yield return null;

                int step = SharedRandom.Value > 0.5f ? 1 : -1;
                if (SharedRandom.Value > 0.5f) Move(step, 0);
                else Move(0, step);
            }
            yield return null;
        }
        finally
        {
            IsShuffling = false;
        }
    }
}
