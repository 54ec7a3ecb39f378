/*
 * Plays the playground's balloon and bell with running physics and checks what a blow does to
 * them. The constructor opens the scene and brings the guest to the chimes, and as xUnit makes a
 * new instance for every case, no test sees what another has changed. Blows come in two ways: Hit
 * throws a body at a point, while the mouse tests take the balloon and swing it by moving the
 * pointer. AssertLooksLike then compares mesh and material with the thing that was struck, and
 * AssertInPicture asks the camera whether a point lies in its view.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The copycat balloon and the dinner bell of the playground.</summary>
public sealed class TrinketTests : IDisposable
{
    private readonly TestWorld world = new();

    public TrinketTests()
    {
        Resort.Open("Playground");
        world.GoTo("Playground/AtTheChimes");
    }

    public void Dispose() => world.Dispose();

    /// <summary>Lets one thing fly into the middle of another.</summary>
    private void Hit(Vector3 target, Body with, float speed)
    {
        with.IsKinematic = false;
        // Starts 0.4 above the target with the velocity set afresh, so the same body can be thrown
        // again. At speed 9 the gap is crossed in under 0.05 s and at 3 in about 0.13 s, well
        // within the 0.25 s that are run.
        with.SetPose(target + (0.4f * Vector3.Up), with.Rotation);
        with.Velocity = speed * Vector3.Down;
        world.Run(seconds: 0.25f);
    }

    [Fact]
    public void TheBalloonBecomesWhatItIsSwungInto()
    {
        var copier = Find<BalloonCopier>();
        var (item, balloon) = (copier.Get<PickupableItem>(), copier.Transform.Find("Balloon").SceneObject);
        TrackedPlayer.Hold(item);
        world.Run(seconds: 1);
        var duck = Assets.Load<PickupableItem>("Items/Duck").Copy();

        // The same duck hits twice: at speed 1 the balloon must survive, at 9 it must give way to
        // a replica, so the limit lies between the two.
        Hit(balloon.Transform.Position + (0.14f * Vector3.Up), duck.Rigidbody, speed: 1f);
        Assert.True(balloon.ActiveSelf);

        Hit(balloon.Transform.Position + (0.14f * Vector3.Up), duck.Rigidbody, speed: 9f);
        Assert.False(balloon.ActiveSelf);
        Assert.True(copier.GetBelow<Replica>().HasContent);
    }

    [Theory]
    [InlineData("AlarmClock")]
    [InlineData("Kaleidoscope")] // lies flat
    [InlineData("SunGlowStick")] // between others
    [InlineData("Wiggly")]
    public void TheMouseSwingsTheBalloonWithUse(string name)
    {
        var copier = Find<BalloonCopier>();
        world.Take(copier);
        var thing = Find<PickupableItem>(name);
        // The thing itself is at distance 0 and so belongs to the list too: neither it nor its
        // neighbours may be swept off.
        var others = World.Current.Scenes.FindAll<PickupableItem>().Where(i => !i.IsCurrInHand && Vector3.Distance(i.Transform.Position, thing.Transform.Position) < 0.4f).ToList();
        var heights = others.ConvertAll(static i => i.Transform.Position.y);
        world.PointAt(MousePlayer.MiddleOf(thing), 120);
        world.HoldKey(Key.E, 0.1f);
        world.Run(1f);
        AssertLooksLike(thing, copier);
        world.PointAt(thing.Transform.Position + new Vector3(2f, -0.8f, -0.5f), 60); // off at once, past what lies there
        world.Run(0.5f);
        for (int i = 0; i < others.Count; i++) Assert.InRange(others[i].Transform.Position.y, heights[i] - 0.1f, heights[i] + 0.1f); // still on its table
    }

    /// <summary>It became what it left, or passed.</summary>
    [Fact]
    public void ASwingMeansWhatItEndsAt()
    {
        var copier = Find<BalloonCopier>();
        world.Take(copier);
        foreach (string name in (string[])["AlarmClock", "Kaleidoscope", "Wiggly"])
        {
            var thing = Find<PickupableItem>(name);
            world.PointAt(MousePlayer.MiddleOf(thing), 130);
            world.Run(1f);
            AssertLooksLike(thing, copier);
        }
    }

    /// <summary>It hung upside down at the upper edge of the picture, ready for another blow. And what hangs
    /// at a post it never hit, as it came from above, where it was out of the picture.</summary>
    [Theory]
    [InlineData("AlarmClock")]
    [InlineData("BellStriker")]
    public void OneSeesWhatTheBalloonHasBecome(string name)
    {
        var copier = Find<BalloonCopier>();
        world.Take(copier);
        var thing = Find<PickupableItem>(name);
        world.PointAt(MousePlayer.MiddleOf(thing), 130);
        world.Run(1.5f);
        AssertLooksLike(thing, copier);
        // The y of a unit vector is the cosine of its tilt: above 0.8 means less than about 37
        // degrees from upright.
        Assert.True(copier.Transform.Up.y > 0.8f);
        AssertInPicture(copier.GetBelow<Replica>().Transform.Position);
    }

    /// <summary>The chimes hang from above: a hand that wanted to get over them left the picture.</summary>
    [Theory]
    [InlineData("CopyBalloon")]
    [InlineData("Kaleidoscope")]
    public void WhatIsHeldStaysInThePictureAmongTheChimes(string name)
    {
        var thing = Find<PickupableItem>(name);
        world.Take(thing);
        // The pattern takes names of exactly two characters that begin with C, so C1 would match
        // but not Chime.
        foreach (var chime in World.Current.Scenes.FindAll<Joint>().Where(static j => j.SceneObject.Name is ['C', _]))
            foreach (float height in (float[])[-0.03f, -0.06f, -0.2f, -0.7f])
            {
                world.PointAt(chime.Transform.Position + (height * Vector3.Up), 60);
                world.Run(1.4f);
                AssertInPicture(thing.PhysicsItem.Middle);
            }
    }

    /// <summary>
    /// z must be positive as well, since a point behind the camera can also come out between 0 and
    /// 1 in x and y.
    /// </summary>
    private static void AssertInPicture(Vector3 place) =>
        Assert.True(Rig.HMDCamera.WorldToViewport(place) is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f }, $"{Rig.HMDCamera.WorldToViewport(place)}");

    private static void AssertLooksLike(PickupableItem thing, BalloonCopier copier)
    {
        var look = thing.Get<MeshRenderer>();
        Assert.Contains(copier.GetBelow<Replica>().AllBelow<MeshRenderer>(), r => r.Mesh == look.Mesh && r.SharedMaterial == look.SharedMaterial);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the first one was lost
    public void TwoStrokesCallToDinner(bool isAnother)
    {
        var bell = Find<BellDinger>();
        int calls = 0;
        bell.OnBellDinged += () => calls++;
        var striker = (isAnother ? Assets.Load<PickupableItem>("Playground/BellStriker").Copy() : Find<PickupableItem>("BellStriker")).Rigidbody;
        for (int stroke = 0; stroke < 3; stroke++)
        {
            // Checked before each stroke: 0, 0, then 1, so the call comes with the second. The
            // third stroke must not add another.
            Assert.Equal(stroke < 2 ? 0 : 1, calls);
            Hit(bell.Transform.Position + (0.1f * Vector3.Down), striker, speed: 3f);
        }
        Assert.Equal(1, calls);
    }
}
