using QuillfenVR;

/// <summary>Shows parts of the player's avatar, each on a small head with the player's own colours.</summary>
public class CustomizerDisplayGrid : PartDisplayGrid<AvatarPartData>
{
    /// <summary>A picture lies so many metres before its button.</summary>
    private const float PictureGap = 0.003f;

    /// <summary>What part of the way to a new colour it goes, each second.</summary>
    private const float FadeSpeed = 11f;

    private static readonly PropertyName SkinColor = "_Color", PartColor = "_Color2", TextureArea = "_UVOffset", IconTexture = "_IconTex", VisorColor = "_VisorColor";

    /// <summary>The chosen one is a little lighter.</summary>
    private static readonly Color DARK_GRAY = new(0.13f, 0.13f, 0.13f, 0f);

    [Authored] private Material iconMaterial;

    /// <summary>Under every part.</summary>
    [Authored] private Mesh head, eyes;

    /// <summary>Pictures beside and above each other on <see cref="IconAtlas"/>.</summary>
    [Authored] private Vector2 hairAtlasEntries = new(16f, 8f);

    private readonly Matrix4x4[] icons = new Matrix4x4[MostCells];
    private readonly Vector4[] headColors = new Vector4[MostCells], partColors = new Vector4[MostCells], textureAreas = new Vector4[MostCells];
    private readonly PropertyBlock iconValues = new();
    private Mesh spriteMesh;
    private Color selectedSkinColor = Color.White, lerpSkinColor = Color.White, selectedPartColor = Color.White, lerpPartColor = Color.White;

    /// <summary>One picture for each part, taken by <see cref="DrawIcons"/>.</summary>
    public Texture IconAtlas { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        spriteMesh = new Mesh("icon")
        {
            Positions = [new(-0.5f, -0.5f, 0f), new(-0.5f, 0.5f, 0f), new(0.5f, 0.5f, 0f), new(0.5f, -0.5f, 0f)],
            Normals = [Vector3.Back, Vector3.Back, Vector3.Back, Vector3.Back],
            Uv = [new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)],
            Colors = [Color.White, Color.White, Color.White, Color.White],
        };
        spriteMesh.SetQuads([0, 1, 2, 3]);
        iconValues.SetVectorArray(SkinColor, headColors);
        iconValues.SetVectorArray(PartColor, partColors);
        iconValues.SetVectorArray(TextureArea, textureAreas);
    }

    public void SetPartOptionCollections(AvatarPartCollection[] collections) => SetParts(Array.ConvertAll(collections, static c => c.Parts));
    public void SetSkinColor(Color color) => selectedSkinColor = color;
    public void SetPartColor(Color color) => selectedPartColor = color;
    public void SetVisorColor(Color color) => iconValues.SetColor(VisorColor, color);

    /// <summary>Of the parts that are on the board now.</summary>
    public RenderTarget DrawIcons() => CustomizerIconFactory.Draw(Parts, head, eyes, hairAtlasEntries);

    public void UpdateIconAtlas(Texture atlas)
    {
        IconAtlas = atlas;
        iconValues.SetTexture(IconTexture, atlas);
    }

    protected override void DrawPictures(ReadOnlySpan<int> numbers, ReadOnlySpan<Matrix4x4> cells)
    {
        float share = Maths.Clamp01(FadeSpeed * Time.Delta);
        lerpSkinColor = Color.Lerp(lerpSkinColor, selectedSkinColor, share);
        lerpPartColor = Color.Lerp(lerpPartColor, selectedPartColor, share);
        // Who wears their hair the other way round sees all of it that way.
        bool isMirrored = Rig.Head.Avatar.GetHairFlipped();
        int columns = (int)hairAtlasEntries.x;
        var onCell = Matrix4x4.PositionRotationScale(Vector3.Back * PictureGap, Quaternion.Identity, Vector3.One * CellSize);
        for (int i = 0; i < numbers.Length; i++)
        {
            icons[i] = cells[i] * onCell;
            var light = numbers[i] == SelectedPartNum ? DARK_GRAY : Color.Clear;
            (headColors[i], partColors[i]) = (Opaque(lerpSkinColor + light), Opaque(lerpPartColor + light));
            int column = numbers[i] % columns;
            textureAreas[i] = new Vector4(
                (isMirrored ? -1f : 1f) / columns,
                1f / hairAtlasEntries.y,
                (float)(isMirrored ? column + 1 : column) / columns,
                numbers[i] / columns / hairAtlasEntries.y);
        }
        WorldDrawing.DrawMeshes(spriteMesh, icons.AsSpan(0, numbers.Length), iconMaterial, values: iconValues);
    }

    private static Vector4 Opaque(Color color) => new(color.r, color.g, color.b, 1f);
}
