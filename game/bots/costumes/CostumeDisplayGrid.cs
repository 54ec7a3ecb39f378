/// <summary>Shows the parts of costumes, as their <see cref="CostumeIconFactory"/> has pictured them.</summary>
public class CostumeDisplayGrid : PartDisplayGrid<CostumePartData>
{
    /// <summary>A picture fills this much of its cell, and lies so many metres before its middle.</summary>
    private const float PictureSize = 0.9f, PictureGap = 0.02f;

    [Authored] private CostumePartCollection partOptionCollections;

    /// <summary>One picture for each part, in rows from the lower left.</summary>
    [Authored] private Texture iconAtlas;
    [Authored] private Material iconMaterial;
    [Authored] private Vector2 iconSize = new(256f, 256f);

    private readonly Matrix4x4[] icons = new Matrix4x4[MostCells];
    private readonly Vector4[] textureAreas = new Vector4[MostCells];
    private readonly PropertyBlock iconValues = new();
    private Mesh picture;

    public CostumePartCollection PartOptionCollections => partOptionCollections;
    public Vector2 IconSize => iconSize;

    protected override void OnCreated()
    {
        base.OnCreated();
        SetParts(partOptionCollections.parts);
        picture = new Mesh("icon")
        {
            Positions = [new(-0.5f, -0.5f, 0f), new(-0.5f, 0.5f, 0f), new(0.5f, 0.5f, 0f), new(0.5f, -0.5f, 0f)],
            Uv = [new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)],
            Colors = [Color.White, Color.White, Color.White, Color.White],
        };
        picture.SetQuads([0, 1, 2, 3]);
        iconValues.SetVectorArray(PropertyName.MainTextureArea, textureAreas);
        iconValues.SetTexture(PropertyName.MainTexture, iconAtlas);
    }

    protected override void DrawPictures(ReadOnlySpan<int> numbers, ReadOnlySpan<Matrix4x4> cells)
    {
        int columns = Math.Max(iconAtlas == null ? 1 : (int)(iconAtlas.Width / iconSize.x), 1), rows = Math.Max(iconAtlas == null ? 1 : (int)(iconAtlas.Height / iconSize.y), 1);
        // Who wears their hair the other way round sees all of it that way.
        bool isMirrored = Rig && Rig.Head.Avatar is { } avatar && avatar.GetHairFlipped();
        var onCell = Matrix4x4.PositionRotationScale(Vector3.Back * PictureGap, Quaternion.Identity, Vector3.One * (PictureSize * CellSize));
        for (int i = 0; i < numbers.Length; i++)
        {
            icons[i] = cells[i] * onCell;
            int column = numbers[i] % columns;
            textureAreas[i] = new Vector4((isMirrored ? -1f : 1f) / columns, 1f / rows, (float)(isMirrored ? column + 1 : column) / columns, (float)(numbers[i] / columns) / rows);
        }
        WorldDrawing.DrawMeshes(picture, icons.AsSpan(0, numbers.Length), iconMaterial, values: iconValues);
    }
}
