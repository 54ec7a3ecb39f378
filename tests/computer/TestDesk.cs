/*
 * Gives tests a running computer and simulated input devices. The constructor copies the system,
 * connects a keyboard and a mouse and waits for the start to finish; after that, tests run
 * programs and send input. The input methods step the shared world themselves, so an input has
 * been processed when they return.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

namespace Tidewick.Tests.Computer;

/// <summary>The game's computer with one view, a keyboard and a mouse, started up and without a room around it.</summary>
public sealed class TestDesk
{
    private readonly TestWorld world;
    private readonly Keys keyboard;
    private readonly Turtle mouse;

    public TestDesk(TestWorld world)
    {
        this.world = world;
        // A test's world may already have this manager, and then it is used as it is.
        if (!UniqueObjectManager.Instance) world.Make<UniqueObjectManager>("Unique");
        OS = Assets.Load<ComputerOS>("Computer/System").Copy();
        OS.SceneObject.SetActive(true);
        (keyboard, mouse) = (world.Make<Keys>("Keys"), world.Make<Turtle>("Mouse"));
        world.Step();
        // The hardware is connected after a first step, once the system and both devices exist in
        // the world.
        OS.ConnectHardware(keyboard, 0);
        OS.ConnectHardware(mouse, 0);
        world.Run(3.2f);
    }

    public ComputerOS OS { get; }
    public UIContext Screen => OS.GraphicsDevice.PrimaryViewContext;

    /// <summary>Starts a program, and gives it once it has been drawn.</summary>
    public T Run<T>(string fileName, params string[] arguments) where T : ComputerProgram
    {
        OS.RunProgram(fileName, arguments);
        world.Step(2);
        // IsType demands exactly T, so naming a base class fails even when the right program runs.
        return Assert.IsType<T>(OS.GetProgram(fileName));
    }

    public void Type(params ReadOnlySpan<int> keys)
    {
        foreach (int key in keys)
        {
            keyboard.Report(key, true);
            world.Step();
            keyboard.Report(key, false);
            world.Step();
        }
    }

    public void Type(string digits)
    {
        // A character converts to its code and so picks the overload above: '1' is sent as key 49.
        foreach (char digit in digits) Type(digit);
    }

    /// <summary>Moves the pointer onto something.</summary>
    public void PointAt(Component thing)
    {
        // The position is turned into a fraction of the screen: 0.5 across a screen 2 units wide
        // becomes 0.25. It is the origin of the thing that counts, not the middle of what it
        // draws.
        var place = Screen.Transform.ToLocalPoint(thing.Transform.Position);
        var size = Screen.CalculateUnitSize();
        mouse.MoveTo(new Vector2(place.x / size.x, place.y / size.y));
        world.Step();
    }

    public void Hold(bool isDown)
    {
        mouse.Press(isDown);
        world.Step();
    }

    public void Click(Component thing)
    {
        PointAt(thing);
        Hold(true);
        Hold(false);
    }

    private sealed class Keys : ComputerKeyboard
    {
        public override event KeyStateHandler OnKeyStateChanged;
        public void Report(int key, bool isDown) => OnKeyStateChanged?.Invoke(this, key, isDown);
    }

    private sealed class Turtle : ComputerMouse
    {
        private Vector2 position = new(0.5f, 0.5f);

        public override event ButtonStateHandler OnButtonStateChanged;
        public override event PositionHandler OnPositionChanged;
        public override Vector2 PollNormalizedPosition() => position;
        public void Press(bool isDown) => OnButtonStateChanged?.Invoke(this, 0, isDown);

        public void MoveTo(Vector2 place)
        {
            // The position is stored before the event is raised, so a handler that polls the mouse
            // already gets the new place.
            position = place;
            OnPositionChanged?.Invoke(this, place);
        }
    }
}
