/*
 * Tests what follows from picking and eating berries in the glade, and the birds, bees and sword
 * around them. The constructor opens the glade and lets one second pass, so that berries hang and
 * animals are in place. Pick frees a hanging berry and Eat feeds one to the player's mouth, both
 * by force, so no test depends on a hand reaching a twig. The results are read from the counter,
 * the bees' animator and the birds' own state.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>Berries, and who else likes them.</summary>
public sealed class GladeTests : IDisposable
{
    private readonly TestWorld world = new();

    public GladeTests()
    {
        Resort.Open("Forest/InTheGlade");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    private static MouthController Mouth => Rig.Head.Mouth;

    /// <summary>
    /// Considers only berries that still hang, so a second call gives another berry. It throws when
    /// none of the kind is left.
    /// </summary>
    private EdibleItem Pick(string kind)
    {
        var berry = world.Scenes.FindAll<EdibleItem>().First(i => i.Name == kind && i.Get<AttachItem>().HasParent);
        berry.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        return berry;
    }

    /// <summary>
    /// Both bites are taken without a step between them. The two steps afterwards let the counter
    /// and the bees react before the caller looks.
    /// </summary>
    private void Eat(string kind)
    {
        var berry = Pick(kind);
        for (int bite = 0; bite < 2; bite++) Mouth.ForceTakeBiteOfEdibleItem(berry);
        world.Step(2);
    }

    [Fact]
    public void TheSwordStaysInItsStone()
    {
        var sword = Find<EmptyGrabbableItem>();
        var hand = Rig.Hands[1].InteractionHandController;
        hand.GrabGrabbable(sword);
        world.Step(3);
        // Hand and sword are both asked, since either could believe in a grab that the other has
        // refused.
        Assert.Null(hand.CurrGrabbedItem);
        Assert.False(sword.IsCurrInHand);
    }

    [Fact]
    public void BerriesAreCountedUntilTheWrongKindComesUpAgain()
    {
        var board = Find<EatenBerryCounter>();
        var resets = new List<float>();
        board.OnBerryCountReset += resets.Add;
        Eat("Raspberry");
        Eat("Raspberry");
        Assert.Equal(2f, board.BerryCount);

        Eat("Grumpberry");
        Assert.True(Mouth.GetBelow<ItemConsumptionEffect>().IsEffectInProgress);
        Assert.Equal(0f, board.BerryCount);
        // The board showed two, yet the event reports three: the Grumpberry is itself counted
        // before the reset.
        Assert.Equal(3f, resets[0]);
    }

    [Fact]
    public void BerriesGrowAgainElsewhere()
    {
        var bush = Find<BerryBush>();
        // The array fixes which twigs are watched, while each count reads afresh whether they bear
        // something.
        var twigs = bush.AllBelow<AttachPoint>().Where(static p => p.Name[0] == 'B').ToArray();
        Assert.Equal(4, twigs.Count(static p => p.HasChildren));

        var picked = twigs.First(static p => p.HasChildren);
        picked.FirstAttachedItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(seconds: 3);
        Assert.Equal(4, twigs.Count(static p => p.HasChildren));
        // Four berries hang again although this twig is still bare, so the new one has grown on
        // another.
        Assert.False(picked.HasChildren);
    }

    [Fact]
    public void BeesComeForWhoEatsSomethingSweet()
    {
        var bees = Find<BeeHiveController>().GetBelow<Animator>();
        Eat("Raspberry");
        Assert.True(bees.GetBool("BeeInterested"));

        // The interest is not lasting: it must have ended 3.2 seconds after the check above.
        world.Run(seconds: 3.2f);
        Assert.False(bees.GetBool("BeeInterested"));
    }

    [Fact]
    public void TheThirdWhistleCallsAllBirds()
    {
        var whistle = Find<BirdWhistleResponder>().Get<BlowableItem>();
        var birds = world.Scenes.FindAll<Bird>();
        for (int i = 0; i < 3; i++)
        {
            // Runs at the start of each round, so it also shows that the first and second whistle
            // have not begun the finale six seconds on.
            Assert.DoesNotContain(birds, static b => b.FinaleMode);
            whistle._NotifyBlowBegin(Mouth.Transform);
            whistle._NotifyBlowEnd(Mouth.Transform);
            world.Run(seconds: 2);
            Assert.Equal(i == 2, IsDone("BirdsCalled")); // before the ranger speaks: the guest may leave meanwhile
            world.Run(seconds: 4);
        }
        Assert.All(birds, static b => Assert.Equal(Bird.BirdState.FlyingInCircle, b.CurrentState));
        // Three birds share the circle with offsets three apart. They are sorted because the order
        // in which they are found does not matter.
        Assert.Equal([0f, 3f, 6f], birds.Select(static b => b.FlightOffset).Order());
    }

    [Fact]
    public void ABirdStillFliesAfterAJourney()
    {
        var bird = Find<BirdController>();
        // Goes to the river and back. The bird found beforehand is kept, so it is the same object
        // that must still be flying.
        foreach (string zone in (string[])["Forest/AtTheRiver", "Forest/InTheGlade"])
        {
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(zone), instant: false);
            world.Run(seconds: 1);
        }
        Assert.True(bird.Anim.IsPlayingClip(bird.FlyClip.Name));
    }

    [Fact]
    public void ABirdThatIsHitComplains()
    {
        var bird = Find<BirdController>();
        var voice = bird.GetBelow<AudioSourceHelper>();
        // Rules the clip out beforehand, so that hearing it later can be put down to the berry.
        Assert.NotEqual("chirp_cross", voice.Clip?.Name);

        var berry = Pick("Raspberry");
        berry.Transform.Position = bird.Transform.Position + (Vector3.Up * 0.2f);
        berry.Get<Body>().Velocity = Vector3.Down * 3f;
        world.RunUntil(() => voice.IsPlaying && voice.Clip.Name == "chirp_cross", seconds: 1f);
    }

    [Fact]
    public void BeesAlsoComeForSweetsFromElsewhere()
    {
        // The marshmallow is first held out of the glade, so the bees have to notice it on arrival
        // and not at the moment of the grab.
        world.GoTo("Forest/AtTheRiver");
        var hand = Rig.Hands[1].InteractionHandController;
        hand.GrabGrabbable(Assets.Load<PickupableItem>("Forest/Marshmallow").Copy(hand.Transform.Position, Quaternion.Identity));
        world.GoTo("Forest/InTheGlade");
        Assert.True(world.Scenes.FindAll<BeeHiveController>().Single().GetBelow<Animator>().GetBool("BeeInterested"));
    }
}
