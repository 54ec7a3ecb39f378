/*
 * Checks things that change without further help once a guest is near or something has set them
 * off: music, the party banner, baking dough and the soap pump. Each test gets a freshly opened
 * resort, goes to the zone concerned and lets simulated time pass before it looks. Enter does both
 * steps where the change follows from the visit itself.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Props;

/// <summary>Small things in the guest's rooms and the kitchens that do something by themselves.</summary>
public sealed class RoomTests : IDisposable
{
    private readonly TestWorld world = new();

    public RoomTests() => Resort.Open("Resort");

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheBathroomHasItsOwnMusicExceptDuringAParty()
    {
        world.GoTo("GuestRoom/InTheCorridor");
        world.Run(4f);
        // Read after four seconds in the corridor, as the yardstick for the way back and for the
        // party.
        var usual = MusicManager.Instance.CurrentSongCollection;
        Enter("Bathroom/InMyBathroom");
        Assert.Equal("Bath", MusicManager.Instance.CurrentSongCollection.Name);
        Enter("GuestRoom/InTheCorridor");
        Assert.Equal(usual, MusicManager.Instance.CurrentSongCollection);

        PartyManager.Instance.SetPartyActive(true);
        Enter("Bathroom/InMyBathroom");
        Assert.Equal(usual, MusicManager.Instance.CurrentSongCollection);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLiftWearsABannerOnceTheGuestWasWhereThePartyIs(bool isLate)
    {
        Enter("GuestRoom/InTheCorridor");
        var banner = Find<PartyDoor>("Lift").Transform.Find("Banner").SceneObject;
        PartyManager.Instance.SetPartyActive(true);
        // The party alone does not hang the banner; it takes the trip to the square and back.
        Assert.False(banner.ActiveSelf);
        // In the late case the party is over before the guest reaches the square, and the banner
        // must appear all the same.
        if (isLate) PartyManager.Instance.SetPartyActive(false);
        Enter("Square/AtTheFountain");
        Enter("GuestRoom/InTheCorridor");
        Assert.True(banner.ActiveSelf);
    }

    [Fact]
    public void DoughIsACookieOnceItIsBaked()
    {
        world.GoTo("Galley/AtTheGrill");
        var dough = Find<PickupableItem>("Dough1");
        world.Take(dough);
        dough.Get<TemperatureItem>().ForceSetTemperature(200f);
        // Ends as soon as the dough is destroyed, since an engine object then counts as false;
        // 1800 steps are the limit if it never bakes.
        for (int i = 0; i < 1800 && dough; i++) world.Step();
        Assert.Equal("Cookie", Rig.Hands[1].InteractionHandController.CurrGrabbedItem.WorldItem.Data.Name);
    }

    [Fact]
    public void RolledDoughBecomesACookieThatLiesFlat()
    {
        world.GoTo("Galley/AtTheGrill");
        var dough = Find<PickupableItem>("Dough2");
        // Stood on its edge and made kinematic so that it stays so while it bakes. The cookie must
        // not take over this tilt.
        dough.Rigidbody.SetPose(dough.Transform.Position + (Vector3.Up * 0.05f), Quaternion.Euler(90f, 0f, 0f));
        dough.Rigidbody.IsKinematic = true;
        dough.Get<TemperatureItem>().ForceSetTemperature(200f);
        for (int i = 0; i < 1800 && dough; i++) world.Step();
        var cookie = World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.WorldItem.Data.Name == "Cookie")
            .MinBy(i => Vector3.Distance(i.Transform.Position, dough.Transform.Position));
        // An upward share of 0.9 allows a tilt of about 25 degrees.
        Assert.True(cookie.Transform.Up.y > 0.9f, $"up {cookie.Transform.Up}");
    }

    [Fact]
    public void ThePumpGivesSoapForAMoment()
    {
        world.GoTo("Bathroom/InMyBathroom");
        var spout = Find<PumpDispenserController>("Pump").GetBelow<GravityDispensingItem>();
        world.Run(0.6f);
        Assert.False(spout.IsDispensing);
        // The only push in this test: soap flows a quarter of a second later and has stopped after
        // another second, with nobody touching the button in between.
        Find<PumpDispenserController>("Pump").GetBelow<PushableButton>().LockUpper();
        world.Run(0.25f);
        Assert.True(spout.IsDispensing);
        world.Run(1f);
        Assert.False(spout.IsDispensing);
    }

    /// <summary>
    /// The pause after arriving gives music and banner time to follow the visit.
    /// </summary>
    private void Enter(string zone)
    {
        world.GoTo(zone);
        world.Run(1.5f);
    }
}
