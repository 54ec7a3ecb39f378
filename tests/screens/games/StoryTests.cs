/*
 * Reads the story game as a player would: push right to go on or to choose, push down for the next
 * answer. Text appears over time, so the tests wait for it with Until and let the world run a
 * little before the next push. The second test replaces the running story with choices of its own
 * and listens to OnChoiceMade for the result.
 */
namespace Tidewick.Tests.Screens;

public class StoryTests
{
    [Fact]
    public void WhoeverReadsToAnEndHasIt()
    {
        using var arcade = new Arcade(VirodidevContentID.GameDuzodeDivoru);
        Assert.Equal("0 / 6 Endings Complete", arcade.Find<Engine.Text>("Endings").Value);
        arcade.World.Run(0.5f);
        arcade.Push(1f, 0f);
        Read("It is raining");
        arcade.Push(1f, 0f);
        Read("Good evening!");
        Assert.Equal("Kendro", arcade.Find<Transform>("Line").Find("Name/Words").Get<Engine.Text>().Value);
        arcade.Push(1f, 0f);
        var option = arcade.Find<Engine.Text>("Option");
        arcade.Until(() => option.Value == "I will look for it");
        arcade.World.Run(0.5f);
        arcade.Push(0f, -1f);
        Assert.Equal("Good night", option.Value);
        arcade.World.Run(0.5f);
        arcade.Push(1f, 0f);
        var ending = arcade.Find<Transform>("Ending").Find("Words").Get<Engine.Text>();
        arcade.Until(() => ending.Value.EndsWith("GOOD NIGHT", StringComparison.Ordinal));
        arcade.World.Run(0.6f);
        arcade.Push(1f, 0f);
        Assert.Equal("1 / 6 Endings Complete", arcade.Find<Engine.Text>("Endings").Value);
        Assert.True(arcade.Find<Transform>("Menu").SceneObject.ActiveSelf);

        // The right beginning is not enough: the line's On object must be active too before the
        // next push. Only the beginning is compared, so callers need not repeat the whole line.
        void Read(string start)
        {
            var line = arcade.Find<Transform>("Line");
            arcade.Until(() => line.Find("Words").Get<Engine.Text>().Value.StartsWith(start, StringComparison.Ordinal) && line.Find("On").SceneObject.ActiveSelf);
            arcade.World.Run(0.5f);
        }
    }

    [Fact]
    public void HiddenAnswersAreNeverOffered()
    {
        using var arcade = new Arcade(VirodidevContentID.GameDuzodeDivoru);
        var game = arcade.Find<DuzodeDivoru_Manager>();
        // -2 is neither an index nor the -1 that stands for no valid choice, so an event that
        // never came would be noticed.
        int made = -2;
        game.OnChoiceMade += choice => made = choice;
        arcade.World.Run(0.5f);
        arcade.Push(1f, 0f);
        arcade.World.Run(1f);
        // Null and empty answers are skipped, yet keep their places. Of indices 0 to 3 only 1 and
        // 3 are offered, stepping down goes round from Ring to Knock, and choosing Ring reports 3,
        // not 1.
        Show(null, "Knock", "", "Ring");
        var option = arcade.Find<Engine.Text>("Option");
        Assert.Equal("Knock", option.Value);
        foreach (string next in (string[])["Ring", "Knock", "Ring"])
        {
            arcade.Push(0f, -1f);
            Assert.Equal(next, option.Value);
            arcade.World.Run(0.5f);
        }
        arcade.Push(1f, 0f);
        arcade.World.Run(0.5f);
        Assert.Equal(3, made);

        // With nothing to offer, the choice reports -1 without a push and logs an error, which has
        // to be expected here.
        Show(null, "");
        Assert.Equal(-1, made);
        arcade.World.ExpectError("invalid choice object");

        void Show(params string[] options)
        {
            // The story's own routines must stop first, or they would go on beside this choice.
            game.StopRoutines();
            game.RunChoice("?", default, options, default);
            arcade.World.Run(0.7f);
        }
    }
}
