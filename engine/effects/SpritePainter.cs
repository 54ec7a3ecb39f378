/*
 * Turns the sheet of a content file into a sprite within SpriteAtlas, or into a texture of its
 * own. For a drawing, Read and ReadPicture only work out the pixel size and hand over a function
 * that paints when called, while Read decodes a picture file at once. Painting goes through Draw,
 * which sends the shapes one by one to DrawShape on a Skia surface and ends with Bleed. The size
 * told beforehand and the bitmap painted later must agree, so both come from PixelsOf.
 */
using System.Buffers;
using SkiaSharp;

namespace Tidewick.Engine;

/// <summary>Paints sprites that content files describe.</summary>
/// <remarks>
/// <code>
/// puff: { size: 64 draw: [
///   { circle: [32 34 26] color: [milk sand] soft: 3 }
///   { path: "M20 30 Q32 44 44 30" line: 4 color: ink }
/// ] }
/// card: { size: 48 border: 20 draw: [{ box: [2 2 44 44 18] color: cream }] }
/// photo: { picture: Pictures/shore.png }
/// </code>
/// A drawing's points run from its upper left corner, y down. Shapes: <c>circle [x y radius]</c>, <c>oval [x y width height]</c> around its
/// middle, <c>box [left top width height corner]</c>, <c>star [x y radius points depth]</c>, <c>path</c> as in SVG. With <c>line</c> only
/// their outline is drawn, so thick. Two colours or more run from top to bottom; <c>soft</c> blurs.
/// </remarks>
internal static class SpritePainter
{
    /// <summary>
    /// The words of a sheet's top level. Read reports any other, so a new word has to be added here
    /// as well; those within a shape are listed in DrawShape.
    /// </summary>
    private static readonly string[] Words = ["size", "border", "pivot", "metres", "detail", "draw", "picture"];

    public static Sprite? Read(ContentFile file)
    {
        var sheet = file.Sheet;
        foreach (var (word, value) in sheet.Entries)
            if (!Words.Contains(word)) file.Fault(value.Line, word, $"unknown word; there are: {string.Join(", ", Words)}");

        // A picture wins over a drawing if a sheet has both. With size and draw present Draw can't
        // return null, which the function below relies on.
        if (sheet["picture"] is null && sheet["size"] is { } points && sheet["draw"] is not null)
        {
            var measure = Pair(points);
            var (width, height) = PixelsOf(sheet, measure);
            // For size 48 and border 20 at the usual detail, width is 96 pixels, the border 20 *
            // 96 / 48 = 40 pixels, and the height of 0.48 metres gives 200 pixels per metre.
            return new Sprite(new Vector2(width, height), () =>
            {
                using var painted = Draw(file, sheet)!;
                // Add may replace the shared texture, so Texture must be read after it, or the
                // area would belong to another one.
                var area = SpriteAtlas.Add(painted);
                return (SpriteAtlas.Texture, area);
            }, PivotOf(sheet), height / (sheet["metres"]?.Number ?? (measure.y / 100f)), BorderOf(sheet) * (width / measure.x));
        }
        // Without a picture, Draw is reached here only when size or draw is missing: it reports
        // that and returns null.
        using var bitmap = sheet["picture"] is { } picture ? Load(file, picture) : Draw(file, sheet);
        if (bitmap is null) return null;

        // Without a size, a point is one pixel, so detail is 1. A picture of 200 x 200 pixels with
        // size 50 has detail 4, is 0.5 metres high and gets 400 pixels per metre.
        var size = sheet["size"] is { } given ? Pair(given) : new Vector2(bitmap.Width, bitmap.Height);
        float detail = bitmap.Width / size.x;
        float metres = sheet["metres"]?.Number ?? (size.y / 100f);
        var place = SpriteAtlas.Add(bitmap); // may begin another texture
        return new Sprite(SpriteAtlas.Texture, place, PivotOf(sheet), bitmap.Height / metres, BorderOf(sheet) * detail);
    }

    /// <summary>The same drawing as a texture of its own, for what shows all of one.</summary>
    public static Texture? ReadPicture(ContentFile file)
    {
        var sheet = file.Sheet;
        if (sheet["size"] is not { } size || sheet["draw"] is null)
        {
            Draw(file, sheet); // tells what lacks
            return null;
        }

        var (width, height) = PixelsOf(sheet, Pair(size));
        return new Texture(width, height, () =>
        {
            using var painted = Draw(file, sheet)!;
            // Four bytes a pixel without gaps between rows, as the stride of width * 4 below
            // expects.
            byte[] pixels = new byte[width * height * 4];
            Texture.CopyFlipped(painted.GetPixelSpan(), pixels, width * 4);
            return pixels;
        });
    }

    /// <summary>Twice as fine as its points, for large displays.</summary>
    private static (int Width, int Height) PixelsOf(Sheet sheet, Vector2 size)
    {
        float detail = sheet["detail"]?.Number ?? 2f;
        // At least one pixel each way, since tiny sizes would round to none.
        return (Math.Max((int)MathF.Round(size.x * detail), 1), Math.Max((int)MathF.Round(size.y * detail), 1));
    }

    private static Vector2? PivotOf(Sheet sheet) => sheet["pivot"] is { } pivot ? Pair(pivot) : null;

    private static Vector4 BorderOf(Sheet sheet) => sheet["border"] is not { } border ? default
        : border.IsList ? new(border.Items[0].Number, border.Items[1].Number, border.Items[2].Number, border.Items[3].Number)
        : Vector4.One * border.Number;

    /// <summary>
    /// A single number counts for both directions: 64 is 64 x 64.
    /// </summary>
    private static Vector2 Pair(Sheet sheet) => sheet.IsList ? new(sheet.Items[0].Number, sheet.Items[1].Number) : Vector2.One * sheet.Number;

    private static SKBitmap? Load(ContentFile file, Sheet path)
    {
        var info = new SKImageInfo { ColorType = SKColorType.Rgba8888, AlphaType = SKAlphaType.Unpremul };
        using var codec = SKCodec.Create(Path.Combine(Folders.Content, path.Text));
        // Any format is decoded to the same four bytes a pixel with plain alpha, because
        // SpriteAtlas copies pixels as whole uints.
        if (codec is not null) return SKBitmap.Decode(codec, info.WithSize(codec.Info.Width, codec.Info.Height));

        file.Fault(path.Line, "picture", $"there is no picture '{path}'");
        return null;
    }

    private static SKBitmap? Draw(ContentFile file, Sheet sheet)
    {
        if (sheet["size"] is not { } sizeSheet || sheet["draw"] is not { } shapes)
        {
            file.Fault(sheet.Line, "", "a sprite needs a picture, or a size and what to draw");
            return null;
        }
        var size = Pair(sizeSheet);
        var (width, height) = PixelsOf(sheet, size);
        // Skia draws on premultiplied pixels, so the surface differs from the bitmap that is
        // returned; ReadPixels converts between them.
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        // Uses the rounded pixel size instead of detail, so that the drawing fills the bitmap
        // exactly: 10.3 points at detail 2 become 21 pixels, a scale of about 2.04.
        surface.Canvas.Scale(width / size.x, height / size.y);
        foreach (var shape in shapes.IsList ? shapes.Items : [shapes])
        {
            // A faulty shape is reported and left out, and the others are still painted. DrawShape
            // touches the canvas only in its last step, so nothing half done remains.
            try
            {
                DrawShape(surface.Canvas, shape);
            }
            catch (SheetException fault)
            {
                file.Fault(fault.Line, "draw", fault.Message);
            }
        }
        var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        surface.ReadPixels(bitmap.Info, bitmap.GetPixels(), bitmap.RowBytes, 0, 0);
        // Has to follow the conversion: a premultiplied pixel with alpha 0 can't keep a colour.
        Bleed(bitmap);
        return bitmap;
    }

    /// <summary>
    /// Gathers outlines in one path and style in one paint, then draws once, so the order of words
    /// doesn't matter and several outlines in a shape share its colours.
    /// </summary>
    private static void DrawShape(SKCanvas canvas, Sheet shape)
    {
        using var shapes = new SKPathBuilder();
        using var paint = new SKPaint { IsAntialias = true };
        Sheet? colors = null;
        foreach (var (word, value) in shape.Entries)
        {
            switch (word)
            {
                // The pattern "is var n" matches whatever Numbers returns; a wrong count leaves by
                // its exception, not through the default case.
                case "circle" when Numbers(value, 3) is var n:
                    shapes.AddCircle(n[0], n[1], n[2]);
                    break;
                case "oval" when Numbers(value, 4) is var n:
                    shapes.AddOval(SKRect.Create(n[0] - (n[2] / 2), n[1] - (n[3] / 2), n[2], n[3]));
                    break;
                case "box" when Numbers(value, 5) is var n:
                    shapes.AddRoundRect(SKRect.Create(n[0], n[1], n[2], n[3]), n[4], n[4]);
                    break;
                case "star" when Numbers(value, 5) is var n:
                    AddStar(shapes, n);
                    break;
                case "path":
                    using (var outline = SKPath.ParseSvgPathData(value.Text) ?? throw new SheetException(value.Line, $"'{value}' is no path"))
                        shapes.AddPath(outline);
                    break;
                case "color":
                    colors = value;
                    break;
                case "line":
                    (paint.Style, paint.StrokeWidth, paint.StrokeCap, paint.StrokeJoin) = (SKPaintStyle.Stroke, value.Number, SKStrokeCap.Round, SKStrokeJoin.Round);
                    break;
                case "soft":
                    paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, value.Number);
                    break;
                default:
                    throw new SheetException(value.Line, $"unknown word '{word}'; there are: circle, oval, box, star, path, color, line, soft");
            }
        }
        using var path = shapes.Detach();
        // The bounds leave out the thickness of a line. What sticks out above or below them takes
        // the first or last colour, as the gradient is clamped.
        var box = path.TightBounds;
        // A list that begins with a number is one colour given by its parts; otherwise each item
        // is a colour. Without any, the shape is white.
        SKColor[] painted = [.. (colors is null ? [SKColors.White] : colors.IsList && !colors.Items[0].TryNumber(out _) ? colors.Items.Select(ToSkia) : [ToSkia(colors)])];
        paint.Color = painted.Length > 1 ? SKColors.White : painted[0]; // its alpha would count for the whole blend
        if (painted.Length > 1)
            paint.Shader = SKShader.CreateLinearGradient(new SKPoint(0, box.Top), new SKPoint(0, box.Bottom), painted, null, SKShaderTileMode.Clamp);
        canvas.DrawPath(path, paint);

        static SKColor ToSkia(Sheet sheet)
        {
            var c = ValueReader.ReadColor(sheet);
            // Adding 0.5 before the cast rounds to the nearest step: 0.5 becomes 128, and 1 stays
            // 255.
            return new SKColor((byte)(c.r * 255f + 0.5f), (byte)(c.g * 255f + 0.5f), (byte)(c.b * 255f + 0.5f), (byte)(c.a * 255f + 0.5f));
        }
    }

    /// <summary>
    /// Returns an array of the full length, with 0 for numbers left out. A box of four numbers thus
    /// has square corners, and a star of three gets the defaults in AddStar.
    /// </summary>
    private static float[] Numbers(Sheet sheet, int most)
    {
        if (sheet.Items.Count < 3 || sheet.Items.Count > most) throw new SheetException(sheet.Line, $"'{sheet}' should be 3 to {most} numbers");

        var numbers = new float[most];
        for (int i = 0; i < sheet.Items.Count; i++) numbers[i] = sheet.Items[i].Number;
        return numbers;
    }

    private static void AddStar(SKPathBuilder star, float[] n)
    {
        int points = n[3] > 0 ? (int)n[3] : 5;
        float depth = n[4] > 0 ? n[4] : 0.5f;
        for (int i = 0; i < points * 2; i++)
        {
            // Outer and inner corners take turns, starting straight above the middle because y
            // runs down. Five points make ten corners, 36 degrees apart.
            var (sin, cos) = MathF.SinCos(i * MathF.PI / points);
            float radius = i % 2 == 0 ? n[2] : n[2] * depth;
            var point = new SKPoint(n[0] + (sin * radius), n[1] - (cos * radius));
            if (i == 0) star.MoveTo(point);
            else star.LineTo(point);
        }
        star.Close();
    }

    /// <summary>Gives clear pixels the colour of their neighbours, or edges would show dark rims when the card blends pixels.</summary>
    private static void Bleed(SKBitmap bitmap)
    {
        // The number of rounds, and so how many pixels far the colour spreads.
        const int reach = 4;
        using var pixels = bitmap.PeekPixels();
        var colors = pixels.GetPixelSpan<uint>();
        int width = bitmap.Width;
        byte[] found = ArrayPool<byte>.Shared.Rent(colors.Length); // the round in which a pixel got its colour, 0 for none yet
        // The top byte is alpha. At 3 or less, premultiplying left at most four levels for each
        // colour part, so such pixels take a neighbour's colour too. A rented array may hold old
        // values, so each entry in use is set here.
        for (int i = 0; i < colors.Length; i++) found[i] = colors[i] >> 24 > 3 ? (byte)1 : (byte)0;
        for (int round = 1; round <= reach; round++)
        {
            for (int i = 0; i < colors.Length; i++)
            {
                if (found[i] > 0) continue;

                int x = i % width;
                // Looks left, right, above, then below. The tests on x keep the search from
                // running into the end of the next or previous row.
                int from = x > 0 && IsFound(i - 1) ? i - 1 : x < width - 1 && IsFound(i + 1) ? i + 1
                    : i >= width && IsFound(i - width) ? i - width : i + width < colors.Length && IsFound(i + width) ? i + width : -1;
                if (from < 0) continue;

                // Only the colour is taken over; the pixel's own alpha stays, so the shape looks
                // no larger.
                colors[i] = (colors[from] & 0xFFFFFF) | (colors[i] & 0xFF000000);
                found[i] = (byte)(round + 1);
            }

            // Pixels coloured in this round hold round + 1 and don't count until the next.
            // Otherwise one pass from left to right would smear a colour along the whole row.
            bool IsFound(int i) => found[i] > 0 && found[i] <= round;
        }
        ArrayPool<byte>.Shared.Return(found);
    }
}
