/*
 * Checks the helpers for numbers, angles, vectors, rotations, bounds and curves, mostly at their
 * edges: empty ranges, zeros, negative scales and values far out of range. Most are plain
 * functions compared with results worked out by hand. Only the tests that need scene objects make
 * a TestWorld, and they dispose of it themselves.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public class MathUtilsTests
{
    /// <summary>
    /// An empty range gives the lower end instead of dividing by zero. With from above to, 0.25
    /// lies three quarters of the way from 1 to 0, so 10 + 7.5 = 17.5.
    /// </summary>
    [Theory] // value, from, to, onto 10 to 20
    [InlineData(5, 2, 2, 10)]
    [InlineData(-1, 0, 1, 10)]
    [InlineData(3, 0, 1, 20)]
    [InlineData(0.25, 1, 0, 17.5)]
    public void MapClampsAndRunsBothWays(float value, float from, float to, float result) =>
        Assert.Equal(result, MathUtils.Map(value, from, to, 10f, 20f));

    /// <summary>
    /// Both 180 and -180 are kept, and whole turns are taken off towards zero: 540 gives 180, -540
    /// gives -180. The last case is a million turns and 45 degrees.
    /// </summary>
    [Theory]
    [InlineData(190, -170)]
    [InlineData(-190, 170)]
    [InlineData(180, 180)]
    [InlineData(-180, -180)]
    [InlineData(540, 180)]
    [InlineData(-540, -180)]
    [InlineData(900, 180)]
    [InlineData(720, 0)]
    [InlineData(360000045, 45)]
    public void AnglesWrap(int angle, int wrapped)
    {
        Assert.Equal(wrapped, AngleUtils.NormalizedAngle(angle));
        // A float can't hold 360000045 exactly, since its steps are 32 wide at that size, so only
        // the small angles are tried as floats.
        if (angle < 1000) Assert.Equal(wrapped, AngleUtils.NormalizedAngle((float)angle));
    }

    /// <summary>
    /// Taking 360 from any of these gives the same number again, so a loop of subtractions would
    /// not end.
    /// </summary>
    [Theory]
    [InlineData(float.PositiveInfinity)]
    [InlineData(float.NegativeInfinity)]
    [InlineData(float.MaxValue)]
    public void NoAngleLoopsForEver(float angle) => Assert.InRange(AngleUtils.NormalizedAngle(angle), -180f, 180f);

    [Fact]
    public void DivisionNamesTheZero()
    {
        // Whole numbers are cut towards zero: -7 / 2 is -3 and 1 / 2 is 0.
        Assert.Equal(new Vector3Int(3, -3, 0), MathUtils.ScaleDivision(new Vector3Int(7, -7, 1), new Vector3Int(2, 2, 2)));
        Assert.Equal(new Vector3(0.5f, 1f, 1.5f), MathUtils.ScaleDivision(new Vector3(1, 2, 3), new Vector3Int(2, 2, 2)));
        // Both Y and Z are zero; the message names the first of them.
        var fault = Assert.Throws<DivideByZeroException>(() => MathUtils.ScaleDivision(new Vector3Int(1, 2, 3), new Vector3Int(1, 0, 0)));
        Assert.Equal(
            "Attempted to divide the 'Y' component of the vector (1, 2, 3) by the 'Y' component of the vector (1, 0, 0). Division by zero is not allowed.",
            fault.Message);
    }

    [Theory] // degrees about x, y, z
    [InlineData(0, 0, 0)]
    [InlineData(0, 90, 0)]
    [InlineData(20, 200, 130)]
    [InlineData(180, 0, 0)]
    public void MatricesGiveTheirRotation(float x, float y, float z)
    {
        var rotation = Quaternion.Euler(x, y, z);
        var found = MathUtils.GetRotation(Matrix4x4.PositionRotationScale(Vector3.One, rotation, Vector3.One));
        // A quaternion and its negative are the same rotation, so the dot product may be 1 or -1.
        Assert.Equal(1f, MathF.Abs(Quaternion.Dot(rotation, found)), 4);
    }

    [Fact]
    public void CollidersTakeOverTheirObjectsScale()
    {
        using var world = new TestWorld();
        var box = world.Make<BoxCollider>();
        box.Center = Vector3.Up;
        box.Transform.LocalScale = new Vector3(2, -3, 1);
        MathUtils.NormalizeScale(box);
        // The centre keeps the sign of the scale, 1 × -3, while the size takes its absolute value,
        // as a size can't be negative.
        Assert.Equal((new Vector3(0, -3, 0), new Vector3(2, 3, 1), Vector3.One), (box.Center, box.Size, box.Transform.LocalScale));

        var capsule = world.Make<CapsuleCollider>();
        (capsule.Axis, capsule.Height, capsule.Radius) = (2, 1f, 1f);
        capsule.Transform.LocalScale = new Vector3(2, 3, 4);
        MathUtils.NormalizeScale(capsule);
        // Axis 2 is z, so the height grows by 4. The radius takes the larger of the other two
        // scales, 3.
        Assert.Equal((4f, 3f), (capsule.Height, capsule.Radius));
    }

    [Fact]
    public void TransformsFlipAndNamesLoseTheirMark()
    {
        using var world = new TestWorld();
        var thing = new SceneObject("Cup (Clone)");
        thing.Transform.LocalScale = new Vector3(2, 0, 1);
        // Flipping twice must give the same as once: the call sets the sign of x and doesn't turn
        // it round.
        for (int i = 0; i < 2; i++) thing.Transform.SetXScaleFlipped(true);
        Assert.Equal(new Vector3(-2, 0, 1), thing.Transform.LocalScale);
        thing.Transform.SetXScaleFlipped(false);
        Assert.Equal(new Vector3(2, 0, 1), thing.Transform.LocalScale);
        thing.RemoveCloneFromName();
        thing.RemoveCloneFromName();
        // Only the mark itself goes, so the space before it stays, and a second call finds nothing
        // to remove.
        Assert.Equal("Cup ", thing.Name);
    }

    [Fact]
    public void BoundsAndRectanglesGrow()
    {
        var bounds = new Bounds(Vector3.One * 50f, Vector3.One);
        bounds.EncapsulateListOfPoints([new(1, 2, 3), new(3, 2, 1)]);
        // The old bounds around 50 are dropped, not grown. The second argument is half the size:
        // from 1 to 3 gives 1, and y, the same in both points, gives 0.
        Assert.Equal(new Bounds(new(2, 2, 2), new(1, 0, 1)), bounds);
        var rect = new Rect(0, 0, 1, 1);
        rect.Encapsulate(new Vector2(-1, 3));
        rect.Encapsulate(new Rect(1, 1, 4, 1));
        // The point stretches it to x from -1 to 1 and y from 0 to 3; the rectangle then reaches x
        // = 5, so the width is 6.
        Assert.Equal(new Rect(-1, 0, 6, 3), rect);
        // The sign is ignored and the limit itself doesn't count: 2 isn't greater than 2.
        Assert.Equal((false, true), (new Vector3(1, -2, 0).IsAnyPartAbsGreaterThan(2f), new Vector3(1, -2, 0).IsAnyPartAbsGreaterThan(1.9f)));
    }

    [Fact]
    public void CommonCurvesHoldOrSwing()
    {
        // The wave repeats beyond its end, so 1.25 reads as 0.25, whereas Ease below holds its end
        // values.
        Assert.Equal((1f, -1f, 1f), (CommonCurves.Wave.Evaluate(0.25f), CommonCurves.Wave.Evaluate(0.75f), CommonCurves.Wave.Evaluate(1.25f)));
        Assert.Equal((0f, 1f, 0.25f), (CommonCurves.Ease.Evaluate(-1f), CommonCurves.Ease.Evaluate(2f), CommonCurves.Arc.Evaluate(0.5f)));
        var range = AnimationCurveExtensions.GetValueRange([CommonCurves.Wave, new Curve(new CurveKey(0.5f, 3f), new CurveKey(2f, 0f))]);
        // One range spans both curves: the low end comes from the wave, the high one from the key
        // at 3.
        Assert.Equal((-1f, 3f), (range.minValue, range.maxValue));
        // The keys are given out of order; the total is the time between the earliest and the
        // latest, 2 - 0.5.
        Assert.Equal(1.5f, new Curve(new CurveKey(2f, 0f), new CurveKey(0.5f, 3f)).TotalTime());
    }
}
