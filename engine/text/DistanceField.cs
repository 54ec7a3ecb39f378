using System.Numerics;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Tidewick.Engine;

/// <summary>For each pixel around a shape, how far away the shape's edge is: above 0 inside, below 0 outside.</summary>
internal sealed class DistanceField
{
    /// <summary>Pixels of a curve that are taken for a straight line.</summary>
    private const float PieceLength = 3f;

    private float[] squares = [];
    private int left, top, width, height, stride;

    /// <param name="outline">In pixels, y down.</param>
    /// <param name="area">The pixels to measure.</param>
    /// <param name="reach">Edges further away than so many pixels are not looked for.</param>
    /// <param name="into">Takes the distances row by row, from the top.</param>
    public void Measure(SKPath outline, SKRectI area, int reach, Span<float> into)
    {
        (left, top, width, height) = (area.Left, area.Top, area.Width, area.Height);
        stride = width + Vector<float>.Count;
        if (squares.Length < stride * height) squares = new float[stride * height];
        Array.Fill(squares, reach * reach, 0, stride * height);

        // Fonts let strokes overlap: their edges inside the letter must not count.
        using var edge = outline.Simplify() ?? new SKPath(outline);
        Walk(edge, reach);

        using var mask = new SKBitmap(new SKImageInfo(width, height, SKColorType.Alpha8));
        using (var canvas = new SKCanvas(mask))
        using (var paint = new SKPaint { IsAntialias = false })
        {
            canvas.Translate(-left, -top);
            canvas.DrawPath(edge, paint);
        }
        var isInside = mask.GetPixelSpan();
        for (int y = 0; y < height; y++)
        {
            for (int x = 0; x < width; x++)
            {
                float distance = MathF.Sqrt(squares[(y * stride) + x]);
                into[(y * width) + x] = isInside[(y * mask.RowBytes) + x] > 127 ? distance : -distance;
            }
        }
    }

    private void Walk(SKPath edge, int reach)
    {
        using var steps = edge.CreateRawIterator();
        Span<SKPoint> p = stackalloc SKPoint[4];
        var start = default(SKPoint);
        var pen = default(SKPoint);
        for (SKPathVerb verb; (verb = steps.Next(p)) != SKPathVerb.Done;)
        {
            switch (verb)
            {
                case SKPathVerb.Move:
                    start = pen = p[0];
                    break;
                case SKPathVerb.Close:
                    Piece(pen, start, reach);
                    break;
                case SKPathVerb.Line:
                    Piece(pen, pen = p[1], reach);
                    break;
                default:
                    var end = p[verb == SKPathVerb.Cubic ? 3 : 2];
                    float length = SKPoint.Distance(p[0], p[1]) + SKPoint.Distance(p[1], end);
                    int pieces = (int)(length / PieceLength) + 1;
                    for (int i = 1; i <= pieces; i++) Piece(pen, pen = OnCurve(verb, p, steps.ConicWeight(), i / (float)pieces), reach);
                    break;
            }
        }
    }

    private static SKPoint OnCurve(SKPathVerb verb, ReadOnlySpan<SKPoint> p, float weight, float t)
    {
        float s = 1 - t;
        if (verb == SKPathVerb.Cubic) return Sum(p[0], s * s * s, p[1], 3 * s * s * t, p[2], 3 * s * t * t, p[3], t * t * t);
        if (verb == SKPathVerb.Quad) weight = 1;
        float a = s * s, b = 2 * s * t * weight, c = t * t, whole = a + b + c;
        return Sum(p[0], a / whole, p[1], b / whole, p[2], c / whole, default, 0);

        static SKPoint Sum(SKPoint a, float ka, SKPoint b, float kb, SKPoint c, float kc, SKPoint d, float kd) =>
            new((a.X * ka) + (b.X * kb) + (c.X * kc) + (d.X * kd), (a.Y * ka) + (b.Y * kb) + (c.Y * kc) + (d.Y * kd));
    }

    /// <summary>Tells all pixels near a straight piece of the edge how near it is.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void Piece(SKPoint a, SKPoint b, int reach)
    {
        float wayX = b.X - a.X, wayY = b.Y - a.Y, length = (wayX * wayX) + (wayY * wayY);
        if (length == 0) return;

        int firstX = Math.Max((int)(MathF.Min(a.X, b.X) - left) - reach, 0), lastX = Math.Min((int)(MathF.Max(a.X, b.X) - left) + reach, width - 1);
        int firstY = Math.Max((int)(MathF.Min(a.Y, b.Y) - top) - reach, 0), lastY = Math.Min((int)(MathF.Max(a.Y, b.Y) - top) + reach, height - 1);
        for (int y = firstY; y <= lastY; y++)
        {
            float fromY = y + top + 0.5f - a.Y;
            var row = squares.AsSpan(y * stride, stride);
            for (int x = firstX; x <= lastX; x += Vector<float>.Count)
            {
                // Several pixels at once; those beyond the last one are told the truth too.
                var fromX = Vector<float>.Indices + new Vector<float>(x + left + 0.5f - a.X);
                var along = ((fromX * wayX) + new Vector<float>(fromY * wayY)) * (1f / length);
                along = Vector.Min(Vector.Max(along, Vector<float>.Zero), Vector<float>.One);
                Vector<float> offX = fromX - (along * wayX), offY = new Vector<float>(fromY) - (along * wayY);
                var pixels = row[x..];
                Vector.Min(new Vector<float>(pixels), (offX * offX) + (offY * offY)).CopyTo(pixels);
            }
        }
    }
}
