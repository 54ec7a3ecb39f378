/*
 * Plays the basketball game as a guest would, with flicked balls, the start button and the
 * options, and compares points and clock. The constructor stands the player at the basket. Game
 * and Clock are looked up anew at each use, so they also hold after a trip to another place.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Sports;

/// <summary>Baskets against the clock.</summary>
public sealed class CourtTests : IDisposable
{
    private readonly TestWorld world = new();

    public CourtTests()
    {
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheBasket");
    }

    public void Dispose() => world.Dispose();

    private static BasketballGameController Game => Find<BasketballGameController>();
    private static string Clock => Game.Transform.Find("Board/Time").Get<Engine.Text>().Value;

    private void PressStart()
    {
        Game.Transform.Find("Board/Time").Get<Engine.Text>().Value = ""; // as the board shows between games what this waits for
        world.Press(Find<PushableButton>("CourtButton"));
        // The first text that begins with 0:2 has to be 0:25, so a game that starts with less time
        // on the clock fails here. After 900 steps the wait gives up.
        for (int i = 0; i < 900 && !Clock.StartsWith("0:2", StringComparison.Ordinal); i++) world.Step();
        Assert.Equal("0:25", Clock);
    }

    [Fact]
    public void AMousePressesStartAndScores()
    {
        PressStart();
        // Up to four throws are allowed, and the loop stops at the first point, which is why
        // exactly 1 is expected.
        for (int i = 0; i < 4 && Game.Points == 0; i++)
        {
            var ball = World.Current.Scenes.FindAll<LobbedBall>().MinBy(static b => Vector3.Distance(b.Transform.Position, Game.Transform.ToWorldPoint(new(0f, 0.8f, 0.66f))));
            world.FlickAt(ball, Game.Transform.ToWorldPoint(new(0f, 2.35f, 3.5f)));
            world.Run(0.5f);
        }
        Assert.Equal(1, Game.Points);

        // Left in the middle, it is over, and begins anew on return.
        world.GoTo("Square/AtTheFountain");
        world.GoTo("Sports/AtTheBasket");
        world.Run(1.5f);
        Assert.Equal("0:00", Clock);
        PressStart();
        Assert.Equal(0, Game.Points);
        Assert.NotEmpty(World.Current.Scenes.FindAll<LobbedBall>());
    }

    [Fact]
    public void WhoLooksAtTheOptionsLosesNoTime()
    {
        PressStart();
        world.Press(Key.Escape);
        // Ten seconds pass without moving the clock, and later two take it from 0:25 to 0:23, so
        // it runs on where it stopped.
        world.Run(10f);
        Assert.Equal("0:25", Clock);
        world.Press(Key.Escape);
        world.Run(2f);
        Assert.Equal("0:23", Clock);
    }

    [Fact]
    public void OfWhatFliesThroughTheRingsThereIsAlwaysAnother()
    {
        world.GoTo("Sports/OnTheCourt");
        var ball = Find<PickupableItem>("Tossed");
        var place = ball.Transform.Position;
        ball.Rigidbody.Velocity = new(0f, 6f, 9f);
        world.Run(8f);
        Assert.Contains(World.Current.Scenes.FindAll<PickupableItem>(), i => i.WorldItem.Data == ball.WorldItem.Data && Vector3.Distance(i.Transform.Position, place) < 0.1f);
    }

    [Fact]
    public void PointsCountAlsoBetweenGames()
    {
        for (int points = 1; points <= 4; points++) // one more than there are balls at first
        {
            var ball = World.Current.Scenes.FindAll<LobbedBall>()[0];
            // No game is started; the ball is set into the ring and falls through it for one point
            // a round.
            ball.Get<PickupableItem>().Rigidbody.SetPose(Game.Transform.Find("Still/Props/Hoop/Ring").Position, Quaternion.Identity);
            world.Run(1.5f);
            Assert.Equal(points, Game.Points);
        }
    }

    [Fact]
    public void WhatRollsOffTheCourtLiesOnTheGrass()
    {
        var ball = Find<PickupableItem>("Ball2");
        var court = Game.Transform.Parent;
        ball.Rigidbody.Position = court.ToWorldPoint(new(0f, 1f, -7f));
        world.Run(3f);
        // Measured in the court's own space: a ball below -0.5 would have fallen through the
        // ground.
        Assert.InRange(court.ToLocalPoint(ball.Transform.Position).y, -0.5f, 1f);
    }
}
