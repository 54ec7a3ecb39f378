/*
 * Tests the sunken ship, where a turned crank raises the lift, the lift opens the sail, the sail
 * gives the gun water, and the gun clears the plugs that keep the cabin shut. Some tests work the
 * crank or the levers as a guest would, others force the lift up to begin further along that
 * chain. Several leave the place or load a save midway, to see that the chain is whole on return.
 * The constructor starts each test at the broken stern, and tests that reload put a new world into
 * the shared field.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

/// <summary>The broken stern, where one repair powers the next.</summary>
public sealed class WreckTests : IDisposable
{
    private const int Slot = 0;

    private TestWorld world = new();

    public WreckTests()
    {
        Resort.Open("SunkenShip/AtTheBrokenStern");
        world.Run(seconds: 1);
    }

    public void Dispose()
    {
        world.Dispose();
        // This slot is static and outlives the world, so it is put back for the tests that follow.
        ContinueSavedGame.Slot = -1;
    }

    [Fact]
    public void TheWheelOnDeckTurnsFreeOfTheGoldenShell()
    {
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("SunkenShip/OnTheSunkenDeck"), instant: true);
        world.Run(seconds: 1);
        var shell = Find<PickupableItem>("Shell");
        // Taken after a second's run, so that the shell lies still before the wheel moves. Four
        // clicks may then shift it by less than a centimetre.
        var place = shell.Transform.Position;
        var wheel = Find<GrabbableHinge>("Wheel");
        for (int i = 0; i < 4; i++) world.Click(wheel);
        Assert.True(Vector3.Distance(shell.Transform.Position, place) < 0.01f, $"{place} -> {shell.Transform.Position}");
    }

    [Fact]
    public void TheConchComesOutOverTheFrontOfTheOpenChest()
    {
        world.GoTo("SunkenShip/OnTheSunkenDeck");
        var lid = Find<GrabbableHinge>("Lid");
        lid.SetNormalizedAxisValue(0.95f);
        world.Run(0.5f);
        var conch = Find<PickupableItem>("Loot");
        world.Take(conch);
        Assert.True(conch.IsCurrInHand);
    }

    /// <summary>
    /// Asks the teleporter and not the door, so it tells whether a guest could go in from where he
    /// stands.
    /// </summary>
    private static bool IsCabinOpen => TeleportManager.Instance.GetReachableZones().Any(static z => z.Name == "InTheCabin");

    [Theory] // where the pointer takes the wheel, and goes round it
    [InlineData(0.13f, -0.1f, 0.13f)]
    [InlineData(0f, 0f, 0.1f)]
    public void AHandleAndThreeTurnsRaiseTheSail(float fromHub, float ahead, float radius)
    {
        var lift = Find<ShipCrankLiftController>();
        var crank = Find<GrabbableHinge>("Crank");
        // Without its handle the crank can't be grabbed. Putting the handle on the socket is what
        // enables it.
        Assert.False(crank.Grabbable.Enabled);

        world.Take(Find<PickupableItem>("Handle"));
        world.PutOn(crank.Transform.Find("Socket").Position);
        Assert.True(crank.Grabbable.Enabled);

        // The circle below is drawn in the frame of the stand, as the crank itself turns with the
        // pointer and would carry the circle along.
        var stand = crank.Transform.Parent;
        world.PointAt(crank.Transform.ToWorldPoint(new(0f, fromHub, ahead)), 60);
        world.HoldButton(true);
        Assert.True(crank.Grabbable.IsCurrInHand);
        world.HoldButton(false); // a click turns it once, as its sign says
        world.Run(2f);
        Assert.Equal(ShipCrankLiftController.CrankLiftState.InTransit, lift.State);

        world.PointAt(crank.Transform.ToWorldPoint(new(0f, fromHub, ahead)), 60);
        world.HoldButton(true);
        world.Run(0.3f);
        // Steps of 30 degrees make twelve to a turn, so 40 steps are 1200 degrees, a little over
        // three turns. The loop ends early once the lift is up, and the check after it fails if
        // that was not enough.
        for (int i = 1; i <= 40 && lift.State != ShipCrankLiftController.CrankLiftState.Raised; i++)
            world.PointAt(crank.Transform.Position + (stand.Rotation * Quaternion.Euler(0f, 0f, -30f * i) * new Vector3(0f, radius, ahead)), 8);
        world.HoldButton(false);
        Assert.Equal(ShipCrankLiftController.CrankLiftState.Raised, lift.State);
        world.Run(3f);
        Assert.True(Find<ShipSolarSailController>().IsOpen);
        Assert.True(Find<ShipWaterGunController>().HasWater);
        // Power alone doesn't open the cabin, the plugs are still in.
        Assert.False(IsCabinOpen);
    }

    [Fact]
    public void AClickBesideAButtonPressesIt()
    {
        world.GoTo("SunkenShip/InTheCabin");
        int pushes = 0;
        var button = Find<ShipwreckCabinTerminalController>().GetBelow<PushableButton>();
        button.OnButtonPushed += _ => pushes++;
        // Six centimetres to the left of the button's middle, and it must count as one push, not
        // none or two.
        world.Click(button.Transform.Position + (button.Transform.Right * -0.06f));
        Assert.Equal(1, pushes);
    }

    [Fact]
    public void ASailThatWasOpeningFeedsTheGunForWhoeverComesBack()
    {
        var wreck = Find<ShipwreckPower>();
        Find<ShipCrankLiftController>().ForceSetState(ShipCrankLiftController.CrankLiftState.Raised);
        world.Run(0.5f);
        Assert.False(ShipwreckPower.IsSailOpen(wreck.WorldItem)); // or the captain would ask for water
        var place = wreck.Transform.Parent.SceneObject;
        // The place is switched off half a second after the lift went up, while the sail is still
        // opening. One second after it is switched on again the sail must be open and the gun fed.
        place.SetActive(false);
        world.Run(1f);
        place.SetActive(true);
        world.Run(1f);
        Assert.True(Find<ShipSolarSailController>().IsOpen);
        Assert.True(ShipwreckPower.IsSailOpen(wreck.WorldItem));
        Assert.True(Find<ShipWaterGunController>().HasWater);
    }

    [Fact]
    public void TheCannonPointsWhereItsLeversSayAlsoForWhoLeftWhileItTurned()
    {
        Find<ShipCrankLiftController>().ForceSetState(ShipCrankLiftController.CrankLiftState.Raised);
        world.Run(3f);
        var gun = Find<ShipWaterGunController>();
        Find<GrabbableHinge>("Yaw").SetNormalizedAxisValue(0f);
        world.Run(0.3f);
        // Proves that the gun was still turning when the guest left, without which the check after
        // the journey would say nothing.
        Assert.True(gun.IsAiming);
        world.TravelTo("Resort");
        world.TravelTo("SunkenShip");
        // On return it must be at rest with its yaw exactly at the target, not stuck halfway.
        Assert.Equal((false, gun.TargetYaw), (gun.IsAiming, gun.Yaw));
    }

    /// <summary>The mug came straight to the lips, through the hat beside it.</summary>
    [Fact]
    public void TheCaptainsHatStaysWhereItIsWhileTheGuestDrinks()
    {
        world.GoTo("SunkenShip/OnTheSunkenDeck");
        world.Run(seconds: 1);
        var (mug, hat) = (FindNearest("Mug"), FindNearest("Hat"));
        var place = hat.Transform.Position;
        float full = mug.Get<FluidContainerController>().FluidFullPercent;
        world.Take(mug);
        world.Run(seconds: 1);
        world.HoldKey(Key.Space, 2f);
        Assert.True(Vector3.Distance(hat.Transform.Position, place) < 0.03f, $"{place} {hat.Transform.Position}");
        // Shows that the guest did drink. Otherwise a mug that never reached the lips would leave
        // the hat alone, too.
        Assert.True(mug.Get<FluidContainerController>().FluidFullPercent < full);
    }

    [Fact]
    public void CleanPlugsOpenTheCabinForGood()
    {
        var gun = Find<ShipWaterGunController>();
        // Kept as an array, so that the same plugs are asked after every shot.
        var plugs = World.Current.Scenes.FindAll<GunkStainController>().ToArray();
        gun.Shoot(); // nothing is in front of it but the door
        world.Run(3f);
        Find<ShipCrankLiftController>().ForceSetState(ShipCrankLiftController.CrankLiftState.Raised);
        world.Run(3f);
        // A click moves a lever to its other end, or on by a notch: so the water gets to all of them.
        for (int i = 0; i < 6 && !IsCabinOpen; i++)
        {
            // The levers go yaw, pitch, pitch, and the same once more, which makes six shots at
            // most.
            Click(Find<GrabbableHinge>(i % 3 == 0 ? "Yaw" : "Pitch"), 0.16f);
            world.Run(2f);
            // The turn has to be over before the button is pushed.
            Assert.False(gun.IsBusy);
            Click(Find<PushableButton>("Button"), 0f);
            world.Run(4f);
            // Holds after each shot: the cabin is open exactly when the last plug is cleared,
            // neither sooner nor later.
            Assert.Equal(plugs.All(static p => p.IsCleared), IsCabinOpen);
        }
        Assert.True(IsCabinOpen);
        Assert.True(Find<ShipDoorController>().IsOpen);
        Assert.Contains(CaptionManager.Instance.GetActiveCaptions(), static c => c.Text.Contains("After you")); // the captain

        world.GoTo("SunkenShip/InTheCabin");
        Find<ShipwreckCabinTerminalController>().PlayCrashLog();
        world.Run(14f);
        Assert.True(Find<PickupableItem>("WhaleCompass").IsActive);

        // The new world must find the cabin open, the gun fed and the lift up from the save alone,
        // as nothing is repaired in it.
        SavedGame.Save(Slot);
        world.Dispose();
        world = SavedGame.Open("SunkenShip/AtTheBrokenStern", Slot, day: 1, seconds: 1f);
        Assert.True(IsCabinOpen);
        Assert.True(Find<ShipWaterGunController>().HasWater);

        // What one sees through the door leads in.
        world.Click(Find<ShipwreckCabinTerminalController>().Transform.ToWorldPoint(new(-0.12f, 1.2f, 0.1f)));
        world.Run(3f);
        Assert.Equal("InTheCabin", TeleportManager.Instance.CurrentZone.Name);
        Assert.Equal(ShipCrankLiftController.CrankLiftState.Raised, Find<ShipCrankLiftController>().State);

        void Click(Component control, float up) => world.Click(control.Transform.ToWorldPoint(new(0f, up, 0f)));
    }

    /// <summary>Whatever has become of the compass meanwhile, and however often one hears the log.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheSafeStaysOpenAndHadOneCompass(bool isInHand)
    {
        // Day 0 uses the constructor's world, with the safe shut. Days 1 and 2 each load what the
        // day before saved, so the safe must be open before the log is played, and playing it
        // again must not bring a second compass.
        for (int day = 0; day < 3; day++)
        {
            if (day > 0)
            {
                world.Dispose();
                world = SavedGame.Open("SunkenShip/AtTheBrokenStern", Slot, day, seconds: 1f);
            }
            world.GoTo("SunkenShip/InTheCabin");
            var log = Find<ShipwreckCabinTerminalController>();
            Assert.Equal(day > 0, IsSafeOpen());
            log.PlayCrashLog();
            world.Run(14f);
            Assert.True(IsSafeOpen());
            var compass = Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name == "WhaleCompass");
            // In this case the compass is saved while it is held, not where the safe left it.
            if (isInHand) world.Take(compass);
            SavedGame.Save(Slot);

            // The door counts as open when it is turned more than 60 degrees from its unrotated
            // pose.
            bool IsSafeOpen() => Quaternion.Angle(log.Transform.Find("Safe/Door").LocalRotation, Quaternion.Identity) > 60f;
        }
    }
}
