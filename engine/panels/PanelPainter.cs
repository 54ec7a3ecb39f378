namespace Tidewick.Engine;

/// <summary>Draws a panel's boxes, pictures and writing into one mesh, back to front, and cuts off what lies outside a frame.</summary>
internal sealed class PanelPainter(FlatMesh flat)
{
    private readonly List<Material> materials = [];
    private readonly Stack<Rect> frames = new();
    private Rect frame;
    private int partStart;

    /// <summary>What the mesh's parts wear, in their order.</summary>
    public List<Material> Materials => materials;

    public void Begin(Rect whole)
    {
        flat.Clear();
        materials.Clear();
        frames.Clear();
        frame = whole;
        partStart = 0;
    }

    public void Finish(Bounds bounds)
    {
        EndPart(SpriteAtlas.Texture);
        flat.Mesh.SubMeshCount = materials.Count;
        flat.Finish(bounds);
    }

    /// <summary>Cuts off what is drawn outside, until <see cref="LeaveFrame"/>.</summary>
    public void EnterFrame(Rect inner)
    {
        frames.Push(frame);
        var (min, max) = (Vector2.Max(frame.Min, inner.Min), Vector2.Min(frame.Max, inner.Max));
        frame = Rect.FromMinMax(min, Vector2.Max(min, max));
    }

    public void LeaveFrame() => frame = frames.Pop();

    /// <summary>A box that keeps its round corners.</summary>
    public void Box(Rect place, Sprite? sprite, Color color)
    {
        if (sprite == null || color.a <= 0) return;

        Picture(place, sprite, color, SpriteFill.Sliced);
    }

    public void Picture(Rect place, Sprite sprite, Color color, SpriteFill fill = SpriteFill.Simple)
    {
        bool isForeign = !ReferenceEquals(sprite.Texture, SpriteAtlas.Texture);
        if (isForeign) EndPart(SpriteAtlas.Texture);
        int first = flat.Count;
        flat.Sprite(sprite, place, color, fill, Sprite.PixelsOfPoint / sprite.PixelsPerMetre);
        Cut(first);
        if (isForeign) EndPart(sprite.Texture);
    }

    /// <summary>A whole texture, such as a camera's picture.</summary>
    public void Picture(Rect place, Texture texture, Color color)
    {
        EndPart(SpriteAtlas.Texture);
        int first = flat.Count;
        flat.Quad(place, new Rect(0, 0, 1, 1), color);
        Cut(first);
        EndPart(texture);
    }

    public void Text(TextLayout layout, Vector2 zero)
    {
        int first = flat.Count;
        flat.Letters(layout.Letters, zero, 1f);
        Cut(first);
    }

    /// <summary>What was drawn since the last part shows this texture.</summary>
    private void EndPart(Texture picture)
    {
        if (flat.Count == partStart) return;

        flat.ClosePart(materials.Count);
        materials.Add(FlatRenderer.MaterialFor(picture));
        partStart = flat.Count;
    }

    /// <summary>Trims upright rectangles to the frame, and their pictures with them.</summary>
    private void Cut(int first)
    {
        var positions = flat.Positions;
        var uv = flat.Uv;
        for (int i = first; i + 3 < positions.Length; i += 4)
        {
            Vector2 min = (Vector2)positions[i], max = (Vector2)positions[i + 2];
            if (min.x >= frame.x && min.y >= frame.y && max.x <= frame.x + frame.width && max.y <= frame.y + frame.height) continue;

            Vector2 uvMin = uv[i], uvWay = uv[i + 2] - uvMin, size = max - min;
            var low = Vector2.Min(Vector2.Max(min, frame.Min), frame.Max);
            var high = Vector2.Max(Vector2.Min(max, frame.Max), low);
            for (int k = 0; k < 4; k++)
            {
                var at = new Vector2(k >= 2 ? high.x : low.x, k is 1 or 2 ? high.y : low.y);
                positions[i + k] = at;
                uv[i + k] = uvMin + new Vector2(uvWay.x * (at.x - min.x) / size.x, uvWay.y * (at.y - min.y) / size.y);
            }
        }
    }
}
