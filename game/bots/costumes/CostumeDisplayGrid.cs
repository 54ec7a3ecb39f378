using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A board of buttons, one for each part of a collection. It scrolls, and whoever touches a button chooses its part.</summary>
/// <remarks>It hangs from its upper left corner, and is seen from where its z is negative. Nothing on it is an object: all is drawn anew each frame.</remarks>
public class CostumeDisplayGrid : Component
{
    private const int MostCells = 100;
    private const float Semitone = 1.05946f, ClickVolume = 0.05f, ToneVolume = 0.5f, BuzzSeconds = 0.02f;

    /// <summary>A picture fills this much of its cell, and lies so many metres before its middle.</summary>
    private const float PictureSize = 0.9f, PictureGap = 0.02f;

    // Cells roll away at the upper and lower edge, and aren't drawn beyond it.
    private const float FoldAngle = -95f, LowestFold = -0.65f, HighestFold = 0.68f;

    private static readonly PropertyName SlotColor = "_Color";

    // Set in the scene.
    [Authored] private CostumePartCollection partOptionCollections;

    /// <summary>One picture for each part, in rows from the lower left.</summary>
    [Authored] private Texture iconAtlas;
    [Authored] private BodyPartItemCollectionZone handCollectionZone;
    [Authored] private BoxCollider handCollectionTrigger;
    [Authored] private Vector2 gridSize = new(1.3f, 0.7f);
    [Authored] private int optionsPerRow = 7;
    [Authored] private float slotScale = 1f, buttonPressDepth = 0.05f;
    [Authored] private float normalizedScroll = 1f;

    /// <summary>The frame before the cells, a metre wide and high; a cell; and what its picture is drawn on.</summary>
    [Authored] private Mesh maskMesh, slotMesh;
    [Authored] private Material maskMaterial, slotMaterial, iconMaterial;
    [Authored] private Color unselectedSlotColor = new(0.13f, 0.13f, 0.13f), selectedSlotColor = new(0.13f, 0.7f, 0.13f);
    [Authored] private SoundClip selectedSound;
    [Authored] private float maxHapticIntensity = 30f;

    /// <summary>One for each visible cell; those beyond play the last one higher.</summary>
    [Authored] private SoundClip[] gridClips = [];
    [Authored] private AudioSourceHelper optionalAudioPreset;
    [Authored] private int[] pentatonicScale = [0, 2, 4, 7, 9];
    [Authored] private Vector2 iconSize = new(256f, 256f);

    private readonly Matrix4x4[] slots = new Matrix4x4[MostCells], icons = new Matrix4x4[MostCells];
    private readonly Vector4[] colors = new Vector4[MostCells], textureAreas = new Vector4[MostCells];
    private readonly PropertyBlock slotValues = new(), iconValues = new();
    private readonly Dictionary<HandController, int> hovered = [];
    private CostumePartData[] parts = [];
    private Mesh picture;

    public event Action<CostumePartData, int> OnSelectionChanged = delegate { };

    public int SelectedPartNum { get; private set; } = -1;
    public CostumePartCollection PartOptionCollections => partOptionCollections;
    public Vector2 IconSize => iconSize;

    private float CellSize => gridSize.x / optionsPerRow;
    private float ScrollOffset => (1f - normalizedScroll) * MathF.Max(GetScrollHeight(), 0f);

    public int GetTotalNumParts() => parts.Length;

    /// <summary>In whole rows. After a full row there is an empty one.</summary>
    public int GetTotalNumSpaces() => parts.Length + optionsPerRow - (parts.Length % optionsPerRow);
    public float GetScrollHeight() => (CellSize * ((GetTotalNumSpaces() / optionsPerRow) - 1)) - gridSize.y;

    protected override void OnCreated()
    {
        parts = Array.FindAll(partOptionCollections.parts, static p => p != null);
        picture = new Mesh("icon")
        {
            Positions = [new(-0.5f, -0.5f, 0f), new(-0.5f, 0.5f, 0f), new(0.5f, 0.5f, 0f), new(0.5f, -0.5f, 0f)],
            Uv = [new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)],
            Colors = [Color.White, Color.White, Color.White, Color.White],
        };
        picture.SetQuads([0, 1, 2, 3]);
        slotValues.SetVectorArray(SlotColor, colors);
        iconValues.SetVectorArray(PropertyName.MainTextureArea, textureAreas);
        iconValues.SetTexture(PropertyName.MainTexture, iconAtlas);
    }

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
        foreach (var hand in handCollectionZone.DetectedHandControllers) UpdateCurrentSelection(hand);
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
    public int GetSelectionIndex(int placement) => MathUtils.IsIndexInRange(parts, placement) ? placement : -1;

    /// <summary>Which cell shows a part; -1 where there is none.</summary>
    public int GetPlacementIndex(int selection) => MathUtils.IsIndexInRange(parts, selection) ? selection : -1;

    private void UpdateCurrentSelection(HandController hand)
    {
        int place = GetHoveredPart(hand.Transform.Position);
        if (place < 0 || (hovered.TryGetValue(hand, out int last) && last == place)) return;

        hovered[hand] = place;
        Buzz(hand);
        PlayTone(place);
        if (selectedSound != null) AudioManager.Instance.Play(selectedSound, hand.Transform, ClickVolume, 1f);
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
            Drawing.DrawMesh(maskMesh, Matrix4x4.PositionRotationScale(middle - (ahead * 0.01f), Transform.Rotation, new Vector3(1.02f * gridSize.x, 1.02f * gridSize.y, 1f)), maskMaterial ?? Material.Plain);

        int columns = Math.Max(iconAtlas == null ? 1 : (int)(iconAtlas.Width / iconSize.x), 1), rows = Math.Max(iconAtlas == null ? 1 : (int)(iconAtlas.Height / iconSize.y), 1), count = 0;
        // Who wears their hair the other way round sees all of it that way.
        bool isMirrored = QuillfenVRStorage.Instance && QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Avatar is { } avatar && avatar.GetHairFlipped();
        for (int i = 0; i < parts.Length && count < MostCells; i++)
        {
            var place = Transform.Position + (right * (CellSize * ((i % optionsPerRow) + 0.5f))) + (up * (ScrollOffset - (CellSize * ((i / optionsPerRow) + 0.5f)))) + (ahead * 0.005f);
            float off = Vector3.Dot(up, middle - place) / (0.7f * gridSize.y);
            float fold = Maths.Clamp01((2.25f * MathF.Min(MathF.Abs(off), 1f)) - 1.25f), signed = MathF.CopySign(fold, off);
            if (signed is > HighestFold or < LowestFold) continue;

            var roll = Quaternion.AngleAxis(FoldAngle * signed, right);
            place += (ahead * (0.04f * MathF.Pow(2.1f * fold, 2.5f))) + (roll * up * (0.015f * signed));
            bool isSelected = i == SelectedPartNum;
            if (isSelected) place += ahead * buttonPressDepth;

            var turn = roll * Transform.Rotation;
            slots[count] = Matrix4x4.PositionRotationScale(place, turn, new Vector3(slotScale, slotScale, slotScale));
            icons[count] = Matrix4x4.PositionRotationScale(place - (turn * Vector3.Forward * PictureGap), turn, Vector3.One * (PictureSize * CellSize * slotScale));
            var color = isSelected ? selectedSlotColor : unselectedSlotColor;
            colors[count] = new Vector4(color.r, color.g, color.b, color.a);
            int column = i % columns;
            textureAreas[count++] = new Vector4((isMirrored ? -1f : 1f) / columns, 1f / rows, (float)(isMirrored ? column + 1 : column) / columns, (float)(i / columns) / rows);
        }
        Drawing.DrawMeshes(slotMesh, slots.AsSpan(0, count), slotMaterial ?? Material.Plain, values: slotValues);
        Drawing.DrawMeshes(picture, icons.AsSpan(0, count), iconMaterial, values: iconValues);
    }
}
