/*
 * Checks the aids that switch off parts of the game for measuring, and that they put things back
 * afterwards. Small templates are written and copied where one component is enough; the rest uses
 * the switches in the "DevTools" scene. The log and gravity are global, so the tests look at them
 * while an aid is on, after it is off and after a journey to another scene.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.DevTools;

/// <summary>What takes something out of the game, to measure the rest.</summary>
public sealed class MeasuringToolsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ObjectsOfAClassGoByNameAlsoThoseThatComeLater()
    {
        // Class and name must both fit. The chair has the collider but not the name, and the lamp
        // has neither, so only the two benches go.
        world.WriteContent("Things.templates", """
            Things: { inside: { PinkBench: { BoxCollider: {} } PinkLamp: {} Chair: { BoxCollider: {} } LongBench: { BoxCollider: {} } } }
            Off: { DisableAllObjectsOfType: { secondsPerCheck: 1 objectClassName: BoxCollider objectNameFilters: [Bench Stool] } }
            """);
        var things = Assets.Load<SceneObject>("Things").Copy();
        Assets.Load<SceneObject>("Off").Copy();
        // Gives the active flags in the order of these names, which the expected lists follow.
        bool[] Seen(SceneObject all) => [.. new[] { "PinkBench", "PinkLamp", "Chair", "LongBench" }.Select(n => all.Transform.Find(n).SceneObject.ActiveSelf)];
        world.Step();
        Assert.Equal([false, true, true, false], Seen(things));

        var later = Assets.Load<SceneObject>("Things").Copy();
        // The check is repeated once a second, so 1.1 seconds are enough for it to find the new
        // copy.
        world.Run(1.1f);
        Assert.Equal([false, true, true, false], Seen(later));
    }

    [Fact]
    public void TheLogIsSilentOnlyWhileItIsSwitchedOff()
    {
        world.WriteContent("Silence.templates", "Silence: { DisableLogs: {} }");
        var heard = new List<string>();
        void Hear(LogLevel level, string message, string stack, object about) => heard.Add(message);
        Log.OnMessage += Hear;
        var silence = Assets.Load<SceneObject>("Silence").Copy();
        // Lost, as the component is already at work when Copy returns.
        Log.Info("one");
        EngineObject.DestroyNow(silence);
        Log.Info("two");
        // Log is shared by all tests, so the handler has to be taken off again.
        Log.OnMessage -= Hear;
        Assert.Equal(["two"], heard);
    }

    /// <summary>The mouse that takes the switch's knob back clicks for the aid, too.</summary>
    [Fact]
    public void FramesAreSlowedAgainWheneverTheirSwitchSaysYes()
    {
        world.WriteContent("Slow.templates", "Slow: { PlayerLoopProfiler: { timeDisplay: . } Text: {} }");
        var slow = Assets.Load<SceneObject>("Slow").Copy();
        world.Step(2);
        Assert.EndsWith("1.00", slow.Get<Engine.Text>().Value, StringComparison.Ordinal);
        world.HoldButton(true);
        // Switched off with the button down and back on with it up: the aid must start again from
        // 1.00, whatever the press did.
        slow.SetActive(false);
        world.HoldButton(false);
        slow.SetActive(true);
        world.Step(2);
        Assert.EndsWith("1.00", slow.Get<Engine.Text>().Value, StringComparison.Ordinal);
    }

    [Fact]
    public void WhatDisturbsTheRestIsOnlyThereWhileItsSwitchSaysYes()
    {
        Resort.Open("DevTools/AtTheFiles");
        world.Run(1f);
        var aids = Find<FileDesk>().Transform.Parent.Find("Aids");
        var knobs = aids.AllBelow<GrabbableSlider>();
        var voice = Find<SoundSource>("VoiceSource");
        var card = Find<Panel>("Sounds").SceneObject;
        (bool, float, string, bool) State() => (Log.IsOn, MathF.Round(Physics.Gravity.y), voice.Output.Name, card.ActiveSelf);
        var usual = State();

        // The upper end of a switch means yes, which here sets all aids to work at once.
        foreach (var knob in knobs) knob.LockUpper();
        world.Run(0.5f);
        Assert.Equal((false, 0f, "Voices", false), State());

        foreach (var knob in knobs) knob.LockLower();
        world.Run(0.5f);
        // Shows that the state taken at the start was the normal one, since the next line only
        // compares with it.
        Assert.Equal((true, -10f, "Ambience", true), usual);
        Assert.Equal(usual, State());

        // The aids are left on during the journey, so leaving the scene has to give back the log
        // and gravity.
        foreach (var knob in knobs) knob.LockUpper();
        world.Run(0.5f);
        world.TravelTo("Beach");
        Assert.Equal((true, -10f), (Log.IsOn, MathF.Round(Physics.Gravity.y)));
    }

    [Fact]
    public void BothHandsTurnThePagesOfTheReadout()
    {
        Resort.Open("DevTools/AtTheTrials");
        world.Run(1f);
        // One hand, both, both still held, none, then both again without the trigger: the two
        // buttons come together twice, and holding them on isn't a new press.
        foreach (var (left, right, trigger) in ((bool, bool, bool)[])[(true, false, true), (true, true, true), (true, true, true), (false, false, false), (true, true, false)])
        {
            // Captures the values of this round, so one step sees one state of the controls.
            Input.Headset.Mover = headset =>
            {
                headset.LeftHand.Controls.Report(HandControl.Primary, left);
                headset.RightHand.Controls.Report(HandControl.Primary, right);
                headset.RightHand.Controls.Report(HandControl.Trigger, trigger);
            };
            world.Step();
        }
        Assert.Equal(DebugInfoText.DebugMode.FPS, Find<DebugInfoText>().CurrDebugMode);
    }
}
