/*
 * Sends things through the post and checks what comes back on its tray. Open loads the world and
 * finds the post and its tray, Put lays an item on the tray and so starts a transfer, and Wait
 * lets time pass until it ends and returns what lies there. Most of the checks compare what went
 * in with what Wait returns. The save slot is shared by the tests and deleted in Dispose, so each
 * starts without the saved state of another.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.Saving;
using QuillfenVR.UI;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Progression;

/// <summary>The post on the staff pier: a hose, and a robot at its end.</summary>
public sealed class PostTests : IDisposable
{
    private const int Slot = 7;

    private TestWorld world;
    private DeliveryBotController post;
    private AttachPoint tray;

    public PostTests() => Open(day: 0);

    /// <summary>
    /// Replaces all three fields together, because post and tray belong to the world just opened. A
    /// test that opens another day has to dispose of the old world first.
    /// </summary>
    private void Open(int day)
    {
        world = SavedGame.Open("VEROdirav", Slot, day, seconds: 3f);
        post = Find<DeliveryBotController>();
        tray = post.GetBelow<AttachPoint>(includeInactive: true);
    }

    public void Dispose()
    {
        world.Dispose();
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// Spawns the item five above the origin, clear of the desk, until the test puts it somewhere.
    /// </summary>
    private static T Make<T>(string template) where T : class => SpawnUtils.SpawnFromTemplate<T>(Assets.Load<SceneObject>(template), new Vector3(0f, 5f, 0f));

    private void GoToThePost()
    {
        world.GoTo("VEROdirav/AtTheHose");
        world.Run(4.5f);
    }

    private WorldItem Put(string template) => Put(Make<WorldItem>(template));

    /// <summary>
    /// The transfer has to start at once, with the item locked so that nobody can take it back on
    /// its way. ForceAttachTo gives null when the tray refuses, which fails here.
    /// </summary>
    private WorldItem Put(WorldItem item)
    {
        post.GetBelow<AttachItemAssimilator>().Assimilate(item);
        Assert.NotNull(item.GetPropertyItem<AttachItem>().ForceAttachTo(tray, playEffects: true, mute: false));
        Assert.True(post.TransferringItem);
        Assert.False(item.GrabbableItem.Enabled);
        return item;
    }

    /// <summary>What lies on the tray in the end.</summary>
    private WorldItem Wait()
    {
        // Checks once a second and gives up after twenty, so the result can be up to a second old.
        for (int i = 0; i < 20 && post.TransferringItem; i++) world.Run(seconds: 1);
        Assert.False(post.TransferringItem);
        // An empty tray is a valid answer and gives null, as when something has been eaten up.
        var item = tray.FirstAttachedItem is { } back ? back.WorldItem : null;
        if (item is not null) Assert.True(item.GrabbableItem.Enabled);
        return item;
    }

    [Fact]
    public void WhatLiesOnTheDeskLiesStill()
    {
        world.GoTo("VEROdirav/AtTheHose");
        world.Run(2f);
        // The name is passed as the message, so a failure tells which of the three still moves.
        Assert.All(["Boomerang", "PartyHat", "Shell"], static name => Assert.True(FindNearest(name).Rigidbody.IsAsleep, name));
    }

    [Fact]
    public void EverythingGetsAnAnswer()
    {
        var duck = Put("Items/Duck");
        string swapped = Wait().Data.Name;
        Assert.True(duck == null);
        // Any of the three toys will do, as the test doesn't settle which one is given for the
        // duck.
        Assert.True(swapped is "BouncyBall" or "ToyRocket" or "WoodBird");

        var apple = Put("Items/Apple"); // pushes the other off
        // The first visit leaves the apple with one bite. The second, below, takes that too, so
        // nothing comes back.
        Assert.Equal((apple, 1), (Wait(), apple.GetPropertyItem<EdibleItem>().NumOfBitesRemaining));
        Put(Take(apple));
        Assert.Null(Wait());

        Assert.Equal("Lemon", Put("Items/Lemon").Data.Name);
        // The lemon is the counterpart to the apple: food that comes back without a bite taken.
        Assert.Equal(0, Wait().GetPropertyItem<EdibleItem>().NumberOfBitesTaken);
        var starfish = Put("Beach/Starfish");
        Assert.Equal(starfish, Wait());

        var bot = post.GetBelow<Bot>(includeInactive: true);
        var hat = Put("Wardrobe/TopHat");
        Wait();
        Assert.Equal(hat, bot.HatAttachPoint.FirstAttachedItem.WorldItem);
        Put("Wardrobe/Crown");
        // He swaps hats, so the crown brings back the top hat of the visit before.
        Assert.Equal(hat, Wait()); // what he wore before

        static WorldItem Take(WorldItem item)
        {
            item.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            return item;
        }
    }

    [Fact]
    public void HeStillWearsTheNextDayWhatHeWasGiven()
    {
        Put("Wardrobe/TopHat");
        Wait();
        world.Run(seconds: 8);
        Assert.False(post.GetBelow<Bot>(includeInactive: true).IsActive); // he works unseen
        SavedGame.Save(Slot);
        world.Dispose();

        Open(day: 1);
        Put("Wardrobe/Crown");
        // Only a hat kept in the saved game can come back here, since the whole world was rebuilt.
        // An empty tray gives null and fails the comparison instead of throwing.
        Assert.Equal("TopHat", Wait()?.Data.Name);
    }

    [Fact]
    public void HeSpeaksBeforeHeGives()
    {
        GoToThePost();
        var duck = Put("Items/Duck");
        // The duck has to be gone before the voice is awaited, so that the item on the tray is the
        // gift.
        world.RunUntil(() => !duck);
        var voice = post.GetBelow<Bot>(includeInactive: true).VoiceController;
        for (int i = 0; i < 200 && !voice.IsVoicePlayingInProgress; i++) world.Step();
        Assert.True(voice.IsVoicePlayingInProgress);
        // Height of the gift as he begins to speak. It must keep within 0.01 of this while the
        // voice lasts, and have left it once the transfer is over.
        var (toy, top) = (tray.FirstAttachedItem.Transform, tray.FirstAttachedItem.Transform.Position.y);
        while (voice.IsVoicePlayingInProgress)
        {
            Assert.Equal(top, toy.Position.y, 0.01f);
            world.Step();
        }
        Wait();
        Assert.NotEqual(top, toy.Position.y, 0.01f);
    }

    [Fact]
    public void HeSignsPhotosOfHimselfAndThawsIce()
    {
        var photo = Make<CameraPicture>("Photos/CameraPicture");
        photo.CreateStatic(
            new Texture(CameraPicture.Width, CameraPicture.Height),
            [new CameraPictureSubject { WorldItemData = Assets.Load<WorldItemData>("VEROdirav/PostScreen") }],
            "VEROdirav",
            isOutline: false);
        Put(photo.WorldItem);
        Assert.Equal(photo.WorldItem, Wait());
        // The same picture comes back, now signed, because its only listed subject is the post's
        // own screen.
        Assert.True(photo.HasAutograph);

        var block = Make<IceBlockWithItem>("Items/IceBlockWithItem");
        block.Encase(Make<WorldItem>("Items/Mug"));
        Put(block.WorldItem);
        // What went in was the block, and what comes back is the mug that was inside it.
        Assert.Equal("Mug", Wait().Data.Name);
    }

    [Fact]
    public void HeTrimsShrubsAndSwapsFlowers()
    {
        var mug = Make<WorldItem>("Items/Mug");
        mug.Add<ShrubItem>();
        world.Step(2);
        Put(mug);
        Assert.Equal(mug, Wait());
        // The same mug returns, but without the plant that was added to it above.
        Assert.False(mug.TryGet(out PlantableItem _));

        var tulip = Put("Forest/Tulip");
        // Read before waiting, because the tulip no longer exists once the swap is done.
        int style = tulip.GetPropertyItem<PlantableItem>().StyleIndex;
        var other = Wait();
        Assert.True(tulip == null);
        Assert.NotEqual("Tulip", other.Data.Name);
        Assert.NotEqual(style, other.GetPropertyItem<PlantableItem>().StyleIndex);
    }

    [Theory] // seconds until the guest leaves
    [InlineData(0.5f)]
    [InlineData(2f)]
    public void WhatWasOnItsWayDownLiesOnTheOpenTray(float seconds)
    {
        var slide = post.AllBelow<ClipPlayer>().Single(static p => p.Name == "Slide");
        var duck = Make<WorldItem>("Items/Duck");
        // Hands the duck to the post directly, without the tray, so it is on its way down when the
        // guest leaves.
        post.ReceiveItem(duck);
        world.Run(seconds);
        post.SceneObject.SetActive(false);
        world.Step();
        post.SceneObject.SetActive(true);
        // The duck must be neither lost nor stuck in the tube, and the slide has to show its
        // opening clip again.
        Assert.Equal((duck, "posttrayopens"), (Wait(), slide.Clip.Name));
    }

    [Fact]
    public void AMouseIsEnough()
    {
        GoToThePost();
        var hat = Find<WorldItem>("PartyHat");
        world.Take(hat);
        world.PutOn(tray.Transform.Position);
        Assert.True(post.TransferringItem);
        world.Take(Wait()); // the sun hat that he wore
    }

    [Theory]
    [InlineData("PartyHat")]
    [InlineData("Boomerang")] // nothing that hangs anywhere else
    public void WhatTheMousePutsOntoAHatOnTheTrayPushesThatOff(string name)
    {
        GoToThePost();
        Put("Wardrobe/TopHat");
        var hat = Wait(); // the sun hat that he wore
        var thing = Find<WorldItem>(name);
        world.Take(thing);
        // Aims at the hat, not at the tray under it. The tray still has to take the new thing and
        // let go of the hat.
        world.PutOn(MousePlayer.MiddleOf(hat));
        Assert.True(post.TransferringItem);
        Assert.Equal(thing, tray.FirstAttachedItem.WorldItem);
        Assert.False(hat.GetPropertyItem<AttachItem>().HasParent);
    }

    [Fact]
    public void ItIsReadyAgainAfterARest()
    {
        var duck = Put("Items/Duck");
        world.Run(seconds: 1);
        post.SceneObject.SetActive(false);
        world.Step(3);
        post.SceneObject.SetActive(true);
        // The transfer was cut short after a second, so the duck comes back itself and not a toy
        // in exchange.
        Assert.Equal(duck, Wait());

        var closed = new LensRequest<bool>(this, false);
        post.CanUseTubeLens.AddRequest(closed);
        world.Step();
        Assert.Equal(duck, tray.FirstAttachedItem.WorldItem); // it can still be taken
        duck.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // While the tube is closed the tray refuses, and null is the sign of that. The duck had to
        // be detached first, or it would still lie there from before.
        Assert.Null(duck.GetPropertyItem<AttachItem>().ForceAttachTo(tray, playEffects: false, mute: true));
        post.CanUseTubeLens.RemoveRequest(closed);
        Put(duck);
    }

    /// <summary>No button there starts the computer anew.</summary>
    [Fact]
    public void TheCatalogueIsSeenAgainWithTheScreensFuse()
    {
        GoToThePost();
        var (display, fuse) = (Find<BasicComputerDisplayController>(), Find<AttachItem>("ScreenFuse"));
        var socket = fuse.ParentPoint;
        fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // The screen goes dark at once, without a step. Putting the fuse back has to bring the
        // picture back as well as the power.
        Assert.False(display.IsActive);
        world.Run(0.5f);
        fuse.ForceAttachTo(socket, playEffects: false, mute: true);
        world.Run(0.5f);
        Assert.NotNull(display.GetScreenRenderer().SharedMaterial.MainTexture);
    }

    [Fact]
    public void FoodFromTheCatalogueIsntFrozen()
    {
        GoToThePost();
        var catalogue = Find<ComputerOS>().GetBelow<ComputerProgram_Encyclopedia>();
        catalogue.Page = ["To eat", "Apple"];
        var send = catalogue.Transform.Find("Entry/Print").Get<UIButton>();
        // A click is a press and a release, sent straight to the button, so this test depends
        // neither on the pointer nor on the layout of the page.
        send.HandleInteractionEvent(default, new(UIInteractionEventType.PointerDown));
        send.HandleInteractionEvent(default, new(UIInteractionEventType.PointerUp));
        // Room temperature in degrees Celsius, well above freezing.
        Assert.InRange(Wait().GetPropertyItem<TemperatureItem>().TemperatureCelsius, 15f, 30f);
    }

    [Fact]
    public void TheCatalogueSendsThingsDown()
    {
        GoToThePost();
        var catalogue = Find<ComputerOS>().GetBelow<ComputerProgram_Encyclopedia>();
        world.Click(Find<PositionalGrabbableController>().Transform.Position + (Vector3.Up * 0.02f)); // the turtle
        world.Click(OnScreen(catalogue.Transform.Find("Directory/Wear/Card")));
        world.Run(seconds: 0.5f);
        world.Click(OnScreen(catalogue.GetBelow<Widget_EncyclopediaEntryButton>().Button));
        world.Click(OnScreen(catalogue.Transform.Find("Entry/Print")));
        // This click comes while the first order is under way and must not disturb it: one straw
        // hat arrives.
        world.Click(OnScreen(catalogue.Transform.Find("Entry/Print"))); // one at a time
        Assert.Equal("StrawHat", Wait().Data.Name);
    }

    [Theory]
    [InlineData("Eat", "To eat")]
    [InlineData("Wear", "To wear")]
    [InlineData("Play", "To play")]
    public void TheFirstClickOnItsScreenOpensWhatItIsOn(string card, string page)
    {
        GoToThePost();
        var catalogue = Find<ComputerOS>().GetBelow<ComputerProgram_Encyclopedia>();
        world.Click(OnScreen(catalogue.Transform.Find($"Directory/{card}/Card")));
        world.Run(seconds: 1.5f);
        // The page has to change with the very first click. None is spent on waking the screen.
        Assert.Equal([page], catalogue.Page);
    }

    /// <summary>
    /// Turns a place in the computer's own view into the matching point on the screen in the world.
    /// Dividing by the view's size gives 0 to 1 from its corner, and taking off 0.5 moves the
    /// origin to the screen's middle. In a view of 4 by 3, the place (3, 1.5) becomes (0.25, 0).
    /// </summary>
    private static Vector3 OnScreen(Component element)
    {
        var context = Find<ComputerOS>().GraphicsDevice.PrimaryViewContext;
        Vector2 place = (Vector2)context.Transform.ToLocalPoint(element.Transform.Position), size = context.CalculateUnitSize();
        return Find<BasicComputerDisplayController>().GetScreenRenderer().Transform.ToWorldPoint(new Vector3((place.x / size.x) - 0.5f, (place.y / size.y) - 0.5f, 0f));
    }
}
