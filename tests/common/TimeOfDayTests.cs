/*
 * Checks how a change between day and night reaches what is in a scene: switched objects, sun and
 * ambient light, a lever, and a clock that brings the evening; one test covers fading shadows. The
 * constructor spawns the storage and steps the world before it reads TimeOfDayManager.Instance,
 * then builds a yard from inline templates. ChangeTimeOfDay takes a while to show and needs
 * world.Run, whereas LetTimePass is called while a place is switched off, which catches up when it
 * is enabled.
 */
using QuillfenVR;

namespace Tidewick.Tests.Common;

public sealed class TimeOfDayTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly TimeOfDayManager times;
    private readonly SceneObject yard, sleepClock;

    public TimeOfDayTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Step(); // with what it spawns
        world.Make<TemperatureSceneArea>();
        times = TimeOfDayManager.Instance;
        sleepClock = Assets.Load<SceneObject>("Sky/SleepClock");
        world.WriteContent("Yard.template", """
            TimeOfDayActivation: { dayObjects: [./Awning] nightObjects: [./Lamp] }
            SceneLook: { sunLight: [1 1 1] } SkyboxRenderer: {} SceneTimeOfDayController: { nightLightingPreset: { Look: Night AmbientLightColor: [.5 .5 .5] } }
            inside: { Awning: {} Lamp: {} }
            """);
        // The yard's night preset names this template in its Look entry, and the night sun of 0.2
        // comes from here.
        world.WriteContent("Night.template", "SceneLook: { sunLight: [.2 .2 .4] }");
        yard = Assets.Load<SceneObject>("Yard").Copy();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Reads (true, false, 1) by day and (false, true, 0.2) by night, so one comparison covers both
    /// the switched objects and the light.
    /// </summary>
    private (bool Awning, bool Lamp, float Sun) Seen =>
        (yard.Transform.Find("Awning").SceneObject.ActiveSelf, yard.Transform.Find("Lamp").SceneObject.ActiveSelf, yard.Get<SceneLook>().sunLight.x);

    [Fact]
    public void ChangesBehindABlink()
    {
        Assert.Equal((true, false, 1f), Seen);
        times.ChangeTimeOfDay(TimeOfDay.Night);
        Assert.True(TimeOfDayManager.IsNight(null));
        // The new time holds at once, but the yard still looks like day until the world has run
        // for a while.
        Assert.Equal((true, false, 1f), Seen);

        // One change at a time.
        times.ChangeTimeOfDay(TimeOfDay.Day);
        Assert.Contains(world.Warnings, static w => w.StartsWith("Attempting to change time of day when a change is already in progress"));

        world.Run(0.3f);
        Assert.Equal((false, true, 0.2f), Seen);
        Assert.Equal(0.5f, yard.Get<SceneLook>().Ambient.g, 0.01f);
        // With 0.8 s gone in all, the first change is over and the next one is accepted.
        world.Run(0.5f);
        times.ChangeTimeOfDay(TimeOfDay.Day);
        world.Run(0.6f);
        Assert.Equal((true, false, 1f), Seen);
    }

    [Fact]
    public void PlacesFollowWhenTheyAreEntered()
    {
        yard.SetActive(false);
        times.LetTimePass(TimeOfDay.Night);
        yard.SetActive(true);
        Assert.Equal((false, true, 0.2f), Seen);
    }

    [Fact]
    public void WhoeverTurnsTheLampsUpHasTheirWayUntilTheNextDusk()
    {
        world.WriteContent("Lamps.template", """
            LeverByTimeOfDay: { lever: ./Dial valueByDay: 1 valueByNight: 0 }
            inside: { Dial: { Body: { isKinematic: yes } WorldItem: { worldItemData: Dial grabbableItem: . }
              PhysicsItem: { primaryRigidbody: . } GrabbableItem: { physicsItem: . } HingeOrSliderItem: {} GrabbableHinge: { upperLimit: 90 lowerLimit: 0 } } }
            """);
        world.WriteContent("Dial.asset", "WorldItemData: {}");
        var lamps = Assets.Load<SceneObject>("Lamps").Copy();
        var dial = lamps.GetBelow<GrabbableHinge>();
        Assert.Equal(0f, Evening(TimeOfDay.Night));
        dial.SetNormalizedAxisValue(0.5f);
        // Night follows Night here, so no new dusk comes and the 0.5 set by hand stays. The change
        // to Day then brings valueByDay, 1.
        Assert.Equal(0.5f, Evening(TimeOfDay.Night));
        Assert.Equal(1f, Evening(TimeOfDay.Day));

        // Lets the time pass while the lamps are off, so the lever has to take its value on being
        // enabled, and gives the dial 0.2 s to get there. Rounding to two places absorbs small
        // deviations of the axis.
        float Evening(TimeOfDay time)
        {
            lamps.SetActive(false);
            times.LetTimePass(time);
            lamps.SetActive(true);
            world.Run(0.2f);
            return MathF.Round(dial.NormalizedAxisValue, 2);
        }
    }

    [Fact]
    public void ShadowsFadeTogether()
    {
        world.WriteContent("Managed.template", "Light: { kind: Sun shadowStrength: .8 } ManagedLight: .");
        var managed = Assets.Load<ManagedLight>("Managed").Copy();
        var light = managed.LightComponent;
        LightingManager.Instance.SetShadowStrengthMultiplier(0f, instant: false);
        world.Run(0.5f);
        // About halfway through the fade the multiplier is near 0.5, and 0.8 × 0.5 = 0.4. Shadows
        // are still on at this point and are off once the strength is 0.
        Assert.Equal((0.4f, ShadowMode.On), (MathF.Round(light.ShadowStrength, 1), light.Shadows));
        world.Run(0.6f);
        Assert.Equal((0f, ShadowMode.Off), (light.ShadowStrength, light.Shadows));

        // Whoever leaves gets its own back.
        managed.Enabled = false;
        Assert.Equal((0.8f, ShadowMode.On), (light.ShadowStrength, light.Shadows));
    }

    [Fact]
    public void AClockLetsOneSleepUntilTheEvening()
    {
        var clock = sleepClock.Copy(Vector3.Up, Quaternion.Identity);
        world.Run(0.1f);
        clock.GetBelow<PushableButton>().LockUpper();
        // Gives the locked button time to bring the night; nothing in this test changes the time
        // directly.
        world.Run(0.6f);
        Assert.Equal(TimeOfDay.Night, times.TimeOfDay);
        Assert.True(clock.Transform.Find("Moon").SceneObject.ActiveSelf);
        Assert.False(clock.Transform.Find("Sun").SceneObject.ActiveSelf);
    }
}
