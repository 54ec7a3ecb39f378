/*
 * Checks how a transform turns local poses into world poses and back, and how it keeps its parent
 * and children in order. Make builds a named object with a local pose and scale, and Same compares
 * points with a small tolerance for rounding. Several tests use mirrored, flat or tiny scales,
 * since there the way back from world to local is easily lost.
 */
namespace Tidewick.Tests.Objects;

public sealed class TransformTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Within a row, each parent's three factors differ in sign but not in size. Uneven sizes could
    /// shear a turned child, and no position, rotation and scale can express that.
    /// </summary>
    [Theory] // scale of the old and of the new parent
    [InlineData(1, 1, 1, 1, 1, 1)]
    [InlineData(2, 2, 2, 0.1f, 0.1f, 0.1f)]
    [InlineData(-1, 1, 1, 1, 1, 1)]
    [InlineData(1, 1, 1, 2, -2, 2)]
    [InlineData(-1, -1, -1, 3, 3, -3)]
    public void ChangesParentInPlace(float x1, float y1, float z1, float x2, float y2, float z2)
    {
        var first = Make("First", null, new(1, 2, 3), Quaternion.Euler(10, 20, 30), new(x1, y1, z1));
        var second = Make("Second", Make("Top", null, Vector3.Left, Quaternion.Euler(0, 70, 0), new(1, 1, -1)), new(-4, 0, 1), Quaternion.Euler(90, 0, 45), new(x2, y2, z2));
        var cup = Make("Cup", first, new(0.5f, 0, 0.25f), Quaternion.Euler(5, 50, -70), new(0.5f, 0.5f, 0.5f));
        // The origin and the tips of the three axes together show position, rotation, scale and
        // mirroring, which comparing the position alone would miss.
        var corners = Corners(cup);

        cup.SetParent(second);
        Assert.All(Corners(cup).Zip(corners), c => Same(c.First, c.Second));

        var (position, rotation) = (cup.LocalPosition, cup.LocalRotation);
        // Now the local numbers stay as they are, and the place in the world may change.
        cup.SetParent(first, keepWorldPose: false);
        Same(position, cup.LocalPosition);
        Assert.Equal(0f, Quaternion.Angle(rotation, cup.LocalRotation));

        static Vector3[] Corners(Transform t) => [t.Position, t.ToWorldPoint(Vector3.Right), t.ToWorldPoint(Vector3.Up), t.ToWorldPoint(Vector3.Forward)];
    }

    /// <summary>What is set anew to its place is left alone, but the slowest movement isn't.</summary>
    [Fact]
    public void OnlyARealChangeCounts()
    {
        var thing = Make("Thing", null, new(1, 2, 3), Quaternion.Euler(10, 20, 30), Vector3.One);
        _ = thing.ToWorld;
        uint version = thing.Version;
        // The same angles give the same quaternion to the last bit, so even an exact comparison
        // finds nothing new.
        thing.SetLocalPose(new(1, 2, 3), Quaternion.Euler(10, 20, 30));
        thing.LocalScale = Vector3.One;
        Assert.Equal(version, thing.Version);

        // Floats near 3 lie about 0.00000024 apart, so this is some four steps away. A comparison
        // with a usual tolerance would swallow it, and slow movement would stand still.
        thing.SetLocalPose(new(1, 2, 3.000001f), thing.LocalRotation);
        Assert.NotEqual(version, thing.Version);
        Assert.Equal(3.000001f, thing.Position.z);
    }

    [Fact]
    public void ReadsBackWhatIsSetInTheWorld()
    {
        // The uneven scale with one mirrored axis makes each setter below undo more than a plain
        // turn.
        var parent = Make("Parent", null, new(1, 2, 3), Quaternion.Euler(10, 200, 30), new(2, -1, 0.5f));
        var child = Make("Child", parent, Vector3.One, Quaternion.Identity, Vector3.One);
        var turn = Quaternion.Euler(40, 50, 60);

        child.SetPose(new(7, 8, 9), turn);
        Same(new(7, 8, 9), child.Position);
        Assert.Equal(0f, Quaternion.Angle(turn, child.Rotation), 0.1f);

        child.Forward = Vector3.Left;
        Same(Vector3.Left, child.Forward);
        child.Up = Vector3.Back;
        Same(Vector3.Back, child.Up);
        child.LookAt(child.Position + Vector3.One);
        Same(Vector3.One.Normalized, child.Forward);
        Same(Vector3.One, child.ToLocalPoint(child.ToWorldPoint(Vector3.One)));
        Same(Vector3.One, child.ToLocalVector(child.ToWorldVector(Vector3.One)));
        Same(Vector3.One, child.ToLocalDirection(child.ToWorldDirection(Vector3.One)));
        // A direction is turned but not stretched: its length stays 1 although the parent scales
        // by 2, -1 and 0.5.
        Assert.Equal(1f, child.ToWorldDirection(Vector3.Up).Length, 1e-4f);
    }

    [Fact]
    public void FlatScaleDoesNotSpoilPoses()
    {
        var flat = Make("Flat", null, Vector3.Up, Quaternion.Identity, new(1, 0, 1));
        var child = Make("Child", flat, Vector3.One, Quaternion.Identity, Vector3.One);
        // The height is 1 * 0 + 1 = 1: the flat scale swallows the child's own, and the parent's
        // is added.
        Same(new(1, 1, 1), child.Position);
        // No local height can reach 4 through a factor of 0. The result only has to be a number,
        // as a division by that 0 would spread NaN to whatever hangs below.
        child.Position = new(3, 4, 5);
        Assert.False(float.IsNaN(child.Position.LengthSquared));
        child.SetParent(null);
        Assert.False(float.IsNaN(child.LocalScale.LengthSquared));
    }

    [Fact]
    public void FamilyKeepsItsOrder()
    {
        var parent = Make("Parent", null, default, Quaternion.Identity, Vector3.One);
        // The tuple is evaluated from left to right, so "b" is already there when b_ looks it up
        // as the parent of "c".
        var (a, b, c) = (new SceneObject("a", parent).Transform, new SceneObject("b", parent).Transform, new SceneObject("c", b_()).Transform);
        Assert.Same(c, parent.Find("b/c"));
        Assert.Null(parent.Find("b/d"));

        b_().SiblingIndex = 0;
        Assert.Same(b, parent.Child(0));
        // The new parent hangs two levels below, so this would close a ring. It is refused with an
        // error, and the parent stays at the top.
        parent.SetParent(c);
        world.ExpectError("hangs on it");
        Assert.Null(parent.Parent);

        // A transform can't be destroyed without its object: this only reports an error, and b is
        // still whole for the next call.
        EngineObject.DestroyNow(b);
        world.ExpectError("destroy the object");
        EngineObject.DestroyNow(b.SceneObject);
        Assert.Equal(1, parent.ChildCount);
        Assert.Same(a, parent.Child(0));

        Transform b_() => parent.Find("b");
    }

    private static Transform Make(string name, Transform parent, Vector3 at, Quaternion turn, Vector3 scale)
    {
        var t = new SceneObject(name, parent).Transform;
        t.SetLocalPose(at, turn);
        t.LocalScale = scale;
        return t;
    }

    private static void Same(Vector3 a, Vector3 b) => Assert.True(Vector3.Distance(a, b) < 1e-4f, $"{a} is not {b}");

    [Theory]
    [InlineData(0f)]
    [InlineData(1e-12f)]
    [InlineData(1e-13f)]
    [InlineData(1e-14f)]
    public void WhatHangsOnSomethingTinyIsStillSomewhereOnceThatHasGrown(float size)
    {
        var parent = new SceneObject("Parent").Transform;
        parent.LocalScale = Vector3.One * size;
        var child = new SceneObject("Child", null, new Vector3(1f, 2f, 3f)).Transform;
        child.SetParent(parent);
        parent.LocalScale = Vector3.One;
        // One infinite or NaN coordinate spoils the squared length, so this covers all three.
        // Dividing by the size would turn 3 into 3e12 at 1e-12, which is still finite, but has no
        // answer at 0.
        Assert.True(float.IsFinite(child.Position.LengthSquared), $"{child.Position}");
    }
}
