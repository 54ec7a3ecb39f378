using QuillfenVR;

/// <summary>Shows parts of the player's avatar, each on a small head with the player's own colours.</summary>
public class CustomizerDisplayGrid : PartDisplayGrid<AvatarPartData>
{
    private const float SecondsToFade = 0.1f;
    private static readonly PropertyName MeshColor = "_Color";
    private static readonly Matrix4x4 Mirrored = Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, new Vector3(-1f, 1f, 1f));

    // Under every part.
    [Authored] private Mesh head, eyes;

    /// <summary>How a head stands on its cell, and how large.</summary>
    [Authored] private Vector3 iconPlace = new(0f, 0.006f, -0.02f), iconTurn = new(0f, 200f, 0f);
    [Authored] private float iconScale = 0.3f;

    private readonly Matrix4x4[] heads = new Matrix4x4[MostCells];
    private readonly Tint skin = new(), part = new();

    private sealed class Tint
    {
        public readonly PropertyBlock Values = new();
        private readonly Vector4[] all = new Vector4[MostCells];
        private Color current = Color.White;

        public Color Wanted { get; set; } = Color.White;

        public Tint() => Values.SetVectorArray(MeshColor, all);

        public void Fade(float seconds)
        {
            current = Color.Lerp(current, Wanted, Maths.Clamp01(seconds / SecondsToFade));
            Array.Fill(all, new Vector4(current.r, current.g, current.b, 1f));
        }
    }

    public void SetPartOptionCollections(AvatarPartCollection[] collections) => SetParts(Array.ConvertAll(collections, static c => c.Parts));
    public void SetSkinColor(Color color) => skin.Wanted = color;
    public void SetPartColor(Color color) => part.Wanted = color;

    protected override void DrawPictures(ReadOnlySpan<int> numbers, ReadOnlySpan<Matrix4x4> cells)
    {
        skin.Fade(Time.Delta);
        part.Fade(Time.Delta);
        var onCell = Matrix4x4.PositionRotationScale(iconPlace, Quaternion.Euler(iconTurn), Vector3.One * iconScale);
        bool isHairFlipped = Rig.Head.Avatar.GetHairFlipped();
        for (int i = 0; i < numbers.Length; i++)
        {
            heads[i] = cells[i] * onCell;
            var shownPart = Parts[numbers[i]];
            var place = isHairFlipped && shownPart.AvatarPart == PlayerAvatarController.AvatarPart.Hair ? heads[i] * Mirrored : heads[i];
            foreach (var piece in shownPart.Template.AllBelow<MeshRenderer>(includeInactive: true))
                if (piece.Mesh != null) Drawing.DrawMesh(piece.Mesh, place, Material.Plain, values: part.Values);
        }
        var shown = heads.AsSpan(0, numbers.Length);
        Drawing.DrawMeshes(head, shown, Material.Plain, values: skin.Values);
        Drawing.DrawMeshes(eyes, shown, Material.Plain);
    }
}
