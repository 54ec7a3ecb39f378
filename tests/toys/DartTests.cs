/*
 * Throws darts at the game's boards and at plain things, and checks what they stick to and when
 * the game ends. The constructor opens the mountain with the lodge's task done, since the games
 * room is there. Two tests play by mouse or button, while Throw sends a dart at any transform
 * without the game. A dart that sticks hangs below an object named "Stick", which is how the tests
 * tell a hit.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>Darts in the lodge's games room.</summary>
public sealed class DartTests : IDisposable
{
    private readonly TestWorld world = new();

    public DartTests()
    {
        Resort.Open("Mountain");
        Complete("WarmLodge");
        world.GoTo("Mountain/Mountain_GamesRoom");
        world.Run(1.5f);
    }

    public void Dispose() => world.Dispose();

    private static DartController[] Darts => [.. World.Current.Scenes.FindAll<DartController>()];

    /// <summary>From two metres ahead.</summary>
    private DartController Throw(Transform at, Vector3 off = default, float aside = 0f, float spin = 0f)
    {
        // The dart starts 1.2 before the target and at a speed of 7 needs about 0.17 seconds, well
        // within the 0.7 that are run. The slight push upwards makes up for its fall. The angle
        // aside turns only the dart and not its flight, so it arrives slanted.
        var way = at.Forward;
        var from = at.ToWorldPoint(off) - (way * 1.2f);
        var dart = SpawnUtils.SpawnFromTemplate<DartController>(
            Assets.Load<SceneObject>("Mountain/Dart"), from, Quaternion.LookRotation(Quaternion.AngleAxis(aside, Vector3.Up) * way));
        dart.GrabbableItem.Rigidbody.Velocity = (way * 7f) + (Vector3.Up * 0.7f);
        dart.GrabbableItem.Rigidbody.AngularVelocity = at.Right * spin;
        world.Run(0.7f);
        return dart;
    }

    private void PushButton()
    {
        world.PushIn(Find<PushableButton>("DartButton"));
        world.Run(1.5f);
    }

    [Theory] // from the middle upwards, as far as it goes; or from below, up to the middle
    [InlineData(0f, 12)]
    [InlineData(0.5f, 4)]
    [InlineData(0.9f, 8)]
    public void TheMouseHitsTheMiddle(float metresBelow, int framesOfFlick)
    {
        world.Press(Find<PushableButton>("DartButton").Transform.Position, frames: 150);
        world.Run(1.5f);
        var dart = Darts.Single(); // who has never played gets the easy one
        world.Take(dart);
        world.PointAt(dart.Transform.Position + new Vector3(-0.2f, 0.3f, -0.3f), 60);
        world.Run(1.5f);
        var middle = Find<Collider>("Middle1").Transform.Position;
        world.PointAt(middle + (Vector3.Down * metresBelow), 120);
        // From the middle the flick is a fixed 30 pixels a frame, 360 in all. From below, the way
        // to the middle is shared out over the frames, so that the mouse ends up just there.
        var push = metresBelow == 0f ? new Vector2(0f, 30f) : Input.Mouse.PushTo(middle) / framesOfFlick;
        world.PushMouse(push, frames: framesOfFlick);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(0.5f);
        Assert.Equal("Stick", dart.Transform.Parent.Name);
        var hit = dart.Transform.Position;
        world.Run(3f);
        Assert.True(IsDone("MiddleHit"), $"{hit} instead of {middle}");
        Assert.True(dart == null); // it went down with the board
    }

    [Fact]
    public void WhoHasNeverPlayedFindsTheButtonAgain()
    {
        var button = Find<PushableButton>("DartButton").Transform;
        var place = Find<DartGame>("Darts").Transform.Parent.SceneObject;
        // Switching the place off and on must bring the button back to the same height, or a
        // beginner couldn't start a game.
        float up = button.Position.y;
        place.SetActive(false);
        world.Run(0.5f);
        place.SetActive(true);
        world.Run(1.5f);
        Assert.Equal(up, button.Position.y, 0.01f);
    }

    [Fact]
    public void TimeRunsOut()
    {
        // Who has hit the middle before is given two darts, the easy one and the hard one, instead
        // of one.
        Complete("MiddleHit");
        PushButton();
        Assert.Equal(2, Darts.Length);
        var game = Find<DartGame>("Darts");
        // The dart must be read before the point lets go of it, as it is no longer attached there
        // afterwards.
        var dart = Find<AttachPoint>("HardOne").FirstAttachedItem;
        Find<AttachPoint>("HardOne").ForceDetachChildren(playEffects: false);
        dart.Rigidbody.IsKinematic = true; // as if it were in a hand
        world.Run(1.5f);
        var middle = Find<Transform>("Hard").Find("Middle1");
        Assert.True(middle.Position.y > 1.4f);
        dart.Rigidbody.IsKinematic = false;
        // Set half a unit before the middle and pointing at it, so the hit doesn't depend on aim.
        dart.Rigidbody.SetPose(middle.Position - (middle.Forward * 0.5f), middle.Rotation);
        dart.Rigidbody.Velocity = (middle.Forward * 7f) + (Vector3.Up * 0.3f);
        world.Run(0.5f);
        Assert.Equal("10", Find<Engine.Text>("Points").Value);
        // Who leaves finds it put away, and can play again.
        var place = game.Transform.Parent.SceneObject;
        place.SetActive(false);
        world.Run(0.5f);
        place.SetActive(true);
        world.Run(1f);
        PushButton();
        Find<AttachPoint>("EasyOne").ForceDetachChildren(playEffects: false);
        world.Run(1.5f);
        Assert.True(Find<Transform>("Easy").Find("Middle1").Position.y > 1.4f);
        // The easy board is up after its dart was taken. With no throw at all, it must be down
        // again 22 seconds later.
        world.Run(22f);
        Assert.False(Find<Transform>("Easy").Find("Middle1").Position.y > 0f);
    }

    [Fact]
    public void ADartSticksToWhatItHitsSquarely()
    {
        var wall = new SceneObject("Wall", null, new Vector3(40f, 1f, 40f)).Transform;
        wall.SceneObject.Add(new BoxCollider { Size = new Vector3(3f, 3f, 0.1f) });
        var dart = Throw(wall);
        // Thrown half a unit to the side of the first dart, so that it meets the bare wall and
        // only the slant can keep it from sticking.
        var slant = Throw(wall, new Vector3(0.5f, 0f, 0f), aside: 50f);
        Assert.Equal(("Stick", false), (dart.Transform.Parent.Name, slant.Get<AttachItem>().HasParent));
        Assert.Equal("Stick", Throw(wall, new Vector3(-0.5f, 0f, 0f), spin: -7f).Transform.Parent.Name); // a flick turns the hand
        // It goes with what it hit, and comes off again.
        var duck = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Items/Duck"), new Vector3(45f, 1f, 45f));
        duck.Get<Body>().UseGravity = false;
        var second = Throw(duck.Transform, new Vector3(0f, 0.05f, 0f));
        Assert.True(second.Transform.IsBelow(duck.Transform));
        duck.Get<Body>().SetPose(new Vector3(50f, 2f, 50f), Quaternion.Identity);
        world.Step(2);
        Assert.InRange(Vector3.Distance(second.Transform.Position, duck.Transform.Position), 0f, 0.3f);
        // The dart must be off the duck before the duck is destroyed, because whatever hangs below
        // an object goes with it.
        second.Get<AttachItem>().ParentPoint.ForceDetachChildren(playEffects: false);
        world.Run(0.5f);
        Assert.False(second.Get<AttachItem>().HasParent);
        EngineObject.DestroyNow(duck.SceneObject);
        world.Run(0.5f);
        Assert.True(second);
    }

    [Fact]
    public void WhatBreaksLetsGoOfADart()
    {
        var jelly = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Items/Jelly"), new Vector3(45f, 1f, 45f));
        jelly.Get<Body>().UseGravity = false;
        var dart = Throw(jelly.Transform, new Vector3(0f, 0.05f, 0f));
        Assert.True(dart.Transform.IsBelow(jelly.Transform));
        // Letting go of the jelly's children stands for its breaking. The dart must be free at
        // once, without a step in between.
        jelly.ForceDetachChildren(playEffects: false);
        Assert.False(dart.Get<AttachItem>().HasParent);
    }
}
