/*
 * Puts tools into hands by calling SetTool on a ToolUser and plays scripted grips to see which
 * presses reach the tool. Horn writes down its starts and stops, while the constructor gathers the
 * TOOL_ events in the order they occur. The tests follow a tool through being worn, passed to the
 * other hand, replaced and destroyed.
 */
using QuillfenVR;

namespace Tidewick.Tests.HandTracking;

public sealed class HandToolTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];
    private readonly MasterHMDAndInputController rig;

    public HandToolTests()
    {
        Resort.Open("Square");
        rig = Rig;
        WorldEventsManager.Instance.OnEventOccurred += happened =>
        {
            if (happened.StartsWith("TOOL_")) events.Add(happened);
        };
    }

    public void Dispose() => world.Dispose();

    private sealed class Horn : HandTool
    {
        /// <summary>
        /// Grows by one bracket for a start or a stop, so "()" is one complete use and "(" one that
        /// never ended.
        /// </summary>
        public string Heard = "";

        protected override void StartUsing() => Heard += "(";
        protected override void StopUsing() => Heard += ")";
    }

    private Horn MakeTool(string kind) => Assets.Load<SceneObject>(kind).Copy(rig.Origin.ToWorldPoint(new(0f, 1f, 0f)), Quaternion.Identity).Add<Horn>();

    private ToolUser User(int hand)
    {
        var user = rig.Hands[hand].InteractionHandController.HandWorldItem.Add<ToolUser>();
        user.SetHandController(rig.Hands[hand]);
        return user;
    }

    [Fact]
    public void AHandWearsOneToolAndTheButtonWorksIt()
    {
        var (left, right) = (User(0), User(1));
        var (cup, spoon) = (MakeTool("Items/Mug"), MakeTool("Items/Spoon"));
        // The tool arrives after two frames, during the press that lasts until frame 20. Only the
        // press from 30 to 40 may work it, hence a single "()".
        Play("0: { right: { at: [.2 1.2 .4] grip: down } } 20: { right: { grip: up } } 30: { right: { grip: down } } 40: { right: { grip: up } }");
        world.Step(2);
        right.SetTool(cup); // while the button is down
        world.Step(48);
        Assert.Equal("()", cup.Heard);
        Assert.InRange(Vector3.Distance(cup.Transform.Position, rig.Hands[1].Transform.Position), 0f, 0.001f);
        Assert.False(rig.Hands[1].InteractionHandController.IsInteractionActive);

        left.SetTool(cup); // the other hand takes it
        Assert.Null(right.CurrentTool);
        Assert.True(rig.Hands[1].InteractionHandController.IsInteractionActive);

        left.SetTool(spoon); // which puts the first one away
        world.Step();
        // The variable still refers to the tool, so this rests on the engine's own comparison,
        // which counts a destroyed object as null.
        Assert.True(cup == null);
        Assert.True(ToolUser.StowToolInHand(rig.Hands[0].InteractionHandController.HandWorldItem));
        Assert.Equal("EQUIPPED:Mug UNEQUIPPED:Mug EQUIPPED:Mug UNEQUIPPED:Mug EQUIPPED:Spoon UNEQUIPPED:Spoon".Split(' ').Select(static e => "TOOL_" + e), events);
    }

    [Fact]
    public void AToolTakenWhileItWorksRests()
    {
        var (left, right, cup) = (User(0), User(1), MakeTool("Items/Mug"));
        // The right press starts the tool at frame 10 and stays down. The left hand takes the tool
        // at 22, inside its own press, and lets go at 40.
        Play("0: { left: { at: [-.2 1.2 .4] } right: { at: [.2 1.2 .4] } } 10: { right: { grip: down } } 20: { left: { grip: down } } 40: { left: { grip: up } }");
        right.SetTool(cup);
        world.Step(22);
        Assert.Equal("(", cup.Heard);
        left.SetTool(cup);
        world.Step(30);
        Assert.Equal("(", cup.Heard); // the press that took it doesn't end what the other hand began
    }

    [Fact]
    public void AHandComesBackWhenItsToolIsGone()
    {
        var (right, cup) = (User(1), MakeTool("Items/Mug"));
        right.SetTool(cup);
        world.Step(5);
        // Nobody calls SetTool here: within one frame the user must notice the loss and give the
        // hand its interaction back.
        EngineObject.Destroy(cup.SceneObject);
        world.Step();
        Assert.Null(right.CurrentTool);
        Assert.True(rig.Hands[1].InteractionHandController.IsInteractionActive);
    }
}
