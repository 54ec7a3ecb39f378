using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Play;

/// <summary>What a guest finds on arrival.</summary>
public sealed class ArrivalTests : IDisposable
{
    private const int Fewest = 3;
    private const float Reach = 1.15f; // metres along the ground

    /// <summary>Here one rides, looks out, is looked at, passes, throws a single die, has one thing for each hand, or comes there only once something has opened the way.</summary>
    private static readonly string[] SparingOnes = ["InTheNest", "OnTheMast", "AtTheDice", "AtTheJettysEnd", "AtTheCrabBoard", "InTheWhale", "InItsTail", "InTheWind", "OnTheLawn", "AtTheRailing", "InTheGondola", "OnTheSurfboard", "InTheCorridor", "OnTheRock", "TrailNorth", "TrailEast", "TrailSouth", "TrailWest"];

    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Resort")]
    [InlineData("Beach")]
    [InlineData("DiveSite")]
    [InlineData("Forest")]
    [InlineData("Geyser")]
    [InlineData("Hiking")]
    [InlineData("Mountain")]
    [InlineData("Overlook")]
    [InlineData("Summit")]
    [InlineData("SunkenShip")]
    [InlineData("TravelMuseum")]
    [InlineData("VEROdirav")]
    public void AllZonesHaveThreeThingsToTakeOrAMachineWithinReach(string scene)
    {
        Resort.Open(scene);
        var zones = world.Scenes.Active.Roots[0].AllBelow<TeleportZone>(includeInactive: true).Where(static z => z.PointType != TeleportZone.TeleportPointTypes.SceneLink && z.GenerateRoomTrigger && !SparingOnes.Contains(z.TeleportZoneData.UniqueName)).Select(static z => z.TeleportZoneData).ToArray();
        var poor = new List<string>();
        foreach (var zone in zones)
        {
            world.GoTo(zone);
            world.Run(seconds: 1);
            var head = QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Transform;
            var things = FindWithinReach<PickupableItem>(head).Where(static i => i.Get<WristWatch>() is null).Select(static i => i.Name).ToArray();
            bool hasMachine = FindWithinReach<GrabbableItem>(head).Any(static i => i is not PickupableItem) || FindWithinReach<PushableButton>(head).Any();
            if (things.Length < Fewest && !hasMachine) poor.Add($"{zone.UniqueName}: {string.Join(", ", things)}");
        }
        Assert.True(poor.Count == 0, string.Join("; ", poor));
    }

    private IEnumerable<T> FindWithinReach<T>(Transform head) where T : Component => world.Scenes.FindAll<T>().Where(i => IsWithinReach(i.Transform.Position - head.Position, head.Forward));

    private static bool IsWithinReach(Vector3 way, Vector3 ahead) => Vector3.Dot(way, MathUtils.SetY(ahead, 0f)) > 0f && way.y is > -1.2f and < 0.5f && MathUtils.SetY(way, 0f).Length <= Reach;
}
