/*
 * Checks costumes: those of the strollers in the square, and how Coral gets hats, glasses and a
 * moustache from the wardrobe or from her inventory. Each test opens a scene in its own world,
 * finds the host or the grid of hats there, acts, and lets frames pass before it looks at the
 * attach points. The grid and Coral's head are two views of one state: a click on the grid changes
 * her hat, and a hat that reaches her another way changes the grid's selection.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>What hosts wear.</summary>
public sealed class CostumeTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void StrollersAreCopiesInTheirCostumesAndStepAside()
    {
        Resort.Open("Square");
        world.Step(5);
        var strollers = world.FindAt<BackgroundBot>("Square");
        Assert.Equal(3, strollers.Length);
        foreach (var stroller in strollers)
        {
            // A stroller has no attach points, so its costume can be told only from the names of
            // its meshes.
            Assert.Null(stroller.GetBelow<AttachPoint>());
            string[] looks = [.. stroller.AllBelow<MeshRenderer>().Select(static r => r.Mesh.Name)];
            Assert.Contains(looks, static l => l.EndsWith("ring"));
            Assert.Contains(looks, static l => l.EndsWith("hat") || l.EndsWith("cap"));
        }

        // Nobody walks through a guest.
        var head = Rig.Head.Transform;
        var agent = strollers[0].GetAbove<LocalAvoidanceAgent>();
        var pivot = agent.GetAbove<ClipPlayer>().Transform;
        for (int i = 0; i < 90; i++)
        {
            // In each frame the whole path is shifted sideways until its unadjusted centre is at
            // the guest's head; the height is left alone. A stroller that didn't step aside would
            // stand in the guest, but avoidance must keep it 0.7 to 0.9 away.
            pivot.Position += MathUtils.SetY(head.Position - agent.UnadjustedCenter, 0f);
            world.Step();
        }
        Assert.InRange(Vector3.Distance(agent.Transform.Position, head.Position), 0.7f, 0.9f);
    }

    [Fact]
    public void CoralWearsTheHatThatTheMouseClicks()
    {
        Resort.Open("Stage");
        world.GoTo("Stage/AtTheWardrobe");
        var coral = World.Current.Scenes.FindAll<Bot>().Single(static b => b.WorldItem.Data.Name.EndsWith("Coral"));
        Assert.Equal("StrawHat", coral.HatAttachPoint.FirstAttachedItem.Name);

        var grid = Find<CostumeDisplayGrid>();
        // A point in the grid's own space that lies on a hat other than the straw hat.
        var hat = grid.Transform.ToWorldPoint(new Vector3(0.3f, -0.1f, 0f));
        world.PointAt(hat, 110);
        Assert.Equal("StrawHat", coral.HatAttachPoint.FirstAttachedItem.Name); // the pointer may be on its way to something else
        world.Click(hat);
        // The grid itself tells which part lies at the point, so the test needs no fixed number.
        Assert.Equal(grid.GetHoveredPart(hat), grid.SelectedPartNum);
        Assert.NotEqual("StrawHat", coral.HatAttachPoint.FirstAttachedItem.Name);
        // The old hat must be gone from the world, not merely taken off.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<WorldItem>(), static i => i.Name == "StrawHat");

        // A hat that comes another way, as from a saved game, is marked, too; without one, each can be chosen.
        coral.HatAttachPoint.DestroyChildren(playEffects: false);
        // With no hat on her head nothing is marked, which the grid reports as -1.
        Assert.Equal(-1, grid.SelectedPartNum);
        var crown = grid.Parts.Single(static p => p.Name.EndsWith("Royal"));
        SpawnUtils.SpawnFromTemplate<AttachItem>(crown.prefab).ForceAttachTo(coral.HatAttachPoint, playEffects: false, mute: true);
        // The hat was attached without the grid, which must still find the matching part from what
        // she wears.
        Assert.Same(crown, grid.Parts[grid.SelectedPartNum]);
    }

    [Fact]
    public void TheHatsHangWhereTheirSliderWasLeft()
    {
        Resort.Open("Stage");
        world.GoTo("Stage/AtTheWardrobe");
        var grid = Find<CostumeDisplayGrid>();
        var corner = grid.Transform.ToWorldPoint(new Vector3(0.05f, -0.05f, 0f));
        // The first hat is at the corner to begin with, so a higher number there later means that
        // the grid has rolled.
        Assert.Equal(0, grid.GetHoveredPart(corner));

        grid.Transform.Parent.Find("Slider").Get<GrabbableSlider>().SetNormalizedAxisValue(0f);
        int rolledTo = grid.GetHoveredPart(corner);
        Assert.True(rolledTo > 0);
        // A visit to another place and back: the slider's position has to outlast it.
        world.GoTo("Playground/AtTheHats");
        world.GoTo("Stage/AtTheWardrobe");
        Assert.Equal(rolledTo, grid.GetHoveredPart(corner));
    }

    [Fact]
    public void CoralOpensPresentsAndWrapsAllElse()
    {
        Resort.Open("Stage");
        var coral = World.Current.Scenes.FindAll<Bot>().Single(static b => b.WorldItem.Data.Name.EndsWith("Coral"));
        world.Run(0.5f);
        // The scene must have exactly one present, or Single throws.
        coral.InventoryController.AddItemToInventory(world.FindAt<GiftBoxController>("Stage").Single().WorldItem);
        world.Run(12f);
        var crown = world.FindAt<WorldItem>("Stage").Single(static i => i.Name == "Crown");
        Assert.Empty(world.FindAt<GiftBoxController>("Stage"));
        // She doesn't keep what was in the present but holds it at the place where she hands
        // things over.
        Assert.True(Vector3.Distance(crown.Transform.Position, coral.InventoryController.HandOverLocation) < 0.05f);

        var lemon = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/Lemon"), coral.InventoryController.InventoryLocation.Position);
        coral.InventoryController.AddItemToInventory(lemon);
        world.Run(14f);
        var box = world.FindAt<GiftBoxController>("Stage").Single();
        // The box has to know what is in it, while the lemon itself is switched off.
        Assert.True(GiftBoxController.HasMatchingGiftItem(box.WorldItem, lemon.Data));
        Assert.False(lemon.SceneObject.ActiveInHierarchy);
    }

    /// <summary>Nobody says whether it is a hat or a pair of glasses.</summary>
    [Fact]
    public void CoralFindsOutWhereAThingIsWorn()
    {
        Resort.Open("Stage");
        world.Run(0.5f);
        var coral = World.Current.Scenes.FindAll<Bot>().Single(static b => b.WorldItem.Data.Name.EndsWith("Coral"));
        coral.ParentInstance.UnregisterIfNeeded(); // or she would wrap it up
        var glasses = Find<WorldItem>("SunGlasses");
        coral.InventoryController.AddItemToInventory(glasses, instant: true);
        world.Step(5);
        // She is told neither the kind of piece nor where it goes. The glasses must find their own
        // attach point and leave the hat on.
        coral.AddMysteryCostumePieceFromInventory(null, null);
        world.Step(5);
        Assert.Equal(glasses, coral.GlassesAttachPoint.FirstAttachedItem.WorldItem);
        Assert.Equal("StrawHat", coral.HatAttachPoint.FirstAttachedItem.Name);

        var moustache = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Wardrobe/FalseMoustache"), coral.InventoryController.InventoryLocation.Position);
        coral.InventoryController.AddItemToInventory(moustache, instant: true);
        world.Step(5);
        coral.AddMysteryCostumePieceFromInventory(null, null);
        world.Step(5);
        // A second piece of another kind shows that the place is chosen by the thing.
        Assert.Equal(moustache, coral.MouthAttachPoint.FirstAttachedItem.WorldItem);
    }
}
