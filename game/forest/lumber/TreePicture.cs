/// <summary>Paints a tree with its branches and leaves, as large as fits.</summary>
internal static class TreePicture
{
    private readonly record struct Stroke(Vector2 From, Vector2 To, float Width);

    private const int Side = 192;
    /// <summary>
    /// Margin is in pixels, the others in lengths of the trunk. The bounds leave out the strokes'
    /// width, so the margin must hold it: at the largest scale, 164, the trunk reaches 12.3 pixels
    /// to each side.
    /// </summary>
    private const float Margin = 14f, TrunkWidth = 0.075f, LeafSize = 0.05f;

    private static readonly Color Paper = new(1f, 0.95f, 0.84f), Wood = new(0.545f, 0.345f, 0.208f), Leaf = new(0.384f, 0.682f, 0.294f);

    /// <summary>
    /// Grow first lists the strokes in units where the trunk is 1 long; their bounds then give the
    /// scale and offset to pixels. Jitter plays no part, so the picture shows the even form of the
    /// tree.
    /// </summary>
    public static Texture Of(FractalTreePropertyItem tree)
    {
        var (iterations, ratio1, ratio2, angle1, angle2) = tree.Form;
        List<Stroke> branches = [], leaves = [];
        Grow(Vector2.Zero, 0f, 1f, iterations);

        // The bounds start inside out, so that the first branch replaces them. Leaves sit on the
        // ends of branches and need no look of their own.
        var (min, max) = (new Vector2(float.MaxValue, float.MaxValue), new Vector2(float.MinValue, float.MinValue));
        foreach (var (from, to, _) in branches)
        {
            min = new(MathF.Min(min.x, MathF.Min(from.x, to.x)), MathF.Min(min.y, MathF.Min(from.y, to.y)));
            max = new(MathF.Max(max.x, MathF.Max(from.x, to.x)), MathF.Max(max.y, MathF.Max(from.y, to.y)));
        }
        // The trunk alone is 1 high, so this never divides by 0. With no forks the scale is 192 -
        // 28 = 164, and the trunk runs from (96, 14) to (96, 178).
        float scale = (Side - (2f * Margin)) / MathF.Max(max.x - min.x, max.y - min.y);
        var offset = new Vector2((Side - ((min.x + max.x) * scale)) / 2f, Margin - (min.y * scale));

        var picture = new Texture(Side, Side);
        for (int i = 0; i < Side * Side; i++) Paint(picture, i, Paper, 1f);
        foreach (var branch in branches) Draw(branch, Wood);
        foreach (var leaf in leaves) Draw(leaf, Leaf);
        picture.Apply();
        return picture;

        void Grow(Vector2 from, float degrees, float length, int left)
        {
            // Degrees count from the trunk's direction: 0 gives (0, 1), and 90 gives (1, 0).
            var (sin, cos) = MathF.SinCos(degrees * Maths.ToRadians);
            var tip = from + (new Vector2(sin, cos) * length);
            branches.Add(new(from, tip, TrunkWidth * length));
            // Only exactly 0 ends the recursion, so the count must not start below it.
            if (left == 0)
            {
                leaves.Add(new(tip, tip, LeafSize));
                return;
            }
            Grow(tip, degrees - angle1, length * ratio1, left - 1);
            Grow(tip, degrees + angle2, length * ratio2, left - 1);
        }

        void Draw(Stroke stroke, Color color)
        {
            // Width reaches to each side of the line. At least 1.1 pixels keep the thinnest twigs
            // visible.
            var (from, to, width) = ((stroke.From * scale) + offset, (stroke.To * scale) + offset, MathF.Max(stroke.Width * scale, 1.1f));
            // The edge fades over one pixel: a width of 12.3 paints fully up to 11.8 from the line
            // and nothing from 12.8 on.
            for (int y = Low(from.y, to.y, width); y <= High(from.y, to.y, width); y++)
                for (int x = Low(from.x, to.x, width); x <= High(from.x, to.x, width); x++)
                    Paint(picture, (y * Side) + x, color, Maths.Clamp01(width + 0.5f - DistanceTo(new(x, y), from, to)));
        }
    }

    private static int Low(float a, float b, float width) => Math.Clamp((int)(MathF.Min(a, b) - width - 1f), 0, Side - 1);
    private static int High(float a, float b, float width) => Math.Clamp((int)(MathF.Max(a, b) + width + 2f), 0, Side - 1);

    private static float DistanceTo(Vector2 point, Vector2 from, Vector2 to)
    {
        var (way, there) = (to - from, point - from);
        // A leaf has no length, so its share is 0 and it becomes a round dot, without a division
        // by 0.
        float share = way.LengthSquared > 0f ? Maths.Clamp01(((there.x * way.x) + (there.y * way.y)) / way.LengthSquared) : 0f;
        return (there - (way * share)).Length;
    }

    private static void Paint(Texture picture, int pixel, Color color, float opacity)
    {
        var bytes = picture.Bytes.Slice(pixel * 4, 4);
        bytes[0] = Mix(bytes[0], color.r);
        bytes[1] = Mix(bytes[1], color.g);
        bytes[2] = Mix(bytes[2], color.b);
        bytes[3] = byte.MaxValue;

        byte Mix(byte below, float above) => (byte)Maths.Lerp(below, above * byte.MaxValue, opacity);
    }
}
