/*
 * Checks what can be seen of figurines in boxes, in costume and on a stand. In a box, the figure
 * hangs at the attach point of the Inside child and the lid at that of the Rim child; the figure
 * stays inactive until the lid is off. The tests open a resort scene or spawn items into it, let a
 * few steps pass, and then look at active states, layers and attached items.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

/// <summary>Little hosts, who come in boxes.</summary>
public sealed class FigureTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static BotStatueController FigureIn(Component box) => box.Transform.Find("Inside").Get<AttachPoint>().FirstAttachedItem.Get<BotStatueController>();

    [Fact]
    public void ALidHidesALittleHost()
    {
        Resort.Open("DevTools");
        var box = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Wardrobe/MysteryBox"), new Vector3(0f, 0.8f, 0.5f));
        world.Step(3);
        var figure = FigureIn(box);
        Assert.False(figure.SceneObject.ActiveSelf);

        // Closed, it keeps its secret in a saved game.
        var restored = box.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(new Vector3(0.3f, 0.8f, 0.5f), Quaternion.Identity, null);
        world.Step(3);
        // The costume has to travel through the saved state although the figure was inactive when
        // that was written.
        Assert.Equal(figure.CostumeData, FigureIn(restored).CostumeData);
        Assert.False(FigureIn(restored).SceneObject.ActiveSelf);

        var lid = restored.Transform.Find("Rim").Get<AttachPoint>().FirstAttachedItem;
        lid.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        world.Step(3);
        // A lid that is taken off does not stay around: it is destroyed within these three steps,
        // even though the call said it would not be.
        Assert.True(lid == null);
        Assert.True(FigureIn(restored).SceneObject.ActiveSelf);
    }

    [Fact]
    public void WhatAFigureWearsStaysOn()
    {
        Resort.Open("DevTools");
        var figure = SpawnUtils.SpawnFromTemplate(Assets.Load<BotStatueController>("Wardrobe/Figurine"), new Vector3(0f, 0.8f, 0.5f));
        figure.Setup(Assets.Load<BotCostumeData>("Wardrobe/Dandy"));
        figure.Setup(Assets.Load<BotCostumeData>("Wardrobe/Captain")); // in place of the first
        world.Step(3);
        // The figure is a PickupableItem too and has to be left out. Single then fails if the
        // first costume's hat is still there.
        var hat = Assert.Single(figure.AllBelow<PickupableItem>(), p => p.SceneObject != figure.SceneObject);
        Assert.Equal("CaptainHat", hat.Name);
        Assert.False(hat.Enabled);
        Assert.InRange(hat.Transform.WorldScale.x, 0.1f, 0.2f);
    }

    [Fact]
    public void OnTheShyStandOnlyCamerasSeeAFigure()
    {
        Resort.Open("Square");
        world.Step(5);
        var figure = world.FindAt<ChangeRendererLayerOnAttach>("Square").Single().Get<AttachPoint>().FirstAttachedItem;
        var shell = figure.Transform.Find("Look/Shell").SceneObject;
        // Read before the figure is detached, because the layer goes from 28 back to 0 within that
        // call, without a step.
        int hidden = shell.Layer;
        figure.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.Equal((28, 0), (hidden, shell.Layer));
    }
}
