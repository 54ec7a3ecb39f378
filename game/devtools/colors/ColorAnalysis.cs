/*
 * Photographs an object from six sides, takes a coarse grid of pixels from each picture, and picks
 * the colours that have the most near neighbours among these samples. Photograph moves the object
 * away for the pictures and puts it back before it returns. Choose needs no scene and works on any
 * list of samples.
 */
namespace QuillfenVRTools;

/// <summary>Finds the main colours of a thing.</summary>
public static class ColorAnalysis
{
    /// <summary>
    /// 512 / 32 gives 16 samples each way, so 256 a side and at most 1536 in all. Choose compares
    /// them pair by pair: half the step means four times the samples and sixteen times the
    /// comparisons.
    /// </summary>
    private const int PictureSize = 512, SampleStep = 32;

    // Squared distances of colours: such that count as the same one, and such that can't both be main colours.
    private const float Same = 0.01f, Alike = 0.25f;

    private static readonly Vector3 Nowhere = new(0f, 5000f, 0f);
    private static readonly Vector3[] Sides = [Vector3.Right, Vector3.Left, Vector3.Up, Vector3.Down, Vector3.Forward, Vector3.Back];

    /// <summary>The most common first. Looks at it from six sides, which takes a while.</summary>
    public static List<Color> AnalyzeObject(SceneObject target, int mostColors, int layers) => Choose(Photograph(target, layers), mostColors);

    private static List<Color> Photograph(SceneObject target, int layers)
    {
        var (position, rotation) = (target.Transform.Position, target.Transform.Rotation);
        var eye = new SceneObject("_ColorAnalysisCam");
        var picture = RenderTarget.Borrow(PictureSize, PictureSize, depthBits: 24);
        try
        {
            target.Transform.SetPose(Nowhere, Quaternion.Identity); // where it is alone
            var seen = target.AllBelow<MeshRenderer>().Where(r => r.Enabled && (layers & (1 << r.SceneObject.Layer)) != 0).ToArray();
            if (seen.Length == 0) return [];

            // Measured after the move, since the camera is placed at the centre of these bounds.
            var bounds = Bounds.Around(seen.Select(static r => r.Bounds));
            // Half the longest side. The camera sits in the middle of the object, so this serves
            // as half the height of the view and, with 0.1 to spare, as the depth both behind and
            // before it.
            float size = bounds.extents.Largest;
            var camera = eye.Add<Camera>();
            (camera.Enabled, camera.Target, camera.OverrideShader, camera.Layers, camera.IsSmooth) = (false, picture, Shader.Unlit, layers, false);
            (camera.IsOrthographic, camera.OrthographicSize, camera.Near, camera.Far) = (true, size, -0.1f - size, size + 0.1f);
            (camera.Clear, camera.ClearColor) = (ClearMode.Color, Color.Clear);

            var colors = new List<Color>();
            foreach (var side in Sides)
            {
                eye.Transform.SetPose(bounds.center, Quaternion.LookRotation(side));
                camera.Render();
                picture.Read();
                Sample(picture.Bytes, colors);
            }
            return colors;
        }
        finally
        {
            // Runs for the early return without renderers and after an exception too, so the
            // object always gets its place back.
            target.Transform.SetPose(position, rotation);
            RenderTarget.GiveBack(picture);
            EngineObject.DestroyNow(eye);
        }
    }

    private static void Sample(ReadOnlySpan<byte> pixels, List<Color> into)
    {
        // Four bytes a pixel, row by row: x = 64, y = 32 begins at (32 * 512 + 64) * 4 = 65792.
        // The background is cleared to alpha 0, and such pixels are left out.
        for (int y = 0; y < PictureSize; y += SampleStep)
            for (int x = 0; x < PictureSize; x += SampleStep)
                if (pixels.Slice(((y * PictureSize) + x) * 4, 4) is [var r, var g, var b, not 0]) into.Add(new(r / 255f, g / 255f, b / 255f));
    }

    /// <summary>Those that most others come close to, as long as they differ from each other.</summary>
    public static List<Color> Choose(List<Color> samples, int mostColors)
    {
        var chosen = new List<Color>();
        // A sample gets up to 1 from each other sample near it: three equal ones score 2 each, and
        // one without neighbours scores 0.
        var byScore = samples.Select((c, i) => (Color: c, Score: samples.Where((other, j) => i != j && Distance(c, other) < Same).Sum(other => 1f - Distance(c, other))));
        foreach (var (color, score) in byScore.OrderByDescending(static c => c.Score))
        {
            // Scores only fall from here on, so the first 0 ends the search, and the result can be
            // shorter than asked for.
            if (chosen.Count >= mostColors || score <= 0f) break;

            // From black, a grey of 0.3 is 3 * 0.09 = 0.27 away and is taken; one of 0.2 is only
            // 0.12 away and is passed over.
            if (chosen.TrueForAll(other => Distance(color, other) >= Alike)) chosen.Add(color);
        }
        return chosen;
    }

    private static float Distance(Color a, Color b) => new Vector3(a.r - b.r, a.g - b.g, a.b - b.b).LengthSquared;
}
