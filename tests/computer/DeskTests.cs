using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.Teleportation;
using QuillfenVR.UI;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Computer;

/// <summary>The computer in the guest room, used by somebody with a mouse.</summary>
public sealed class DeskTests : IDisposable
{
    private readonly TestWorld world = new();

    public DeskTests()
    {
        Resort.Open("GuestRoom");
        var zone = World.Current.Scenes.FindAll<TeleportZone>().First(static z => z.Name == "AtMyDesk");
        TeleportManager.Instance.Teleport(zone, instant: true);
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    private static T Find<T>(string name) where T : Component => World.Current.Scenes.FindAll<T>(includeInactive: true).First(t => t.Name == name);
    private static ComputerOS System => Find<ComputerOS>("System");
    private static Vector3 Above(Component thing) => thing.Transform.Position + (Vector3.Up * 0.02f);

    private void Click(Vector3 place)
    {
        world.PointAt(place, 80);
        world.HoldButton(true);
        world.Step(10);
        world.HoldButton(false);
        world.Step(30);
    }

    private void StartUp()
    {
        Click(Above(Find<PushableButton>("PowerButton")));
        world.Run(4f);
    }

    [Fact]
    public void StartsTypesAndClicks()
    {
        GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/PillowThrown"));
        StartUp();
        Assert.True(System.IsActive);
        Assert.Single(System.GetRunningPrograms());

        var typed = new List<int>();
        System.KeyboardDevice.OnKeyDown += typed.Add;
        foreach (string key in new[] { "1", "7", "0", "Enter" }) Click(Find<Transform>("Keys").Find($"{key}/Cap").Position);
        Assert.Equal(['1', '7', '0', ComputerKeys.Return], typed);

        // Takes the mouse, moves it over the button on the screen, and clicks.
        int clicks = 0;
        var button = Find<UIButton>("Quiz");
        button.OnClicked += _ => clicks++;
        var mouse = Find<BasicComputerMouseController>("Mouse");
        Click(Above(mouse));
        Assert.True(mouse.Get<PositionalGrabbableController>().IsCurrInHand);
        Assert.Equal(0, clicks);
        var pad = mouse.Transform.Parent;
        world.PointAt(pad.ToWorldPoint(new Vector3(0f, 0.02f, 0f)), 60);
        for (int i = 0; i < 60; i++)
        {
            var size = System.GraphicsDevice.PrimaryViewContext.CalculateUnitSize();
            var wanted = Vector2.Scale((Vector2)button.Transform.LocalPosition, new Vector2(1f / size.x, 1f / size.y));
            var off = wanted - mouse.PollNormalizedPosition();
            Input.Mouse.ReportMove(default, off * 60f);
            world.Step();
        }
        world.HoldButton(true);
        world.HoldButton(false);
        world.Step();
        Assert.Equal(1, clicks);
    }
}
