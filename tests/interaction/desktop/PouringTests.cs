/*
 * Plays a desktop player who pours and drinks, then checks how full the vessels are, what reached
 * the mouth and whether things still stand. The constructor opens the resort for each test case,
 * so tests can find the mug, tumbler or carafe by name right away. Two tests send a timed script
 * through Play and run the world on; the others take a thing through the test world and hold a
 * key, E to pour and Space to drink. Event handlers are hooked up before the key goes down, since
 * what they record is what the assertions read afterwards.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>A player with mouse and keys, who pours coffee into the glass beside it.</summary>
public sealed class PouringTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so the world exists by the time
    /// Resort.Open needs it.
    /// </summary>
    private readonly TestWorld world = new();

    public PouringTests() => Resort.Open("Resort");

    public void Dispose() => world.Dispose();

    [Fact]
    public void PoursIntoTheGlassAndPutsTheMugBackWithoutUpsettingIt()
    {
        var (mug, glass) = (Find<FluidContainerController>("Mug"), Find<FluidContainerController>("Tumbler"));
        // The pushes are relative and no target is named, so the script depends on the view with
        // which the resort opens. The mug is let go at a net offset of (-28, -16) from where it
        // was taken: 72 - 100 and -28 + 12.
        Play("""
            0:   { mouse: { push: [170 -330] in: 20 } }
            40:  { mouse: { left: down } }
            50:  { mouse: { push: [72 -28] in: 30 } }
            100: { keys: { E: down } }
            260: { keys: { E: up } }
            275: { mouse: { push: [-100 12] in: 30 } }
            350: { mouse: { left: up } }
            """);
        world.Run(4.3f);

        Assert.True(mug.FluidFullPercent < 0.1f && glass.FluidFullPercent > 0.4f, $"The mug is full to {mug.FluidFullPercent}, the glass to {glass.FluidFullPercent}");
        // An upward component above 0.95 allows a tilt of about 18 degrees.
        Assert.True(glass.Transform.Up.y > 0.95f && mug.Transform.Up.y > 0.95f);
    }

    /// <summary>A bottle runs only upside down, and so it was at the lips for nothing. What ran out of a can stayed on the hand around it.</summary>
    [Theory]
    [InlineData("Ketchup", "KetchupFluid")]
    [InlineData("SodaCan", "Soda")]
    public void ABottleAtTheLipsIsDrunkFrom(string name, string inside)
    {
        var bottle = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>($"Items/{name}"), Find<PickupableItem>("Mug").Transform.Position + (Vector3.Up * 0.4f));
        // Being kinematic, the bottle hangs in the air above the mug until it is taken, instead of
        // falling onto it.
        bottle.Get<Body>().IsKinematic = true;
        world.Take(bottle);
        WorldItemData drunk = null;
        Rig.Head.Mouth.OnFluidConsumed += fluid => drunk = fluid;
        world.HoldKey(Key.Space, 3f);
        // If nothing was drunk, the name is null and the comparison fails, rather than the access
        // throwing.
        Assert.Equal(inside, drunk?.Name);
    }

    [Theory] // which way its top lay
    [InlineData(90f)]
    [InlineData(180f)]
    public void ABottleThatLayPoursAsOneThatStood(float turn)
    {
        // The right factor applies first: the bottle is tipped over by a quarter turn, then swung
        // about the vertical. It lies flat in both cases, and only the direction of its top
        // differs.
        var lying = Quaternion.Euler(0f, turn, 0f) * Quaternion.Euler(90f, 0f, 0f);
        var bottle = SpawnUtils.SpawnFromTemplate<GravityDispensingItem>(Assets.Load<SceneObject>("Items/Mustard"), Find<PickupableItem>("Mug").Transform.Position + (Vector3.Up * 0.4f), lying);
        bottle.Get<Body>().IsKinematic = true;
        bool hasPoured = false;
        bottle.OnBeganDispensing += _ => hasPoured = true;
        world.Take(bottle);
        world.HoldKey(Key.E, 3f);
        Assert.True(hasPoured);
    }

    /// <summary>Its bell hangs right above, and kept the bottle beside it.</summary>
    [Fact]
    public void WaterReachesAPacketInThePress()
    {
        world.GoTo("Galley/AtThePress");
        var packet = Assets.Load<DehydratedFoodItem>("Items/Packet").Copy();
        packet.PackFood(Assets.Load<WorldItem>("Items/Ham").Copy());
        packet.Get<AttachItem>().ForceAttachTo(Find<FoodDehydrator>().Transform.Find("Plate").Get<AttachPoint>(), playEffects: false, mute: true);
        world.Take(Find<PickupableItem>("StillWater"));
        world.PointAt(packet.Transform.Position, 120);
        // The key is reported by hand because the pouring lasts until the packet is gone, not for
        // a set time.
        Input.Keys.Report(Key.E, true);
        world.RunUntil(() => !packet, seconds: 6f);
        Input.Keys.Report(Key.E, false);
    }

    /// <summary>It turned upright while it was still at the lips, and its foot swung against the chin; or it left them while it still ran.</summary>
    [Fact]
    public void WhoStopsDrinkingIsNotKnockedByTheGlassAndSpillsNothing()
    {
        var carafe = Find<FluidContainerController>("Carafe");
        world.Take(carafe);
        world.Run(0.5f);
        float full = carafe.FluidFullPercent, brightest = 0f, drunk = 0f;
        float inThroat = 0f;
        // The reported quantity is a running sum that can start over. Growth adds just the
        // difference, anything else counts whole: 0.2, 0.5, 0.1 gives 0.2 + 0.3 + 0.1 = 0.6. The
        // right side is computed with the old inThroat before both are assigned.
        Rig.Head.Mouth.DrinkingParticleCollectionZone.OnParticleIsCollecting += (_, _, quantity) => (drunk, inThroat) = (drunk + (quantity > inThroat ? quantity - inThroat : quantity), quantity);
        world.HoldKey(Key.Space, 1.35f);
        // The key is up by now, so these steps cover the glass leaving the lips; any bloom seen in
        // them counts as a knock.
        for (int i = 0; i < 90; i++)
        {
            world.Step();
            brightest = MathF.Max(brightest, Rig.CameraTransform.Get<Bloom>().Intensity);
        }
        // The fullness is a fraction, so it is multiplied by the volume to be comparable with the
        // quantity drunk.
        float poured = (full - carafe.FluidFullPercent) * carafe.TotalContainerVolume;
        Assert.True(poured > 0f);
        Assert.InRange(drunk / poured, 0.95f, 1.05f);
        Assert.Equal(0f, brightest);
    }

    [Theory] // what is held over which, and whether some of it is poured first
    [InlineData("Carafe", "Tumbler", true)]
    [InlineData("Tumbler", "Carafe", false)]
    [InlineData("Juice", "Mug", false)]
    public void WhatIsLetGoOverAGlassStandsBesideIt(string held, string below, bool pours)
    {
        var (jug, glass) = (Find<FluidContainerController>(held), Find<FluidContainerController>(below));
        // Where it pours, E stays down until 252 while the button goes up at 250, so the jug is
        // let go while still tipped. Otherwise E is reported up at 200, which changes nothing.
        Play($$"""
            0:   { mouse: { aim: {{held}} in: 80 } }
            85:  { mouse: { left: down } }
            100: { mouse: { aim: {{below}} in: 80 } }
            200: { keys: { E: {{(pours ? "down" : "up")}} } }
            250: { mouse: { left: up } }
            252: { keys: { E: up } }
            """);
        world.Run(4.5f);

        Assert.False(jug.Get<PickupableItem>().IsCurrInHand);
        // The name is part of the condition because a carafe or mug below may hold plenty without
        // anything having been poured.
        Assert.Equal(pours, glass.FluidFullPercent > 0.1f && glass.Name == "Tumbler");
        Assert.True(jug.Transform.Up.y > 0.95f && glass.Transform.Up.y > 0.95f, $"{held} stands {jug.Transform.Up}, {below} {glass.Transform.Up}");
        // Equal heights within 2 cm mean that both stand on the same surface, and neither on the
        // other.
        Assert.Equal(glass.Transform.Position.y, jug.Transform.Position.y, 0.02f);
    }
}
