/*
 * Checks how ambient wind travels from the manager through areas to samplers, and from a sampler
 * to a plant that bends. The constructor spawns the storage, steps the world so that
 * WindManager.Instance can be read, and lays out areas, samplers and a plant from one template.
 * The tests then set the wind and read what each sampler last felt or how far the plant leans.
 * SetTargetAmbientWind approaches its value over time, while SetAmbientWind reaches the samplers
 * within the call.
 */
using QuillfenVR;
using QuillfenVR.Environment;

namespace Tidewick.Tests.Common;

/// <summary>Two yards side by side, and a room in the second one.</summary>
public sealed class WindTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Transform air;
    private readonly WindManager wind;
    private readonly WindArea yard, room;

    public WindTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Step(); // with what it spawns
        world.Make<TemperatureSceneArea>();
        wind = WindManager.Instance;
        // Field and Room share one position, with Field listed first. Post, 3 below the origin of
        // Yard, still feels the wind, while Kite loses it 5 above.
        world.WriteContent("Air.template", """
            inside: {
              Post: { at: [0 -3 0] WindSampler: {} }
              Yard: { WindArea: { isOutdoor: yes } }
              Field: { at: [10 0 0] WindArea: { isOutdoor: yes } }
              Room: { at: [10 0 0] WindArea: {} }
              Kite: { at: [2 1 0] WindSampler: { canMove: yes } }
              Fan: { at: [10 0 0] WindSampler: {} }
              Reed: { at: [1 0 0] WindSampler: {}
                WindVegetationController: { windSampler: . basis: . segments: [./Low ./Low/Middle ./Low/Middle/High] bendinessCurve: { 0: 1 1: 1 } }
                inside: { Low: { at: [0 .1 0] inside: { Middle: { at: [0 .1 0] inside: { High: { at: [0 .1 0] } } } } } } }
            }
            """);
        air = Assets.Load<SceneObject>("Air").Copy().Transform;
        (yard, room) = (Find<WindArea>("Yard"), Find<WindArea>("Room"));
    }

    public void Dispose() => world.Dispose();

    private T Find<T>(string name) where T : Component => air.Find(name).Get<T>();

    [Fact]
    public void RisesByAndByAndLandsOnItsTarget()
    {
        var felt = new List<Vector3>();
        Find<WindSampler>("Post").OnWindChanged += (_, now) => felt.Add(now);
        wind.SetTargetAmbientWind(new(2f, 0f, 0f));
        world.Run(0.1f);
        Assert.Equal(0.9f, wind.AmbientWind.x, 0.12f);
        world.Run(0.4f);
        // The last report is exactly the target, not merely close to it, so the reports can come
        // to an end.
        Assert.Equal(new Vector3(2f, 0f, 0f), felt[^1]);
        int changes = felt.Count;

        // Steady wind is no news, and neither is the value that it has already.
        wind.SetAmbientWind(new(2f, 0f, 0f));
        world.Run(0.2f);
        Assert.Equal(changes, felt.Count);
        Assert.InRange(changes, 17, 19);
    }

    [Fact]
    public void BelongsToTheFirstAreaAround()
    {
        var fan = Find<WindSampler>("Fan");
        room.SetInternalWind(Vector3.Up);
        // Fan stands in both Field and Room but belongs to Field, so wind set inside the room does
        // not reach it.
        Assert.Equal(Vector3.Zero, fan.LastSampledWind);
        wind.SetAmbientWind(Vector3.Right);
        Assert.Equal(Vector3.Right, fan.LastSampledWind);

        // Out of the yard into nowhere, and back.
        var kite = Find<WindSampler>("Kite");
        Assert.Same(yard, kite.Area);
        kite.Transform.LocalPosition = new(2f, 5f, 0f);
        // A sampler that can move finds its area again as the world steps, not when its position
        // is set.
        world.Step(2);
        Assert.Equal((null, Vector3.Zero), (kite.Area, kite.LastSampledWind));
        kite.Transform.LocalPosition = new(2f, 1f, 0f);
        world.Step(2);
        Assert.Equal((yard, Vector3.Right), (kite.Area, kite.LastSampledWind));

        // Carried away asleep.
        kite.SceneObject.SetActive(false);
        kite.Transform.LocalPosition = new(2f, 5f, 0f);
        kite.SceneObject.SetActive(true);
        // No step is needed here: waking looks up the area again, so the yard left behind while
        // asleep is not kept.
        Assert.Equal((null, Vector3.Zero), (kite.Area, kite.LastSampledWind));
    }

    [Fact]
    public void BendsAPlantAsFarAsItGives()
    {
        var high = air.Find("Reed/Low/Middle/High");
        wind.SetAmbientWind(Vector3.Right * WindManager.MAX_WIND_SPEED);
        world.Step(2);
        Assert.Equal(45f, Vector3.Angle(high.Up, Vector3.Up), 0.1f);
        // The lowest segment leans 45 degrees in the world and so does the highest, so the bend
        // does not add up along the chain to 135.
        Assert.Equal(45f, Vector3.Angle(high.Parent.Parent.Up, Vector3.Up), 0.1f);
        Assert.True(high.Up.x > 0f, "It leans against the wind");
        wind.SetAmbientWind(Vector3.Zero);
        // Read without a step, so the plant must straighten within the call that stills the wind.
        Assert.Equal(0f, Vector3.Angle(high.Up, Vector3.Up), 0.1f);
    }

    [Theory] // the wind, as shares of the strongest, when the place falls asleep and when it wakes
    [InlineData(1f, 1f)]
    [InlineData(1f, 0f)]
    [InlineData(0f, 1f)]
    public void WakesInTheWindOfTheDay(float before, float after)
    {
        wind.SetAmbientWind(Vector3.Right * (before * WindManager.MAX_WIND_SPEED));
        world.Step(2);
        air.SceneObject.SetActive(false);
        wind.SetAmbientWind(Vector3.Right * (after * WindManager.MAX_WIND_SPEED));
        air.SceneObject.SetActive(true);
        world.Step(2);
        // The lean depends on the wind at waking alone: going from 1 to 0 gives 0 degrees, and
        // from 0 to 1 gives 45.
        Assert.Equal(45f * after, Vector3.Angle(air.Find("Reed/Low/Middle/High").Up, Vector3.Up), 0.1f);
    }
}
