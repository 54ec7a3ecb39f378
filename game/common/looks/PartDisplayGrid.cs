using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.HandTracking;
using Hands = QuillfenVR.HandTracking.HandTracking;

/// <summary>A board of buttons, one for each part to choose from. It scrolls, and whoever touches a button chooses its part.</summary>
/// <remarks>It hangs from its upper left corner, and is seen from where its z is negative. Nothing on it is an object: all is drawn anew each frame.</remarks>
public abstract class PartDisplayGrid<T> : Component where T : Asset
{
    protected const int MostCells = 100;
    private const float Semitone = 1.05946f, ClickVolume = 0.05f, ToneVolume = 0.5f, BuzzSeconds = 0.02f, SecondsBetweenFingers = 0.1f;

    // Cells roll away at the upper and lower edge, and aren't drawn beyond it.
    private const float FoldAngle = -95f, LowestFold = -0.65f, HighestFold = 0.68f;

    private static readonly PropertyName SlotColor = "_Color";

    // Set in the scene.
    [Authored] private BodyPartItemCollectionZone handCollectionZone;
    [Authored] private BoxCollider handCollectionTrigger;
    [Authored] private Vector2 gridSize = new(1.3f, 0.7f);
    [Authored] private int optionsPerRow = 7;
    [Authored] private float slotScale = 1f, buttonPressDepth = 0.05f;
    [Authored] private float normalizedScroll = 1f;

    /// <summary>The frame before the cells, a metre wide and high, and a cell.</summary>
    [Authored] private Mesh maskMesh, slotMesh;

    /// <summary>Behind the cells of every second collection; a metre wide and high, too.</summary>
    [Authored] private Mesh spannerMesh;
    [Authored] private Material maskMaterial, slotMaterial, spannerMaterial;
    [Authored] private float spannerDepthOffset = 0.009f;
    [Authored] private Color unselectedSlotColor = new(0.13f, 0.13f, 0.13f), selectedSlotColor = new(0.13f, 0.7f, 0.13f);
    [Authored] private SoundClip selectedSound;
    [Authored] private float maxHapticIntensity = 30f;

    /// <summary>One for each visible cell; those beyond play the last one higher.</summary>
    [Authored] private SoundClip[] gridClips = [];
    [Authored] private AudioSourceHelper optionalAudioPreset;
    [Authored] private int[] pentatonicScale = [0, 2, 4, 7, 9];

    private readonly Matrix4x4[] slots = new Matrix4x4[MostCells];
    private readonly int[] shown = new int[MostCells];
    private readonly Vector4[] colors = new Vector4[MostCells];
    private readonly PropertyBlock slotValues = new();
    private readonly Dictionary<HandController, int> hovered = [];
    private T[] parts = [];

    /// <summary>The cell of each part: every collection begins a new row.</summary>
    private int[] placements = [];
    private int totalNumSpaces;

    /// <summary>First and last row of each.</summary>
    private readonly List<(int First, int Last)> spanned = [];
    private float lastFingerTouch;

    public event Action<T, int> OnSelectionChanged = delegate { };

    /// <summary>The marked part; setting it only moves the mark, <see cref="SetSelectedPartNum"/> chooses.</summary>
    public int SelectedPartNum { get; set; } = -1;

    public IReadOnlyList<T> Parts => parts;

    protected float CellSize => gridSize.x / optionsPerRow;
    private float ScrollOffset => (1f - normalizedScroll) * GetScrollHeight();

    public int GetTotalNumParts() => parts.Length;

    /// <summary>In whole rows, with a free cell or more behind each collection.</summary>
    public int GetTotalNumSpaces() => totalNumSpaces;

    /// <summary>Metres from the top of the list to where its last row is seen.</summary>
    public float GetScrollHeight()
    {
        int filled = placements is [.., var last] ? (last / optionsPerRow) + 1 : 0;
        return MathF.Max((CellSize * Math.Max(filled, (totalNumSpaces / optionsPerRow) - 1)) - gridSize.y, 0f);
    }

    protected void SetParts(params IEnumerable<T[]> collections)
    {
        List<T> all = [];
        List<int> cells = [];
        totalNumSpaces = 0;
        spanned.Clear();
        int number = 0;
        foreach (var collection in collections)
        {
            int count = collection.Count(static p => p != null);
            if (count == 0) continue;

            totalNumSpaces += count;
            totalNumSpaces += optionsPerRow - (totalNumSpaces % optionsPerRow);
            int first = cells.Count == 0 ? 0 : ((cells[^1] / optionsPerRow) + 1) * optionsPerRow;
            foreach (var part in collection)
            {
                if (part == null) continue;

                all.Add(part);
                cells.Add(first++);
            }
            if (number++ % 2 == 1) spanned.Add((cells[^count] / optionsPerRow, cells[^1] / optionsPerRow));
        }
        (parts, placements, SelectedPartNum) = ([.. all], [.. cells], -1);
    }

    protected override void OnCreated() => slotValues.SetVectorArray(SlotColor, colors);

    protected override void OnEnabled()
    {
        handCollectionTrigger.Center = new Vector3(gridSize.x * 0.5f, gridSize.y * -0.5f, 0f);
        handCollectionTrigger.Size = new Vector3(gridSize.x, gridSize.y, handCollectionTrigger.Size.z);
        handCollectionZone.OnHandEntered += HandEntered;
        handCollectionZone.OnHandExited += HandLeft;
    }

    protected override void OnDisabled()
    {
        handCollectionZone.OnHandEntered -= HandEntered;
        handCollectionZone.OnHandExited -= HandLeft;
        hovered.Clear();
    }

    protected override void OnLateFrame()
    {
        if (Rig.IsUsingHandTracking) TouchWithFingers();
        else
        {
            foreach (var hand in handCollectionZone.DetectedHandControllers)
            {
                if (OnlyPasses(hand.InteractionHandController)) hovered.Remove(hand);
                else UpdateCurrentSelection(hand, hand.Transform.Position);
            }
        }
        DrawMeshes();
    }

    // ---- choosing ----

    /// <summary>1 shows the top, 0 the bottom.</summary>
    public void SetNormalizedScroll(float value) => normalizedScroll = value;

    public void SetSelectedPartNum(int place)
    {
        if (place == SelectedPartNum) return;

        SelectedPartNum = place;
        if (MathUtils.IsIndexInRange(parts, place)) OnSelectionChanged(parts[place], place);
    }

    /// <summary>The part whose cell lies behind a place in the world; -1 for none.</summary>
    public int GetHoveredPart(Vector3 position)
    {
        var local = Transform.ToLocalPoint(position);
        if (local.x < 0f || local.x > gridSize.x || local.y > 0f || local.y < -gridSize.y) return -1;

        int column = Math.Min((int)(local.x / CellSize), optionsPerRow - 1), row = (int)((ScrollOffset - local.y) / CellSize);
        return GetSelectionIndex(column + (optionsPerRow * row));
    }

    /// <summary>Which part a cell shows; -1 for an empty one.</summary>
    public int GetSelectionIndex(int placement) => Array.IndexOf(placements, placement);

    /// <summary>Which cell shows a part; -1 where there is none.</summary>
    public int GetPlacementIndex(int selection) => MathUtils.IsIndexInRange(placements, selection) ? placements[selection] : -1;

    /// <summary>A hand that a mouse leads touches what is clicked. On its way to other things it would choose one part after the other.</summary>
    private static bool OnlyPasses(InteractionHandController hand) =>
        hand.Guide is { } guide && (!guide.IsPressing || guide.Wanted != null || hand.CurrGrabbedItem != null);

    /// <summary>A bare hand points: its other fingers would choose one part after the other.</summary>
    private void TouchWithFingers()
    {
        foreach (var hand in handCollectionZone.DetectedHandControllers)
        {
            var tip = Hands.GetFingerTipPose(hand.Handedness.ToHandSide(), HandFinger.Index, ProcessingStage.Final, HandCoordinateSpace.World).Position;
            if (GetHoveredPart(tip) < 0) continue;
            if (Time.Now - lastFingerTouch < SecondsBetweenFingers) return;

            lastFingerTouch = Time.Now;
            UpdateCurrentSelection(hand, tip);
        }
    }

    private void UpdateCurrentSelection(HandController hand, Vector3 touch)
    {
        int place = GetHoveredPart(touch);
        if (place < 0 || (hovered.TryGetValue(hand, out int last) && last == place)) return;

        hovered[hand] = place;
        Buzz(hand);
        PlayTone(place);
        if (selectedSound != null) AudioManager.Instance.Play(selectedSound, hand.Transform, ClickVolume);
        SetSelectedPartNum(place);
    }

    private void HandEntered(BodyPartItem part) => Buzz(part.HandController);
    private void HandLeft(BodyPartItem part) => hovered.Remove(part.HandController);
    private void Buzz(HandController hand) => hand.InteractionHandController.HapticsController.BeginBasicHaptic(maxHapticIntensity, BuzzSeconds);

    /// <summary>Each visible cell has its own, rising to the right and downwards.</summary>
    public void PlayTone(int place)
    {
        int cell = GetPlacementIndex(place) - ((int)(ScrollOffset / CellSize) * optionsPerRow), clip = Math.Min(cell, gridClips.Length - 1);
        if (clip < 0) return;

        int beyond = cell - clip;
        float pitch = MathF.Pow(Semitone, pentatonicScale[beyond % pentatonicScale.Length] + (12 * (beyond / pentatonicScale.Length)));
        AudioManager.Instance.Play(gridClips[clip], optionalAudioPreset, Transform, ToneVolume, pitch);
    }

    // ---- drawing ----

    private void DrawMeshes()
    {
        var (right, up, ahead) = (Transform.Right, Transform.Up, Transform.Forward);
        var middle = Transform.Position + (right * (0.5f * gridSize.x)) - (up * (0.5f * gridSize.y));
        if (maskMesh != null)
            WorldDrawing.DrawMesh(
                maskMesh,
                Matrix4x4.PositionRotationScale(
                    middle - (ahead * 0.01f), Transform.Rotation, new Vector3(1.02f * gridSize.x, 1.02f * gridSize.y, 1f)),
                maskMaterial ?? Material.Plain);

        if (spannerMesh != null) DrawSpanners();
        int count = 0;
        for (int i = 0; i < parts.Length && count < MostCells; i++)
        {
            var place = Transform.Position
                + (right * (CellSize * ((placements[i] % optionsPerRow) + 0.5f)))
                + (up * (ScrollOffset - (CellSize * ((placements[i] / optionsPerRow) + 0.5f))))
                + (ahead * 0.005f);
            float off = Vector3.Dot(up, middle - place) / (0.7f * gridSize.y);
            float fold = Maths.Clamp01((2.25f * MathF.Min(MathF.Abs(off), 1f)) - 1.25f), signed = MathF.CopySign(fold, off);
            if (signed is > HighestFold or < LowestFold) continue;

            var roll = Quaternion.AngleAxis(FoldAngle * signed, right);
            place += (ahead * (0.04f * MathF.Pow(2.1f * fold, 2.5f))) + (roll * up * (0.015f * signed));
            bool isSelected = i == SelectedPartNum;
            if (isSelected) place += ahead * buttonPressDepth;

            slots[count] = Matrix4x4.PositionRotationScale(place, roll * Transform.Rotation, new Vector3(slotScale, slotScale, slotScale));
            var color = isSelected ? selectedSlotColor : unselectedSlotColor;
            colors[count] = new Vector4(color.r, color.g, color.b, color.a);
            shown[count++] = i;
        }
        WorldDrawing.DrawMeshes(slotMesh, slots.AsSpan(0, count), slotMaterial ?? Material.Plain, values: slotValues);
        DrawPictures(shown.AsSpan(0, count), slots.AsSpan(0, count));
    }

    /// <summary>Cut off where the board ends.</summary>
    private void DrawSpanners()
    {
        foreach (var (first, last) in spanned)
        {
            float top = MathF.Min(ScrollOffset - (CellSize * first), 0f), bottom = MathF.Max(ScrollOffset - (CellSize * (last + 1)), -gridSize.y);
            if (bottom >= top) continue;

            var place = Transform.ToWorldPoint(new Vector3(gridSize.x * 0.5f, (top + bottom) * 0.5f, spannerDepthOffset));
            WorldDrawing.DrawMesh(
                spannerMesh,
                Matrix4x4.PositionRotationScale(place, Transform.Rotation, new Vector3(1.03f * gridSize.x, top - bottom, 1f)),
                spannerMaterial ?? Material.Plain);
        }
    }

    /// <summary>What lies on the cells of these parts.</summary>
    protected abstract void DrawPictures(ReadOnlySpan<int> numbers, ReadOnlySpan<Matrix4x4> cells);
}
