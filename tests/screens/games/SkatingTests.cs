/*
 * Plays the skating game through Arcade, from simulated pushes to the texts and objects that
 * result. Both tests open the game, push up to start from the menu and then let the world run,
 * because the level and its prizes appear only as time passes. Leaving and coming back is done
 * with Show, which would reveal whatever the last visit left behind.
 */
using QuillfenVR;

namespace Tidewick.Tests.Screens;

public class SkatingTests
{
    [Fact]
    public void PrizesCountAndPointsMeltAndTheBestIsKept()
    {
        using var arcade = new Arcade(VirodidevContentID.GameDerEvidov);
        arcade.Push(0f, 1f);
        arcade.Until(() => arcade.All<DerEvidov_Skater>().Length > 0);
        var skater = arcade.All<DerEvidov_Skater>()[0];
        skater.Transform.LocalPosition = new Vector3(0f, 5f, skater.Transform.LocalPosition.z);
        arcade.World.Run(2.1f);
        Assert.Equal((5, "HIGHSCORE: 50"), (arcade.All<DerEvidov_Collectible>().Length, arcade.Find<Engine.Text>("HighScore").Value));
        Assert.Contains(arcade.Find<Engine.Text>("Score").Value, new[] { "SCORE: 40", "SCORE: 35" });

        arcade.Push(1f, 1f, 4f);
        Assert.InRange(MathF.Abs(skater.Transform.LocalPosition.x), 0f, 15f);
        Assert.InRange(MathF.Abs(skater.Transform.LocalPosition.y), 0f, 15f);

        // The prizes are asked for once, before the walk, so those that vanish when touched do not
        // disturb the loop. The skater takes x and y from the prize and keeps its own z.
        foreach (var prize in arcade.All<DerEvidov_Collectible>())
        {
            skater.Transform.Position = MathUtils.SetZ(prize.Transform.Position, skater.Transform.Position.z);
            arcade.World.Run(0.1f);
        }
        arcade.Until(() => arcade.Find<Transform>("Menu").SceneObject.ActiveSelf);
        Assert.Empty(arcade.All<DerEvidov_Level>());
    }

    [Fact]
    public void WhoLeavesDuringTheWipeFindsTheMenuOpen()
    {
        using var arcade = new Arcade(VirodidevContentID.GameDerEvidov);
        arcade.Push(0f, 1f);
        // 0.2 s must end inside the wipe. The next assertion proves that it does, or leaving now
        // would show nothing.
        arcade.World.Run(0.2f);
        Assert.True(arcade.Find<Transform>("Iris").SceneObject.ActiveSelf);
        arcade.Show(VirodidevContentID.None);
        arcade.Show(VirodidevContentID.GameDerEvidov);
        Assert.False(arcade.Find<Transform>("Iris").SceneObject.ActiveSelf);
        arcade.Push(0f, 1f);
        arcade.Until(() => arcade.All<DerEvidov_Level>().Length == 1);
    }
}
