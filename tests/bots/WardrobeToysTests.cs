/*
 * Tries the toys at the wardrobe and checks whose hats and glasses end up where. The constructor
 * opens the stage and takes the guest to the wardrobe, so every test starts there. Toys are worked
 * by mouse scripts through Play, while presents go through Wear, which hands Coral an item and
 * waits until she has put it on. The tests then change her costume or the guest's glasses and look
 * whether the present still exists or is still worn.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>What stands around Coral's wardrobe, played with the mouse alone.</summary>
public sealed class WardrobeToysTests : IDisposable
{
    private readonly TestWorld world = new();

    public WardrobeToysTests()
    {
        Resort.Open("Stage");
        world.GoTo("Stage/AtTheWardrobe");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ThePetalsOfTheDaisyAnswerInTurn()
    {
        var (likes, likesNot) = (Find<Renderer>("Likes"), Find<Renderer>("LikesNot"));
        Assert.Equal((true, false), (likes.Enabled, likesNot.Enabled));
        // Each movement is over before the next key. The petal is pulled from 255 to 295 with the
        // button held, and let go only at 310.
        Play("""
            0: { mouse: { push: [760 0] in: 110 } }
            140: { mouse: { aim: DaisyPetal in: 40 } }
            240: { mouse: { left: down } }
            255: { mouse: { push: [-200 80] in: 40 } }
            310: { mouse: { left: up } }
            """, 400);
        Assert.Equal((false, true), (likes.Enabled, likesNot.Enabled));
        Assert.True(likes.Transform.Parent.Find("Gap").Get<AttachPoint>().HasChildren); // there is always another one
    }

    [Fact]
    public void CoralIsSurprisedByAButton()
    {
        var coral = Find<Bot>("TheCoral");
        PressSurprise();
        Assert.True(coral.GlassesAttachPoint.HasChildren);
        Assert.True(coral.MouthAttachPoint.HasChildren);
    }

    /// <summary>
    /// The aim is reached at 40, well before the button goes down at 100. It is held until 140, and
    /// the script runs on to 180.
    /// </summary>
    private static void PressSurprise() =>
        Play("0: { mouse: { aim: Button in: 40 } } 100: { mouse: { left: down } } 140: { mouse: { left: up } }", 180);

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void CoralGivesBackTheHatOfAGuestAndNoneOfTheBoards(bool isByChance)
    {
        var gift = Wear(Find<Bot>("TheCoral"), "Hiking/BobbleHat");
        // Counted with the gift already on her head, so the gift is included.
        int count = CountHats();
        for (int i = 1; i <= 3; i++)
        {
            // Both ways change her costume three times: the button picks for her, the grid is told
            // which part to take.
            if (isByChance) PressSurprise();
            else Find<CostumeDisplayGrid>().SetSelectedPartNum(i);
            world.Run(1f);
        }
        Assert.True(gift, "it is gone");
        world.RunUntil(() => Vector3.Distance(gift.Transform.Position, Rig.Head.Transform.Position) < 1.2f, 3f); // while she twirls, it goes round with her
        // Three changes may add only one hat. If those of earlier costumes were left behind, there
        // would be more.
        Assert.Equal(count + 1, CountHats());

        // Goes by the relation of a hat to a head and not by name, so hats of every kind are
        // counted.
        static int CountHats() => World.Current.Scenes.FindAll<WorldItem>().Count(static i => AttachItem.HasAttachRelationData(i, Assets.Load<AttachRelationData>("Items/HatOnHead"), AttachRelationRole.Child));
    }

    [Theory] // what she wears when the guest takes theirs off, and whether she keeps it
    [InlineData("Wardrobe/SunGlasses", true)]
    [InlineData(null, false)]
    public void CoralWearsGlassesWithWhoWearsSomeButNeverLosesAGift(string gift, bool isKept)
    {
        var coral = Find<Bot>("TheCoral");
        world.Run(1f);
        var own = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Wardrobe/ReadingGlasses"), Rig.Head.Transform.Position);
        own.ForceAttachTo(Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().GlassesAttachPoint, playEffects: false, mute: true);
        // She answers the guest's glasses with a pair of her own. Only then does the gift come, so
        // it has to take the place of hers.
        world.RunUntil(() => coral.GlassesAttachPoint.HasChildren);
        world.Run(1f);
        if (gift is not null) Wear(coral, gift);
        // Taken off her guest without being destroyed. Her own pair has to go within 8 seconds, a
        // gift has to stay.
        own.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(8f);
        Assert.Equal(isKept, coral.GlassesAttachPoint.HasChildren);
    }

    [Fact]
    public void CoralKeepsAGiftWhenGuestsElsewhereTakeTheirGlassesOff()
    {
        // Of the same kind as her own pair, so a clean-up that went by kind would take the gift as
        // well.
        var gift = Wear(Find<Bot>("TheCoral"), "Wardrobe/ReadingGlasses"); // such as she has, too
        world.GoTo("Stage/InTheFrontRow");
        var own = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Wardrobe/SunGlasses"), Rig.Head.Transform.Position);
        own.ForceAttachTo(Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().GlassesAttachPoint, playEffects: false, mute: true);
        world.Run(2f);
        own.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(2f);
        Assert.True(gift);
    }

    private WorldItem Wear(Bot host, string what)
    {
        var item = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>(what), host.InventoryController.InventoryLocation.Position);
        host.InventoryController.AddItemToInventory(item);
        // She puts the thing on by herself. The pattern doesn't match while there is no parent,
        // and a place other than hat or glasses, such as a hand, doesn't end the wait.
        world.RunUntil(() => item.GetPropertyItem<AttachItem>().ParentPoint is { } place && (place == host.HatAttachPoint || place == host.GlassesAttachPoint));
        world.Run(0.5f);
        return item;
    }
}
