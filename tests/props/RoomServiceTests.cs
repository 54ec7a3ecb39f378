/*
 * Plays a guest who orders by the bedroom phone with two keys, and checks the lines in the
 * earpiece and the food on the cart in the corridor. The constructor goes to the bed and keeps the
 * handset and its cradle; Lift, Press and HangUp then make up a call. An order counts once its
 * last line has played out or the guest hangs up during it, and a new order replaces the cart of
 * the one before. LeftoversTests opens its own worlds from a save and orders through MakeBurger,
 * without a call.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Props;

/// <summary>A guest who orders by phone, and what then waits in the corridor.</summary>
public sealed class RoomServiceTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Replaced in tests where the guest comes back to the room, since the handset then in the hand
    /// or on the cradle need not be the same object.
    /// </summary>
    private AttachItem handset;
    private readonly AttachPoint cradle;

    public RoomServiceTests()
    {
        Resort.Open("Resort");
        world.GoTo("GuestRoom/InMyBed");
        world.Run(1f);
        handset = Find<PhoneHandsetController>().Single().AttachItem;
        // Read while the handset still hangs: the cradle is known only as its parent point, and
        // Lift ends that.
        cradle = handset.ParentPoint;
    }

    public void Dispose() => world.Dispose();

    private static T[] Find<T>() where T : Component => World.Current.Scenes.FindAll<T>();
    private static PickupableItem[] All(string name) => Array.FindAll(Find<PickupableItem>(), i => i.Name == name);
    /// <summary>
    /// Looked up through the field at each use, so it follows when a test assigns another handset.
    /// </summary>
    private AudioSourceHelper Earpiece => handset.Get<PhoneHandsetController>().AudioHelper;
    private static SoundClip Clip(string name) => Assets.Load<SoundClip>($"Sounds/{name}");

    private void Lift() => handset.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);

    /// <summary>Keys, in this order.</summary>
    private void Press(string digits)
    {
        foreach (char digit in digits)
        {
            // Only '0' finds the Zero key; any other character pushes One, so the strings should
            // hold nothing but 0 and 1. Single fails if there is not exactly one phone.
            world.PushIn(Find<PhoneSetController>().Single().Transform.Find(digit == '0' ? "Zero/Key" : "One/Key").Get<PushableButton>());
        }
    }

    private void HangUp()
    {
        // Uses the cradle kept by the constructor. The half second lets an order that was complete
        // arrive before the caller looks for it.
        handset.ForceAttachTo(cradle, playEffects: false, mute: true);
        world.Run(0.5f);
    }

    [Fact]
    public void WhatTheGuestChoseWaitsOnTheCart()
    {
        Lift();
        world.Step(2);
        Assert.Equal(Clip("phone_welcome"), Earpiece.Clip);
        Press("0000000");
        Press("0");
        HangUp(); // on the last line: that counts

        var burger = Assert.Single(Find<SandwichItem>());
        // The slices are compared in order, from the bottom of the bun to its top, so a wrong
        // sequence fails as well as a missing slice.
        Assert.Equal(["PretzelBottom", "MeatPatty", "Splat", "Cheese", "Lettuce", "PretzelTop"], burger.GetAllSlices().Select(static s => s.Name));
        Assert.All(burger.AllBelow<CookableItem>(), static food => Assert.True(food.IsBurned));
        var cart = Assert.Single(Find<DeliveryCartController>());
        // Measured from the cart's origin: the burger lies on the top, about 0.8 metres up, and
        // loose, as it has no parent.
        Assert.InRange(Vector3.Distance(burger.Transform.Position, cart.Transform.Position), 0.75f, 0.95f);
        Assert.False(burger.Get<AttachItem>().HasParent);

        // Ten hot dogs are more than its top holds.
        Lift();
        Press("0011100");
        // This time nobody hangs up. The wait covers the three closing lines one after the other,
        // and the order goes through at their end.
        world.Run(Clip("phone_hotdogs").Length + Clip("phone_bye").Length + Clip("phone_thanks").Length);
        Assert.Equal(10, All("HotDogBun").Length);
        // Looked up again, as the second order brings a cart of its own; Single also shows that
        // the first is gone.
        cart = Assert.Single(Find<DeliveryCartController>());
        // The lower limit admits buns that found a place beneath the top, but none that lie down
        // at the cart's origin.
        Assert.All(All("HotDogBun"), bun => Assert.InRange(bun.Transform.Position.y - cart.Transform.Position.y, 0.4f, 0.9f));

        // Who has been there finds it gone the next time, but not what they have put there.
        world.GoTo("GuestRoom/InTheCorridor");
        var apple = All("CorridorApple").Single();
        // Sets the apple on the cart's top in the cart's own coordinates, so it lands there
        // wherever the cart stands.
        apple.Rigidbody.SetPose(cart.Transform.ToWorldPoint(new(0.25f, 0.82f, 0f)), apple.Transform.Rotation);
        world.GoTo("GuestRoom/InMyRoom");
        Assert.Empty(Find<DeliveryCartController>());
        Assert.Empty(All("HotDogBun"));
        Assert.Single(All("CorridorApple"));
    }

    [Fact] // and goes on holding the mouse button
    public void WhoHoldsTheHandsetPressesKeysWithTheOtherButton()
    {
        world.Take(handset);
        var pushed = new List<string>();
        foreach (string name in new[] { "One", "Zero", "Zero", "One" })
        {
            var key = Find<PhoneSetController>().Single().Transform.Find($"{name}/Key").Get<PushableButton>();
            key.OnButtonPushed += Note;
            world.PointAt(MousePlayer.MiddleOf(key), 80);
            Play("0: { mouse: { right: tap } }", 60);
            // Taken off again in each round: the list has Zero twice in a row, and a handler left
            // on it would note the second push twice.
            key.OnButtonPushed -= Note;
        }
        Assert.Equal(["One", "Zero", "Zero", "One"], pushed);
        Assert.Equal(handset.GrabbableItem, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);

        // The buttons are all called Key, so the parent's name tells which one was pushed.
        void Note(PushableButton key) => pushed.Add(key.Transform.Parent.Name);
    }

    [Fact] // of a guest with a headset
    public void AHandThatHasTakenTheHandsetBringsItAlongOnAJourney()
    {
        world.Grasp(handset);
        // The grasp alone has not emptied the cradle, so the journey begins with the handset held
        // but still hung up.
        Assert.True(cradle.HasChildren);
        world.TravelTo("Beach");
        Assert.Equal("Handset", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);

        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("GuestRoom/AtMyDesk"));
        // The handset is taken from the hand after the return, so that Earpiece reads the one that
        // made the journey.
        handset = Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Get<AttachItem>();
        Assert.Equal((Clip("phone_welcome"), true), (Earpiece.Clip, Earpiece.IsPlaying));
        Press("0");
        Assert.Equal(Clip("phone_food"), Earpiece.Clip);
    }

    [Theory]
    [InlineData("GuestRoom/InTheCorridor", false)]
    [InlineData("GuestRoom/InTheCorridor", true)]
    [InlineData("Square/AtTheFountain", false)]
    public void AHandsetThatWasLeftLyingHangsAgainForWhoComesBack(string place, bool isKept)
    {
        Lift();
        TrackedPlayer.Hold(handset.PickupableItem);
        world.GoTo(place);
        // A handset that is not kept is dropped at the first place; in both cases the guest then
        // goes on to the square before coming back.
        if (!isKept) handset.PickupableItem.LeaveHand();
        world.Run(1f);
        world.GoTo("Square/AtTheFountain");
        world.Run(1f);
        world.GoTo("GuestRoom/AtMyDesk");
        world.Run(1f);
        // The handset may have been destroyed meanwhile, and the test for that comes first so that
        // nothing is read from it. Kept gives (true, false), left behind gives (false, true).
        Assert.Equal((isKept, !isKept), (handset && handset.PickupableItem.IsCurrInHand, cradle.HasChildren));
        if (isKept) return;

        handset = cradle.FirstAttachedItem;
        Lift();
        world.Step(2);
        Assert.Equal(Clip("phone_welcome"), Earpiece.Clip);
    }

    [Fact]
    public void BreakfastComesAsItWasOrdered()
    {
        Lift();
        Press("0100000");
        HangUp();
        var stack = Assert.Single(Find<SandwichItem>());
        // Counts the pancakes alone, so other slices in the stack do not matter.
        Assert.Equal(4, stack.GetAllSlices().Count(static s => s.Name == "Pancake"));
        Assert.True(EdibleItem.IsBitten(stack.WorldItem));

        Lift();
        Press("01111");
        Press("1");
        HangUp();
        var platter = Assert.Single(Find<FoodAssortmentController>());
        // The heaps have a fixed order. Bread comes twice, and the first of the two, at index 1,
        // is the one that must be cooked.
        Assert.Equal(["Bacon", "Bread", "Bread", "TomatoSlice"], platter.HeapAttaches.Select(static heap => heap.FirstAttachedItem.Name));
        Assert.All(platter.HeapAttaches, static heap => Assert.Equal(2, heap.NumChildren));
        Assert.True(CookableItem.HasBeenCooked(platter.HeapAttaches[1].FirstAttachedItem.WorldItem));
    }

    [Fact]
    public void ACookieIsSeenBeforeItsPillow()
    {
        Lift();
        Press("110");
        HangUp();
        world.GoTo("GuestRoom/InTheCorridor");
        var cart = Assert.Single(Find<DeliveryCartController>());
        cart.GetBelow<GrabbableHinge>().SetNormalizedAxisValue(0f, suppressSounds: true);
        // There may be cookies elsewhere, so the one nearest to the cart is meant.
        var cookie = All("Cookie").MinBy(c => Vector3.Distance(c.Transform.Position, cart.Transform.Position));
        world.Take(cookie);
        // Take aims with the mouse, so holding this very cookie shows that nothing before it was
        // picked up in its place.
        Assert.Equal(cookie, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    /// <summary>The handset goes along in the hand.</summary>
    [Fact]
    public void NothingIsBroughtToWhoOrdersFromElsewhereUntilTheyAreBack()
    {
        Lift();
        Press("00000000");
        // Kept to check that the call goes on with the same line after the break, and not from the
        // welcome.
        var lastLine = Earpiece.Clip;
        var phone = Find<PhoneSetController>().Single().SceneObject;
        phone.SetActive(false);
        world.Step(5);
        Assert.False(Earpiece.IsPlaying);
        Assert.Empty(Find<SandwichItem>());

        phone.SetActive(true);
        world.Step(2);
        Assert.Equal((lastLine, true), (Earpiece.Clip, Earpiece.IsPlaying));
        world.RunUntil(static () => Find<SandwichItem>().Length > 0);
        world.Run(1f);

        // Off and on once more, now after the delivery: the line that led to the order must not
        // start again.
        phone.SetActive(false);
        phone.SetActive(true);
        world.Step(2);
        Assert.False(Earpiece.IsPlaying, "It would be ordered again");
    }

    [Fact]
    public void SomebodyAnswersTwoNumbers()
    {
        Lift();
        Press("111");
        world.Run(Clip("phone_line").Length);
        // The line has played once and what follows it loops, so the caller can take any time over
        // the number.
        Assert.True(Earpiece.Loop);
        Press("01100101101");
        Assert.Equal(Clip("phone_chef"), Earpiece.Clip);
        // Entered in the same call, straight after the first number, so the first must leave no
        // digits behind that would spoil the second.
        Press("010110100110");
        Assert.Equal(Clip("phone_moon"), Earpiece.Clip);
        Press("0");
        Assert.False(Earpiece.IsPlaying);
    }

    [Fact]
    public void ItAsksAgainAndCelebratesWithTheRest()
    {
        Lift();
        world.Run(Clip("phone_welcome").Length + 10.5f);
        // After 10.5 seconds of silence one of two reminders plays; which one is left open.
        Assert.Contains(Earpiece.Clip, (SoundClip[])[Clip("phone_still"), Clip("phone_time")]);
        HangUp();
        Assert.False(Earpiece.IsPlaying);

        PartyManager.Instance.SetPartyActive(true);
        Lift();
        Press("0");
        // During a party this key leads to another line than the usual phone_food.
        Assert.Equal(Clip("phone_party"), Earpiece.Clip);
        PartyManager.Instance.SetPartyActive(false);
        HangUp();
        // Longer than the silence after which a lifted handset asks again, so a reminder still
        // pending after hanging up would be heard here.
        world.Run(12f);
        Assert.False(Earpiece.IsPlaying);
    }
}

/// <summary>The day after.</summary>
public sealed class LeftoversTests
{
    private const int Slot = 4;

    [Fact]
    public void AMealWaitsOnItsCartUntilTheNextOrder()
    {
        try
        {
            // Day 0 orders and saves. Day 1 must find that meal before ordering anew, and then
            // again exactly one cart and one burger, so the old ones have been cleared away.
            for (int day = 0; day < 2; day++)
            {
                using var world = SavedGame.Open("Resort/InMyRoom", Slot, day, seconds: 1f);
                var scenes = World.Current.Scenes;
                if (day == 0) scenes.FindAll<PhoneSetController>().Single().MakeBurger();
                world.Run(1.5f);
                IsServed();
                if (day == 1)
                {
                    scenes.FindAll<PhoneSetController>().Single().MakeBurger();
                    world.Run(1.5f);
                    IsServed();
                }
                SavedGame.Save(Slot);

                // Single fails on a missing cart or burger as well as on a second one. The burger
                // must rest about 0.8 metres above the cart's origin.
                void IsServed()
                {
                    var cart = Assert.Single(scenes.FindAll<DeliveryCartController>());
                    Assert.Equal(0.8f, Assert.Single(scenes.FindAll<SandwichItem>()).Transform.Position.y - cart.Transform.Position.y, 0.06f);
                }
            }
        }
        finally
        {
            SaveLoadHelper.DeleteSaveState(Slot);
        }
    }
}
