/*
 * Checks where things end up that fell out of sight or were called to a place: within reach, side
 * by side and on the ground that is drawn. Most tests spawn things at or near a teleport zone, let
 * them settle, move the guest or call the retrieval manager, and measure the distance to the zone.
 * Height is left out of the reach checks. The first test can also go through a saved game, so that
 * its item is left in one world and looked for in the next.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Retrieval;

public sealed class OutOfSightTests
{
    private const int Slot = 5;

    /// <summary>
    /// The three numbers are in the zone's own space. isHidden tells whether the spoon has to come
    /// closer or stay put. dayOfLeaving is 0 when all happens in one world; with 1 the spoon is
    /// dropped and saved on day 0, and the guest walks away on day 1.
    /// </summary>
    [Theory] // to the right, up and ahead of where one arrives
    [InlineData("Resort", "Galley/AtTheGrill", 0.4f, 0.2f, 1.6f, "Galley/AtTheSweets", true)] // behind a counter
    [InlineData("Resort", "Galley/AtTheGrill", 0.4f, 0.2f, 1.6f, "Galley/AtTheSweets", true, 1)]
    [InlineData("Resort", "Market/AtTheScales", 0.4f, 0.2f, 1.25f, "Resort/AtTheTable", true)]
    [InlineData("Beach", "Beach/AtTheFruit", -0.4f, 0.6f, 1.47f, "Beach/AtTheTargets", true)] // on a slope
    [InlineData("Resort", "Galley/AtTheGrill", 0.3f, 0.2f, -0.7f, "Galley/AtTheSweets", false)] // behind one's back
    [InlineData("Resort", "Resort/AtTheTable", 0f, 0.2f, 0.8f, "Resort/AtTheStove", false)] // under a table
    public void ComesBackOnceTheGuestHasGone(string scene, string place, float right, float up, float ahead, string elsewhere, bool isHidden, int dayOfLeaving = 0)
    {
        // Kept outside the loop, because the world in which it is measured ends with its day.
        var fell = default(Vector3);
        for (int day = 0; day <= dayOfLeaving; day++)
        {
            // Disposed of at the end of each round, before the next day opens. No object may be
            // carried over, so zone and spoon are looked up anew.
            using var world = SavedGame.Open(scene, Slot, day, 1f);
            world.GoTo(place);
            var zone = TeleportManager.Instance.CurrentZone;
            if (day == 0)
            {
                // The name is what finds the spoon again after loading, as other spoons may be
                // about. The transient root makes it part of the place where it fell.
                SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Spoon"), zone.Transform.ToWorldPoint(new(right, up, ahead)), parent: zone.GetTransientSceneRoot()).Name = "Fallen";
                world.Run(2f);
                fell = Fallen().Transform.Position;
            }
            // With dayOfLeaving 0 both blocks run on the same day, one after the other.
            if (day == dayOfLeaving)
            {
                world.GoTo(elsewhere);
                world.GoTo(place);
                world.Run(1f);
                var now = zone.Transform.ToLocalPoint(Fallen().Transform.Position);
                // At the grill the spoon starts about 1.65 from the zone (0.4 aside, 1.6 ahead),
                // so 1 is reached only if it moved. Behind one's back it starts about 0.76 away
                // and would pass that check unmoved, so there it is compared with where it fell.
                if (isHidden) Assert.InRange(MathUtils.SetY(now, 0f).Length, 0f, 1f);
                else Assert.InRange(Vector3.Distance(Fallen().Transform.Position, fell), 0f, 0.05f);
            }
            else SavedGame.Save(Slot);
        }
        SaveLoadHelper.DeleteSaveState(Slot);

        // Single throws if the spoon is lost and also if it came back twice. Inactive ones are
        // included in case it sleeps.
        static PickupableItem Fallen() => World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Single(static i => i.Name == "Fallen");
    }

    [Fact]
    public void AHeapComesBackAsAWhole()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo("Galley/AtTheGrill");
        var zone = TeleportManager.Instance.CurrentZone.Transform;
        var spoons = new List<PickupableItem>();
        for (int i = 0; i < 6; i++)
        {
            // Each spoon starts 0.03 higher than the last and has half a second to come to rest,
            // so that they pile up on one another.
            spoons.Add(SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Spoon"), zone.ToWorldPoint(new(0.4f, 0.1f + (0.03f * i), 1.6f)), parent: zone.GetTransientSceneRoot()));
            world.Run(0.5f);
        }
        world.Run(1f);
        world.GoTo("Galley/AtTheSweets");
        // Measured while the guest is still at the sweets: the whole heap must have moved on
        // leaving, not on return.
        Assert.All(spoons, s => Assert.InRange(MathUtils.SetY(zone.ToLocalPoint(s.Transform.Position), 0f).Length, 0f, 1f));
    }

    [Theory] // where a pelican has a pouch, and where the next one is three metres away
    [InlineData("Resort/AtTheTable")]
    [InlineData("Resort/BesideThePalm")]
    [InlineData("Resort/InTheCabin")]
    public void WhatIsBroughtToAPlaceIsInReachThere(string place)
    {
        using var world = new TestWorld();
        Resort.Open(place);
        world.Run(1f);
        var spoon = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Spoon"));
        var zone = TeleportManager.Instance.CurrentZone;
        // The spoon was spawned without a position, so only BringTo can be what puts it in reach.
        ItemRetrievalManager.Instance.BringTo(ItemRetrievalManager.Instance.GetPlayspaceByTeleportZone(zone), spoon);
        world.Run(1f);
        Assert.InRange(MathUtils.SetY(spoon.Transform.Position - zone.Position, 0f).Length, 0f, 1.5f);
    }

    [Theory]
    [InlineData("Beach/AtTheFruit")] // on a slope
    [InlineData("Resort/AtTheDesk")]
    public void WhatComesToTheFeetLiesSideBySide(string place)
    {
        using var world = new TestWorld();
        Resort.Open(place);
        world.Run(1f);
        var things = new List<PickupableItem>();
        for (int i = 0; i < 3; i++)
        {
            things.Add(SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("VEROdirav/Nameplate"), TeleportManager.Instance.CurrentZone.Position + Vector3.Up));
            // The nameplate is spawned one metre above the zone and so may already count as being
            // in the playspace. The flag has it retrieved all the same. The second that follows
            // lets it lie before the next one comes.
            ItemRetrievalManager.Instance.TryRetrieveItem(things[i], ignoreItemInPlayspaceCheck: true);
            world.Run(1f);
        }
        // Compares each pair and skips a thing with itself. The distance includes height, so thin
        // plates stacked on one another fail as well as plates at the same spot.
        Assert.All(things, a => Assert.All(things, b => Assert.True(a == b || Vector3.Distance(a.Transform.Position, b.Transform.Position) > 0.07f, $"{a.Transform.Position} and {b.Transform.Position}")));
    }

    /// <summary>Stones, tiles and mats that are drawn higher than things lie would hide them.</summary>
    [Theory]
    [InlineData("OnTheLawn", "Sports/yogalawn")]
    [InlineData("InTheFrontRow", "Stage/stagelawn")]
    [InlineData("InTheArcade", "Models/arcadehall")]
    public void ThingsLieOnTheGroundThatOneSees(string place, string ground)
    {
        const float Near = 1.6f;
        using var world = new TestWorld();
        Resort.Open(place);
        world.Step(30);
        var feet = TeleportManager.Instance.CurrentZone.Position;
        var mesh = Assets.Load<Mesh>(ground);
        // The renderer is found by the mesh it shares with the loaded asset; Single demands that
        // just one draws it.
        var drawn = World.Current.Scenes.FindAll<MeshRenderer>().Single(r => r.Mesh == mesh);
        Vector3[] shape = [.. mesh.Positions];
        // Takes the corners of the mesh within 1.6 of the feet and less than 0.1 above or below
        // them. From 0.1 above each corner a ray goes 0.3 down, and the result is how far the
        // drawn corner stands above what was hit. A hit 0.01 below the corner gives 0.01 and
        // passes; 0.02 would fail. A ray that hits nothing counts as 0.
        float[] above = [.. shape.Select(p => drawn.Transform.ToWorldPoint(p))
            .Where(p => MathF.Abs(p.y - feet.y) < 0.1f && MathUtils.SetY(p - feet, 0f).Length < Near)
            .Select(static p => Physics.Raycast(p + (Vector3.Up * 0.1f), Vector3.Down, out var hit, 0.3f) ? p.y - hit.Point.y : 0f)];
        // Max throws on an empty list, so the test also fails when no corner of the mesh is near
        // the feet.
        Assert.InRange(above.Max(), 0f, 0.012f);
    }
}
