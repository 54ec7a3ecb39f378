/*
 * Tries out panels and the controls on them by aiming rays at a panel and reporting keys. xUnit
 * builds the class anew for every test case, so each one has a fresh world with one panel and
 * disposes of that world at the end. Add puts controls on the panel and Aim reaches them, both in
 * panel units counted from its middle. A click is two aims with the same pointer, pressed and then
 * not, because a pointer remembers what it pressed.
 */
namespace Tidewick.Tests.Panels;

public sealed class PanelTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Panel panel;

    public PanelTests() => panel = world.Make<Panel>();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The size of 100 by 40 matters to the tests: a control shifted to (-100, 0) covers x from
    /// -150 to -50 and y from -20 to 20, and the points aimed at are chosen by that.
    /// </summary>
    private T Add<T>(Vector2 shift = default) where T : Element, new()
    {
        var element = new SceneObject(typeof(T).Name, panel.Transform).Add<T>();
        (element.Size, element.Shift) = (new(100, 40), shift);
        return element;
    }

    /// <summary>
    /// A panel unit is a thousandth of a world unit, so (100, 0) gives a ray from (0.1, 0, -0.2)
    /// straight ahead. The point goes in as world coordinates, which fits only while the panel is
    /// neither moved nor turned.
    /// </summary>
    private void Aim(PanelPointer pointer, Vector2 at, bool isPressed) =>
        panel.Aim(pointer, new Ray(new Vector3(at.x, at.y, -200) / 1000f, Vector3.Forward), isPressed);

    [Theory] // a slider from 0 to 10 at 5: what it is set to, what it then is, and the events
    [InlineData(7f, 7f, 1)]
    [InlineData(5f, 5f, 0)]
    [InlineData(99f, 10f, 1)]
    [InlineData(5.2f, 5f, 0)] // whole numbers only
    [InlineData(float.NaN, 5f, 0)]
    public void TellsOnlyOfRealChanges(float set, float value, int events)
    {
        var slider = Add<Slider>();
        slider.IsWhole = true;
        slider.SetRange(0, 10);
        slider.Value = 5;
        int heard = 0;
        // Listening starts after the 5 is set, so that change is not counted.
        slider.OnChanged += _ => heard++;
        slider.Value = set;
        // The second time must be silent. With 99 the slider holds 10, so comparing the raw 99
        // with it would tell of a change again.
        slider.Value = set;
        Assert.Equal((value, events), (slider.Value, heard));
    }

    [Fact]
    public void PointersWorkSideBySide()
    {
        var (button, slider) = (Add<Button>(new(-100, 0)), Add<Slider>(new(100, 0)));
        int clicks = 0;
        button.OnClicked += _ => clicks++;
        var (left, right) = (new PanelPointer(), new PanelPointer());

        Aim(left, new(-100, 0), true);
        Aim(right, new(100, 0), true);
        Aim(right, new(400, 0), true); // holds on to the slider beyond its end
        // The slider covers x from 50 to 150, so 400 is held to its upper end. The button is still
        // pressed, and a click comes only with letting go.
        Assert.Equal((1f, 0), (slider.Value, clicks));
        Assert.Same(button, left.Over);

        Aim(right, new(-100, 0), false); // let go over the button, which it never pressed
        Assert.Equal(0, clicks);
        Aim(left, new(-100, 0), false);
        Assert.Equal(1, clicks);

        Aim(left, new(-100, 0), true);
        // Leaving drops the press without a click. The button is then switched off, so a whole
        // click by the other pointer adds nothing either, and the count stays at 1.
        panel.Leave(left); // the hand is gone
        button.IsUsable = false;
        Aim(right, new(-100, 0), true);
        Aim(right, new(-100, 0), false);
        Assert.Equal(1, clicks);
    }

    [Theory]
    [InlineData(0f, -80f)]
    [InlineData(-120f, -95f)] // at the panel's lower edge, where it has no room below
    public void OpenListTakesTheNextClick(float place, float second)
    {
        // The button lies where the second click falls. At -80 it covers y from -100 to -60, well
        // clear of the closed list. At -95 it covers -115 to -75, so the first click at -120
        // misses it by 5, and the second choice has to appear above the list's own box, which ends
        // at -100.
        var (below, list) = (Add<Button>(new(0, second)), Add<DropDown>(new(0, place)));
        list.Choices = ["One", "Two", "Three"];
        below.OnClicked += _ => Assert.Fail("The click was meant for the list");
        var pointer = new PanelPointer();
        Click(new(0, place));
        Click(new(0, second));
        Assert.Equal("Two", list.Choice);

        void Click(Vector2 at)
        {
            Aim(pointer, at, true);
            Aim(pointer, at, false);
        }
    }

    [Fact]
    public void WritesWhatIsTyped()
    {
        var field = Add<TextField>();
        field.MostCharacters = 6;
        var heard = new List<string>();
        field.OnChanged += heard.Add;
        field.OnEntered += text => heard.Add($"!{text}");
        Input.Keys.Type("before it has the focus");
        // This step uses up what was typed without a focus, or it would turn up in the field
        // later.
        world.Step();

        var pointer = new PanelPointer();
        var walk = new InputAction("Keys/A");
        walk.Enable();
        Aim(pointer, Vector2.Zero, true);
        // The backspace takes the b away, which tells "a" a second time. With "ac砂too" the six
        // characters are reached, so the rest changes nothing and is not told.
        Input.Keys.Type("ab\bc砂too long");
        Input.Keys.Report(Key.A, true);
        world.Step();
        Assert.False(walk.IsDown); // the player writes and doesn't walk
        // Enter tells the whole text once and gives up the focus, so what is typed afterwards is
        // heard by nobody.
        Input.Keys.Type("\n");
        world.Step();
        Input.Keys.Type("after");
        world.Step();
        Assert.Equal(["a", "ab", "a", "ac", "ac砂", "ac砂t", "ac砂to", "ac砂too", "!ac砂too"], heard);
        Assert.False(Input.Keys.IsTyping);
    }

    [Fact]
    public void OnlyItsOwnPanelTellsAFieldOfAClickBesideIt()
    {
        var field = Add<TextField>();
        field.Focus();
        // The focus is one static value for all panels, so a press on a panel without the field
        // must leave it alone.
        world.Make<Panel>().Aim(new PanelPointer(), new Ray(Vector3.Back, Vector3.Forward), isPressed: true);
        Assert.Same(field, TextField.Focused);
        Aim(new PanelPointer(), new(-100, 0), isPressed: true);
        Assert.Null(TextField.Focused);
    }

    [Theory] // how far the pointer drags, and how far down the view is then
    [InlineData(50f, 0.5f)]
    [InlineData(900f, 1f)]
    [InlineData(-20f, 0f)]
    public void ScrollsByDragging(float way, float position)
    {
        var box = Add<ScrollBox>();
        (box.Size, box.Gap) = (new(100, 100), 0);
        // Four rows of 50 in a box of 100 leave 100 units to scroll: dragging up by 50 is half of
        // them, 900 is held to 1 and -20 to 0.
        for (int i = 0; i < 4; i++) new SceneObject("Row", box.Transform).Add<Label>().Size = new(0, 50);
        var pointer = new PanelPointer();
        Aim(pointer, Vector2.Zero, true);
        Aim(pointer, new(0, way), true);
        Assert.Equal(position, box.Position, 3);
    }

    [Fact]
    public void LaysOutWhatIsShown()
    {
        var column = Add<Layout>();
        (column.Size, column.Padding, column.Gap) = (new(200, 300), 10, 5);
        var parts = Enumerable.Range(0, 3).Select(_ => new SceneObject("Part", column.Transform).Add<Button>()).ToArray();
        foreach (var part in parts) part.Size = new(50, 40);
        parts[2].Grow = 1;
        parts[0].Fills = true;
        parts[1].SceneObject.SetActive(false);

        Aim(new PanelPointer(), Vector2.Zero, false);
        // The padding leaves x from -90 to 90 and y from -140 to 140. The first part fills the
        // width of 180 and hangs from the top, from 140 down to 100.
        Assert.Equal(new Rect(-90, 100, 180, 40), parts[0].Place);
        // The hidden part costs neither room nor a gap, so the growing one gets 280 - 40 - 5 =
        // 235. It keeps its width of 50 and is centred, hence -25.
        Assert.Equal(new Rect(-25, -140, 50, 235), parts[2].Place);
    }

    [Fact]
    public void HintsNameWhatThePlayerUses()
    {
        var (hint, onlyKey) = (Add<KeyHint>(), Add<KeyHint>());
        (hint.Action, onlyKey.Action) = (new("Keys/E", "Keys/W", "Keys/A", "Pad/Start"), new("Keys/E"));
        var devices = World.Current.Devices;
        float withKeys = Width(hint);
        Aim(new PanelPointer(), Vector2.Zero, false);

        devices.Pad.Report(PadControl.LeftStickX, 1f);
        world.Step(2);
        Assert.True(Width(hint) < withKeys, "A player with a pad still sees the keys");
        // With no pad control to name, the hint falls back to the key instead of vanishing.
        Assert.True(Width(onlyKey) > 0f, "What only a key does is told nowhere");

        // Moving the mouse is enough to count as playing with keys again.
        devices.Mouse.ReportMove(default, new(5f, 0f));
        world.Step(2);
        Assert.Equal(withKeys, Width(hint));

        static float Width(KeyHint hint) => hint.MeasureContent(0f).x;
    }
}
