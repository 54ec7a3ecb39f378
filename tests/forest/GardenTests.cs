/*
 * Plays through the life of the flower box: planting and watering by mouse, crowding, growth,
 * mowing, the merged mesh seen from afar, the limit on photos, and the vase beside it. The
 * constructor opens the garden and keeps its single soil controller, whose list of plants is what
 * many of the tests read. Plant attaches an item straight to the soil where the mouse is not the
 * subject, and At looks things up by name. Effects need simulated time, so changes are mostly
 * followed by Run or Step before they are checked.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The flower box and what stands around it.</summary>
public sealed class GardenTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly PlantPatchController soil;

    public GardenTests()
    {
        Resort.Open("Forest/Garden");
        world.Run(3f);
        soil = world.FindAt<PlantPatchController>("Garden").Single();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Takes the first match where several share a name, and throws when there is none, so a
    /// missing object ends the test at the lookup.
    /// </summary>
    private T At<T>(string name) where T : Component => world.FindAt<T>("Garden").First(c => c.Name == name);

    [Fact]
    public void TheMousePlantsAFlowerAndWatersIt()
    {
        var daisy = At<PlantableItem>("Daisy");
        world.Take(daisy);
        world.PutOn(soil.Transform.ToWorldPoint(new(-0.25f, 0.8f, -0.05f)));
        Assert.Contains(daisy, soil.Plants);

        float before = daisy.CurrentRadius;
        world.Take(At<GravityDispensingItem>("WateringCan"));
        // The can is aimed before the key goes down, so that the pouring starts over the daisy.
        world.PointAt(daisy.Transform.Position, 120);
        Input.Keys.Report(Key.E, true);
        // The aim is renewed on each of the 360 passes while E stays down. The key has to be
        // released afterwards, since a report of true holds until one of false.
        for (int i = 0; i < 360; i++) world.PointAt(daisy.Transform.Position, 1);
        Input.Keys.Report(Key.E, false);
        // Growth must come to at least 0.01, and may reach the plant's own maximum but not pass
        // it.
        Assert.InRange(daisy.CurrentRadius, before + 0.01f, daisy.MaxRadius);
    }

    [Fact] // a step away
    public void TheMouseTakesThePotOffTheGardenersHeadAndDoesNotPushHimBack()
    {
        world.GoTo("Forest/InTheGarden");
        var hat = At<PickupableItem>("PotHat");
        world.PointAt(MousePlayer.MiddleOf(hat), 40);
        var gardener = Find<Bot>("TheClover").Transform;
        // Noted after the aiming and before the button goes down, so only what the gardener moves
        // during the grab itself is measured.
        var place = gardener.Position;
        world.HoldButton(true);
        world.Step(40);
        Assert.True(hat.IsCurrInHand);
        Assert.InRange(Vector3.Distance(place, gardener.Position), 0f, 0.05f);
    }

    /// <summary>
    /// Takes a full asset path and a place in the attach point's own space, and attaches by force,
    /// so no hand or aim is involved. The null check stops a refused plant here, before it can
    /// falsify a later count or distance.
    /// </summary>
    private PlantableItem Plant(string kind, float x, float y = 0f)
    {
        var item = Assets.Load<AttachItem>(kind).Copy(soil.PlantAttachPoint.Transform.ToWorldPoint(new(x, y, 0f)), Quaternion.Identity);
        Assert.NotNull(item.ForceAttachTo(soil.PlantAttachPoint, playEffects: false, mute: true));
        return item.Get<PlantableItem>();
    }

    [Fact]
    public void AmongOthersTheMousePlantsWhereItPointsAndOnAnotherFlowerBesideThat()
    {
        // Makes two rows of three: x is -0.4, -0.2 and 0, y is 0.1 for the first three and -0.05
        // for the rest. Tulips 4 and 5 thus stand at x -0.2 and 0, and the gap chosen below at
        // -0.1 lies midway between them.
        for (int i = 0; i < 6; i++) Plant("Forest/Tulip", -0.4f + (i % 3 * 0.2f), i < 3 ? 0.1f : -0.05f);
        world.Run(0.3f);
        var gap = soil.PlantAttachPoint.Transform.ToWorldPoint(new(-0.1f, -0.05f, 0f));
        PlantTaken(gap);
        Assert.InRange(Vector3.Distance(gap, soil.Plants[^1].Transform.Position), 0f, 0.01f);
        // Aims just above the daisy planted a moment ago. Here only the planting is checked, not
        // the place, because that spot is already taken.
        PlantTaken(soil.Plants[^1].Transform.Position + (Vector3.Up * 0.02f));

        // Takes the flower that the dispenser holds now, so each call plants a different one. The
        // check relies on a new plant being the last entry in the soil's list. The closing second
        // belongs to the next call, which needs a flower in the dispenser again.
        void PlantTaken(Vector3 place)
        {
            var daisy = At<PlantDispenserController>("Daisies").GetBelow<PlantableItem>();
            world.Take(daisy);
            world.PutOn(place);
            world.Run(0.5f); // it may have been caught on its neighbours
            Assert.Equal(daisy, soil.Plants[^1]);
            world.Run(1f); // until another has grown
        }
    }

    [Fact]
    public void AWateredPlantPushesItsNeighbourBackBeforeItStops()
    {
        var (resting, watered) = (Plant("Forest/Tulip", -0.3f), Plant("Forest/Poppy", -0.25f));
        world.Run(0.3f);
        // The starting distance, 0.05 by the two x values unless the plants have shifted, is kept
        // for the last check. There it must equal the sum of both final radii: the tulip is back
        // at its minimum, and the poppy has taken the rest.
        float between = Vector3.Distance(resting.Transform.LocalPosition, watered.Transform.LocalPosition);
        var water = new FluidImpactParticleManager.FluidImpactDetails();
        water.Add(Assets.Load<WorldItemData>("Items/Water"), Color.White, 5f);
        // One impact is applied per step. 600 of them are meant to outlast the growth, so that the
        // checks see where it stops and not a stage on the way.
        for (int i = 0; i < 600; i++)
        {
            watered.GetBelow<ParticleImpactZone>().ApplyFluidImpact(water);
            world.Step();
        }
        world.Run(1f);
        Assert.Equal(resting.MinRadius, resting.CurrentRadius, 0.0005f);
        Assert.Equal(between, resting.CurrentRadius + watered.CurrentRadius, 0.001f);
    }

    [Fact]
    public void VarietyOpensTheBigFlowerAndTheMowerShutsIt()
    {
        string[] kinds = ["Tulip", "Daisy", "Poppy", "Bellflower"];
        // The kind follows i % 4 and the style i / 4, so the 24 plants are 24 different pairs of
        // four kinds and six styles. Plant 13, for example, is a Daisy of style 3 at x -0.395 in
        // the second row. Variety of kind and style is therefore complete before the first check,
        // and only size is missing.
        for (int i = 0; i < 24; i++) Plant($"Forest/{kinds[i % 4]}", -0.48f + (i % 12 * 0.085f), i < 12 ? -0.15f : 0.17f).SetStyle(i / 4);
        world.Run(0.5f);
        Assert.False(IsDone("GladFlower")); // not one is of another size
        // Counting from the end reaches the plants set last, here a Bellflower and a Poppy. One at
        // half growth and one near its full size supply the sizes that were lacking.
        soil.Plants[^1].SetGrowthInstantly(0.5f);
        soil.Plants[^2].SetGrowthInstantly(1f);
        soil.Plants[^2].GrowToRadius(soil.Plants[^2].MaxRadius * 0.99f);
        world.Run(8f);
        Assert.True(IsDone("GladFlower"));

        var handle = At<GrabbableSlider>("Handle");
        // Only the sounds are suppressed. The events must go through, or whatever listens to the
        // handle would not hear that it was moved.
        handle.SetNormalizedAxisValue(0f, suppressEvents: false, suppressSounds: true);
        world.Run(3f);
        Assert.Empty(soil.Plants);
        // The plants are gone after three seconds, but the petal is measured only six seconds
        // later, when its scale must have come down to 0.16, give or take 0.02.
        world.Run(6f);
        Assert.Equal(0.16f, soil.Transform.Find("Glad/Petals/P1").LocalScale.x, 0.02f);
    }

    [Theory] // whose look is its own, in parts, and eaten away
    [InlineData("Items/Plate")]
    [InlineData("Items/Duck")]
    [InlineData("Items/Apple")]
    [InlineData("Beach/HermitCrabShell")]
    [InlineData("Square/Cupcake")]
    public void AShrubBecomesItselfAgain(string kind)
    {
        var item = Assets.Load<WorldItem>(kind).Copy(new(0f, 1.5f, 0.5f), Quaternion.Identity);
        world.Step(3);
        // Looks, name and bounds are noted after the item has settled and before it becomes a
        // shrub. The end of the test compares against these three.
        var before = Looks(item);
        string name = item.ItemName;
        var bounds = item.Get<PhysicsItem>().LocalBounds;

        var shrub = item.Add<ShrubItem>();
        Assert.Contains("Shrubbed", item.ItemName);
        Assert.Contains(Looks(item), static look => look.Contains("Leaves"));
        Assert.NotEmpty(Flowers(item));
        // The copy is made from the item's state and stands half a unit to the side. Its flowers
        // can be compared at once, as they are measured in each item's own space, but its looks
        // only after a step.
        var tomorrow = item.CloneFromState(new(0.5f, 1.5f, 0.5f), Quaternion.Identity, null);
        Assert.Equal(Flowers(item), Flowers(tomorrow));
        world.Step();
        Assert.Equal(Looks(item), Looks(tomorrow));
        item.Get<PlantableItem>().SetGrowthInstantly(1f);
        // The bounds are read on the next line with no step between, so the refresh has to be
        // asked for by hand.
        item.Get<PlantableItem>().RefreshPhysicsAndHighlights();
        Assert.InRange(item.Get<PhysicsItem>().LocalBounds.Size.x, bounds.Size.x * 1.8f, bounds.Size.x * 2.1f);

        EngineObject.Destroy(shrub);
        // Destroy is followed by a few steps, so that the removal and the return of the old look
        // are finished before the comparison.
        world.Step(3);
        Assert.Equal(before, Looks(item));
        Assert.Equal(name, item.ItemName);
        Assert.Equal(bounds.Size.x, item.Get<PhysicsItem>().LocalBounds.Size.x, 0.001f);

        // Positions are rounded to two decimals in the item's own space. A tiny negative prints as
        // -0.00 and a tiny positive as 0.00, which would differ as text, hence the replacement.
        // The list is not sorted, so the order of the flowers has to agree too.
        static string[] Flowers(WorldItem item) =>
            [.. item.AllBelow<ShrubFlowerController>().Select(f => $"{item.Transform.ToLocalPoint(f.Transform.Position):F2}".Replace("-0.00", "0.00"))];

        // Gives one line of mesh and material names per visible renderer, so a part that is
        // missing or doubled shows up. Roots and flowers are left out. Sorting makes the result
        // independent of the order of the parts in the hierarchy.
        static string[] Looks(WorldItem item) =>
        [
            .. item.AllBelow<MeshRenderer>()
                .Where(static r => r.IsActive
                    && r.Mesh != null
                    && r.GetAbove<PlantRootsController>() == null
                    && r.GetAbove<ShrubFlowerController>() == null)
                .Select(static r => $"{r.Mesh.Name} {string.Join(' ', r.SharedMaterials.Select(static m => m?.Name))}")
                .Order(),
        ];
    }

    [Fact]
    public void FromElsewhereAllFlowersAreOneMesh()
    {
        var tulip = Plant("Forest/Tulip", -0.3f).Get<PlantableMeshColoredItem>().GetRenderers();
        world.GoTo("Forest/AmongTheShrubs");
        Assert.True(!tulip.PrimaryMesh.Enabled && !tulip.SecondaryMesh.Enabled && tulip.SecondaryMeshLOD.Enabled);
        var mesh = At<MeshRenderer>("CombinedPlantedObject").Mesh;
        // Kept as a number, so the comparison below holds whether the mesh is refilled or replaced
        // by another. For the same reason the renderer is looked up afresh there.
        int corners = mesh.VertexCount;

        Plant("Forest/Daisy", 0.3f);
        Plant("Forest/Daisy", 0.4f);
        world.Step(4);
        Assert.True(At<MeshRenderer>("CombinedPlantedObject").Mesh.VertexCount > corners);
        // Planting more must rebuild the one combined object and not leave a second beside it.
        Assert.Single(world.FindAt<MeshRenderer>("Garden"), static r => r.Name == "CombinedPlantedObject");

        world.GoTo("Forest/InTheGarden");
        Assert.True(tulip.PrimaryMesh.Enabled && tulip.SecondaryMesh.Enabled && !tulip.SecondaryMeshLOD.Enabled);
        Assert.False(At<MeshRenderer>("CombinedPlantedObject").Enabled);
    }

    [Fact]
    public void SixPhotosAreOneTooMany()
    {
        var photos = new List<AttachItem>();
        for (int i = 0; i < 6; i++) Add(i);
        // The list still holds the first photo after its removal. A destroyed object converts to
        // false, which is what this check and the count further down rely on.
        Assert.False(photos[0]);
        // Compares the order as well: the five younger photos, in the sequence in which they were
        // added.
        Assert.Equal(photos.Skip(1).Select(static p => p.Get<PlantableItem>()), soil.Plants.Where(static p => p.TryGet(out CameraPicture _)));

        // They still count after a walk.
        world.GoTo("Forest/AtTheRiver");
        Assert.False(soil.IsActive);
        world.GoTo("Forest/InTheGarden");
        Assert.Equal(5, photos.Count(static p => p));
        // A seventh photo at the first one's place. The count stays at five, so the limit also
        // holds for photos that were there before the walk.
        Add(0);
        Assert.Equal(5, soil.Plants.Count(static p => p.TryGet(out CameraPicture _)));

        // Photo 0 goes to x -0.45 and photo 5 to 0.4, each 0.1 above the soil. Nothing forces the
        // attachment: the photo has ten steps to attach by itself.
        void Add(int place)
        {
            var photo = Assets.Load<AttachItem>("Photos/CameraPicture")
                .Copy(
                    soil.PlantAttachPoint.Transform.ToWorldPoint(new((place * 0.17f) - 0.45f, -0.15f, 0f)) + (Vector3.Up * 0.1f),
                    Quaternion.Identity);
            photos.Add(photo);
            world.Step(10);
            Assert.Equal(soil.PlantAttachPoint, photo.ParentAttachment?.ParentPoint);
        }
    }

    [Fact]
    public void TheVaseIsNeverEmpty()
    {
        var vase = At<HoverSpawnController>("Vase");
        world.Run(1f);
        var flower = InTheVase();
        // A dot product above 0.95 allows a lean of about 18 degrees.
        Assert.True(Vector3.Dot(flower.Transform.Up, Vector3.Up) > 0.95f);
        // Moves the flower about 0.7 from the vase, far outside the 0.1 within which InTheVase
        // looks.
        flower.WorldItem.Get<PhysicsItem>().PrimaryRigidbody.SetPose(vase.Transform.Position + new Vector3(-0.3f, 0.4f, -0.5f), Quaternion.Identity);
        world.Run(1f);
        Assert.NotEqual(flower, InTheVase());

        // Asserts exactly one flower near the vase, so both an empty vase and a doubled flower
        // fail.
        PlantableItem InTheVase() =>
            Assert.Single(world.FindAt<PlantableItem>("Garden"), p => Vector3.Distance(p.Transform.Position, vase.Transform.Position) < 0.1f);
    }
}
