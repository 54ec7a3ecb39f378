/*
 * Plays through the shrub garden: a duck is clipped on the machine, a rose gets its stem, a pot
 * changes styles, and a stand makes things bloom. xUnit builds a new instance for each test, so
 * each starts in its own world with the scene open and three seconds run, and Dispose ends that
 * world. The machine, bed and pot tests carry things by mouse, with world.Take followed by Put,
 * while levers and handles are set by value. The stand tests use no mouse: they copy an item, pass
 * it to Assimilate, attach it by force and then let time run.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The corner of the garden where things become shrubs, all by mouse.</summary>
public sealed class ShrubberyTests : IDisposable
{
    /// <summary>
    /// The initializer runs before the constructor body, so there is a world by the time
    /// Resort.Open loads the scene into it.
    /// </summary>
    private readonly TestWorld world = new();

    public ShrubberyTests()
    {
        Resort.Open("Forest/AmongTheShrubs");
        world.Run(3f);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// First throws when nothing in the garden bears the name, so a renamed object fails here and
    /// not later as a null.
    /// </summary>
    private T At<T>(string name) where T : Component => world.FindAt<T>("Garden").First(c => c.Name == name);
    private static Vector3 On(Component point) => point.Transform.Position;

    /// <summary>
    /// Expects something in the hand already, so world.Take has to come first.
    /// </summary>
    private void Put(Vector3 place)
    {
        world.PointAt(place, 120);
        world.PutOn(place);
    }

    [Fact]
    public void TheMachineClipsADuck()
    {
        var duck = At<PickupableItem>("Duck");
        world.Take(duck);
        Put(On(At<AttachPoint>("Plate")));
        Assert.True(At<AttachPoint>("Plate").HasChildren);

        At<GrabbableHinge>("Lever").SetNormalizedAxisValue(0f, suppressEvents: false, suppressSounds: true);
        // Long enough for the clip to end, which the IsPlaying check below needs; after 1.5
        // seconds, as in the next test, the shears are still away from rest.
        world.Run(5f);
        Assert.Contains("Shrubbed", duck.WorldItem.ItemName);
        Assert.True(IsDone("ShrubMade"));
        Assert.False(At<ShrubMakerController>("ShrubMaker").GetBelow<ClipPlayer>().IsPlaying);

        world.Take(duck); // the shears have let go of it
        Put(On(At<FlowerStation>("GardenBed")) + (Vector3.Up * 0.72f));
        Assert.True(FlowerStation.HasNumAttachedShrubs(At<WorldItem>("GardenBed"), 1));
        Assert.Equal(0.2f, At<FlowerStation>("GardenBed").Transform.Find("Board/Bar").LocalScale.x, 0.001f);
    }

    [Fact]
    public void WhoLeavesWhileItClipsFindsItsShearsAtRest()
    {
        // Read before the lever moves, so that these are the poses at rest. The array holds the
        // transforms themselves, and each ConvertAll reads their present poses anew.
        Transform[] shears = [.. At<ShrubMakerController>("ShrubMaker").GetBelow<ClipPlayer>().Transform.Children];
        var rest = Array.ConvertAll(shears, static s => (s.LocalPosition, s.LocalRotation));
        world.Take(At<PickupableItem>("Duck"));
        Put(On(At<AttachPoint>("Plate")));
        At<GrabbableHinge>("Lever").SetNormalizedAxisValue(0f, suppressEvents: false, suppressSounds: true);
        world.Run(1.5f);
        // Without this check the last comparison would also pass for shears that had never moved.
        Assert.NotEqual(rest, Array.ConvertAll(shears, static s => (s.LocalPosition, s.LocalRotation)));

        world.GoTo("Forest/AtTheFire");
        world.Run(0.5f);
        world.GoTo("Forest/AmongTheShrubs");
        world.Run(0.5f);
        Assert.Equal(rest, Array.ConvertAll(shears, static s => (s.LocalPosition, s.LocalRotation)));
    }

    [Fact]
    public void ABlossomGetsAStemAndLosesItWhenItIsPicked()
    {
        var rose = At<FlowerItem>("RoseBlossom");
        world.Take(rose);
        Put(On(At<FlowerStation>("GardenBed")) + (Vector3.Up * 0.72f));
        // The stem is an item between bed and blossom, reached as the parent of the rose. It is
        // kept here because the rose no longer leads to it once picked.
        var stem = rose.Get<AttachItem>().ParentItem.Get<GardenFlowerStem>();
        Assert.Equal(0.3f, rose.Transform.WorldScale.x, 0.01f);
        Assert.True(FlowerStation.HasNumAttachedPlants(At<WorldItem>("GardenBed"), 1));

        var water = new FluidImpactParticleManager.FluidImpactDetails();
        water.Add(Assets.Load<WorldItemData>("Items/Water"), Color.White, 5f);
        // The growth from 0.3 to full size is spread over 150 impacts with a step after each, so
        // the flower has frames in which to grow.
        for (int i = 0; i < 150; i++)
        {
            rose.GetBelow<ParticleImpactZone>().ApplyFluidImpact(water);
            world.Step();
        }
        Assert.Equal(1f, rose.Transform.WorldScale.x, 0.01f);

        rose.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Step(2);
        // The variable still refers to the component, so this asks for its truth value, which
        // turns false once the engine has destroyed it; a null check on the reference would not
        // tell. The two steps before give the removal time to happen.
        Assert.False(stem);
        Assert.False(FlowerStation.HasNumAttachedPlants(At<WorldItem>("GardenBed"), 1));
    }

    [Fact]
    public void APotTurnsWhatItHoldsIntoShrubsOfAllColours()
    {
        var pot = At<PlantingPot>("Pot");
        world.Take(At<PickupableItem>("Duck"));
        Put(On(pot) + (Vector3.Up * 0.13f));
        // Found through the pot, which also proves that the duck was attached and did not just
        // fall in.
        var duck = pot.AttachItem.AttachPoints.First(static p => p.HasChildren).FirstAttachedItem;

        // No blossom can take its place.
        Assert.DoesNotContain(pot.AttachItem.AttachPoints, static p => p.IsActive && p.Name == "Middle");

        // One pull of the handle, to 1 and back to 0, moves the style on by one. The expected
        // values are 1, 2, 3, 4, 5 and then 6 % 6 = 0, so the sixth pull shows that the styles
        // start over.
        for (int style = 1; style <= 6; style++)
        {
            var handle = pot.GetBelow<GrabbableHinge>();
            handle.SetNormalizedAxisValue(1f, suppressEvents: false, suppressSounds: true);
            world.Run(0.5f);
            handle.SetNormalizedAxisValue(0f, suppressEvents: false, suppressSounds: true);
            world.Run(0.3f);
            Assert.Equal(style % 6, duck.Get<PlantableItem>().StyleIndex);
        }
        Assert.True(duck.HasParent);
    }

    [Fact]
    public void TheSameThingBloomsInTheSameWay()
    {
        var stand = At<Flowerizer>("BloomStand");
        // Each call blooms a fresh copy of the mug, so equal results cannot come from one mug
        // being looked at twice.
        var first = Bloom();
        // Two empty lists would be equal as well, so at least nine blooms are asked for first.
        Assert.True(first.Length > 8, $"only {first.Length} blooms");
        Assert.Equal(first, Bloom());

        string[] Bloom()
        {
            var mug = Assets.Load<AttachItem>("Items/Mug").Copy(On(stand) + Vector3.Up, Quaternion.Identity);
            stand.GetBelow<AttachItemAllFacesAssimilator>().Assimilate(mug);
            Assert.NotNull(mug.ForceAttachTo(stand.GetBelow<AttachPoint>(), playEffects: false, mute: true));
            world.Run(1f);
            // Positions are taken in the mug's own space, so how it stands on the stand does not
            // count. Rounding to three decimals hides tiny differences, but the order of the
            // blooms must match too.
            string[] blooms = [.. mug.AllBelow<WorldItem>().Where(static i => i.Data.Name == "Bloom").Select(i => $"{i.Name} {mug.Transform.ToLocalPoint(On(i)):F3}")];
            // Clears the stand, so that the next mug does not find this one on the attach point.
            EngineObject.DestroyNow(mug.SceneObject);
            world.Step();
            return blooms;
        }
    }

    [Fact]
    public void ALidBlooms()
    {
        var stand = At<Flowerizer>("BloomStand");
        var lid = Assets.Load<AttachItem>("Items/PotLid").Copy(On(stand) + Vector3.Up, Quaternion.Identity);
        stand.GetBelow<AttachItemAllFacesAssimilator>().Assimilate(lid);
        Assert.NotNull(lid.ForceAttachTo(stand.GetBelow<AttachPoint>(), playEffects: false, mute: true));
        world.Run(1f);
        Assert.True(lid.TryGet(out ShrubItem _));
    }

    [Fact]
    public void WhatLiesOnItsSideDoesSoWhenTheGuestComesBackAndOnTheNextDay()
    {
        var stand = At<Flowerizer>("BloomStand");
        var top = stand.GetBelow<AttachPoint>();
        var mug = Assets.Load<AttachItem>("Items/Mug").Copy(On(stand) + Vector3.Up, Quaternion.AngleAxis(95f, Vector3.Forward));
        // Keeps physics from tipping or dropping the tilted mug in the steps before it is
        // attached.
        mug.Rigidbody.IsKinematic = true;
        stand.GetBelow<AttachItemAllFacesAssimilator>().Assimilate(mug);
        world.Step(3);
        Assert.NotNull(mug.ForceAttachTo(top, playEffects: false, mute: true));
        world.Run(1f);
        var lying = mug.Transform.Rotation;
        // The y of the turned up axis is the cosine of the tilt: 0 when the mug lies flat, about
        // -0.087 at the 95 degrees it was given, and 1 if it had been set upright.
        Assert.InRange((lying * Vector3.Up).y, -0.1f, 0.1f);

        // Switching the stand off and on plays the guest's leaving and return; the forced
        // realignment then makes the point place the mug again, which must not stand it up.
        stand.SceneObject.SetActive(false);
        stand.SceneObject.SetActive(true);
        top.ForceRealignChildren();
        Assert.InRange(Quaternion.Angle(lying, mug.Transform.Rotation), 0f, 1f);

        var item = stand.Get<WorldItem>();
        item.BuildWorldItemState(representsInstance: true).ApplyStateToExistingWorldItem(item);
        // Applying the state has to put a new mug on the point. If the old one had stayed, the
        // angle below would say nothing about what the state keeps.
        Assert.NotSame(mug, top.FirstAttachedItem);
        Assert.InRange(Quaternion.Angle(lying, top.FirstAttachedItem.Transform.Rotation), 0f, 1f);
    }
}
