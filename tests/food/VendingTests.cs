/*
 * Opens the Square and plays a guest with a mouse who pays at the vending machine, presses its
 * buttons and takes out what falls into the tray. PutIntoSlot and Press do the guest's part, and
 * the tests then run the world, because the machine needs time to take money and to vend. What
 * happened is read from the machine's label and from positions in its own space, where negative z
 * is towards the guest.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse before the Square's vending machine.</summary>
public sealed class VendingTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly VendingMachineController machine;

    public VendingTests()
    {
        Resort.Open("Square");
        world.GoTo("Square/AtTheSnacks");
        machine = Find<VendingMachineController>();
    }

    public void Dispose() => world.Dispose();

    private string Label => machine.Transform.Find("Status").Get<Engine.Text>().Value;
    private Vector3 Slot => machine.Transform.Find("Slot").Position;

    /// <summary>
    /// Looked up anew at each use, so it needs a box in the scene with the figure still attached
    /// inside.
    /// </summary>
    private static AttachItem Figure => Find<MysteryBoxController>().Transform.Find("Inside").Get<AttachPoint>().FirstAttachedItem;

    private void Press(string product, string part = "Button") => world.Press(machine.Transform.Find($"{product}/{part}").Position);

    private PickupableItem Nearest(string name) => FindNearest(name, machine.Transform.Position);

    /// <summary>
    /// Letting go at the slot is enough: the machine takes the money from there, and callers give
    /// it time before they go on.
    /// </summary>
    private void PutIntoSlot(Component money)
    {
        world.Take(money);
        world.PointAt(Slot, 110);
        world.HoldButton(false);
    }

    /// <summary>It is as high as the machine's mouth.</summary>
    [Fact]
    public void ALittleHostCostsThreeCoins()
    {
        for (int i = 0; i < 3; i++)
        {
            PutIntoSlot(machine.Transform.Find("Coins").Get<AttachItem>().AttachPoints[0].LastAttachedItem);
            world.Run(1f);
        }
        Press("Mystery");
        world.Run(2f);
        // The figure is hidden as long as the box is shut.
        Assert.False(Figure.SceneObject.ActiveSelf);

        // Whoever reaches for the box has its lid in the hand, and sees who it is.
        world.Take(Nearest("MysteryBox"));
        world.PointAt(machine.Transform.ToWorldPoint(new(0f, 1f, -0.6f)), 80);
        world.HoldButton(false);
        Assert.True(Figure.SceneObject.ActiveSelf);

        // Kept in a variable, because the box no longer holds the figure once it has been taken
        // out.
        var host = Figure;
        world.Take(host);
        world.PointAt(machine.Transform.ToWorldPoint(new(0f, 1f, -0.6f)), 80);
        Assert.InRange(machine.Transform.ToLocalPoint(host.Transform.Position).z, -2f, -0.26f);
    }

    /// <summary>Its tray has a roof.</summary>
    [Theory] // where on the machine's front the pointer goes: to the side, and up
    [InlineData(0.03f, 1.05f)]
    [InlineData(-0.13f, 1.26f)]
    public void WhoLiftsACanHasItOut(float x, float y)
    {
        PutIntoSlot(machine.Transform.Find("Coins").Get<AttachItem>().AttachPoints[0].LastAttachedItem);
        world.Run(1f);
        Press("Cherry");
        world.Run(2f);
        var can = Nearest("CherryCan");
        world.Take(can);
        world.PointAt(machine.Transform.ToWorldPoint(new(x, y, -0.25f)), 40);
        world.Run(2f);
        // The can must not be knocked from the hand by the tray's roof, and has to end well above
        // the 0.56 or so at which cans stand.
        Assert.True(can.IsCurrInHand);
        Assert.InRange(machine.Transform.ToLocalPoint(can.Transform.Position).y, 0.8f, 2f);
    }

    [Fact]
    public void TheSecondCanStandsBesideTheFirst()
    {
        for (int i = 0; i < 2; i++)
        {
            PutIntoSlot(machine.Transform.Find("Coins").Get<AttachItem>().AttachPoints[0].LastAttachedItem);
            world.Run(1f);
        }
        foreach (string can in new[] { "Lime", "Cherry" })
        {
            Press(can);
            world.Run(2f);
        }
        var (first, second) = (machine.Transform.ToLocalPoint(Nearest("LimeCan").Transform.Position), machine.Transform.ToLocalPoint(Nearest("CherryCan").Transform.Position));
        Assert.InRange(first.y, 0.54f, 0.58f);
        Assert.InRange(second.y, 0.54f, 0.58f);
        // The lower bound keeps the cans from standing inside each other, the upper one keeps them
        // neighbours.
        Assert.InRange(Vector3.Distance(first, second), 0.085f, 0.2f);
    }

    /// <summary>Between two of its reports the pointer stays where it is.</summary>
    [Fact]
    public void ASlowMouseLeavesAButtonOnAFastDisplay()
    {
        var button = machine.Transform.Find("Cookie/Button").Position;
        world.PointAt(button, 110);
        world.DisplayRate = 240f;
        for (int i = 0; i < 40; i++)
        {
            // Forty reports of 4 to the left make 160, so the way back to the button must be about
            // that long. At 240 frames a second, every second frame has no report, and the pointer
            // must not drift or spring back in it.
            Input.Mouse.ReportMove(default, new(-4f, 0f));
            world.Step(2); // 120 reports a second
        }
        Assert.InRange(Input.Mouse.PushTo(button).Length, 120f, 200f);
    }

    [Fact]
    public void ACoinBuysACookie()
    {
        // Without money the press only brings up a message, and nothing is sold.
        Press("Cookie");
        Assert.Equal("Not Enough Coins", Label);
        world.Run(1f);
        PutIntoSlot(machine.Transform.Find("Coins").Get<AttachItem>().AttachPoints[0].LastAttachedItem);
        world.Run(1f);
        Assert.Equal("$1.00", Label);
        // Pressing the cookie on show does the same as pressing its button.
        Press("Cookie", "Shown"); // behind the glass
        Assert.Equal("Vending...", Label);
        world.Run(1.5f);
        Assert.Equal("Insert Coins", Label);

        var cookie = Nearest("Cookie");
        world.Take(cookie);
        Assert.InRange(machine.Transform.Find("Flap").LocalScale.y, 0.1f, 0.2f); // it made way
        world.PointAt(machine.Transform.ToWorldPoint(new(0f, 1f, -0.6f)), 80);
        Assert.InRange(machine.Transform.ToLocalPoint(cookie.Transform.Position).z, -2f, -0.26f);
    }

    [Fact]
    public void ChocolateComesBack()
    {
        var coin = Nearest("ChocolateCoin");
        PutIntoSlot(coin);
        // The coin is out of the guest's reach while the machine looks at it. The refusal shows
        // within 0.8 seconds, and after 3.4 the coin is back at the slot and can be taken.
        world.Run(0.2f);
        Assert.False(coin.Enabled);
        world.Run(0.6f);
        Assert.Equal("Local Money Only", Label);
        world.Run(2.6f);
        Assert.Equal("Insert Coins", Label);
        Assert.True(coin.Enabled);
        Assert.InRange(Vector3.Distance(coin.Transform.Position, Slot), 0f, 0.06f);
    }
}
