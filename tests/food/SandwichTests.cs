/*
 * Builds sandwiches by forcing the face attach points of slices together, then checks their order,
 * names, bites, sauces and saved copies. The constructor sets up layers, storage and temperature
 * by itself instead of opening a resort, and lets the time run out in which things stick by
 * themselves. Two slices that join get a SandwichItem above them, which appears only after some
 * steps; that is why tests step the world and then look it up with GetAbove. Make, Stack and Names
 * are the shared helpers, and most expectations are written as slice names from the base up.
 */
using QuillfenVR;

namespace Tidewick.Tests.Food;

/// <summary>Sandwiches of the game's own slices, built by nobody's hands.</summary>
public sealed class SandwichTests : IDisposable
{
    private readonly TestWorld world = new();

    public SandwichTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        world.Run(1.1f); // until then all things count as just let go of, and stick to one another
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Upside down is half a turn about the z axis, so the top face looks at the ground while the
    /// slice stays at the same height.
    /// </summary>
    private static SandwichSliceItem Make(string slice, float height = 1f, bool upsideDown = false) =>
        SpawnUtils.SpawnFromTemplate<SandwichSliceItem>(Assets.Load<SceneObject>($"Items/{slice}"), new(0, height, 0), Quaternion.Euler(0, 0, upsideDown ? 180 : 0));

    /// <summary>Puts slices on one another, each once the last has settled.</summary>
    private SandwichItem Stack(params string[] slices)
    {
        // The lowest slice is kept as the handle by which the sandwich is found, since there is
        // none before the second slice joins. With a single name the loop never runs and the
        // result is null.
        var lowest = Make(slices[0]);
        SandwichItem sandwich = null;
        foreach (string name in slices[1..])
        {
            var slice = Make(name, 1.3f);
            // The first join is slice to slice; later ones go to the top face of the sandwich,
            // which has to be the face of whatever slice is uppermost by then.
            slice.BottomFaceAttachPoint.ForceAttachTo(sandwich is null ? lowest.TopFaceAttachPoint : sandwich.TopFaceAttachPoint, playEffects: true, mute: true);
            world.Step(3);
            sandwich = lowest.GetAbove<SandwichItem>();
        }
        return sandwich;
    }

    /// <summary>
    /// Uses the ItemName of the data, so sauce and melted butter both read as "Splat" here, while
    /// the sandwich's description tells them apart.
    /// </summary>
    private static string Names(SandwichItem sandwich) => string.Join(' ', sandwich.GetAllSlices().Select(s => s.WorldItem.Data.ItemName));

    [Fact]
    public void ItHasTheStarsOfEachOfItsSlices()
    {
        var sandwich = Stack("Bread", "Ham", "Cheese", "TomatoSlice");
        int[] stars = [.. sandwich.GetAllSlices().Select(static s => StarRatedItem.GetStarRatingOfWID1To5(s.WorldItem.Data)).Distinct()];
        // Guards the test itself: if the slices shared one rating, the check below could not show
        // that the sandwich has several.
        Assert.True(stars.Length > 1);
        Assert.All(stars, n => Assert.True(StarRatedItem.DoesHaveStarRating(sandwich.WorldItem, n)));
    }

    [Fact]
    public void SlicesPileUpInTheOrderInWhichTheyCame()
    {
        var sandwich = Stack("Bread", "Ham", "Cheese", "Lettuce", "Bread");
        Assert.Equal("Bread Ham Cheese Lettuce Bread", Names(sandwich));
        Assert.Equal("Sandwich", sandwich.WorldItem.ItemName);
        // The description names a kind once, so five slices with two breads give four names,
        // whereas the contents below count to 5.
        Assert.Equal("A delicious stack of Slice of Bread, Ham, Cheese, and Lettuce", sandwich.WorldItem.ItemDescription);
        Assert.Equal(5, sandwich.Get<ContentsItem>().GetNumContentsRecursive());
        var bread = Assets.Load<WorldItemData>("Items/Bread");
        Assert.False(SandwichItem.ContainsAtLeastWIDNumberOfSliceTypeWithWID(sandwich.WorldItem, bread, numberOfSlices: bread)); // no number

        // Each lies right on the one below, whatever pile it hangs on, and they share one body.
        var slices = sandwich.GetAllSlices();
        // Underside of the lowest slice: its middle less half its thickness.
        float height = slices[0].Middle.y - (slices[0].IntegratedThickness / 2);
        foreach (var slice in slices)
        {
            Assert.InRange(slice.Middle.y - height - (slice.IntegratedThickness / 2), -0.004f, 0.004f);
            // Grows by thickness and not by measured position, so small gaps cannot add up
            // unnoticed. With a base at 1.00 and slices 0.02 thick, the third must begin at 1.04,
            // give or take 0.004.
            height += slice.IntegratedThickness;
            Assert.Same(sandwich.Get<PhysicsItem>().PrimaryRigidbody, slice.Get<BoxCollider>().Body);
        }
    }

    [Theory] // what is put on which face of a slice that lies so, and the sandwich from below
    [InlineData(false, "Top", "Bread Ham")]
    [InlineData(true, "Top", "Bread Ham")] // upside down: what is put beneath it is still what came second
    [InlineData(true, "Bottom", "Bread Ham")]
    public void TheBaseComesFirstHoweverItLies(bool upsideDown, string face, string expected)
    {
        var (bread, ham) = (Make("Bread", 1, upsideDown), Make("Ham", 1.3f));
        // The ham joins by its bottom face in each row; only the face of the bread changes.
        ham.BottomFaceAttachPoint.ForceAttachTo(face == "Top" ? bread.TopFaceAttachPoint : bread.BottomFaceAttachPoint, playEffects: false, mute: true);
        var place = bread.Middle;
        world.Step(2);
        var sandwich = bread.GetAbove<SandwichItem>();
        Assert.Equal(expected, Names(sandwich));
        Assert.InRange(Vector3.Distance(place, bread.Middle), 0, 0.02f); // it stayed where it was, but for a little fall
    }

    [Fact]
    public void SandwichesJoinAndComeApart()
    {
        var (lower, upper) = (Stack("Bread", "Ham"), Stack("Bread", "Cheese", "Bread"));
        // ForceAttachTo gives back something other than null when it attached, so a refused join
        // fails here and not later in a puzzling way.
        Assert.NotNull(upper.Get<AttachItem>().ForceAttachTo(lower.TopFaceAttachPoint, playEffects: false, mute: true));
        world.Step(3);
        // Compared with == and not with Assert.Null, because the variable still holds a reference;
        // the operator is what reports a destroyed object as null. The slices of the upper
        // sandwich now belong to the lower one.
        Assert.True(upper == null);
        Assert.Equal("Bread Ham Bread Cheese Bread", Names(lower));

        // Five slices lose their top one three times, which leaves 4, 3 and then 2, still a
        // sandwich.
        foreach (string left in (string[])["Bread Ham Bread Cheese", "Bread Ham Bread", "Bread Ham"])
        {
            lower.TopSlice.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            world.Step(2);
            Assert.Equal(left, Names(lower));
        }
        // Fetched while the sandwich still exists; after the next detach there is nothing left to
        // ask for it.
        var bread = lower.BottomSlice;
        lower.TopSlice.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Step(2);
        // One slice is no sandwich: the SandwichItem goes, and the bread is left without a parent
        // and with a body that physics moves again.
        Assert.True(lower == null);
        Assert.False(bread.AttachItem.HasParent);
        Assert.False(bread.AttachItem.Rigidbody.IsKinematic);
    }

    /// <summary>As in a heap: the third sticks to the first just as that one joins the second.</summary>
    [Theory]
    [InlineData("Bread", "Bread Bread", "Ham")]
    [InlineData("Bread Ham", "Bread Ham", "Ham")]
    [InlineData("Bread Cheese", "Bread Ham", "Bread Lettuce")]
    public void NoSliceIsLostWhereThreeMeetAtOnce(string first, string second, string third)
    {
        var (joining, whole, late) = (Build(first), Build(second), Build(third));
        world.Step(2);
        Assert.NotNull(joining.Top.ForceAttachTo(whole.Bottom, playEffects: false, mute: true));
        // No step between the two joins, so the second comes before the first has been worked into
        // a sandwich. The late one goes to the bottom of the joining one, whose top has just been
        // taken.
        Assert.NotNull(late.Bottom.ForceAttachTo(joining.Bottom, playEffects: false, mute: true));
        world.Step(4);
        // A slice must still exist, and if it is in a sandwich, that sandwich must list it.
        // Comparing with false lets null pass, so a slice that ended up on its own is accepted
        // too.
        foreach (var slice in joining.Slices.Concat(whole.Slices).Concat(late.Slices))
            Assert.True(slice && slice.GetAbove<SandwichItem>()?.GetAllSlices().Contains(slice) != false);

        (AttachPoint Top, AttachPoint Bottom, SandwichSliceItem[] Slices) Build(string names)
        {
            // A single name gives the bare slice with its own faces, as Stack would return null
            // for it.
            if (names.Split(' ') is [var only])
            {
                var slice = Make(only);
                return (slice.TopFaceAttachPoint, slice.BottomFaceAttachPoint, [slice]);
            }
            var sandwich = Stack(names.Split(' '));
            return (sandwich.TopFaceAttachPoint, sandwich.BottomFaceAttachPoint, sandwich.GetAllSlices());
        }
    }

    [Fact]
    public void BreadThatBecameASandwichOnItsPileGoesOntoOthers()
    {
        // A lettuce slice stands in as the pile; it gets an extra attach point that takes food in
        // the role of the parent.
        var pile = Make("Lettuce", 2f).AttachItem.CreateSphereAttachPoint("Pile", Vector3.Up * 0.02f, Quaternion.Euler(-90, 0, 0), 0.05f, Vector3.Zero);
        pile.AddAllowedRelation(Assets.Load<AttachRelationData>("Items/FoodOnTray"), AttachRelationRole.Parent);
        var bread = Make("Bread");
        Assert.NotNull(bread.AttachItem.ForceAttachTo(pile, playEffects: false, mute: true));
        // The bread is already on the pile when the ham makes a sandwich of it, so that sandwich
        // comes into being on something that holds it.
        Assert.NotNull(Make("Ham", 2.2f).BottomFaceAttachPoint.ForceAttachTo(bread.TopFaceAttachPoint, playEffects: false, mute: true));
        world.Step(3);
        var lower = Stack("Bread", "Cheese");
        // Moves the whole sandwich from the pile onto the other; both of its slices must arrive,
        // in their order.
        Assert.NotNull(bread.GetAbove<SandwichItem>().BottomFaceAttachPoint.ForceAttachTo(lower.TopFaceAttachPoint, playEffects: false, mute: true));
        world.Step(3);
        Assert.Equal("Bread Cheese Bread Ham", Names(lower));
    }

    [Fact]
    public void SauceMakesASplatOfItsColourOnceAndFitsWhatItLiesOn()
    {
        var (ketchup, mustard) = (Assets.Load<WorldItemData>("Items/KetchupFluid"), Assets.Load<WorldItemData>("Items/MustardFluid"));
        var bread = Make("Bread");
        world.Step(15);
        bread.BottomSplatReceiver.ApplyFluidQuantity(ketchup, 20); // looks down
        bread.TopSplatReceiver.ApplyFluidQuantity(ketchup, 4); // too little
        world.Step(2);
        Assert.Null(bread.GetAbove<SandwichItem>());

        // The same amount again is now enough, so what was poured before counts: 4 makes no splat,
        // 4 and 4 do.
        bread.TopSplatReceiver.ApplyFluidQuantity(ketchup, 4);
        world.Step(20);
        var sandwich = bread.GetAbove<SandwichItem>();
        Assert.Equal("Bread Splat", Names(sandwich));
        Assert.Equal("A delicious stack of Slice of Bread, and Ketchup", sandwich.WorldItem.ItemDescription);
        // Fetched once and used for the whole loop, so it has to go on working as splats pile up
        // beneath it.
        var receiver = sandwich.TopFaceAttachPoint.GetBelow<SandwichSplatReceiver>();
        // Each pair is a sauce and the number of slices after it. Starting from bread and ketchup,
        // more ketchup stays at 2, mustard makes 3, more mustard changes nothing, and ketchup on
        // mustard makes 4: only a sauce unlike the top one adds a splat.
        foreach (var (sauce, slices) in new[] { (ketchup, 2), (mustard, 3), (mustard, 3), (ketchup, 4) })
        {
            receiver.ApplyFluidQuantity(sauce, 10);
            world.Step(20);
            Assert.Equal(slices, sandwich.NumSlices);
        }
        Assert.Equal(ketchup.OverallColor, sandwich.TopSlice.WorldItem.OverallColor);
    }

    [Fact]
    public void ButterMeltsAndStaysOnTheBread()
    {
        var sandwich = Stack("Bread", "Butter", "Bread");
        // Index 1 is the butter between the breads. It melts over time, hence the two seconds.
        sandwich.GetAllSlices()[1].WorldItem.GetPropertyItem<MeltableItem>().Melt(immediate: false);
        world.Run(2f);
        // The splat takes the very place of the butter, so there are still three slices and the
        // upper bread stays on top.
        Assert.Equal("Bread Splat Bread", Names(sandwich));
        Assert.Equal("A delicious stack of Slice of Bread, and Melted Butter", sandwich.WorldItem.ItemDescription);
    }

    [Fact]
    public void ASavedSandwichIsBackAndTakesMore()
    {
        var sandwich = Stack("Bread", "Ham", "Cheese");
        sandwich.TopFaceAttachPoint.GetBelow<SandwichSplatReceiver>().ApplyFluidQuantity(Assets.Load<WorldItemData>("Items/KetchupFluid"), 10);
        world.Step(15);
        sandwich.Get<EdibleItem>().TakeBite(null);
        // The copy is made from saved state and put two units to the side, clear of the one it
        // came from.
        var copy = QuillfenVR.Saving.SaveAndLoadExtensions.CloneFromState(sandwich.WorldItem, new(2, 1, 0), Quaternion.Identity, null).GetPropertyItem<SandwichItem>();
        world.Step(3);
        Assert.Equal("Bread Ham Cheese Splat", Names(copy));
        Assert.Equal(sandwich.WorldItem.ItemDescription, copy.WorldItem.ItemDescription);
        // The bite was taken from the sandwich, yet it has to come back on each slice.
        Assert.All(copy.GetAllSlices(), static s => Assert.Equal(1, s.Get<EdibleItem>().NumberOfBitesTaken));

        Make("Bread", 1.5f).BottomFaceAttachPoint.ForceAttachTo(copy.TopFaceAttachPoint, playEffects: false, mute: true);
        world.Step(3);
        Assert.Equal("Bread Ham Cheese Splat Bread", Names(copy));
        // Measured along the copy's own up direction, so it holds however the copy lies. A
        // negative value would mean that the pile came back the wrong way round.
        Assert.InRange(Vector3.Dot(copy.TopSlice.Middle - copy.BottomSlice.Middle, copy.Transform.Up), 0.03f, 0.06f);
    }

    [Fact]
    public void AFreshSliceOnABittenSandwichIsStillWholeInASavedGame()
    {
        var sandwich = Stack("Bread", "Ham");
        for (int i = 0; i < 2; i++) sandwich.Get<EdibleItem>().TakeBite(null);
        // Added after the two bites, so this bread has none while the slices below have 2.
        Make("Bread", 1.5f).BottomFaceAttachPoint.ForceAttachTo(sandwich.TopFaceAttachPoint, playEffects: false, mute: true);
        world.Step(3);
        var copy = QuillfenVR.Saving.SaveAndLoadExtensions.CloneFromState(sandwich.WorldItem, new(2, 1, 0), Quaternion.Identity, null).GetPropertyItem<SandwichItem>();
        world.Step(3);
        // Bites are saved per slice; one number for the whole sandwich would give the fresh bread
        // 2 as well.
        Assert.Equal([2, 2, 0], copy.GetAllSlices().Select(static s => s.Get<EdibleItem>().NumberOfBitesTaken));

        copy.TopSlice.Get<EdibleItem>().NumberOfBitesTaken = int.MaxValue; // as in a damaged one
        world.Step(3);
        // A slice with too many bites goes by itself, and the two below stay a sandwich.
        Assert.Equal(2, copy.NumSlices);
    }

    [Fact]
    public void BitesGoThroughAllSlices()
    {
        var sandwich = Stack("Bread", "Ham", "Bread");
        var slices = sandwich.GetAllSlices();
        for (int bites = 1; bites < 4; bites++)
        {
            sandwich.Get<EdibleItem>().TakeBite(null);
            // One bite of the sandwich counts once on each slice, so their numbers rise together
            // from 1 to 3.
            Assert.All(slices, s => Assert.Equal(bites, s.Get<EdibleItem>().NumberOfBitesTaken));
        }
        Assert.Equal("Half Eaten Sandwich", sandwich.WorldItem.ItemName);
        // The fourth bite finishes it: after a few steps both the sandwich and the slices it was
        // made of are gone.
        sandwich.Get<EdibleItem>().TakeBite(null);
        world.Step(3);
        Assert.True(sandwich == null);
        Assert.All(slices, static s => Assert.True(s == null));
    }

    [Fact]
    public void ASandwichOnATableLiesStillAsItGrows()
    {
        var table = world.Make<BoxCollider>("Table", new(0, 0.5f, 0));
        // One unit high around a middle at 0.5, the table has its surface at a height of 1, and
        // the first bread starts just above it.
        table.Size = new(2, 1, 2);
        var lowest = Make("Bread", 1.001f);
        SandwichItem sandwich = null;
        foreach (string name in "Ham Cheese Lettuce TomatoSlice Bread Ham Bread".Split(' '))
        {
            // Lets the pile come to rest first, so that movement seen below comes from the new
            // slice.
            world.Step(40);
            var top = sandwich is null ? lowest.TopFaceAttachPoint : sandwich.TopFaceAttachPoint;
            // Spawned a hair above the present top, wherever that has got to, so the join hardly
            // has to move it.
            var slice = Make(name, top.Transform.Position.y + 0.01f);
            slice.BottomFaceAttachPoint.ForceAttachTo(top, playEffects: true, mute: true);
            world.Step(2);
            sandwich = lowest.GetAbove<SandwichItem>();
            for (int i = 0; i < 20; i++)
            {
                world.Step();
                // Checked after each of the 20 steps and not just at the end, since a short jolt
                // would have died down by then.
                Assert.InRange(sandwich.Get<Body>().Velocity.Length, 0, 0.05f);
            }
        }
    }
}
