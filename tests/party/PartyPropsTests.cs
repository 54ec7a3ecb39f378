/*
 * Plays with the party things in the playground: blower, popper, sparkler, candle and toy watch.
 * The constructor opens the place and goes to the balloons, so every test starts there with a
 * world of its own. The tests take hold of things through the hand or call their components
 * directly, let the world run for some seconds and then read the state. The waiting times are tied
 * to how long the things take, so changing those durations can break a test.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Party;

/// <summary>What lies ready for a party of a few guests.</summary>
public sealed class PartyPropsTests : IDisposable
{
    private readonly TestWorld world = new();

    public PartyPropsTests()
    {
        Resort.Open("Playground");
        world.GoTo("Playground/AtTheBalloons");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looked up at every use, so it is always the rig's present hand.
    /// </summary>
    private static InteractionHandController Hand => Rig.Hands[1].InteractionHandController;

    [Fact]
    public void ABlowerRollsUpInTheSameTimeHoweverFarItCame()
    {
        var blower = world.Scenes.FindAll<PartyBlower_Controller>()[0];
        var (item, mouth) = (blower.Get<BlowableItem>(), Rig.Head.Mouth.Transform);
        item._NotifyBlowBegin(mouth);
        world.Run(seconds: 0.2f);
        // The blower must be caught part of the way out. At 0 or 1 the next check could not tell a
        // fixed duration from a fixed speed.
        float reached = blower.Extend;
        Assert.InRange(reached, 0.1f, 0.9f);

        item._NotifyBlowEnd(mouth);
        // Rolling up takes as long as the sound, whatever the start: from 0.6 it is at 0.3 after
        // half the clip. At a fixed speed a short roll would be over sooner.
        world.Run(seconds: Assets.Load<SoundClip>("Sounds/blower_in").Length * 0.5f);
        Assert.Equal(reached * 0.5f, blower.Extend, 0.05f);

        item._NotifyBlowBegin(mouth);
        world.Run(seconds: 1);
        Assert.Equal(1f, blower.Extend);
    }

    [Fact]
    public void APopperPopsOncePerPull()
    {
        var popper = world.Scenes.FindAll<PartyPopperController>()[0];
        var (confetti, slider) = (popper.GetBelow<ParticleSystem>(), popper.GetBelow<GrabbableSlider>());
        // The second round shows that the popper is ready again once its slider has gone back.
        for (int pull = 0; pull < 2; pull++)
        {
            Hand.GrabGrabbable(slider.Grabbable);
            slider.SetNormalizedAxisValue(0.5f);
            world.Step(3);
            Assert.True(confetti.IsPlaying);
            // Popping takes the string out of the hand, so one pull cannot go on popping.
            Assert.False(Hand.IsGrabbableCurrInHand);

            world.Run(seconds: 4);
            Assert.Equal(0f, slider.NormalizedAxisValue, 0.01f);
            Assert.False(confetti.IsPlaying);
        }
    }

    [Fact]
    public void APartySparklerNeedsNoMatch()
    {
        var sparkler = world.Scenes.FindAll<LightsWhenTaken>()[0];
        Assert.Equal(ExplosiveState.Unlit, sparkler.Get<Sparkler>().State);
        Hand.GrabGrabbable(sparkler.Get<GrabbableItem>());
        world.Run(seconds: 1);
        Assert.Equal(ExplosiveState.Lit, sparkler.Get<Sparkler>().State);

        world.Run(seconds: 10);
        // The burnt-out sparkler is destroyed, which makes it count as false, and another item has
        // taken its place in the same hand.
        Assert.False(sparkler);
        Assert.Equal("BurntSparkler", Hand.CurrGrabbedItem?.Name);
    }

    [Fact]
    public void ACandleFiresWhileItsFuseIsOff()
    {
        var candle = world.Scenes.FindAll<PartyRomanCandle_Controller>()[0];
        var top = candle.Transform.Find("Mouth").Get<AttachPoint>();
        Hand.GrabGrabbable(candle.Get<GrabbableItem>());
        world.Run(seconds: 0.5f);
        Assert.False(candle.IsShooting);
        // The fuse has to be fetched while it is still attached, as the attach point is what leads
        // to it.
        var fuse = top.FirstAttachedItem.Get<AttachItem>();
        for (int salvo = 0; salvo < 2; salvo++)
        {
            fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            world.Run(seconds: 1.4f);
            // Exactly one burst may be flying. Those that are inactive or hardly move are not
            // counted.
            Assert.Single(world.Scenes.FindAll<RomanCandleBurstController>(), static b => b.IsActive && b.Get<Body>().Velocity.Length > 1f);
            fuse.ForceAttachTo(top, playEffects: false, mute: true);
            world.Run(seconds: 4.8f);
            Assert.False(candle.IsShooting);
        }
    }

    [Fact]
    public void BurntCandlesAndTheirFusesDontAddUpOnTheLawn()
    {
        for (int i = 0; i < 9; i++)
        {
            // The candles lie side by side from -0.8 to 0.8, 0.2 apart, before the player.
            var candle = Assets.Load<SceneObject>("Playground/PartyCandle").Copy(Rig.Origin.ToWorldPoint(new((i * 0.2f) - 0.8f, 0.3f, 0.6f)), Quaternion.Euler(90f, 0f, 0f)); // upright, it catches its fuse again
            world.Step(2);
            candle.Get<PartyRomanCandle_Controller>().Transform.Find("Mouth").Get<AttachPoint>().ForceDetachChildren(playEffects: false);
            world.Run(seconds: 0.5f);
        }
        world.Run(seconds: 3f);
        // Nine of each kind were made and five may stay. Candles and fuses are counted apart, and
        // only loose ones, as a fuse still on its candle has a parent.
        foreach (string kind in (string[])["PartyCandle", "CandleFuse"])
            Assert.Equal(5, world.Scenes.FindAll<PickupableItem>().Count(i => i.WorldItem.Data.Name == kind && i.Get<AttachItem>() is { HasParent: false }));
    }

    [Fact]
    public void TheToyWatchShowsWhereOneIs()
    {
        var watch = Find<DumbWatchController>();
        Assert.Equal("Sun Balloon", Shown());
        world.GoTo("Playground/AtTheHats");
        Assert.Equal("Sun Hat", Shown());
        world.GoTo("Playground/OnTheMoon");
        Assert.Equal("Sun", Shown());

        // All active sprites are joined, so one left over from the last place would show up in the
        // text and fail the test.
        string Shown() => string.Join(' ', watch.AllBelow<SpriteRenderer>().Where(static s => s.IsActive).Select(static s => s.Name));
    }
}
