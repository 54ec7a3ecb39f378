/*
 * Checks what KnitItem does to an item: its shader, colour, surface and name change, things
 * attached to it change along, and destroying the component restores them. Each test opens the
 * trail, makes items with Make and compares them through Looks, which turns the renderers below an
 * item into comparable strings. Steps follow the changes that need a few frames to show.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Mountain;

/// <summary>Things in wool.</summary>
public sealed class KnitTests : IDisposable
{
    private readonly TestWorld world = new();

    public KnitTests() => Resort.Open("Hiking/OnTheTrail");

    public void Dispose() => world.Dispose();

    private WorldItem Make(string kind, float x)
    {
        // The three steps let the copy and its attached parts settle before a test looks at them.
        var item = Assets.Load<WorldItem>(kind).Copy(new(x, 1.5f, 0.5f), Quaternion.Identity);
        world.Step(3);
        return item;
    }

    /// <summary>
    /// Gives one string for each renderer that has a mesh: the mesh's hash code, then its shader
    /// names in order. A test for the ending therefore sees the last material only, as in "123 Lit
    /// Knit". A missing material leaves an empty name instead of failing.
    /// </summary>
    private static string[] Looks(WorldItem item) =>
    [
        .. item.AllBelow<MeshRenderer>()
            .Where(static r => r.Mesh != null)
            .Select(static r => $"{r.Mesh.GetHashCode()} {string.Join(' ', r.SharedMaterials.Select(static m => m?.Shader.Name))}"),
    ];

    [Fact]
    public void AThingIsKnittedWithAllThatHangsOnItAndBecomesItselfAgain()
    {
        var pot = Make("Items/Pot", 0f);
        // First throws if nothing hangs on the pot, so the test can't pass without a lid.
        var lid = pot.Get<AttachItem>().AttachPoints.First(static p => p.HasChildren).FirstAttachedItem;
        var before = Looks(pot);
        var surface = pot.SurfaceTypeData;
        string name = pot.ItemName;

        var knit = pot.Add<KnitItem>();
        knit.SetKnitColor(Color.Red);
        // Only the pot was given the component and the colour; the lid must have got both from it.
        Assert.Equal(Color.Red, lid.Get<KnitItem>().KnitColor);
        Assert.Equal((Color.Red, "Cloth"), (pot.OverallColor, pot.SurfaceTypeData.Name));
        Assert.Contains("Knitted", pot.ItemName);
        Assert.Contains(Looks(pot), static l => l.EndsWith("Knit"));

        lid.Get<KnitItem>().SetKnitColor(Color.Blue);
        var copy = pot.CloneFromState();
        world.Step(3);
        // The lid's own blue must survive saving, beside the pot's red; the pot comes first in the
        // search.
        Assert.Equal([Color.Red, Color.Blue], copy.AllBelow<KnitItem>().Select(static k => k.KnitColor));

        EngineObject.Destroy(lid.Get<KnitItem>());
        EngineObject.Destroy(knit);
        world.Step(3);
        Assert.Equal(before, Looks(pot));
        Assert.Equal((surface, name), (pot.SurfaceTypeData, pot.ItemName));
    }

    [Fact]
    public void WoolAndLeavesExcludeEachOther()
    {
        var duck = Make("Items/Duck", 0f);
        duck.Add<KnitItem>();
        duck.Add<ShrubItem>();
        // Checked without a step, so the wool must be gone as soon as the leaves are added.
        Assert.False(duck.TryGet(out KnitItem _));
        Assert.Contains(Looks(duck), static l => l.EndsWith("Leaves"));

        duck.Add<KnitItem>();
        Assert.False(duck.TryGet(out ShrubItem _));
        Assert.DoesNotContain(Looks(duck), static l => l.EndsWith("Leaves"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // it was put in later
    public void WhatIsHiddenInAThingIsKnittedWithIt(bool isWool)
    {
        var box = Make("Wardrobe/MysteryBox", 0f);
        var points = box.Get<AttachItem>().AttachPoints;
        var figure = points.First(static p => p.Name == "Inside").FirstAttachedItem;
        Assert.False(figure.IsActive);
        // Remembered before the figure is detached, because it has to go back to this same point.
        var inside = figure.ParentPoint;
        // Out of the box while the wool is put on, the figure isn't reached by it. Put back
        // afterwards, it must stay as it was.
        if (!isWool) figure.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        box.Add<KnitItem>().SetKnitColor(Color.Red);
        if (!isWool) figure.ForceAttachTo(inside, playEffects: false, mute: true);

        var copy = box.CloneFromState();
        // The saved copy must behave like the box itself, so points and figure are looked up anew
        // for each.
        foreach (var each in (WorldItem[])[box, copy])
        {
            points = each.Get<AttachItem>().AttachPoints;
            figure = points.First(static p => p.Name == "Inside").FirstAttachedItem;
            // Taking away what sits on the rim opens the box, and the figure inside becomes
            // active.
            points.First(static p => p.Name == "Rim").ForceDetachChildren(playEffects: false);
            world.Step(3);
            Assert.Equal((true, isWool), (figure.IsActive, figure.WorldItem.OverallColor == Color.Red));
            Assert.Equal(isWool, Array.Exists(Looks(figure.WorldItem), static l => l.EndsWith("Knit")));
        }
    }

    [Fact]
    public void FoodStaysKnittedWhenItIsCooked()
    {
        var marshmallow = Make("Forest/Marshmallow", 0f);
        marshmallow.Add<KnitItem>();
        var food = marshmallow.Get<CookableItem>();
        // Cooking changes the food's look, which must not replace the wool on any renderer.
        food.SetToCooked(playSound: false);
        world.Step(3);
        Assert.All(marshmallow.AllBelow<MeshRenderer>(), static r => Assert.Equal("Knit", r.SharedMaterial.Shader.Name));
    }
}
