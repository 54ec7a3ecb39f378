using QuillfenVR;

namespace Tidewick.Tests.Play;

/// <summary>What a guest finds on arrival.</summary>
public sealed class ArrivalTests : IDisposable
{
    private const float Reach = 1.15f; // metres along the ground

    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Beach")]
    [InlineData("DiveSite/OnTheSeaBed")]
    [InlineData("Geyser")]
    [InlineData("Mountain")]
    [InlineData("Summit")]
    [InlineData("SunkenShip")]
    [InlineData("DiveSite")]
    [InlineData("Overlook")]
    [InlineData("Playground")]
    [InlineData("Stage")]
    [InlineData("Studio")]
    [InlineData("Forest")]
    [InlineData("Forest/AtTheLumberYard")]
    [InlineData("DiveSite/AtTheRuin")]
    public void ThreeThingsLieWithinReach(string place)
    {
        Resort.Open(place);
        world.Run(seconds: 3);
        var head = QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Transform;
        var things = world.Scenes.FindAll<PickupableItem>().Where(i => i.Get<WristWatch>() is null && IsWithinReach(i.Transform.Position - head.Position, head.Forward)).Select(i => i.Name);
        Assert.True(things.Count() >= 3, $"Only {string.Join(", ", things)}");
    }

    private static bool IsWithinReach(Vector3 way, Vector3 ahead) => Vector3.Dot(way, MathUtils.SetY(ahead, 0f)) > 0f && way.y is > -1.2f and < 0.5f && MathUtils.SetY(way, 0f).Length <= Reach;
}
