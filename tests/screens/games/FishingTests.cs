/*
 * Checks scoring, lives and the end of the fishing game, played in an Arcade. A test starts the
 * game with a push up, waits until something swims by and puts it into the net with Catch. Rubbish
 * costs a life, so both tests count down from three and then look at the banner.
 */
namespace Tidewick.Tests.Screens;

public class FishingTests
{
    [Fact]
    public void FishArePointsAndThreePiecesOfRubbishAreTheEnd()
    {
        using var arcade = new Arcade(VirodidevContentID.GameRaraVuvovi);
        arcade.World.Run(0.6f);
        arcade.Push(0f, 1f);
        arcade.Until(() => arcade.All<RaraVuvovi_Fish>().Length > 0);
        Assert.Equal("ROUND 1\n<size=7>CATCH THOSE FISH!", arcade.Find<Engine.Text>("Banner").Value);
        Catch(arcade, arcade.All<RaraVuvovi_Fish>()[0]);
        Assert.Equal(("SCORE: 10", "HIGHSCORE: 10"), (arcade.Find<Engine.Text>("Score").Value, arcade.Find<Engine.Text>("HighScore").Value));

        for (int lives = 3; lives > 0; lives--)
        {
            // Lives are shown as children that are switched on, so counting the active ones before
            // each catch follows them from 3 to 1.
            Assert.Equal(lives, arcade.Find<Transform>("Lives").Children.ToArray().Count(static l => l.SceneObject.ActiveSelf));
            arcade.Until(() => arcade.All<RaraVuvovi_Trash>().Length > 0, 60f);
            Catch(arcade, arcade.All<RaraVuvovi_Trash>()[0]);
            arcade.World.Run(1.1f);
        }
        Assert.Equal("GAME OVER", arcade.Find<Engine.Text>("Banner").Value);
        arcade.Until(() => arcade.Find<Transform>("Menu").SceneObject.ActiveSelf);
        Assert.Empty(arcade.All<RaraVuvovi_Fish>());
    }

    [Fact]
    public void AnEndUnderTheNextRoundsBannerIsReadAllTheSame()
    {
        using var arcade = new Arcade(VirodidevContentID.GameRaraVuvovi);
        arcade.World.Run(0.6f);
        arcade.Push(0f, 1f);
        var (net, banner) = (arcade.Find<RaraVuvovi_Net>(), arcade.Find<Engine.Text>("Banner"));
        for (int lives = 3; lives > 0; lives--)
        {
            // With the net off and the piece held still, the test alone decides when a life is
            // lost. That lets the last one wait for the banner of round 2.
            net.Enabled = false; // catches nothing by itself
            arcade.Until(() => arcade.All<RaraVuvovi_Trash>().Length > 0);
            var piece = arcade.All<RaraVuvovi_Trash>()[0];
            piece.Enabled = false; // drifts no further
            if (lives == 1) arcade.Until(() => banner.Value.StartsWith("ROUND 2", StringComparison.Ordinal), 60f);
            // Has to be on again before Catch, which only moves the piece and leaves the taking to
            // the net.
            net.Enabled = true;
            Catch(arcade, piece);
            if (lives > 1) arcade.World.Run(1.1f);
        }
        // Long enough for the round's banner to run out; it must not hide or replace the words
        // that came during it.
        arcade.World.Run(2f);
        Assert.Equal((true, "GAME OVER"), (banner.IsActive, banner.Value));
    }

    /// <summary>
    /// Moves the thing to a point 1.1 above the net's origin, in the net's own space, and gives the
    /// game three steps. A caught thing is destroyed and then compares equal to null.
    /// </summary>
    private static void Catch(Arcade arcade, Component thing)
    {
        thing.Transform.Position = arcade.Find<RaraVuvovi_Net>().Transform.ToWorldPoint(new Vector3(0f, 1.1f, 0f));
        arcade.World.Step(3);
        Assert.True(thing == null);
    }
}
