/*
 * Tests the sound debugging tools of one place, which the constructor opens in a fresh world.
 * xUnit builds a new instance per test, so volumes, list entries and chosen keys don't carry over
 * from one test to another. The tests reach the tools three ways: by calling the list and the desk
 * directly, by working knobs with the right hand or the pointer, and by moving the tracked hand
 * through the air. What comes of it is read from the sound "Hum", the panels, or the engine's own
 * source.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.DevTools;

public sealed class SoundToolsTests : IDisposable
{
    private readonly TestWorld world = new();

    public SoundToolsTests() => Resort.Open("DevTools/AtTheSounds");

    public void Dispose() => world.Dispose();

    private AudioDebugListManager List => Find<AudioDebugListManager>();
    private AudioDebugSourceManipulator Panel => Find<AudioDebugSourceManipulator>();
    private static InteractionHandController Hand => Rig.Hands[1].InteractionHandController;
    private T Part<T>(Component panel, string name) where T : Component => panel.Transform.Find(name).Get<T>();
    private AudioSourceHelper Hum => Find<AudioSourceHelper>("Hum");

    /// <summary>
    /// Just the active rows count, so the length is the number of entries on the current page, and
    /// an index found here is a row of that page, which is what SetSelectedListElement gets.
    /// </summary>
    private string[] Names =>
        [.. List.SceneObject.AllBelow<AudioDebugListElement>().Where(static e => e.SceneObject.ActiveSelf).Select(static e => e.Label.Value)];

    [Fact]
    public void ThePagesOfTheListGoRound()
    {
        world.Step(10);
        // Whatever the place itself lists is the baseline; every later count is taken relative to
        // it.
        int before = List.CurrentListCount;
        var tones = Enumerable.Range(0, 25).Select(i => world.Make<AudioSourceHelper>($"Tone {i} of a long row")).ToArray();
        foreach (var tone in tones)
        {
            tone.Loop = true;
            tone.Play(Hum.Clip);
            // Adding a sound twice must not list it twice: the count below has to grow by 25, not
            // 50.
            AudioDebugListManager.AddToAudioSourceHelpersList(tone); // it is there already
        }
        Assert.Equal(before + 25, List.CurrentListCount);
        // Rounds up, so a part-filled page counts too: 30 entries make 3 pages, 31 make 4.
        int pages = (List.CurrentListCount + 9) / 10;
        string[] first = Names;
        // Going back from the first page must land on the last one. Its rows are ((n - 1) % 10) +
        // 1, which gives 10 for 30 entries and 1 for 31, where a plain n % 10 would give 0 for a
        // full page.
        List.GoToPrevPage();
        Assert.Equal(((List.CurrentListCount - 1) % 10) + 1, Names.Length);
        // Labels are cut after 18 characters, so the end of "row" and the space's follower never
        // show; the newest tone is the last row.
        Assert.Equal("Tone 24 of a long ", Names[^1]);
        List.GoToNextPage();
        Assert.Equal(10, Names.Length);
        // The step before wrapped round to the first page, so pages - 1 more steps end on the last
        // page, the one that vanishes when the tones are destroyed.
        for (int i = 1; i < pages; i++) List.GoToNextPage();

        foreach (var tone in tones) EngineObject.Destroy(tone.SceneObject);
        world.Step(10);
        Assert.Equal(before, List.CurrentListCount);
        Assert.NotEmpty(Names); // the page it was on is gone
    }

    [Fact]
    public void WhatIsChosenIsChanged()
    {
        world.Step(10);
        List.SetSelectedListElement(Array.IndexOf(Names, "Hum"));
        var volume = Part<UI_2DSlider>(Panel, "Volume");
        var knob = volume.GetBelow<GrabbableSlider>();
        var moves = new List<float>();
        // The event passes changes, not values: their sum is -0.5 while the volume ends at 0.5,
        // which fits a start at 1.
        volume.OnValueChanged += moves.Add;
        world.Take(knob);
        world.PointAt(knob.Transform.ToWorldPoint(new(-0.3f, 0f, 0f)), 60);
        Assert.Equal(0.5f, Hum.Volume, 0.001f);
        // Letting go and waiting must not let the knob drift from where it was left.
        world.HoldButton(false);
        world.Step(20);
        Assert.Equal(0.5f, knob.NormalizedAxisValue, 0.001f);
        Assert.Equal((0.5f, -0.5f), (MathF.Round(Hum.Volume, 3), MathF.Round(moves.Sum(), 3)));

        // No step of the world runs in here, so the volume has to follow within the calls
        // themselves. The second round grabs a knob that already stands at 0.
        for (int i = 0; i < 2; i++)
        {
            Hand.GrabGrabbable(knob.Grabbable);
            knob.SetNormalizedAxisValue(0f);
            Hand.TryRelease(applyReleaseForces: false, forced: true);
        }
        Assert.Equal(0f, Hum.Volume);
    }

    [Fact]
    public void AClickIsOnePress()
    {
        world.Step(10);
        List.SetSelectedListElement(Array.IndexOf(Names, "Hum"));
        var loop = Part<UI_2DButton>(Panel, "Loop");
        int presses = 0;
        loop.OnButtonGrabbed += _ => presses++;
        world.PointAt(loop.Transform.Position, 120);
        // The button stays down for 40 steps, yet must count as a single press.
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(40);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Step(40);
        Assert.Equal((1, false), (presses, Hum.Loop));
    }

    [Fact]
    public void TheDeskEditsACurveInMetres()
    {
        var desk = AudioDebugMixingConsole.Instance;
        var source = world.Make<AudioSourceHelper>();
        var engine = source.EngineAudioSource;
        (engine.MaxDistance, engine.Rolloff) = (10f, Rolloff.Custom);
        engine.SetCurve(DistanceCurve.Rolloff, new Curve(new CurveKey(0.2f, 0.9f), new CurveKey(0.8f, 0.3f)));
        desk.SetNewAudioSourceHelper(source);
        // Key times in the engine are shares of MaxDistance, on the desk metres: 0.2 of 10 m
        // becomes 2, 0.8 becomes 8. The desk also adds keys at both ends, 0 and 10, and committing
        // divides all four by 10 again.
        Assert.Equal([0f, 2f, 8f, 10f], Times(desk.GetSelectedSourceCurve()));
        desk.CommitCurrentKeysToSelectedSourceCurve();
        Assert.Equal([0f, 0.2f, 0.8f, 1f], Times(engine.GetCurve(DistanceCurve.Rolloff)));

        var distance = desk.Transform.Find("Board/Distance/Knob").Get<GrabbableHinge>();
        Assert.False(distance.Grabbable.Enabled); // the first key stays
        desk.SetSelectedParameterPoint(1);
        Hand.GrabGrabbable(distance.Grabbable);
        // Pushed to its far end, the knob would carry key 1 to 10 m; it stops 0.01 m short of its
        // neighbour at 8.
        distance.SetNormalizedAxisValue(1f);
        world.Step();
        Assert.Equal([0f, 7.99f, 8f, 10f], Times(desk.GetSelectedSourceCurve())); // no key overtakes another

        desk.SetSelectedSourceCurveType(DistanceCurve.Spread);
        engine.Spread = 180f;
        // The source is handed over again after Spread has changed, so that the desk reads the new
        // value; 180 of 360 degrees shows as 0.5.
        desk.SetNewAudioSourceHelper(source);
        Assert.Equal(0.5f, desk.GetSelectedSourceCurve()[0].value);
    }

    [Fact]
    public void ACircleInTheAirBringsTheToolsAndAnotherTakesThemAway()
    {
        Assets.Load<AudioDebugGestureFinder>("DevTools/SoundGesture").Copy();
        // The tuple is evaluated from left to right, so the circles are drawn in this order: the
        // first brings a panel, the second, with the grip held, another, and the third leaves one.
        Assert.Equal((1, 2, 1), (DrawCircle(), DrawCircle(isHeld: true), DrawCircle(isHeld: true)));
        Assert.Contains(world.Warnings, static w => w.StartsWith("There was more than one Audio Debug Mixing Console", StringComparison.Ordinal));
    }

    /// <returns>How many panels there are then.</returns>
    private int DrawCircle(bool isHeld = false)
    {
        int frame = 0;
        Input.Headset.Mover = headset =>
        {
            // Sixty moves of 1/55 turn make about 393 degrees, a little more than a full circle,
            // so the ends overlap. After that the hand rests until the 90 steps are over, and the
            // grip, if held, opens at frame 70, while they still run.
            float angle = Math.Min(++frame, 60) * (MathF.Tau / 55f);
            headset.Head.Report(new(0f, 1.6f, 0f), Quaternion.Identity);
            headset.RightHand.Report(new(0.2f + (0.2f * MathF.Cos(angle)), 1.3f + (0.2f * MathF.Sin(angle)), 0.4f), Quaternion.Identity);
            headset.RightHand.Controls.Report(HandControl.Grip, isHeld && frame is > 2 and < 70);
        };
        world.Step(90);
        return world.Scenes.FindAll<AudioDebugMixer>().Count(static m => m.IsActive);
    }

    /// <summary>
    /// Rounded to a thousandth, so that whole arrays can be compared without a tolerance.
    /// </summary>
    private static float[] Times(Curve curve) => [.. curve.Keys.ToArray().Select(static k => MathF.Round(k.time, 3))];
}
