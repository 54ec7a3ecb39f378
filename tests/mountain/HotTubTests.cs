/*
 * Checks what the water does to things: the tub turns ducks into ice blocks once it is cold, and
 * the hole in the ice freezes what falls in and throws it out beside itself, though a hat comes
 * out unchanged. Ducks and Blocks count what is at a place at the moment of the call, so tests
 * compare counts before and after a wait. The waits are fitted to the pace of the water, and
 * changing one changes what the check after it proves.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>The tub beside the lodge, and the hole in the ice.</summary>
public sealed class HotTubTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private int Ducks(string place) => world.FindAt<WorldItem>(place).Count(static i => i.Data is { Name: "Duck" });
    private IceBlockWithItem[] Blocks(string place) => world.FindAt<IceBlockWithItem>(place);

    private void Open(string zone)
    {
        Resort.Open($"Mountain/{zone}");
        world.Run(1f);
    }

    [Fact]
    public void WhoThawsThePanelHasHotAndColdWater()
    {
        Resort.Open("Mountain/AtTheHotTub");
        // The scene isn't opened through Open, whose full second would be over before this early
        // look at the rim.
        world.Run(0.2f);
        var tub = Find<HotTubController>("Barrel");
        Assert.False(tub.Transform.Find("Ice1/Rim").SceneObject.ActiveSelf, "no ice on hot water");
        world.Run(0.8f);
        var (knob, jets) = (Find<GrabbableHinge>("Knob"), Find<GrabbableSlider>("Switch"));
        Assert.False(knob.Grabbable.Enabled);
        Find<MeltByHotLiquid>("PanelIce").FinishMeltIfNeeded();
        Assert.True(knob.Grabbable.Enabled && IsDone("TubThawed"));

        jets.LockUpper();
        world.Run(0.2f);
        Assert.True(tub.AreJetsOn && HotTubController.IsComfortable(tub.WorldItem));
        var (ducks, blocks) = (Ducks("HotTub"), Blocks("HotTub").Length);
        // At snap 0 three ducks freeze within 4.5 seconds: three blocks more, three ducks fewer.
        knob.SetSnapIndex(0, suppressEvents: false);
        world.Run(4.5f);
        Assert.Equal((blocks + 3, ducks - 3), (Blocks("HotTub").Length, Ducks("HotTub")));

        // From the games room nobody sees it.
        world.GoTo("Mountain/Mountain_GamesRoom");
        // While the guest is away the count is the one from before the freezing; on the return the
        // three new blocks are there again.
        Assert.Equal((false, blocks), (tub.AreJetsOn, Blocks("HotTub").Length));
        world.GoTo("Mountain/AtTheHotTub");
        Assert.Equal(blocks + 3, Blocks("HotTub").Length);
    }

    [Fact]
    public void TheHoleThrowsOutIce()
    {
        Open("AtTheIceHole");
        var hole = Find<IceHoleController>("Throws");
        foreach (string kind in (string[])["Items/Apple", "Items/Duck"])
            Assets.Load<WorldItem>(kind).Copy(hole.Transform.Position + (Vector3.Up * 0.1f), Quaternion.Identity);
        // Things leave the hole one after the other: one block after 3.4 seconds, both after 5.9.
        world.Run(3.4f);
        Assert.Single(Blocks("IceHole"));
        world.Run(2.5f);
        Assert.Equal(2, Blocks("IceHole").Length);
        Assert.All(Blocks("IceHole"), b => Assert.True(Vector3.Distance(b.Transform.Position, hole.Transform.Position) > 0.55f));

        // A hat is thrown out as it was.
        var hat = Assets.Load<WorldItem>("Items/StrawHat").Copy(hole.Transform.Position + (Vector3.Up * 0.1f), Quaternion.Identity);
        world.Run(5f);
        Assert.Equal(2, Blocks("IceHole").Length);
        Assert.True(hat.IsActive && Vector3.Distance(hat.Transform.Position, hole.Transform.Position) > 0.55f);

        // What is still in it when everybody leaves lies beside it.
        Assets.Load<WorldItem>("Items/Lemon").Copy(hole.Transform.Position, Quaternion.Identity);
        world.Run(1.2f);
        Assert.Equal(2, Blocks("IceHole").Length);
        // After 1.2 seconds the lemon hasn't come out yet. Disabling the hole must put it out as a
        // block at once, as no step runs before the count.
        hole.Enabled = false;
        Assert.Equal(3, Blocks("IceHole").Length);
    }

    [Theory] // metres from the stove, and degrees in the hand
    [InlineData(-0.08f, 0f, 0f)]
    [InlineData(-0.16f, 0f, 0f)] // on the bench before it
    [InlineData(-0.2f, 0.2f, 0f)] // on the heap of snow
    [InlineData(-0.24f, 0.16f, 60f)]
    public void AFrozenMugLetGoAtTheStoveStandsOnIt(float x, float z, float askew)
    {
        Open("AtTheIceHole");
        var stove = world.FindAt<Transform>("IceHole").First(static t => t.Name == "Stove");
        // The cocoa goes into the hole to become a frozen one; 5 seconds are enough for that.
        world.FindAt<WorldItem>("IceHole").First(static i => i.Name == "Cocoa").Transform.Position = Find<IceHoleController>("Throws").Transform.Position + (Vector3.Up * 0.1f);
        world.Run(5f);
        var block = Assert.Single(Blocks("IceHole"));
        block.Transform.Rotation = Quaternion.Euler(0f, askew, 0f) * block.Transform.Rotation;
        world.Take(block);
        // The last case lets go about 0.29 m to the side of the stove, yet the block has to end
        // within 0.2 m of it, so it can't just drop where it was released.
        world.PutOn(stove.Position + new Vector3(x, 0.1f, z));
        world.Run(1f);
        Assert.InRange(Vector3.Distance(block.Transform.Position, stove.Position), 0f, 0.2f);
    }
}
