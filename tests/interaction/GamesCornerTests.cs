/*
 * Works the wheel, sign, bell, string toy, bolted door, lid and boat of the "Resort" scene, and
 * checks how each moves and where it stops. Take grasps a named thing at a given spot, Reach moves
 * the hand with the grip closed or open, and LetGo opens the grip where the hand is. One test uses
 * the mouse instead of the hand.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>A hand at the games by the hotel's wall.</summary>
public sealed class GamesCornerTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly InteractionHandController hand;

    public GamesCornerTests()
    {
        Resort.Open("Resort");
        hand = Rig.Hands[1].InteractionHandController;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    // The fingers point towards the wall.
    private void Reach(Vector3 place, int frames, bool grip, int wait = 2) => world.Reach(place, frames, grip, turn: 180f, wait);

    private GrabbableItem Take(string name, Vector3 spot = default)
    {
        var thing = Find<GrabbableItem>(name);
        world.Grasp(thing, spot, turn: 180f);
        return thing;
    }

    /// <summary>
    /// One frame at the hand's present place, so that letting go does not also pull.
    /// </summary>
    private void LetGo() => Reach(hand.GetGrabPointPos(), 1, grip: false);

    [Fact]
    public void AWheelSpinsOnAndComesToRestOnAField()
    {
        var wheel = Find<GrabbableSpinner>("Wheel");
        // NaN lies in no range, so the check on `snapped` fails if the event never comes.
        float snapped = float.NaN;
        wheel.OnSnapped += angle => snapped = angle;
        Take("Wheel", new(0.05f, 0.15f, 0.1f));
        Reach(wheel.Transform.Parent.ToWorldPoint(new(0.05f, -0.1f, 0.2f)), 10, grip: true, wait: 0);
        float inHand = wheel.RotationAngle;
        Assert.InRange(inHand, 30f, 90f);
        LetGo();
        world.Run(9f);
        Assert.InRange(snapped, inHand + 360f, inHand + 3600f);
        Assert.Equal(snapped, wheel.RotationAngle);
        // Eight times the angle must make whole turns, so the wheel stops at multiples of 45
        // degrees: 405 * 8 = 3240 = 9 * 360.
        Assert.Equal(0f, Maths.DeltaAngle(0f, snapped * 8f), 0.1f);
    }

    [Fact]
    public void ASignTurnsWithTheWristAsFarAsItCan()
    {
        var sign = Find<RotatingSliderHandle>("CrookedSign");
        Take("CrookedSign", new(0f, -0.29f, -0.03f));
        var place = hand.GetGrabPointPos();
        // The sign starts at about -5 degrees and follows the wrist, so roll 15 gives 10. Roll 50
        // would give 45, but the sign stops at 25. The excess is not stored: back at roll 48 it
        // has already turned by 2 to 23, and at 40 it is at 15. It still counts as locked at 23,
        // but not at 15.
        foreach (var (roll, angle, isAtEnd) in new[] { (15f, 10f, false), (50f, 25f, true), (48f, 23f, true), (40f, 15f, false) })
        {
            TrackedPlayer.Reach(place, 10, grip: true, turn: 180f, roll);
            world.Step(15);
            Assert.Equal(angle, sign.Angle, 1f);
            Assert.Equal(angle, AngleUtils.NormalizedAngle(sign.Transform.LocalEulerAngles.z), 1f);
            Assert.Equal(isAtEnd, sign.UpperLocked);
        }
    }

    [Fact]
    public void TheMouseHangsASignStraight()
    {
        world.GoTo("Resort/AtTheGames");
        var sign = Find<RotatingSliderHandle>("CrookedSign");
        var rim = new Vector3(-0.24f, -0.2f, -0.02f);
        world.PointAt(sign.Transform.ToWorldPoint(rim), 110);
        world.HoldButton(true);
        Assert.Equal(-5f, sign.Angle, 1f);
        // Where the rim would be on an unturned sign: the offset is added in the parent's space,
        // without the sign's own rotation.
        world.PointAt(sign.Transform.Parent.ToWorldPoint(sign.Transform.LocalPosition + rim), 60);
        Assert.Equal(0f, sign.Angle, 2f);
        world.HoldButton(false);
        world.Step(40);
        Assert.Equal(0f, sign.Angle, 2f);
    }

    [Fact]
    public void ABellRingsOncePerPullAndItsCordHangsStillAgain()
    {
        var cord = Find<PullCordController>("Cord");
        int rings = 0;
        cord.OnPullCordPulled += _ => rings++;
        for (int pull = 1; pull <= 2; pull++)
        {
            var handle = Take("Handle", new(0f, -0.045f, 0f));
            var rest = handle.Transform.Position;
            Reach(rest + (Vector3.Down * 0.4f), 25, grip: true);
            // At 0.4 down the handle has slipped out of the hand, although the grip is still
            // closed.
            Assert.False(handle.IsCurrInHand);
            LetGo();
            world.Step(30);
            Assert.Equal(pull, rings);
            Assert.InRange(Vector3.Distance(rest, handle.Transform.Position), 0f, 0.001f);
        }
    }

    [Fact]
    public void AStringWindsItselfUpAndTheToyDances()
    {
        var crab = Find<PickupableItem>("TinCrab").Transform;
        int dances = 0;
        Find<PullStringController>("String").OnActivated += _ => dances++;
        foreach (float pull in new[] { 0.07f, 0.16f }) // only the second is far enough
        {
            var ring = Take("Ring", new(0f, 0.01f, 0.03f)).Transform;
            Reach(hand.GetGrabPointPos() + (ring.Forward * pull), 25, grip: true);
            LetGo();
            world.Step(60);
            Assert.Equal(default, ring.LocalPosition);
        }
        Assert.Equal(1, dances);
        float highest = 0f;
        for (int i = 0; i < 60; i++)
        {
            world.Step();
            highest = MathF.Max(highest, crab.Position.y);
        }
        Assert.InRange(highest, 0.75f, 0.8f);
    }

    [Fact]
    public void ABoltKeepsTheDoorAndWhatIsBehindIt()
    {
        var (door, duck) = (Find<GrabbableHinge>("Door-2"), Find<GrabbableItem>("Duck-4"));
        Assert.False(duck.Enabled);
        var knob = Take("Knob");
        Reach(knob.Transform.Position + new Vector3(0.1f, 0f, 0.08f), 15, grip: true);
        LetGo();
        // The knob alone opens nothing while the bolt is closed.
        Assert.True(door.IsLowerLocked);

        Take("Bolt", new(-0.05f, 0f, -0.02f));
        Reach(hand.GetGrabPointPos() + (door.Transform.Right * -0.1f), 15, grip: true);
        LetGo();
        Assert.True(duck.Enabled);
        Take("Door-2", new(0.31f, 0.23f, -0.03f));
        // SpotAt gives the place that this part of the door has at 60 degrees, so the hand can
        // lead it there.
        Reach(door.SpotAt(60f, new(0.31f, 0.23f, -0.03f)), 25, grip: true);
        Assert.InRange(door.CurrentAxisValue, 40f, 75f);
    }

    [Fact]
    public void AnOpenLidStaysOpen()
    {
        var lid = Find<GrabbableHinge>("Lid");
        var front = new Vector3(0f, 0.03f, -0.22f);
        Take("Lid", front);
        // Three stages keep the hand near the arc that the front edge describes.
        foreach (float angle in new[] { 40f, 80f, 110f }) Reach(lid.SpotAt(angle, front), 12, grip: true);
        LetGo();
        // The hand goes well away, so that it does not hold the lid up.
        Reach(lid.Transform.Position + new Vector3(0f, 0.6f, 0.6f), 20, grip: false);
        world.Run(2f);
        Assert.True(lid.IsUpperLocked, $"It is open by {lid.CurrentAxisValue}");
    }

    [Fact]
    public void ABoatKeepsToItsRail()
    {
        var boat = Take("Boat", new(0f, 0.05f, 0f)).Transform;
        float start = boat.LocalPosition.x;
        Reach(hand.GetGrabPointPos() + new Vector3(-0.15f, 0.05f, 0.04f), 20, grip: true);
        // The rail's x runs against the hand's, so -0.15 becomes +0.15, and the hand's y and z
        // have no effect.
        Assert.Equal(new Vector3(start + 0.15f, 0.008f, 0f), boat.LocalPosition, (a, b) => Vector3.Distance(a, b) < 0.02f);
        Reach(hand.GetGrabPointPos() + new Vector3(-0.4f, 0f, 0f), 20, grip: true);
        // Another 0.4 would lead to start + 0.55, but the boat stops at 0.29.
        Assert.Equal(new Vector3(0.29f, 0.008f, 0f), boat.LocalPosition, (a, b) => Vector3.Distance(a, b) < 0.001f);
    }
}
