/*
 * Serves drinks at the bar of the "Galley" scene and checks the labels, the fill levels and where
 * things end up. The constructor opens the scene, lets it settle for 60 steps and sends the guest
 * to the bar; xUnit does this anew for each test. Tests either work with the mouse, where Take
 * comes before PointAt, PutOn or Pour, or prepare a state directly by copying fruit, adding liquid
 * and attaching the lid. Much hangs on the shaker: fruit and liquid go in while its rim is free,
 * and its label is read once the lid is on.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse at the galley's bar.</summary>
public sealed class BarTests : IDisposable
{
    private readonly TestWorld world = new();

    public BarTests()
    {
        Resort.Open("Galley");
        world.Step(60);
        world.GoTo("Galley/AtTheBar");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The label is a Text on a direct child called "Name"; the fountain, the shaker and the cups
    /// have one.
    /// </summary>
    private static string Words(Component thing) => thing.Transform.Find("Name").Get<Engine.Text>().Value;

    [Fact]
    public void TheMousePoursASodaAndFillsTheShaker()
    {
        var (shaker, glass, fountain) = (Find<FluidShakerController>("Shaker"), Find<FluidContainerController>("SodaGlass"), Find<SodaMachineController>("Fountain"));
        world.Take(fountain.Transform.Find("Picker"));
        // Dragging the picker to this spot, given in the fountain's own space, chooses the soda;
        // the label proves it before anything is poured.
        world.PointAt(fountain.Transform.ToWorldPoint(new(0.035f, 0.43f, -0.05f)), 60);
        world.HoldButton(false);
        Assert.Equal("Lime Soda", Words(fountain));

        world.Take(fountain.Transform.Find("Handle/Grip"));
        // Pulls the grip down and towards the front and holds it there while the soda runs. After
        // the release, another second lets what is still falling arrive in the glass.
        world.PointAt(fountain.Transform.ToWorldPoint(new(0f, 0.27f, -0.3f)), 90);
        world.HoldButton(false);
        world.Run(1f);
        Assert.Equal("LimeSoda", glass.CurrMajorityFluidData.Name);
        Assert.InRange(glass.FluidFullPercent, 0.3f, 1f);

        // With the lid on, nothing could be poured in from above.
        Destroy(Find<WorldItem>("ShakerLid"));
        world.Take(glass);
        Pour(shaker, 0.2f, seconds: 4f);
        var full = shaker.Get<FluidContainerController>();
        Assert.InRange(full.FluidFullPercent, 0.15f, 1f);

        // It fits below the fountain, too.
        world.PutOn(glass.Transform.Position + new Vector3(0.1f, -0.1f, 0f));
        // Emptied, so that the last check measures only what comes from the fountain and not what
        // the glass gave before.
        full.ParticleCollectionZone.Clear();
        world.Take(shaker);
        world.PutOn(fountain.Transform.ToWorldPoint(new(0f, 0.06f, -0.13f)));
        world.Take(fountain.Transform.Find("Handle/Grip"));
        world.PointAt(fountain.Transform.ToWorldPoint(new(0f, 0.27f, -0.3f)), 90);
        world.HoldButton(false);
        world.Run(1f);
        Assert.InRange(full.FluidFullPercent, 0.05f, 1f);
    }

    [Fact]
    public void UnderTheTapTheShakerStandsInItsMiddleAndCanBeShut()
    {
        var (shaker, lid, fountain) = (Find<AttachItem>("Shaker"), Find<AttachItem>("ShakerLid"), Find<SodaMachineController>("Fountain"));
        // The glass stands under the tap from the start and would be in the shaker's way.
        Destroy(Find<WorldItem>("SodaGlass"));
        world.Take(lid);
        world.PutOn(shaker.Transform.ToWorldPoint(new(0f, 0f, 0.2f)));
        world.Take(shaker);
        // Aims 0.05 beside the middle on purpose: the shaker has to be drawn to its place and
        // attached there, or the lid couldn't be put on below the tap.
        world.PutOn(fountain.Transform.ToWorldPoint(new(0.05f, 0.06f, -0.13f)));
        Assert.True(shaker.HasParent);

        world.Take(lid);
        world.PutOn(MousePlayer.MiddleOf(shaker));
        world.Run(2f);
        Assert.True(lid.HasParent);
    }

    [Fact]
    public void FruitIsFreeAgainInAShakerThatSlidUnderTheTapOnTheWayElsewhere()
    {
        var (shaker, fountain) = (Find<AttachItem>("Shaker"), Find<SodaMachineController>("Fountain"));
        Destroy(Find<WorldItem>("SodaGlass"));
        var slice = Assets.Load<PhysicsItem>("Items/OrangeSlice").Copy(shaker.Transform.ToWorldPoint(new(0f, 0.05f, 0f)), Quaternion.Identity);
        world.Run(0.5f);
        // Ties the slice to the shaker as its contents, as on a journey. The attaching that
        // follows interrupts this, and the slice must have a rigidbody of its own again
        // afterwards.
        HostedContentsMover.Join([slice], shaker.PhysicsItem);
        shaker.ForceAttachTo(fountain.Transform.Find("Below").Get<AttachPoint>(), playEffects: false, mute: true);
        world.Run(0.5f);
        Assert.True(shaker.HasParent);
        Assert.True(slice.HasRigidbody);
    }

    /// <summary>Each lies a little differently.</summary>
    [Fact]
    public void WhoPoursOutTheShakerIsRidOfItsFruit()
    {
        var (shaker, tray) = (Find<FluidShakerController>("Shaker"), Find<WorldItem>("LemonTray"));
        world.Run(1f); // or else the lid is missed, and comes back
        Destroy(Find<WorldItem>("ShakerLid"));
        for (int i = 0; i < 3; i++)
        {
            // Moves and turns the slice with i: x is -0.008, -0.004 and 0, the turn 0, 33 and 66
            // degrees, the tilt 0, 30 and 60.
            var slice = Assets.Load<WorldItem>("Items/OrangeSlice").Copy(shaker.Transform.ToWorldPoint(new(0.004f * ((i % 5) - 2), 0.05f, -0.008f)), Quaternion.Euler(0f, 33f * i, 30f * (i % 3)));
            world.Run(0.5f);
            world.Take(shaker);
            Pour(tray, 0f, seconds: 2.5f);
            // Measured from a point 0.1 up inside the shaker, so a slice that still sticks near
            // the bottom or the rim is found as well.
            Assert.True(Vector3.Distance(slice.Transform.Position, shaker.Transform.ToWorldPoint(new(0f, 0.1f, 0f))) > 0.12f, $"Slice {i} is still in there");
            Destroy(slice);
        }
    }

    [Fact]
    public void TheLidIsNoIngredientNorIsTheGlass()
    {
        var (shaker, glass) = (Find<FluidShakerController>("Shaker"), Find<FluidContainerController>("SodaGlass"));
        world.Take(Find<WorldItem>("ShakerLid"));
        world.PointAt(shaker.Transform.ToWorldPoint(new(0.2f, 0.3f, 0f)), 60);
        // Puts the soda straight into the container, which spares the test a pour at the fountain.
        shaker.Get<FluidContainerController>().ParticleCollectionZone.ApplyParticleQuantity(Assets.Load<WorldItemData>("Galley/CherrySoda"), Color.White, 300f, 10f);
        _ = Assets.Load<WorldItem>("Items/OrangeSlice").Copy(shaker.Transform.ToWorldPoint(new(0f, 0.08f, 0f)), Quaternion.Identity);
        world.PutOn(MousePlayer.MiddleOf(shaker));
        Assert.Equal("Sunset Cooler", Words(shaker));

        world.Take(shaker);
        Pour(glass, 0.13f, seconds: 3f);
        Assert.Equal("Sunset Cooler", Words(shaker));
        // What arrives in the glass is the mixed drink and no longer the cherry soda that went in.
        Assert.Equal("SunsetCooler", glass.CurrMajorityFluidData.Name);

        // At the funnel, the glass under it touches the shaker's side.
        glass.Get<Body>().Position = shaker.Transform.ToWorldPoint(new(0.068f, 0.05f, 0.068f));
        world.Step(5);
        Assert.Equal("Sunset Cooler", Words(shaker));
    }

    [Theory]
    [InlineData("SodaGlass")]
    [InlineData("Shaker")]
    public void WhatIsPouredAtTheGlassUnderTheFunnelGoesThroughThat(string name)
    {
        var (vessel, glass) = (Find<FluidContainerController>(name), Find<FluidContainerController>("FunnelGlass"));
        // The rim belongs to the shaker in both cases, also when the soda glass is the one that
        // pours.
        var rim = Find<FluidShakerController>("Shaker").Transform.Find("Rim").Get<AttachPoint>();
        // The lid has to come off before the slice goes in, and goes back on before the pouring,
        // since the way to the glass leads through the funnel.
        rim.ForceDetachChildren(playEffects: false);
        vessel.ParticleCollectionZone.ApplyParticleQuantity(Assets.Load<WorldItemData>("Galley/CherrySoda"), Color.White, 300f, 10f);
        _ = Assets.Load<WorldItem>("Items/OrangeSlice").Copy(rim.Transform.Position + (Vector3.Down * 0.12f), Quaternion.Identity);
        world.Step(20);
        Find<AttachItem>("ShakerLid").ForceAttachTo(rim, playEffects: false, mute: true);
        world.Take(vessel);
        Pour(glass, 0.05f, seconds: 4f);
        Assert.InRange(glass.FluidFullPercent, 0.2f, 1f);
    }

    /// <summary>A hand can swing the shaker so fast that a slice slips through its wall.</summary>
    [Fact]
    public void WhatIsInTheClosedShakerStaysIn()
    {
        var shaker = Find<FluidShakerController>("Shaker");
        var slice = Assets.Load<WorldItem>("Items/LemonSlice").Copy(shaker.Transform.ToWorldPoint(new(0f, 0.05f, 0f)), Quaternion.Identity);
        world.Step(60);
        world.Take(shaker);
        // Sets the slice outside the wall by force, 0.1 from the axis. Within 5 steps it has to be
        // back; the check drops the height and allows 0.05 to the side.
        slice.Get<Body>().Position = shaker.Transform.ToWorldPoint(new(0.1f, 0.02f, 0f));
        world.Step(5);
        Assert.Equal(0f, MathUtils.SetY(shaker.Transform.ToLocalPoint(slice.Transform.Position), 0f).Length, 0.05f);
    }

    /// <summary>The shaker comes along in the backpack, also where the bar was never built.</summary>
    [Fact]
    public void FarFromTheMenuADrinkIsNamedAfterWhatIsInIt()
    {
        var shaker = Find<FluidShakerController>("Shaker");
        // Takes the menu away at once and not at the end of the step, so that nothing can look up
        // a recipe there when the lid closes.
        EngineObject.DestroyNow(Find<CraftableDrinkController>().Get<UniqueObject>());
        _ = Assets.Load<WorldItem>("Items/OrangeSlice").Copy(shaker.Transform.ToWorldPoint(new(0f, 0.08f, 0f)), Quaternion.Identity);
        world.Step(20);
        Find<AttachItem>("ShakerLid").ForceAttachTo(shaker.Transform.Find("Rim").Get<AttachPoint>(), playEffects: false, mute: true);
        // No step lies between the closing and this check: attaching the lid names the drink right
        // away.
        Assert.Equal("Orange", Words(shaker));
    }

    [Fact]
    public void WithItsLidOnTheShakerPoursWhatTheMenuSays()
    {
        var shaker = Find<FluidShakerController>("Shaker");
        var (liquid, rim, lid) = (shaker.Get<FluidContainerController>(), shaker.Transform.Find("Rim").Get<AttachPoint>(), Find<AttachItem>("ShakerLid"));
        // Each order reads "fruit+liquid=label", with spaces between several fruits. "+Cola=" has
        // no fruit and expects an empty label; "OrangeSlice=Orange" has no plus, so its split
        // gives one part and no liquid is added.
        string[] orders =
        [
            "LemonSlice+LimeSoda=Lagoon Fizz", "LemonSlice+Cola=Lemon Island Cola", "OrangeSlice=Orange", "+Cola=",
            "OrangeSlice LemonSlice+Items/OrangeJuice=Palm Punch",
        ];
        foreach (string order in orders)
        {
            var (ingredients, name) = (order.Split('=')[0].Split('+'), order.Split('=')[1]);
            rim.ForceDetachChildren(playEffects: false);
            // Far below the bar, the loose lid can't fall back onto the rim while the next
            // ingredients drop in.
            lid.Transform.Position = new(0f, -50f, 0f);
            liquid.ParticleCollectionZone.Clear();
            // A name with a slash is a whole path, such as Items/OrangeJuice; others are looked
            // for under Galley/.
            if (ingredients.Length > 1)
                liquid.ParticleCollectionZone.ApplyParticleQuantity(
                    Assets.Load<WorldItemData>(ingredients[1].Contains('/') ? ingredients[1] : $"Galley/{ingredients[1]}"), Color.White, 300f, 10f);
            // Raised inside the Select, so the first fruit starts at 0.08 and the second at 0.11
            // and they don't overlap. ToArray makes the copies exactly once; going through the
            // bare query again would spawn more.
            float height = 0.05f;
            var things = ingredients[0].Split(' ', StringSplitOptions.RemoveEmptyEntries)
                .Select(i =>
                    Assets.Load<WorldItem>($"Items/{i}").Copy(shaker.Transform.ToWorldPoint(new(0f, height += 0.03f, 0f)), Quaternion.Identity))
                .ToArray();
            world.Step(20);
            lid.ForceAttachTo(rim, playEffects: false, mute: true);
            Assert.Equal(name, Words(shaker));
            foreach (var thing in things) Destroy(thing);
            // Lets the destroyed fruit disappear before the next order, or it would count as an
            // ingredient there.
            world.Step();
        }
        shaker.SceneObject.SetActive(false); // the guest goes elsewhere
        shaker.SceneObject.SetActive(true);
        // The fruit is gone by now, so the label has to come from what the shaker remembers and
        // not from a new look inside.
        Assert.Equal("Palm Punch", Words(shaker));

        var rack = Find<AutoStockingItemRespawner>("Cups").Transform;
        // The front of the rack is where its own z is smallest, so this is the cup that a guest
        // would take first.
        var cup = World.Current.Scenes.FindAll<FluidCupNamer>().MinBy(c => rack.ToLocalPoint(c.Transform.Position).z);
        Assert.Equal("Empty", Words(cup));
        world.Take(shaker);
        Pour(cup, 0.13f, seconds: 4f);
        Assert.Equal("Palm Punch Drink", Words(cup));
    }

    [Fact]
    public void ACupPutBehindTheRackStaysThereWhenTheNextOneComes()
    {
        var rack = Find<AutoStockingItemRespawner>("Cups").Transform;
        var front = World.Current.Scenes.FindAll<FluidCupNamer>().MinBy(c => rack.ToLocalPoint(c.Transform.Position).z);
        // Stands at z = 0.22, behind the rack's row, where restocking could push it or take it for
        // one of its own.
        var own = Assets.Load<WorldItem>("Galley/PartyCup").Copy(rack.ToWorldPoint(new(0f, 0.016f, 0.22f)), rack.Rotation);
        world.Run(0.5f);
        world.Take(front);
        world.PointAt(rack.ToWorldPoint(new(-0.4f, 0.4f, 0f)), 60);
        world.Run(1f);
        Assert.Equal(4, World.Current.Scenes.FindAll<FluidCupNamer>().Count(c => c != front));
        Assert.Equal(0.22f, rack.ToLocalPoint(own.Transform.Position).z, 0.01f);
    }

    /// <summary>
    /// Tips whatever the hand holds, so Take has to come first. The vessel is brought over a point
    /// at the given height in the target's own space, then E is held for the given seconds.
    /// </summary>
    private void Pour(Component into, float height, float seconds)
    {
        world.PointAt(into.Transform.ToWorldPoint(new(0f, height, 0f)), 110);
        world.HoldKey(Key.E, seconds);
    }

    private static void Destroy(Component thing) => EngineObject.Destroy(thing.SceneObject);
}
