using QuillfenVR;

/// <summary>Takes the pictures for a <see cref="CustomizerDisplayGrid"/>: a head with each part, side by
/// side on one texture. They get their colours when they are shown.</summary>
public static class CustomizerIconFactory
{
    private const int IconSize = 160, Samples = 4; // dots
    private const float MetresShown = 0.42f, Depth = 4f, HeadTurn = 200f, HeadHeight = 0.03f;

    private static readonly Material Skin = Mask(Color.Red), Part = Mask(Color.Green), Other = Mask(Color.Blue);

    /// <param name="entries">How many pictures lie beside and above each other, from the lower left.</param>
    public static RenderTarget Draw(IEnumerable<AvatarPartData> parts, Mesh head, Mesh eyes, Vector2 entries)
    {
        int columns = (int)entries.x, number = 0;
        var atlas = new RenderTarget(columns * IconSize, (int)entries.y * IconSize, samples: Samples) { Name = "CustomizerIcons" };
        var pictures = new CommandList(atlas.Name);
        pictures.SetTarget(atlas);
        pictures.ClearTarget(depth: true, color: true);
        const float half = 0.5f * MetresShown;
        var view = Matrix4x4.PositionRotationScale(Vector3.Back * (0.5f * Depth), Quaternion.Identity, Vector3.One).Inverse;
        var place = Matrix4x4.PositionRotationScale(Vector3.Up * HeadHeight, Quaternion.Euler(0f, HeadTurn, 0f), Vector3.One);
        foreach (var part in parts)
        {
            pictures.SetViewport(new Rect(number % columns * IconSize, number / columns * IconSize, IconSize, IconSize));
            pictures.SetView(view, Projections.Orthographic(-half, half, -half, half, 0f, Depth));
            pictures.Draw(head, place, Skin);
            pictures.Draw(eyes, place, Other);
            foreach (var piece in part.Template.AllBelow<MeshRenderer>(includeInactive: true))
                if (piece.Mesh != null) pictures.Draw(piece.Mesh, place, Part);
            number++;
        }
        pictures.Run();
        return atlas;
    }

    private static Material Mask(Color color) => new(Shader.Find("PartMask")) { Color = color };
}
