/*
 * Follows sand castles from the table onto printed cards and from there back to the table or to
 * the displays in the well and at sea. The constructor opens the beach at the sand table, and
 * tests take cards either with the scripted mouse or directly by code. Castles rise, sink and load
 * over time, so the seconds run between two steps are part of each check. One test saves to a slot
 * and plays on in a second world, which is why cleaning up also resets the slot and deletes the
 * save.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

/// <summary>Castles that travel.</summary>
public sealed class CastleCardTests : IDisposable
{
    private const int Slot = 4;

    /// <summary>
    /// Not readonly, as some tests dispose it and go on in a new one; Dispose then ends whichever
    /// world is current.
    /// </summary>
    private TestWorld world = new();

    public CastleCardTests() => Open();

    public void Dispose()
    {
        world.Dispose();
        // Static, so it outlives the test: left at 4, it would still be chosen when a later test
        // opens its world.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    private void Open()
    {
        Resort.Open("Beach/AtTheSandTable");
        world.Run(seconds: 1);
    }

    /// <summary>
    /// These look things up at each use, so they also hold after the world has been replaced.
    /// </summary>
    private SandBoxController Table => Find<SandBoxController>();
    private SandBoxStoreCardPrinterController Printer => Find<SandBoxStoreCardPrinterController>();
    private AttachPoint ReaderOf(string name) => Find<AttachItem>(name).AttachPoints.Single();

    /// <summary>
    /// Detaches the waiting card by code, without a hand. The card is used afterwards, hence
    /// willBeDestroyed is false. Two calls in a row give two different cards, since the printer
    /// moves the next one up without a step in between.
    /// </summary>
    private SandCastleStoreCard TakeCard()
    {
        var card = Printer.Transform.Find("Out/Slot/NextCard").Get<AttachPoint>().FirstAttachedItem;
        card.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        return card.Get<SandCastleStoreCard>();
    }

    private static SandCubeController[] CubesAt(CastleDisplay display) => display.Table.AllBelow<SandCubeController>();

    [Fact]
    public void ACardTakesTheCastleAlongAndBringsItBack()
    {
        int cubes = Table.NumAttachedCubes;
        // The aim arrives at step 50, the button goes down at 100 and the pull ends at 170.
        // Stepping to 200 leaves 30 steps to settle, with the button still down, so the card is in
        // the hand for the next line.
        Play("0: { mouse: { aim: CastleCard in: 50 } } 100: { mouse: { left: down } } 120: { mouse: { push: [60 60] in: 50 } }");
        world.Step(200);
        var card = world.Scenes.FindAll<SandCastleStoreCard>().Single(static c => c.PickupableItem.IsCurrInHand);
        Assert.Equal(cubes, card.GetCastle().SandCubes.Length);
        // The card that moved up has to be blank still: a castle stored this early would miss
        // later changes at the table.
        Assert.False(Printer.Transform.Find("Out/Slot/NextCard").Get<AttachPoint>().FirstAttachedItem.Get<SandCastleStoreCard>().HasCastleData);
        Play("0: { mouse: { left: up } }");
        world.Step(5);

        Table.GetBelow<SandBoxClearBarController>().FullClear();
        world.Run(seconds: 3);
        // Without an empty table first, the equal count after loading would prove nothing.
        Assert.Equal(0, Table.NumAttachedCubes);
        Assert.NotNull(card.Get<AttachItem>().ForceAttachTo(Printer.GetLoadAttachPoint(), playEffects: false, mute: true));
        Assert.Equal(cubes, Table.NumAttachedCubes);
        world.Run(seconds: 1);
        // The reader uses the card up: a destroyed object compares equal to null, though the
        // variable still refers to it.
        Assert.True(card == null);
        Assert.False(Printer.GetLoadAttachPoint().HasChildren);
    }

    [Fact]
    public void TheNextCardKnowsWhatHasBeenPaintedMeanwhile()
    {
        // Taken only to bring up the next card before the painting, so that the second one has to
        // learn of the red cube while it waits.
        TakeCard();
        world.Run(seconds: 1);
        Table.GetSandCubeCell(2, 3, 0).AttachedSandCube.Colorable.ChangeColor(Color.Red);
        Assert.Contains(TakeCard().GetCastle().SandCubes, static c => c.color == Color.Red);
    }

    [Fact]
    public void AThrownOutCardKeepsTheCastleItWasGiven()
    {
        var palace = Assets.Load<SandcastleData>("Beach/OttosPalaceCastle").CastleSerializable;
        SandCastleStoreCard given = null;
        Printer.OnCardDetached += card => given = card;
        Printer.ForceEjectCard(palace);
        world.Run(seconds: 1);
        // The very same object, not merely an equal castle.
        Assert.Same(palace, given.GetCastle());

        Printer.RetractStoreCard();
        var next = Printer.Transform.Find("Out/Slot/NextCard").Get<AttachPoint>().FirstAttachedItem;
        Assert.False(next.PickupableItem.Enabled);
        Printer.PrintStoreCard();
        Assert.True(next.PickupableItem.Enabled);
        Assert.Same(next, Printer.Transform.Find("Out/Slot/NextCard").Get<AttachPoint>().FirstAttachedItem);
    }

    [Fact]
    public void ACastleRisesWithItsCardAlsoTheNextDayAndSinksWithoutIt()
    {
        int cubes = Table.NumAttachedCubes;
        world.Run(seconds: 5);
        // The reader has to be empty before another card fits, and the five seconds after it let
        // the old castle go down.
        ReaderOf("CastleWell").DestroyChildren(playEffects: false); // somebody's lighthouse
        world.Run(seconds: 5);
        TakeCard().Get<AttachItem>().ForceAttachTo(ReaderOf("CastleWell"), playEffects: false, mute: true);
        var large = TakeCard();
        large.SaveCastleImage(new Texture(30, 20));
        large.Get<AttachItem>().ForceAttachTo(ReaderOf("BigCastleReader"), playEffects: false, mute: true);
        // The big reader locks its card at first; ten seconds later it can be taken again.
        Assert.False(large.PickupableItem.Enabled);
        world.Run(seconds: 10);
        foreach (var display in world.Scenes.FindAll<CastleDisplay>()) Assert.Equal(cubes, CubesAt(display).Length);
        Assert.True(large.PickupableItem.Enabled);
        // Castles on display are not for building: none of their cube faces may accept another
        // cube.
        Assert.DoesNotContain(world.Scenes.FindAll<AttachPoint>(), static p => p.Name.StartsWith("SandFace") && p.GetAbove<CastleDisplay>() is not null && p.IsFreeToBeParent);
        SavedGame.Save(Slot);
        world.Dispose();

        world = new();
        // Has to be set before Open, which is when the scene is loaded.
        ContinueSavedGame.Slot = Slot;
        Open();
        world.Run(seconds: 10);
        var well = Find<SandCastleDisplayLocation>();
        var sea = Find<RareZizeraDisplayLocation>();
        Assert.Equal((cubes, cubes, cubes), (Table.NumAttachedCubes, CubesAt(well).Length, CubesAt(sea).Length));
        Assert.InRange(CubesAt(sea).Max(static c => c.Transform.Position.y), 4f, 9f);
        Assert.All(CubesAt(sea), static c => Assert.Equal(20f, c.Transform.WorldScale.x, 0.01f));
        // Beyond x = 10 stands the castle at sea and nothing more. Cubes restored from the save on
        // top of those built from the card would make the count too high.
        Assert.Equal(cubes, world.Scenes.FindAll<SandCubeController>().Count(static c => c.Transform.Position.x > 10f));

        var card = ReaderOf("BigCastleReader").FirstAttachedItem;
        Assert.Equal(30, card.Get<SandCastleStoreCard>().Texture.Width);
        card.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        ReaderOf("CastleWell").FirstAttachedItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // The slot stays closed while the castle is sinking, and opens once its cubes are gone.
        Assert.False(ReaderOf("CastleWell").IsFreeToBeParent);
        world.Run(seconds: 10);
        Assert.Equal((0, 0, true), (CubesAt(well).Length, CubesAt(sea).Length, ReaderOf("CastleWell").IsFreeToBeParent));
    }

    [Fact]
    public void SomebodysLighthouseGoesOutToSea()
    {
        world.Dispose();
        world = new();
        Resort.Open("Beach/AtTheHut");
        world.Run(seconds: 5);
        Play("0: { mouse: { aim: LighthouseCard in: 50 } } 90: { mouse: { left: down } } 120: { mouse: { aim: SeaSlot in: 60 } } 300: { mouse: { left: up } }");
        world.Run(seconds: 12);
        Assert.Equal("LighthouseCard", ReaderOf("BigCastleReader").FirstAttachedItem.Name);
        var sea = Find<RareZizeraDisplayLocation>();
        Assert.Equal(5, CubesAt(sea).Length);
        Assert.InRange(sea.Table.Position.y, 0f, 1f);
        Assert.True(IsDone("CastleAtSea"));
    }

    [Fact]
    public void ACardLetGoAtItsReadersMouthGoesInAgainAndTheCastleStays()
    {
        world.Dispose();
        world = new();
        Resort.Open("Beach/AtTheHut");
        world.Run(seconds: 5);
        var castle = CubesAt(Find<SandCastleDisplayLocation>());
        // A short tug: 25 down within 9 steps, then let go at step 140, with the card still close
        // to the reader.
        Play("0: { mouse: { aim: LighthouseCard in: 50 } } 90: { mouse: { left: down } } 110: { mouse: { push: [0 -25] in: 9 } } 140: { mouse: { left: up } }");
        world.Run(seconds: 5);
        Assert.Equal("LighthouseCard", ReaderOf("CastleWell").FirstAttachedItem?.Name);
        // Compares cube by cube, so a castle that was torn down and built again would fail even
        // with equal numbers.
        Assert.Equal(castle, CubesAt(Find<SandCastleDisplayLocation>()));
    }

    [Fact]
    public void TheHatchShutsAboveTheCastleAndLeavesNothingElseBelow()
    {
        var well = Find<SandCastleDisplayLocation>();
        world.Run(seconds: 8);
        Assert.Equal(5, CubesAt(well).Length); // somebody's lighthouse
        var card = ReaderOf("CastleWell").FirstAttachedItem;
        card.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // The rim is 0.5 above the well, so the card starts 0.1 over it and drops in. After 1.8
        // seconds it is below the rim with the cubes; four seconds later they are gone and it lies
        // on the shut hatch, at most 0.1 above the rim.
        card.Transform.Position = well.Transform.Position + new Vector3(0.2f, 0.6f, 0.1f);
        world.Run(seconds: 1.8f);
        float rim = well.Transform.Position.y + 0.5f;
        Assert.All(CubesAt(well), cube => Assert.True(cube.Transform.Position.y < rim));
        Assert.True(card.Transform.Position.y < rim);
        world.Run(seconds: 4);
        Assert.Empty(CubesAt(well));
        Assert.InRange(card.Transform.Position.y, rim, rim + 0.1f);
    }
}
