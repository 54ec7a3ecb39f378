/*
 * Runs four small games in an Arcade and compares their state and visible objects with what a
 * player should get. Input comes as pushes, as leaning, or by putting the hand or the crab
 * straight onto a thing and stepping the world so that the contact is noticed. Two of the tests
 * also leave with Show(None) and return, to see that a half-finished meal or victory does not
 * last.
 */
namespace Tidewick.Tests.Screens;

/// <summary>A pet, a crab that hops, waffles that look for company, and a square.</summary>
public class SmallGameTests
{
    [Fact]
    public void TomLivesOnWhatHeIsBrought()
    {
        using var arcade = new Arcade(VirodidevContentID.GameRavoveded);
        var game = arcade.Find<Ravoveded_Manager>();
        arcade.World.Run(1f);
        Assert.Equal((TomsMood.Sad, 3), (game.Tom.Mood, game.Fud));

        Touch("Apple");
        Assert.Equal((TomsMood.Hungry, RavovededHandState.HoldingFood), (game.Tom.Mood, game.Hand.GetState));
        // Feeding uses up what the hand holds: Fud rises from 3 to 6 and the hand is free again,
        // which petting him later depends on.
        Touch("Tom");
        Assert.Equal((TomsMood.Eating, 6, RavovededHandState.Free), (game.Tom.Mood, game.Fud, game.Hand.GetState));

        // Whoever leaves in the middle of it finds him as well as he is.
        arcade.Show(VirodidevContentID.None);
        arcade.Show(VirodidevContentID.GameRavoveded);
        arcade.World.Run(1f);
        Assert.NotEqual(TomsMood.Eating, game.Tom.Mood);

        Touch("Boombox");
        Touch("Trash");
        Assert.Equal((3, RavovededHandState.Free), (game.Slf, game.Hand.GetState));
        Touch("Tom");
        arcade.World.Run(3.2f);
        Assert.InRange(game.Luv, 5, 7); // petted about once a second
        // Luv is at most 7 here, so 20 steps down would end at -13 or lower if nothing held it.
        // The floor is 1.
        for (int i = 0; i < 20; i++) game.ChangeStat(TomStats.Luv, -1);
        Assert.Equal(1, game.Luv);

        // Puts the hand on a sibling of Screen and leaves it there. That is why Touch("Tom")
        // followed by a run of 3.2 s goes on petting him.
        void Touch(string thing)
        {
            game.Hand.Get<Body2D>().Position = (Vector2)arcade.Find<Transform>("Screen").Parent.Find(thing).Position;
            arcade.World.Step(2);
        }
    }

    [Fact]
    public void TheCrabHopsTakesDrownsAndBeginsAnew()
    {
        using var arcade = new Arcade(VirodidevContentID.GameA);
        var crab = arcade.Find<JoystickGameCharacter>();
        arcade.World.Run(0.5f);
        float ground = crab.Transform.Position.y;
        arcade.Lean(0f, 1f);
        arcade.World.Run(0.4f);
        Assert.True(crab.Transform.Position.y > ground + 1f);
        // The lean ends before the crab is put anywhere, so that no further hop carries it off the
        // trigger.
        arcade.Lean(0f, 0f);
        Put("L1");
        Assert.Equal((10, false), (crab.Score, arcade.Find<JoystickGamePickup>("L1").IsActive));
        Put("Sea");
        Assert.True(arcade.Find<Transform>("GameOver").SceneObject.ActiveSelf);
        // 2.5 s is enough for the new beginning: the score falls from 10 to 0, the pickup is back,
        // and the crab stands on the ground measured at the start.
        arcade.World.Run(2.5f);
        Assert.Equal((0, true), (crab.Score, arcade.Find<JoystickGamePickup>("L1").IsActive));
        Assert.Equal(ground, crab.Transform.Position.y, 0.05f);
        Put("Flag");
        Assert.True(arcade.Find<Transform>("Won").SceneObject.ActiveSelf);

        // Left in the middle of its joy, it is ready again.
        arcade.Show(VirodidevContentID.None);
        arcade.Show(VirodidevContentID.GameA);
        Assert.False(arcade.Find<Transform>("Won").SceneObject.ActiveSelf);

        void Put(string at)
        {
            crab.Transform.Position = arcade.Find<JoystickGameTrigger>(at).Transform.Position;
            arcade.World.Step(2);
        }
    }

    [Fact]
    public void AWaffleThatLikesYouBackComesOver()
    {
        using var arcade = new Arcade(VirodidevContentID.GameB);
        arcade.Push(0f, 1f);
        string last = "";
        // How many likes a match takes is left open, so the loop runs until Matched shows and
        // gives up at 100 instead of hanging. Single also demands that exactly one card is out at
        // a time.
        for (int likes = 0; !arcade.Find<Transform>("Matched").SceneObject.ActiveSelf; likes++)
        {
            Assert.True(likes < 100);
            arcade.World.Run(0.2f);
            string shown = arcade.All<Vurovu_Card>().Single().MatchData.bio;
            Assert.NotEqual(last, shown);
            last = shown;
            arcade.Push(1f, 0f);
        }
        arcade.Push(0f, 1f);
        var waffle = Find<WaffleItem>();
        var eyes = Rig.HMDCamera.Transform;
        Assert.InRange(Vector3.Distance(waffle.Transform.Position, eyes.Position), 0.3f, 0.8f);
        Assert.True(arcade.Find<Transform>("Finished").SceneObject.ActiveSelf);
    }

    [Fact]
    public void EachPushPaintsTheSquareOnce()
    {
        using var arcade = new Arcade(VirodidevContentID.Game0);
        var front = arcade.Find<MeshRenderer>("Front");
        arcade.Push(1f, 0f);
        Assert.True(front.SceneObject.ActiveSelf);
        var first = front.SharedMaterial;
        // Both pushes go the same way, so the new material must come from the push itself and not
        // from a change of direction. Only neighbours are compared; the third may equal the first.
        arcade.Push(1f, 0f, 1f);
        var second = front.SharedMaterial;
        Assert.NotSame(first, second);
        arcade.Push(0f, 1f);
        Assert.NotSame(second, front.SharedMaterial);
    }
}
