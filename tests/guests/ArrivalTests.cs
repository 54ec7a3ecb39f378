using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Guests;

/// <summary>What a guest finds on arrival.</summary>
public sealed class ArrivalTests : IDisposable
{
    private const int Fewest = 3;
    private const float Reach = 1.26f; // metres along the ground, for who leans
    private const float Lowest = 0.45f; // what lies on the floor isn't found at once

    /// <summary>The trail's arches lead on to its next crossing, and the others can be reached, with
    /// what lies there, only once the guest has opened the way.</summary>
    private static readonly string[] NotAtFirst = ["TrailNorth", "TrailEast", "TrailSouth", "TrailWest", "AtTheJettysEnd", "OnTheRock", "InTheWhale", "InItsTail", "InTheGondola"];

    private static readonly int Solid = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "IgnoreHands", "Water");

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
    public void ThreeThingsToTakeAreInSightAndWithinReach(string scene)
    {
        Resort.Open(scene);
        var zones = world.Scenes.Active.Roots[0].AllBelow<TeleportZone>(includeInactive: true)
            .Where(static z =>
                z.PointType != TeleportZone.TeleportPointTypes.SceneLink
                && z.GenerateRoomTrigger
                && !NotAtFirst.Contains(z.TeleportZoneData.UniqueName))
            .Select(static z => z.TeleportZoneData)
            .ToArray();
        var poor = new List<string>();
        foreach (var zone in zones)
        {
            world.GoTo(zone);
            world.Run(seconds: 1);
            var rig = Rig;
            string[] things = world.Scenes.FindAll<PickupableItem>().Where(i => i.Get<WristWatch>() is null && IsInSight(i, rig)).Select(static i => i.Name).ToArray();
            if (things.Length < Fewest) poor.Add($"{zone.UniqueName}: {string.Join(", ", things)}");
        }
        Assert.True(poor.Count == 0, string.Join("; ", poor));
    }

    private static bool IsInSight(PickupableItem thing, MasterHMDAndInputController rig)
    {
        var place = MousePlayer.MiddleOf(thing);
        var eye = rig.Head.Transform.Position;
        // On the stage a camera may draw the guest's eyes soon: what counts is where he looked at first.
        var turned = Quaternion.FromTo(MathUtils.SetY(rig.Origin.Forward, 0f), MathUtils.SetY(rig.Head.Transform.Forward, 0f));
        var seen = rig.HMDCamera.WorldToViewport(eye + (turned * (place - eye)));
        return seen is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f } && rig.Origin.ToLocalPoint(place).y > Lowest
            && MathUtils.SetY(place - eye, 0f).Length <= Reach && !IsHidden(thing, place, eye);
    }

    private static bool IsHidden(PickupableItem thing, Vector3 place, Vector3 eye) =>
        Physics.Raycast(eye, place - eye, out var hit, Vector3.Distance(eye, place), Solid)
            && hit.Collider.GetAbove<PickupableItem>() != thing
            && hit.Collider.GetAbove<HandFollower>() is null;
}
