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
    [InlineData("DiveSite")]
    [InlineData("Overlook")]
    [InlineData("Playground")]
    [InlineData("Stage")]
    [InlineData("Studio")]
    public void ThreeThingsLieWithinReach(string place)
    {
        Resort.Open(place);
        world.Run(seconds: 3);
        var head = QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Transform;
        var things = world.Scenes.FindAll<PickupableItem>().Where(i => IsWithinReach(head.ToLocalPoint(i.Transform.Position))).Select(i => i.Name);
        Assert.True(things.Count() >= 3, $"Only {string.Join(", ", things)}");
    }

    private static bool IsWithinReach(Vector3 spot) => spot.z > 0f && spot.y > -1.2f && new Vector3(spot.x, 0f, spot.z).Length <= Reach;
}
