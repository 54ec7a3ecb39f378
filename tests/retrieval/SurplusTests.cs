/*
 * Checks how many dropped things of one kind a place keeps, and that the oldest go first. Drop
 * lays them out one by one, so the index in its array is the order of age. GoAwayAndBack then
 * gives the place its chance to clear up, and the test compares which entries still exist. One
 * test saves and loads instead, and there things can only be counted, since the objects of the
 * first world are gone.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Retrieval;

/// <summary>A bowl has always another marshmallow. What guests took from it and dropped doesn't add up for ever.</summary>
public sealed class SurplusTests : IDisposable
{
    /// <summary>
    /// How many may lie on the floor. Tests drop 6 more, so of 30 the entries 0 to 5 go and the
    /// other 24 stay.
    /// </summary>
    private const int Most = 24;

    private const int Slot = 6;

    /// <summary>
    /// Not readonly, because the test of the next day puts a second world in its place. Dispose
    /// ends whichever is there last.
    /// </summary>
    private TestWorld world = new();

    public SurplusTests()
    {
        Resort.Open("Forest");
        world.GoTo("Forest/AtTheFire");
        world.Run(2f);
    }

    public void Dispose()
    {
        world.Dispose();
        // The slot is shared by the whole run. Set back, so that later tests don't continue this
        // saved game.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact]
    public void OfWhatWasDroppedTheNewestAreThereForWhoComesBack()
    {
        var dropped = Drop("Forest/Marshmallow", Most + 6);
        GoAwayAndBack();
        Assert.Equal([.. Enumerable.Repeat(false, 6), .. Enumerable.Repeat(true, Most)], dropped.Select(static d => d != null));
    }

    [Fact]
    public void WhoQuitsAmongThemAndNeverLeavesFindsTheNewestTheNextDay()
    {
        // Marshmallows that belong to the place are counted first, so only the dropped ones are
        // held against the limit.
        int before = Count();
        Drop("Forest/Marshmallow", Most + 6);
        SavedGame.Save(Slot);
        world.Dispose();
        world = SavedGame.Open("Forest/AtTheFire", Slot, day: 1, seconds: 1f);
        Assert.Equal(before + Most, Count());

        static int Count() => World.Current.Scenes.FindAll<PickupableItem>().Count(static i => i.WorldItem.TemplateName == "Marshmallow");
    }

    [Fact]
    public void ABottleWithItsOwnCorkIsOneOfMany()
    {
        ItemRetrievalManager.Instance.NoteRenewal(Assets.Load<SceneObject>("Galley/PopBottle"));
        var dropped = Drop("Galley/PopBottle", Most + 6); // some lie on others
        GoAwayAndBack();
        // Only the two ends are checked: the oldest bottle must go and the newest must stay. Which
        // of those between go is left open.
        Assert.True(dropped[0] == null);
        Assert.True(dropped[^1] != null);
    }

    [Fact]
    public void SticksOfLolliesDontAddUpOnATableEither()
    {
        var sticks = Drop("Items/IceLolly", Most + 6);
        for (int i = 0; i < sticks.Length; i++)
        {
            sticks[i].WorldItem.GetPropertyItem<MeltableItem>().Melt(immediate: true);
            // The sticks hang in a column above the stump, 0.05 apart, from 0.67 up to 2.12.
            // Kinematic, they stay there and don't tumble to the floor. Even so the limit of the
            // floor holds for them.
            sticks[i].Rigidbody.SetPose(Find<FoodStumpController>().Transform.ToWorldPoint(new(0.01f, 0.67f + (i * 0.05f), 0.07f)), Quaternion.Identity);
            sticks[i].Rigidbody.IsKinematic = true;
        }
        GoAwayAndBack();
        Assert.Equal([.. Enumerable.Repeat(false, 6), .. Enumerable.Repeat(true, Most)], sticks.Select(static s => s != null));
    }

    [Fact]
    public void EvenATableHasAnEndOnceThreeTimesAsManyLieThere()
    {
        // 78 marshmallows against 72 that may stay, so again the first six go.
        var laidOut = Drop("Forest/Marshmallow", (3 * Most) + 6);
        foreach (var item in laidOut)
        {
            item.Rigidbody.Position = Find<FoodStumpController>().Transform.ToWorldPoint(new(0.01f, 0.67f, 0.07f));
            // All are put at the same point and would push each other off if physics moved them.
            item.Rigidbody.IsKinematic = true;
        }
        GoAwayAndBack();
        Assert.Equal([.. Enumerable.Repeat(false, 6), .. Enumerable.Repeat(true, 3 * Most)], laidOut.Select(static i => i != null));
    }

    [Fact]
    public void WhatIsHeldOrLiesOnFurnitureOrHangsOnOthersIsThereWhateverComesLater()
    {
        // Each of the three is kept for another reason: the first lies on the stump, the second
        // hangs on a stick and the third is held.
        var first = Drop("Forest/Marshmallow", 3);
        first[0].Rigidbody.Position = Find<FoodStumpController>().Transform.ToWorldPoint(new(0.01f, 0.67f, 0.07f));
        var stick = SpawnUtils.SpawnFromTemplateWithCreator(Assets.Load<SceneObject>("Forest/RoastingStick"), null, Rig.Origin.ToWorldPoint(new(0.4f, 0.2f, 0.2f)));
        // The result is checked, because without the attachment the second marshmallow would be an
        // ordinary one on the floor.
        Assert.NotNull(first[1].Transform.Find("Heart").Get<AttachPoint>().ForceAttachTo(stick.Transform.Find("Point").Get<AttachPoint>(), playEffects: false, mute: true));
        TrackedPlayer.Hold(first[2]);
        var later = Drop("Forest/Marshmallow", Most + 1);
        GoAwayAndBack();
        Assert.All(first, static i => Assert.True(i != null));
        Assert.True(first[0].Transform.Position.y > 0.6f);
        // 25 came later, one over the limit, so only the oldest of them goes. If the first three
        // counted too, the second would have to go as well.
        Assert.Equal([false, true], later.Take(2).Select(static d => d != null));
    }

    private void GoAwayAndBack()
    {
        world.GoTo("Forest/AtTheLumberYard");
        world.Run(1f);
        world.GoTo("Forest/AtTheFire");
        world.Run(1f);
    }

    /// <summary>One after the other, in rows before the guest's feet.</summary>
    private PickupableItem[] Drop(string template, int number) => [.. Enumerable.Range(0, number).Select(i =>
    {
        // Rows of ten, 0.12 apart. For i = 13 the place is x = -0.18 and z = 0.62.
        var place = Rig.Origin.ToWorldPoint(new(((i % 10) * 0.12f) - 0.54f, 0.2f, 0.5f + (i / 10 * 0.12f)));
        var item = SpawnUtils.SpawnFromTemplateWithCreator(Assets.Load<SceneObject>(template), null, place).Get<PickupableItem>();
        // The steps between two drops give each item its own time, so that there is an oldest and
        // a newest.
        world.Step(3);
        return item;
    })];
}
