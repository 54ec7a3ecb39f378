using QuillfenVR;

namespace Tidewick.Tests.Beach;

/// <summary>What lies to play with south of the castle.</summary>
public sealed class SouthShoreTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static T Find<T>(string name) where T : Component => World.Current.Scenes.FindAll<T>().First(c => c.Name == name);

    private void GoTo(string zone)
    {
        Resort.Open($"Beach/{zone}");
        world.Run(0.5f);
    }

    [Theory]
    [InlineData(9f, 0f, 5, 20)]
    [InlineData(9f, 70f, 1, 1)] // on its edge
    [InlineData(1.5f, 0f, 1, 1)]
    public void AFlatStoneSkipsWhenItIsFast(float speed, float tilt, int least, int most)
    {
        GoTo("AtTheStones");
        var stone = Assets.Load<SkippableItem>("Forest/SkippingStone").Copy(new Vector3(6f, 0.6f, -12f), Quaternion.Euler(0f, 0f, tilt));
        int skips = 0;
        stone.OnFinishedSkipping += (_, count) => skips = count;
        stone.Get<Body>().Velocity = new(speed, 0f, 0f);
        world.Run(7f);
        Assert.InRange(skips, least, most);
    }

    [Fact]
    public void PullingTheCorkLetsTheMessageOut()
    {
        GoTo("AtTheStones");
        var bottle = Find<MessageInABottleController>("Bottle");
        var cork = bottle.Transform.Find("Mouth").Get<AttachPoint>().AttachedPoints[0].AttachItem;
        cork.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        world.Run(0.5f);
        Assert.True(bottle == null);
        Assert.NotEmpty(Find<WrittenNote>("Letter").Words);
        Assert.True(cork);
    }
}
