using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Play;

/// <summary>What a guest finds on arrival.</summary>
public sealed class ArrivalTests : IDisposable
{
    private const int Fewest = 3;
    private const float Reach = 1.26f; // metres along the ground, for who leans
    private const float Lowest = 0.45f; // what lies on the floor isn't found at once

    /// <summary>Here one rides, looks out, is looked at, passes, throws a single die, has one thing for each hand, opens doors that fill the view, or comes there only once something has opened the way.</summary>
    private static readonly string[] SparingOnes = ["InTheNest", "OnTheMast", "AtTheDice", "AtTheJettysEnd", "AtTheCrabBoard", "InTheWhale", "InItsTail", "InTheWind", "OnTheLawn", "AtTheRailing", "InTheGondola", "InTheCorridor", "OnTheRock", "OnTheSkis", "AtTheMachine", "AtTheRiver", "TrailNorth", "TrailEast", "TrailSouth", "TrailWest"];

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
    public void ThreeThingsToTakeOrAMachineAreInSightAndWithinReach(string scene)
    {
        Resort.Open(scene);
        var zones = world.Scenes.Active.Roots[0].AllBelow<TeleportZone>(includeInactive: true).Where(static z => z.PointType != TeleportZone.TeleportPointTypes.SceneLink && z.GenerateRoomTrigger && !SparingOnes.Contains(z.TeleportZoneData.UniqueName)).Select(static z => z.TeleportZoneData).ToArray();
        var poor = new List<string>();
        foreach (var zone in zones)
        {
            world.GoTo(zone);
            world.Run(seconds: 1);
            var rig = QuillfenVRStorage.Instance.MasterHMDAndInputController;
            var things = FindInSight<PickupableItem>(rig).Where(static i => i.Get<WristWatch>() is null).Select(static i => i.Name).ToArray();
            bool hasMachine = FindInSight<GrabbableItem>(rig).Any(static i => i is not PickupableItem) || FindInSight<PushableButton>(rig).Any();
            if (things.Length < Fewest && !hasMachine) poor.Add($"{zone.UniqueName}: {string.Join(", ", things)}");
        }
        Assert.True(poor.Count == 0, string.Join("; ", poor));
    }

    private IEnumerable<T> FindInSight<T>(MasterHMDAndInputController rig) where T : Component => world.Scenes.FindAll<T>().Where(i => IsInSight(i.Transform.Position, rig));

    private static bool IsInSight(Vector3 place, MasterHMDAndInputController rig)
    {
        var seen = rig.HMDCamera.WorldToViewport(place);
        return seen is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f } && rig.Origin.ToLocalPoint(place).y > Lowest
            && MathUtils.SetY(place - rig.Head.Transform.Position, 0f).Length <= Reach;
    }
}
