using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Player;

/// <summary>The backpack in the hands of somebody with a mouse, and of somebody with a headset.</summary>
public sealed class BackpackTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    public BackpackTests()
    {
        Resort.Open("Resort");
        rig = QuillfenVRStorage.Instance.MasterHMDAndInputController;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    private static BackpackController Backpack => BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
    private static PickupableItem Find(string name) => World.Current.Scenes.FindAll<PickupableItem>().First(i => i.Name == name);
    private InteractionHandController Right => rig.Hands[1].InteractionHandController;

    private void Take(PickupableItem item)
    {
        world.PointAt(item.Transform.ToWorldPoint(item.PhysicsItem.LocalBounds.center), 100);
        world.HoldButton(true);
        Assert.Equal(item, Right.CurrGrabbedItem);
    }

    [Fact]
    public void TheMousePutsThingsInAndTakesThemOut()
    {
        var lemon = Find("Lemon");
        Take(lemon);
        world.Press(Key.B);
        Assert.True(Backpack.IsDeployedAndNotHeld);

        var slot = Backpack.Inventory[4];
        world.PointAt(slot.Transform.Position, 90);
        string where = $"{lemon.Transform.Position} slot {slot.Transform.Position} best {lemon.WorldItem.GetPropertyItem<AttachItem>()?.BestParentCandidate}";
        world.HoldButton(false);
        Assert.True(slot.HasChildren, where);
        Assert.Equal(lemon, slot.FirstAttachedItem?.PickupableItem);

        world.Press(Key.B);
        Assert.False(lemon.SceneObject.ActiveInHierarchy);
        world.Press(Key.B);
        world.Step(30);
        Take(lemon);
        world.PointAt(Backpack.Transform.ToWorldPoint(new(0.5f, 0f, 0.1f)), 60);
        Assert.False(slot.HasChildren);
        world.Press(Key.B);
        Assert.True(lemon.SceneObject.ActiveInHierarchy);
        Assert.Equal(1f, lemon.Transform.LocalScale.x);
    }

    /// <summary>Has the hand go to a place in the play space. Behind the shoulder is at [.2 1.5 -.25].</summary>
    private void Reach(string at, bool grip, int frames = 25)
    {
        _ = new InputScript($$"""0: { head: { at: [0 1.6 0] } right: { at: {{at}} in: {{frames}} grip: {{(grip ? "down" : "up")}} } }""", World.Current);
        world.Step(frames + 10);
    }

    [Fact]
    public void AHandPullsItOutOverTheShoulderAndPutsItAway()
    {
        Reach("[.2 1.5 -.25]", grip: false);
        Reach("[.2 1.5 -.25]", grip: true, 1);
        Assert.Equal(Backpack.GrabbableItem, Right.CurrGrabbedItem);

        Reach("[.2 1.4 .5]", grip: true);
        Reach("[.2 1.4 .5]", grip: false, 1);
        Assert.True(Backpack.IsDeployedAndNotHeld);
        Assert.True(Vector3.Dot(Backpack.Transform.Forward, rig.Head.Transform.Position - Backpack.Transform.Position) > 0f);

        Reach("[.2 1.4 .5]", grip: true, 1);
        Reach("[.2 1.5 -.25]", grip: true);
        Reach("[.2 1.5 -.25]", grip: false, 1);
        Assert.True(Backpack.IsStowed);
    }

    [Fact]
    public void WhatIsLetGoOverTheShoulderIsKept()
    {
        string[] names = ["Lemon", "Apple", "Orange", "Mug", "Plate", "Banana", "Apple-2"];
        foreach (string name in names)
        {
            Reach("[.2 1.5 -.25]", grip: true);
            var item = Find(name);
            item.Transform.Position = Right.GetGrabPointPos();
            Right.GrabGrabbable(item);
            world.Step(20);
            Reach("[.2 1.5 -.25]", grip: false, 1);
        }
        Assert.Equal(names[..6], Backpack.Inventory.Select(static s => s.FirstAttachedItem.Name));

        // There is no room for a seventh: it comes back.
        world.Step(60);
        Assert.True(Find("Apple-2").SceneObject.ActiveInHierarchy);
        Assert.True(BackpackController.DoesContainItem(Backpack.WorldItem, Find("Apple-2").WorldItem.Data, 1));

        // The same in another game.
        var state = Backpack.WorldItem.BuildWorldItemState(representsInstance: false);
        Backpack.ClearInventory();
        world.Step();
        Assert.DoesNotContain(Backpack.Inventory, static s => s.HasChildren);
        state.ApplyStateToExistingWorldItem(Backpack.WorldItem);
        world.Step();
        Assert.Equal(names[..6].Select(static n => n.Split('-')[0]), Backpack.Inventory.Select(static s => s.FirstAttachedItem.Name));
    }

    [Fact]
    public void ItComesAlongToAnotherPlace()
    {
        world.Press(Key.B);
        Assert.True(Backpack.IsDeployed);
        TeleportManager.Instance.Teleport(World.Current.Scenes.FindAll<TeleportZone>().Single(static z => z.Name == "AtTheGames"), instant: true);
        world.Step(30);
        Assert.True(Backpack.IsStowed);
        world.Press(Key.B);
        Assert.InRange(Vector3.Distance(Backpack.Transform.Position, rig.Head.Transform.Position), 0.3f, 0.9f);
    }

    [Fact]
    public void TheMenuButtonBringsTheOptions()
    {
        Press("down", 30);
        Assert.False(Backpack.IsDeployed);
        Press("up", 5);
        Assert.True(Backpack.IsDeployedAndNotHeld);
        Assert.Equal("OPTIONS", Backpack.AllBelow<Engine.Text>().First(static t => t.Name == "Label").Value);

        // The press that puts it away doesn't bring it back.
        Press("down", 60);
        Press("up", 5);
        Assert.True(Backpack.IsStowed);

        void Press(string menu, int frames)
        {
            _ = new InputScript($$"""0: { head: { at: [0 1.6 0] } left: { at: [0 1.5 .5] menu: {{menu}} } }""", World.Current);
            world.Step(frames);
        }
    }

    [Fact]
    public void ItHangsOnItsHookInThePlayersRoom()
    {
        MultiSceneController.Instance.DoSceneGroupTransition("GuestRoom");
        world.Run(3f);
        var hook = World.Current.Scenes.FindAll<BackpackHook>().Single();
        Assert.InRange(Vector3.Distance(hook.Transform.Position, Backpack.Transform.Position), 0f, 0.01f);
        world.Press(Key.B);
        Assert.InRange(Vector3.Distance(Backpack.Transform.Position, rig.Head.Transform.Position), 0.3f, 0.9f);
    }
}
