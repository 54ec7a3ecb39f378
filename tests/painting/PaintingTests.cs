/*
 * Tests painting from the bare sheet up to brushes, palette, lamp and printer in whole scenes. The
 * tests that look at pixels draw with GPUPaint, commit, and read the sheet back before they
 * compare colours. The others move a pointer or a scripted hand through a scene and watch the
 * colour of the brush tip and the strokes that the canvas reports. PaintMiddle and MiddleOf serve
 * the pixel tests that need a canvas in the studio. The saving test writes to a slot that is
 * deleted after every test.
 */
using Painting;
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Paints;

public sealed class PaintingTests : IDisposable
{
    private const int Slot = 3;

    /// <summary>
    /// Runs after the tests that save nothing as well, and also after a failed one, so no saved day
    /// reaches the next test.
    /// </summary>
    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    [DrawingFact]
    public void PaintStaysWhereItWasLaid()
    {
        using var picture = new Tests.Picture();
        var canvas = new SceneObject("Canvas").Add<GPUPaint>();
        canvas.Color = Color.Blue;
        canvas.Paint(0.25f, 0.5f);
        Assert.Equal(Color.White, At(0.25f, 0.5f)); // not before it is committed
        canvas.CommitToCanvas();
        canvas.Color = Color.Red;
        // This covers x from 0.8 to 1 and y from 0 to 0.5. The points checked at heights 0.25 and
        // 0.75 would change places if the sheet were upside down.
        canvas.Fill(new Rect(0.8f, 0f, 0.2f, 0.5f), 1f);
        canvas.CommitToCanvas();
        // With nothing new to lay down, a second commit must leave the earlier paint as it is.
        canvas.CommitToCanvas();

        Assert.Equal(Color.Blue, At(0.25f, 0.5f));
        // 0.3 falls on column 153 and the middle of the dab on 128, so the dab has to be narrower
        // than 25 pixels to each side.
        Assert.Equal(Color.White, At(0.3f, 0.5f));
        Assert.Equal(Color.Red, At(0.9f, 0.25f));
        Assert.Equal(Color.White, At(0.9f, 0.75f));

        Color At(float x, float y)
        {
            // GetPixel looks at what was last read back, so without this it would miss the latest
            // commit. The factors below are the width and height of the sheet, and x or y of 1
            // would fall just outside.
            canvas.CanvasRenderTexture.Read();
            return canvas.CanvasRenderTexture.GetPixel((int)(x * 512), (int)(y * 256));
        }
    }

    [DrawingFact]
    public void ANewSheetIsWhite()
    {
        using var picture = new Tests.Picture();
        var canvas = PaintMiddleBlue(picture.World);
        Assert.Equal(Color.Blue, MiddleOf(canvas));
        // Clearing works at once and needs no commit.
        canvas.Clear();
        Assert.Equal(Color.White, MiddleOf(canvas));
    }

    [DrawingFact]
    public void BothWaysToClearLeaveTheSameColour()
    {
        using var picture = new Tests.Picture();
        var (cleared, painted) = (new RenderTarget(4, 4, depthBits: 0), new RenderTarget(4, 4, depthBits: 0));
        GPUPaint.ClearRenderTexture(cleared, Color.Red);
        GPUPaint.ClearRenderTextureManual(painted, Color.Red);
        cleared.Read();
        painted.Read();
        // The pixel lies in a corner, so a fill that stops short of the edge would show.
        Assert.Equal((Color.Red, Color.Red), (cleared.GetPixel(0, 3), painted.GetPixel(0, 3)));
    }

    [Fact]
    public void AMouseRollsAPhotoOntoTheCanvas()
    {
        using var world = new TestWorld();
        Resort.Open("Studio");
        world.Run(0.5f);
        var page = World.Current.Scenes.FindAll<CameraPicture>().Single(static p => p.IsColoringBookOutline);
        var (palette, roller) = (Find<PaintPaletteController>(), Find<PaintRoller>());
        world.Take(page);
        world.PutOn(palette.PhotoAttachPoint.Transform.Position);
        Assert.False(roller.IsUsingSimpleColor);
        // The swatch has to show the page's own texture; an equal copy would fail here.
        Assert.Same(page.Texture, palette.Transform.Find("PhotoSwatch/Picture").Get<MeshRenderer>().SharedMaterial.MainTexture);

        var slider = roller.Get<GrabbableSlider>();
        world.PointAt(slider.Get<SphereCollider>().Bounds.center, 110);
        world.HoldButton(true);
        Assert.True(slider.Grabbable.IsCurrInHand);
        // The button is still held, so this drags the knob along its axis, far enough to bring it
        // near its end.
        world.PointAt(slider.Transform.Position + new Vector3(1.2f, 0f, 0f), 120);
        Assert.True(slider.NormalizedAxisValue > 0.95f);
    }

    [Fact]
    public void ASoftBrushPaintsBroaderWhenItIsPressed()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheEasel");
        world.Run(0.5f);
        var bristles = Find<SquishyPaintbrushController>();
        var canvas = World.Current.Scenes.FindAll<Painting.Drawing>().Single().CanvasAnchor;
        world.Take(bristles.GetAbove<PickupableItem>());
        // The first point sets the brush down, and the second gives the stroke a direction from
        // left to right. The bristles need that to trail, which the angle below relies on.
        world.PointAt(canvas.ToWorldPoint(new(0.2f, 0.3f, 0f)), 80);
        world.PointAt(canvas.ToWorldPoint(new(0.5f, 0.3f, 0f)), 80);
        Assert.True(bristles.IsInContact);
        var light = bristles.ContactEllipse;
        Assert.InRange(MathF.Abs(light.Angle), 110f, 180f); // they trail behind the stroke
        // The pointer rests while the key is down, so the broader contact comes from the pressure
        // and not from movement.
        World.Current.Devices.Keys.Report(Key.E, true);
        world.Step(40);
        Assert.True(bristles.ContactEllipse.Radius > light.Radius * 1.3f, $"{light.Radius} light, {bristles.ContactEllipse.Radius} firm");
        world.HoldButton(false);
        Assert.False(bristles.IsInContact, "Nobody holds it");
    }

    [Fact]
    public void EachBrushTakesTheColourItIsDippedInto()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheEasel");
        world.Run(0.5f);
        var green = Find<PaintPaletteController>().Transform.Find("Green").Position;
        // Both brushes use the same world, so the first is let go and given 30 steps before the
        // next is taken.
        foreach (string name in (string[])["SoftBrush", "BroadBrush"])
        {
            var tip = World.Current.Scenes.FindAll<PaintBrush>().Single(b => b.GetAbove<PickupableItem>().Name == name);
            world.Take(tip.GetAbove<PickupableItem>());
            world.PointAt(green, 150);
            Assert.True(tip.CurrentSimpleColor is { g: > 0.5f, r: < 0.5f }, $"{name} is {tip.CurrentSimpleColor}");
            world.HoldButton(false);
            world.Step(30);
        }
    }

    [Fact]
    public void WhoComesFromThePaintLeavesItOnlyWhereThePointerSlowsDown()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheEasel");
        world.Run(0.5f);
        var canvas = World.Current.Scenes.FindAll<Painting.Drawing>().Single();
        // The neighbour's place is noted before anything moves, to show at the end that the
        // passing brush didn't push it.
        var (brush, neighbour) = (Find<PickupableItem>("PaintBrush"), Find<PickupableItem>("BroadBrush"));
        var (tip, place) = (brush.GetBelow<PaintBrush>(), neighbour.Transform.Position);
        var strokes = new List<Vector2>();
        // The place of the tip is noted at the moment of each stroke, as it has moved on by the
        // time of the checks.
        canvas.OnStrokeMade += _ => strokes.Add(tip.CursorPositionOnCanvas);
        world.Take(brush);
        world.PointAt(Find<PaintPaletteController>().Transform.Find("Orange").Position, 110);
        // Strokes made on the way to the palette don't count, only those between the paint and the
        // mark.
        strokes.Clear();
        var mark = new Vector2(0.7f, 0.45f);
        world.PointAt(canvas.CanvasAnchor.ToWorldPoint(new(mark.x, mark.y, 0f)), 110);
        Assert.NotEmpty(strokes);
        // The pointer crosses part of the sheet in a sweep, and only the last tenth around the
        // mark may show paint.
        Assert.All(strokes, s => Assert.InRange(Vector2.Distance(s, mark), 0f, 0.1f));
        Assert.True(tip.CurrentSimpleColor is { r: > 0.8f, g: < 0.6f }, $"Other paint lay on the way: {tip.CurrentSimpleColor}");
        Assert.InRange(Vector3.Distance(place, neighbour.Transform.Position), 0f, 0.01f);
    }

    [Fact]
    public void ABrushThatCrossesOtherPaintSlowlyKeepsItsColour()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheEasel");
        world.Run(0.5f);
        var brush = Find<PickupableItem>("PaintBrush");
        var tip = brush.GetBelow<PaintBrush>();
        world.Take(brush);
        world.PointAt(Find<PaintPaletteController>().Transform.Find("Brown").Position, 110);
        var brown = tip.CurrentSimpleColor;
        var mark = World.Current.Scenes.FindAll<Painting.Drawing>().Single().CanvasAnchor.ToWorldPoint(new(0.5f, 0.4f, 0f));
        // The push is worked out anew in each round and cut to 0.005 of the picture's height. In
        // 200 rounds that adds up to one full height at most, slow enough for the brush to touch
        // what lies between.
        for (int i = 0; i < 200; i++) world.PushMouse(Vector2.ClampLength(Input.Mouse.PushTo(mark), Rig.HMDCamera.PixelHeight * 0.005f), 1);
        Assert.Equal(brown, tip.CurrentSimpleColor);
    }

    [Fact]
    public void RedLightLeavesBlueDarkUntilItIsSwitchedOff()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheEasel");
        world.Run(0.5f);
        var canvas = World.Current.Scenes.FindAll<Painting.Drawing>().Single();
        var look = canvas.Transform.Find("Picture").Get<MeshRenderer>();
        var day = look.Tint;
        // The call switches the lamp over and returns whether it is lit now, hence true first and
        // false the second time.
        Assert.True(canvas.SwitchLamp(0));
        // Red has to stay exactly as by day while blue loses more than half.
        Assert.Equal((day.r, true), (look.Tint.r, look.Tint.b < day.b / 2f));
        Assert.False(canvas.SwitchLamp(0));
        Assert.Equal(day, look.Tint);
    }

    [Fact]
    public void APrintComesOutWhereOneCanTakeIt()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheEasel");
        world.Run(0.5f);
        world.Press(Find<PaintingPrinter>().Transform.Find("Print/Button").Position);
        world.Run(1.5f);
        // Single also fails when two prints came out. The name in the item's data tells the print
        // from other pictures.
        var print = World.Current.Scenes.FindAll<CameraPicture>().Single(static p => p.Get<WorldItem>().Data.Name == "Painting");
        world.PointAt(print.Transform.Position, 80);
        world.HoldButton(true);
        world.Run(0.7f);
        Assert.True(print.Get<PickupableItem>().IsCurrInHand);
    }

    [Fact]
    public void APrintThatNobodyTookIsStillOutTheNextDay()
    {
        float height;
        // The first world has to be closed before the second opens, as both are reached through
        // World.Current. Only the height and the saved slot pass from one to the other.
        using (var world = SavedGame.Open("Resort/AtTheEasel", Slot, day: 0, seconds: 1f))
        {
            world.Press(Find<PaintingPrinter>().Transform.Find("Print/Button").Position);
            world.Run(1.5f);
            height = HeightOfPrint();
            SavedGame.Save(Slot);
        }
        using (SavedGame.Open("Resort/AtTheEasel", Slot, day: 1, seconds: 1f)) Assert.Equal(height, HeightOfPrint(), 0.01f);

        static float HeightOfPrint() => World.Current.Scenes.FindAll<CameraPicture>().Single(static p => p.Get<WorldItem>().Data.Name == "Painting").Transform.Position.y;
    }

    [Fact]
    public void ABrushThatIsTakenWithTheMousePaintsOnceItMoves()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheEasel");
        int strokes = 0;
        var canvas = World.Current.Scenes.FindAll<Painting.Drawing>().Single();
        canvas.OnStrokeMade += _ => strokes++;
        var brush = Find<PickupableItem>("PaintBrush");
        world.PointAt(brush.Transform.Position, 45);
        world.HoldButton(true);
        world.Run(2f);
        // Two seconds with the button held but the pointer still: the brush is in the hand and has
        // painted nothing.
        Assert.Equal((true, 0), (brush.IsCurrInHand, strokes));
        var feet = Rig.Origin;
        // The points are given relative to the rig and run from left to right across the canvas,
        // so the stroke needs no position from the canvas itself.
        foreach (float x in (float[])[-0.3f, 0.3f]) world.PointAt(feet.ToWorldPoint(new(x, 1.5f, 0.95f)), 60);
        Assert.True(strokes > 5, $"{strokes} strokes");

        // Nor does who comes back with it leave a blot.
        world.GoTo("Square/AtThePost");
        // Reset while away, so the next check covers the way back and the two seconds of rest
        // after it.
        strokes = 0;
        world.GoTo("Studio/AtTheEasel");
        world.Run(2f);
        Assert.Equal((true, 0), (brush.IsCurrInHand, strokes));
        // The point is worked out again from the rig, which has travelled since the first stroke.
        world.PointAt(feet.ToWorldPoint(new(-0.3f, 1.5f, 0.95f)), 60);
        Assert.True(strokes > 2, $"{strokes} strokes");
    }

    [Fact]
    public void ABrushTakesPaintAndLeavesItOnTheCanvas()
    {
        using var world = new TestWorld();
        Resort.Open("Studio");
        var canvas = World.Current.Scenes.FindAll<Painting.Drawing>().Single();
        int strokes = 0;
        canvas.OnStrokeMade += _ => strokes++;
        // The numbers fit the steps below: the last move of the dip begins at 110 and takes 15, so
        // it is over when the colour is checked after 128. The stroke begins at 180 and takes 40,
        // up to 220.
        Play("""
            0:   { head: { at: [0 1.62 0] } right: { at: [.159 1.085 .881] turn: [20 0 0] } }
            30:  { right: { grip: down } }
            50:  { right: { at: [-.410 1.4 .565] in: 25 } }
            80:  { right: { at: [-.421 1.25 .538] turn: [75 0 0] in: 25 } }
            110: { right: { at: [-.421 1.1 .538] in: 15 } }
            130: { right: { at: [-.282 1.5 .566] turn: [0 0 0] in: 30 } }
            165: { right: { at: [-.301 1.5 .705] in: 10 } }
            180: { right: { at: [.174 1.3 .772] in: 40 } }
            """);
        world.Step(128);
        var tip = World.Current.Scenes.FindAll<PaintBrush>().Single(static b => b.GetAbove<PickupableItem>().Name == "PaintBrush");
        Assert.True(tip.CurrentSimpleColor is { b: > 0.5f, r: < 0.2f }, "It should be blue now");
        Assert.Equal(0, strokes);
        world.Step(65);
        // After 128 + 65 = 193 steps the stroke is under way, so the canvas is switched off and on
        // beneath a moving brush.
        for (int i = 0; i < 3; i++) // whoever comes back paints as before
        {
            canvas.SceneObject.SetActive(false);
            canvas.SceneObject.SetActive(true);
            world.Step();
        }
        world.Step(32);
        // The count has limits on both sides: too few means the brush lost the canvas, too many
        // that the switching made strokes count more than once.
        Assert.InRange(strokes, 30, 80);
    }

    [DrawingFact]
    public void APaintingWaitsForItsPainter()
    {
        using var picture = new Tests.Picture();
        var canvas = PaintMiddleBlue(picture.World);
        // The paint is already committed, and switching the canvas off may not cost it its
        // picture.
        canvas.SceneObject.SetActive(false);
        canvas.SceneObject.SetActive(true);
        Assert.Equal(Color.Blue, MiddleOf(canvas));
    }

    [DrawingFact]
    public void TheSheetShowsTheColourThatOneDipsInto()
    {
        using var picture = new Tests.Picture();
        var canvas = PaintMiddle(picture.World, new(0.5f, 0.2f, 0.8f));
        // The colour is kept as linear light: ((0.5 + 0.055) / 1.055) to the power of 2.4 is about
        // 0.214.
        Assert.Equal(0.214f, canvas.Get<GPUPaint>().Color.r, 0.001f); // half as bright to the eye is a fifth of the light
        var shown = MiddleOf(canvas);
        // Read back, the sheet gives the colour as it was asked for. Rounding to one decimal hides
        // what the two conversions lose.
        Assert.Equal((0.5f, 0.2f, 0.8f), (MathF.Round(shown.r, 1), MathF.Round(shown.g, 1), MathF.Round(shown.b, 1)));
    }

    /// <summary>
    /// Blue consists of zeros and ones, which the conversion to linear light leaves alone, so
    /// callers can compare exactly.
    /// </summary>
    private static Painting.Drawing PaintMiddleBlue(TestWorld world) => PaintMiddle(world, Color.Blue);

    /// <summary>
    /// Opens the studio in the caller's world and lays one dab in the middle. The colour has to be
    /// set before the dab, and the commit has to follow it, or the sheet that is returned would
    /// still be white there.
    /// </summary>
    private static Painting.Drawing PaintMiddle(TestWorld world, Color color)
    {
        Resort.Open("Studio");
        world.Run(0.5f);
        var canvas = World.Current.Scenes.FindAll<Painting.Drawing>().Single();
        var paint = canvas.Get<GPUPaint>();
        paint.Color = color;
        paint.Paint(0.5f, 0.5f);
        paint.CommitToCanvas();
        return canvas;
    }

    private static Color MiddleOf(Painting.Drawing canvas)
    {
        var sheet = canvas.CanvasRenderTexture;
        // Reads the sheet anew on each call, so a test can ask before and after a change.
        sheet.Read();
        return sheet.GetPixel(sheet.Width / 2, sheet.Height / 2);
    }
}
