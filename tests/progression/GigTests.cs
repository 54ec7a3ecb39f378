/*
 * Plays through the jobs at the pier, both the story in its order and the endless orders, by
 * making what the guest wants and giving it to him. `PullTicket` starts or skips a task, the
 * makers `Glass`, `Cone` and `Pie` build the goods, and `Serve` puts them straight into the
 * guest's inventory. Progress is read from the task board, the star count and the completed story
 * tasks. Most goods skip the kitchens on purpose of speed of play, while `AMouseBakesAPie` works
 * the oven by hand.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

/// <summary>Each job can be done, with what the pier's kitchens make.</summary>
public sealed class GigTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static VEROdiravManager Job => VEROdiravManager.Instance;
    private static Bot Guest => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>("VEROdirav/TheGuest"));
    /// <summary>
    /// Everything made starts at this same spot, so whoever needs it elsewhere has to move it, as
    /// the pool orders do.
    /// </summary>
    private static WorldItem Make(string template) => SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>(template), new Vector3(0.1f, 1.4f, 1f));

    private WorldItem Glass(string fluid)
    {
        var glass = Make("Items/Tumbler");
        var kind = Assets.Load<WorldItemData>(fluid);
        glass.Get<FluidContainerController>().ParticleCollectionZone.ApplyParticleQuantity(kind, kind.OverallColor, 150f, 20f);
        // Unlike the other makers this one runs the world for three steps, so the glass is handed
        // over only after the fluid has had time to arrive.
        world.Step(3);
        return glass;
    }

    /// <summary>
    /// The scoops are attached in the order given, and each name is turned into a template:
    /// "Vanilla" loads "Lookout/VanillaScoop".
    /// </summary>
    private static WorldItem Cone(params string[] scoops)
    {
        var cone = Make("Lookout/IceCone");
        foreach (string scoop in scoops)
            Make($"Lookout/{scoop}Scoop").Get<AttachItem>().ForceAttachTo(cone.Get<IceCreamConeController>().AttachPoint, playEffects: false, mute: true);
        return cone;
    }

    private static WorldItem Pie(string filling)
    {
        var slice = Make("Items/PieSlice");
        slice.Get<ContentsItem>().AddContent(Assets.Load<WorldItemData>(filling));
        return slice;
    }

    private void Serve(WorldItem item)
    {
        // Bypasses hands and reach, so it tests what the guest does with a thing and not how it
        // gets to him. The run afterwards leaves him time to accept or reject it.
        Guest.InventoryController.AddItemToInventory(item);
        world.Run(2.5f);
    }

    private void PullTicket()
    {
        var slot = Find<DLCTicketDispenser>().GetBelow<AttachPoint>();
        // Waits at most 60 times half a second, 30 seconds in all, for a ticket to hang in the
        // slot. The forced detach below then takes the place of a pull by hand.
        for (int i = 0; i < 60 && !slot.HasChildren; i++) world.Run(0.5f);
        world.Run(0.8f);
        slot.FirstAttachedItem.ForceDetachFromParent(playEffects: true, mute: true, willBeDestroyed: false);
        world.Run(5f);
    }

    [Fact]
    public void TheStoryGoesOnFromTaskToTask()
    {
        Resort.Open("VEROdirav");
        // Starts at the second task of the order. Five tickets follow, so the story ends after
        // five tasks and not after the whole list.
        Job.SetStartingTaskFlow(VEROdiravManager.ProgressionMode.StoryTasks, Job.TaskOrder[1]);
        PullTicket();
        foreach (var unwanted in (WorldItem[])[Make("Items/Duck"), Make("Items/Bread")])
        {
            Serve(unwanted);
            world.Run(1.5f);
            // The guest has had four seconds, 2.5 in `Serve` and 1.5 here, to get rid of what he
            // did not ask for.
            Assert.DoesNotContain(unwanted, Guest.InventoryController.GetCurrentContentsItems());
        }
        Serve(Glass("Items/Lemon"));
        Serve(Glass("Items/Lemon"));
        PullTicket();
        Serve(Cone("Vanilla", "Chocolate"));
        PullTicket();
        Serve(Pie("Items/Apple"));
        PullTicket();
        Serve(Make("Wardrobe/TopHat"));
        Make("Wardrobe/SunGlasses").Get<AttachItem>().ForceAttachTo(Guest.GlassesAttachPoint, playEffects: true, mute: true); // right onto the nose
        PullTicket();
        Assert.Equal("OnTheAir", Find<TaskBoardController>().CurrentTask.Name);
        world.Take(Find<AttachItem>("Plug"));
        world.PutOn(Find<WorldItem>("Socket").Transform.Position);
        world.Run(9f);
        Serve(Make("Items/Orange"));
        world.Run(12f);
        Assert.Equal(5, Job.StoryTasksCompleted.Length);
        // With the last story task done, the job must have gone over to endless orders by itself.
        // The card's 25 agrees with five stars for each of the five tasks.
        Assert.Equal(VEROdiravManager.ProgressionMode.InfiniteTasks, Job.TaskProgressionMode);
        Assert.Equal("25", Find<KeptClear>("Card").Transform.Find("Endless/Count").Get<Engine.Text>().Value);
    }

    /// <summary>
    /// Gig speaks up when an undone pancake is lifted, but must keep quiet if it gets done just
    /// after it was picked up.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void APancakeMayGetDoneWhileItIsLifted(bool getsDone)
    {
        Resort.Open("VEROdirav");
        PullTicket();
        Serve(Make("Items/Apple"));
        Serve(Make("Items/Orange"));
        world.Run(8f); // Gig says where the kitchens are
        var gig = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>("VEROdirav/TheGig"));
        foreach (float x in (float[])[-0.1f, 0.1f]) // he remembers none of them for the next one
        {
            var pancake = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Items/Pancake"), new Vector3(x, 0.95f, 0.4f));
            world.Run(0.5f);
            world.Take(pancake);
            if (getsDone) pancake.Get<CookableItem>().IsCooked = true;
            world.Run(1.5f);
            Assert.Equal(!getsDone, BotVoiceController.IsVoicePlaying(gig.WorldItem));
            // An undone pancake is tried once. A done one is tried twice, because the second must
            // pass in silence just like the first.
            if (!getsDone) break;

            world.HoldButton(false);
            world.Run(1f);
        }
    }

    [Fact]
    public void WhatIsPluggedInNeedntBePluggedInAgain()
    {
        Resort.Open("VEROdirav");
        Job.SetStartingTaskFlow(VEROdiravManager.ProgressionMode.StoryTasks, Job.TaskOrder[5]);
        world.Run(3f);
        world.Take(Find<AttachItem>("Plug"));
        // The plug goes in before the ticket is pulled, so the subtask has to notice a state that
        // was reached before its task began.
        world.PutOn(Find<WorldItem>("Socket").Transform.Position);
        PullTicket();
        world.Run(5f);
        Assert.True(Assets.Load<SubtaskData>("Tasks/ACounter").IsComplete);

        foreach (string lost in (string[])["Plug", "SubscriberCounter"]) // it may have gone up the hose
        {
            EngineObject.Destroy(Find<WorldItem>(lost).SceneObject);
            world.Run(1f);
            // The whole sorted list is compared, so a lost thing must come back within a second,
            // and neither of the two may turn up twice.
            Assert.Equal(
                ["Plug", "SubscriberCounter"],
                World.Current.Scenes.FindAll<WorldItem>().Select(static i => i.Name).Where(static n => n is "Plug" or "SubscriberCounter").Order());
        }
    }

    [Fact]
    public void AMouseBakesAPie()
    {
        Resort.Open("VEROdirav");
        world.Run(3f);
        world.GoTo("VEROdirav/AtTheStations");
        var oven = Find<RecipeOven>();
        PieSliceItem pie = null;
        // Subscribed before anything is baked, so the slice is caught when it is made; until then
        // `pie` is null and the wait below goes on, for 15 seconds at most.
        oven.OnCreatedPieSlice += (_, made) => pie = made;
        MoveDoor(0f);
        world.Take(FindNearest("Apple", oven.Transform.Position));
        world.PointAt(oven.Transform.ToWorldPoint(new(0f, 0.05f, 0f)), 160);
        world.HoldButton(false);
        MoveDoor(0.4f);
        world.Take(oven.Transform.Find("Dial").Get<GrabbableHinge>());
        world.PushMouse(new(6f, 0f), frames: 60);
        world.HoldButton(false);
        for (int i = 0; i < 15 && !pie; i++) world.Run(1f);
        world.Run(1f);
        MoveDoor(0f);
        world.Take(pie);

        void MoveDoor(float height)
        {
            world.Take(oven.Transform.Find("Door/Handle"));
            // The handle is led along a slant: height 0 gives a depth of -0.42 and leaves the oven
            // open, height 0.4 gives -0.42 + 0.12 = -0.30 and closes it.
            world.PointAt(oven.Transform.ToWorldPoint(new(0f, height, -0.42f + (height * 0.3f))), 90);
            world.HoldButton(false);
            world.Run(0.6f);
        }
    }

    /// <summary>Whatever the guest was promised to get.</summary>
    private WorldItem Fulfil(string task, WorldItemData drawn) => task switch
    {
        "JuiceOrder" => Glass(drawn.AssetPath),
        "PieOrder" => Pie(drawn.AssetPath),
        "ConeOrder" => Cone(drawn.Name["IceCream_".Length..]),
        "StarOrder" => ((string[])["Items/Egg", "Items/Bread", "Items/Apple", "Items/Mug", "Items/Orange"]).Select(Make).First(i => StarRatedItem.DoesHaveWIDStarRating(i, drawn)),
        _ => Make(drawn.AssetPath),
    };

    /// <summary>The hand of the deal maker, up and down.</summary>
    private void Shake()
    {
        var hand = Find<DealMaker>().Transform.Find("Yes").Get<GrabbableSlider>();
        var middle = hand.Transform.ToWorldPoint(new(0f, 0f, -0.16f));
        world.Take(hand);
        // `i / 2 % 2` holds each direction for two moves: 0 and 1 go up, 2 and 3 down, 4 and 5 up
        // again. Twelve moves make three full shakes.
        for (int i = 0; i < 12; i++) world.PointAt(middle + new Vector3(0f, i / 2 % 2 == 0 ? 0.16f : -0.16f, 0f), 25);
        world.HoldButton(false);
    }

    /// <summary>With ducks, and what else somebody may want.</summary>
    private void Celebrate(int guests)
    {
        for (int i = 0; i < guests; i++)
        {
            // Spreads the ducks 0.3 apart, at -0.4, -0.1, 0.2 and so on from the pool's middle,
            // and lets them fall in from above.
            Make("Items/Duck").Transform.Position = Find<PoolController>().Transform.Position + new Vector3((i * 0.3f) - 0.4f, 1.2f, 0f);
            world.Run(0.5f);
        }
        world.Run(6f);
        WorldEventsManager.Instance.EventOccurredSingleItem(Assets.Load<WorldItemData>("VEROdirav/RadioKnob"), WorldEvents.RELEASED);
        // Only some parties include the page that asks for shade, so the hat is served only when
        // the current task has picked it. The pattern also covers the case that no task is left.
        if (Find<TaskBoardController>().CurrentTask is { } task && task.SelectedPageDatas.Exists(static p => p.Name == "ShadePage"))
            Serve(Make("Wardrobe/TopHat"));
    }

    [Fact]
    public void OrdersWithoutEndDiffer()
    {
        Resort.Open("VEROdirav");
        Job.SkipToInfiniteMode();
        var done = new List<string>();
        for (int i = 0; i < 8; i++)
        {
            PullTicket();
            done.Add(Find<TaskBoardController>().CurrentTask.Name);
            // The first entry says what was drawn, and `Fulfil` turns it into goods by the kind of
            // task. For a cone it cuts "IceCream_" off the name, so "IceCream_Vanilla" would
            // become "Vanilla". For a star order it makes one item after another until one has the
            // wanted rating.
            var drawn = Find<InfiniteModeManager>().CurrentWorldItemDatas;
            if (done[^1] == "DealOrder") Shake();
            else if (done[^1] == "PoolParty") Celebrate(int.Parse(drawn[0].ItemFullName, CultureInfo.InvariantCulture));
            else if (done[^1] == "PoolOrder")
                Make(drawn[0].Name == "Ball" ? "Beach/Ball" : drawn[0].AssetPath).Transform.Position = Find<PoolController>().Transform.Position + new Vector3(0f, 1.2f, 0f);
            else Serve(Fulfil(done[^1], drawn[0]));
            world.RunUntil(() => Job.StarCount == 5 * done.Count); // until then, the ticket that hangs there is one to skip the task
        }
        // Eight different names in eight turns mean that no kind of order came twice.
        Assert.Equal(8, done.Distinct().Count());
        Assert.Equal(40, Job.StarCount);
    }

    [Fact]
    public void WhoDoesntWantToSkips()
    {
        Resort.Open("VEROdirav");
        Job.SkipToInfiniteMode();
        PullTicket();
        var (board, before) = (Find<TaskBoardController>(), Find<TaskBoardController>().CurrentTask);
        // The task is still unfinished, so this ticket skips it. A new task must be up, with its
        // title on the screen and its wishes passed to the guest, but no stars may be earned.
        PullTicket(); // the other one
        world.Run(6f);
        Assert.NotEqual(before, board.CurrentTask);
        Assert.NotNull(board.CurrentTask);
        Assert.Equal(board.CurrentTask.TaskHeader, board.Transform.Find("Screen/Title").Get<Engine.Text>().Value);
        Assert.Equal(0, Job.StarCount);
        Assert.NotEmpty(Guest.InventoryController.ActiveItemRequests);
    }

    [Fact]
    public void WorkGoesOnAfterAHoliday()
    {
        Resort.Open("VEROdirav");
        PullTicket();
        world.TravelTo("Resort");
        Assert.False(Job.InDLCMode);
        world.Run(5f);
        world.TravelTo("VEROdirav");
        world.Run(3f);
        Assert.True(Job.InDLCMode);
        PullTicket();
        // The ticket pulled before the journey does not use the task up: it is offered again, and
        // both of its fruits can still be counted.
        Assert.Equal("BreakfastTray", Find<TaskBoardController>().CurrentTask.Name);
        Serve(Make("Items/Apple"));
        Serve(Make("Items/Orange"));
        Assert.Equal(2, Find<TaskBoardController>().NumberOfCompleteSubtasks);
    }
}
