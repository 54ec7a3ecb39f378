using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>The games in the hall beside the square.</summary>
public sealed class ArcadeTests : IDisposable
{
    private readonly TestWorld world = new();

    public ArcadeTests()
    {
        Resort.Open("Resort");
        world.GoTo("Arcade/InTheArcade");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    private static T Find<T>() where T : Component => Assert.Single(World.Current.Scenes.FindAll<T>());

    private static WorldItem[] Balls()
    {
        var kind = Assets.Load<WorldItemData>("Arcade/GalleryBall");
        return [.. World.Current.Scenes.FindAll<WorldItem>().Where(i => i.Data == kind && !i.SceneObject.IsDoomed)];
    }

    private static void TouchPlate(TestWorld world, ArcadeModule post, float seconds)
    {
        world.PointAt(post.Transform.ToWorldPoint(new(0f, 0.93f, -0.07f)), 60);
        world.Run(seconds);
    }

    [Fact]
    public void BallsKnockFiguresDownForTickets()
    {
        var game = Find<DownTheObject>();
        var post = game.GetBelow<ArcadeModule>();
        var balls = Balls();
        var figure = game.Transform.Find("Squid2").Get<DownTheObjectTarget>();

        world.FlickAt(balls[0], figure.Transform.ToWorldPoint(new(0f, 0.2f, 0f)));
        Assert.False(figure.IsDown); // nobody plays yet

        TouchPlate(world, post, 0.5f);
        Assert.Equal(ArcadeModule.ScreenState.Confirmation, post.State);
        world.PointAt(figure.Transform.Position, 60);
        Assert.Equal(ArcadeModule.ScreenState.Idle, post.State); // one has to stay

        TouchPlate(world, post, 2f);
        Assert.Equal(ArcadeModule.ScreenState.Inprogress, post.State);
        Assert.True(game.InProgress);

        foreach (var ball in balls)
            if (!figure.IsDown) world.FlickAt(ball, figure.Transform.ToWorldPoint(new(0f, 0.2f, 0f)));
        Assert.True(figure.IsDown);
        Assert.True(game.Score >= 10f);

        float score = game.Score;
        world.Run(seconds: 60);
        Assert.False(game.InProgress || figure.IsDown);
        Assert.Equal(score, post.CurrentScore);
        Assert.True(post.TicketCounter > 0);
        world.Run(seconds: 9);
        Assert.Equal(ArcadeModule.ScreenState.Idle, post.State);
    }

    [Fact]
    public void BallsThatGoAstrayAreReplaced()
    {
        var game = Find<DownTheObject>();
        TouchPlate(world, game.GetBelow<ArcadeModule>(), 2f);
        int count = Balls().Length;
        Assert.Equal(7, count);

        EngineObject.Destroy(Balls()[0].SceneObject);
        Balls()[1].Get<Body>().SetPose(game.Transform.Position + new Vector3(0f, 1f, -8f), Quaternion.Identity);
        Balls()[2].Get<Body>().SetPose(game.Transform.ToWorldPoint(new(1.2f, 0.1f, 2f)), Quaternion.Identity);
        world.Run(seconds: 3);
        Assert.Equal(count + 1, Balls().Length); // the one far away is somebody's now
        Assert.Equal(count, Balls().Count(b => game.Transform.ToLocalPoint(b.Transform.Position) is { y: > 0.4f, z: > 0f }));
    }
}
