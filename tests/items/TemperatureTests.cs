/*
 * Follows a TemperatureItem as it warms and cools among areas, poured fluid and a portal. Place
 * writes a small scene as text, with a fire for each pair of numbers, loads it and moves the stone
 * from outside into the fires. The tests that use it then let the world run and read the target,
 * the change per second or the events. The door test writes its own scene, since it needs a hall
 * and a portal.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

/// <summary>A stone of a litre in a room of 20 degrees.</summary>
public sealed class TemperatureTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // what is around the stone (temperature and strength of each), where it heads for, and how fast
    [InlineData("", 20, 2)]
    [InlineData("100 1", 100, 2)]
    [InlineData("100 1 0 3", 25, 4)]
    [InlineData("50 0 60 0", 0, 0.01f)]
    public void ItHeadsForWhatIsAround(string areas, float target, float rate)
    {
        var stone = Place(areas);
        // One degree off the room, so that without a fire there is still something to lose.
        stone.ForceSetTemperature(21f);
        world.Step(2);

        // Each area counts by its strength: (100 * 1 + 0 * 3) / (1 + 3) = 25, and the room's 20
        // has no part in it. Strengths that add up to 0 give a target of 0 and barely any change.
        Assert.Equal(target, stone.LastCalculatedTargetTemperature, 3);
        Assert.Equal(rate, stone.LastCalculatedChangePerSecond, 3);
    }

    [Fact]
    public void ItArrivesAndRests()
    {
        var stone = Place("100 1");
        var heard = new List<int>();
        stone.OnTemperatureChangeWholeUnit += s => heard.Add((int)s.TemperatureCelsius);

        // From 20 to 100 at 2 degrees a second takes 40 seconds, which leaves five to rest.
        world.Run(45f);

        Assert.Equal(100f, stone.TemperatureCelsius);
        Assert.True(stone.IsEquilibrium);
        // The numbers 21 to 100, each heard once and in order; the 20 it starts from is not a
        // change.
        Assert.Equal(Enumerable.Range(21, 80), heard);

        stone.Get<Body>().Position = new Vector3(5, 0, 0); // out of the fire
        world.Run(1f);
        Assert.InRange(stone.TemperatureCelsius, 97f, 99.5f);
    }

    [Fact]
    public void ListenersCanTakeTheHeat()
    {
        var stone = Place("100 1");
        stone.OnPreProcessProposedTemperatureChange += change =>
        {
            // A proposal of 41 or more becomes 40.5, so the stone stays below 41 and passes only
            // the whole degrees 21 to 40, which makes 20 changes. Left alone it would reach 60 in
            // the 20 seconds.
            if (change.NewTemperature >= 41f) change.SetNewTemperature(40.5f);
        };
        int changes = 0;
        stone.OnTemperatureChangeWholeUnit += _ => changes++;

        world.Run(20f);

        Assert.InRange(stone.TemperatureCelsius, 40f, 41f);
        Assert.Equal(20, changes);
        Assert.Equal(SimplifiedTemperatureType.SteamingHot, stone.GetSimplifiedTemperatureType());
    }

    [Fact]
    public void WhatIsPouredOverItIsUsedUp()
    {
        var stone = Place("");
        var tea = new FluidImpactParticleManager.FluidImpactDetails { totalAmountOfFluid = 50f, temperatureCelsius = 90f };
        stone.Get<ParticleImpactZone>().ApplyFluidImpact(tea);
        world.Step();
        // Halfway between the room's 20 and the tea's 90.
        Assert.Equal(55f, stone.LastCalculatedTargetTemperature, 1);
        Assert.Equal(8.25f, stone.LastCalculatedChangePerSecond, 2);

        world.Run(0.7f);
        // The exact 20 shows that no tea is left to count, though the stone keeps some of the
        // warmth it took.
        Assert.Equal(20f, stone.LastCalculatedTargetTemperature);
        Assert.InRange(stone.TemperatureCelsius, 21f, 24f);
    }

    [Fact]
    public void WhoHearsOfAStoneMaySwitchOthersOff()
    {
        var stone = Place("100 1");
        var stones = Enumerable.Range(0, 3).Select(_ => stone.SceneObject.Copy().Get<TemperatureItem>()).ToArray();
        int ready = 0;
        // The first copy switches off the second while the copies are being readied, and the third
        // must still get its turn, once.
        stones[0].OnInitComplete += _ => stones[1].SceneObject.SetActive(false);
        stones[2].OnInitComplete += _ => ready++;
        world.Step(5);
        Assert.Equal((1, false), (ready, stones[1].IsActive));

        var fire = Find<TemperatureItemCollectionZone>();
        Assert.Equal(3, fire.Count);
        // Each stone that leaves is switched off while the zone is still emptying, so its content
        // is touched in the middle of its own work.
        fire.OnPropertyItemExited += static s => s.SceneObject.SetActive(false);
        fire.Enabled = false;
        Assert.Equal(0, fire.Count);
    }

    [Fact]
    public void PastTheDoorItIsAsWarmAsTheHall()
    {
        world.WriteContent("Stone.asset", "WorldItemData: { itemFullName: Stone }");
        world.WriteContent("House.scene", """
            Managers: { WorldItemTrackingManager: {} ManagerBaseCollectionZone: {} TemperatureManager: {} CoreSystemsUpdater: {} UpdateManager: {} }
            House: { inside: {
              Air: { TemperatureSceneArea: -2 }
              Hall: { TemperatureGeneralArea: { temperatureCelsius: 22 areaBounds: { center: [0 0 5] extents: [5 5 5] } } }
              Door: { BoxCollider: { size: [2 2 1] isTrigger: yes } BaseCollectionZone: { detectChildrenEnterExit: yes } TemperatureItemCollectionZone: {}
                TemperaturePortal: { collectionZone: . boxColliderForBuildingPlane: . generalArea1: ../Hall } }
              Stone: { at: [0 0 -3] Body: { useGravity: no } WorldItem: Stone PhysicsItem: { primaryRigidbody: . } TemperatureItem: {} BoxCollider: [.1 .1 .1] }
            } }
            """);
        world.Scenes.Active = world.Scenes.Load("House");
        world.Step(4);
        var stone = Find<TemperatureItem>();
        Assert.Equal([-2f, 22f, -2f], new[] { -3f, 3f, -3f }.Select(Carry));

        stone.Get<Body>().Position = default;
        world.Step(2);
        stone.SceneObject.SetActive(false);
        Assert.Null(stone.GetCurrentTemperatureArea());

        // The stone stops in the doorway for two steps so that the zone sees it enter and then
        // leave; a jump from one side to the other would pass the trigger by.
        float Carry(float z)
        {
            stone.Get<Body>().Position = default;
            world.Step(2);
            stone.Get<Body>().Position = new Vector3(0f, 0f, z);
            world.Step(3);
            return stone.LastCalculatedTargetTemperature;
        }
    }

    /// <summary>
    /// The limit 10 still belongs to the colder kind, while 32 and 100 already belong to the warmer
    /// one.
    /// </summary>
    [Theory]
    [InlineData(10f, SimplifiedTemperatureType.Cold)]
    [InlineData(10.01f, SimplifiedTemperatureType.Neutral)]
    [InlineData(31.99f, SimplifiedTemperatureType.Neutral)]
    [InlineData(32f, SimplifiedTemperatureType.SteamingHot)]
    [InlineData(99.99f, SimplifiedTemperatureType.SteamingHot)]
    [InlineData(100f, SimplifiedTemperatureType.BoilingHot)]
    public void PeopleSay(float celsius, SimplifiedTemperatureType type) => Assert.Equal(type, TemperatureItem.GetSimplifiedTemperatureType(celsius));

    private TemperatureItem Place(string areas)
    {
        string fires = "";
        // Numbers come in pairs of temperature and strength; an odd count would fail below at
        // numbers[i + 1].
        string[] numbers = areas.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (int i = 0; i < numbers.Length; i += 2)
        {
            // The doubled dollar keeps single braces as scene text and fills in only double ones.
            // Counting by two names the fires Fire0, Fire2 and so on.
            fires += $$"""
                Fire{{i}}: { BoxCollider: { size: [1 1 1] isTrigger: yes } BaseCollectionZone: { detectChildrenEnterExit: yes } TemperatureItemCollectionZone: {}
                  TemperatureModifierArea: { temperatureCelsius: {{numbers[i]}} transferSpeedMultiplier: {{numbers[i + 1]}} temperatureItemCollectionZone: . } }

                """;
        }
        world.WriteContent("Stone.asset", "WorldItemData: { itemFullName: Stone }");
        world.WriteContent("Room.scene", $$"""
            Managers: { WorldItemTrackingManager: {} ManagerBaseCollectionZone: {} TemperatureManager: {} CoreSystemsUpdater: {} UpdateManager: {} }
            Air: { TemperatureSceneArea: 20 }
            {{fires}}
            Stone: { at: [5 0 0] Body: { useGravity: no } WorldItem: Stone PhysicsItem: { primaryRigidbody: . }
              ParticleImpactZone: {} TemperatureItem: { optionalFluidTemperatureReceivers: . } BoxCollider: { size: [.1 .1 .1] } }
            """);
        world.Scenes.Active = world.Scenes.Load("Room");
        world.Step(4);
        var stone = Find<TemperatureItem>();
        Assert.Equal(20f, stone.TemperatureCelsius); // it comes as warm as the room
        stone.Get<Body>().Position = default;
        world.Step(1);
        return stone;
    }
}
