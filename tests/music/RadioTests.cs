/*
 * Tests the guest room's radio: its tuner and volume knobs, its five stations with static between
 * them, and how it plays on inside a stowed backpack. The constructor goes to the room and keeps
 * the radio and its tuner for the tests. Most tests turn a knob, directly or with the mouse, step
 * a few frames and then read the horn, the hiss and the number on display. The tuner's value 1 is
 * off, and stations lie from 0 upwards. Clicks need running time after them, since a clicked knob
 * turns gradually to its new place.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Music;

/// <summary>The radio in the guest's room, and the backpack that takes it along.</summary>
public sealed class RadioTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly RadioControllerV2 radio;
    private readonly GrabbableHinge tuner;

    public RadioTests()
    {
        Resort.Open("Resort");
        world.GoTo("GuestRoom/InMyRoom");
        radio = Find<RadioControllerV2>();
        tuner = radio.Transform.Find("Tuner").Get<GrabbableHinge>();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looked up afresh at each use, so the helpers below read the state of the moment.
    /// </summary>
    private AudioSourceHelper Horn => radio.Transform.Find("Horn").Get<AudioSourceHelper>();
    private AudioSourceHelper Hiss => radio.Transform.Find("Hiss").Get<AudioSourceHelper>();
    private string Number => radio.Transform.Find("Number").Get<Engine.Text>().Value;
    private static RadioBackpackController InBackpack => MiscAudioDataManager.Instance.RadioController;
    /// <summary>
    /// A source of the backpack's own, apart from the radio's horn; it takes over while the
    /// backpack is stowed.
    /// </summary>
    private static AudioSourceHelper Packed => InBackpack.Transform.Find("PackedRadio").Get<AudioSourceHelper>();
    private static SoundClip Clip(string name) => Assets.Load<SoundClip>($"Sounds/{name}");

    private void TuneTo(float value)
    {
        tuner.SetNormalizedAxisValue(value);
        // The radio follows its knob while frames run, so nothing may be checked before this step.
        world.Step(2);
    }

    [Fact]
    public void StationsStandEvenlyOnTheDialWithStaticBetweenThem()
    {
        Assert.Equal("---", Number);
        Assert.False(Horn.IsPlaying || RadioControllerV2.IsRadioPlaying(radio.WorldItem));

        (float, string, float)[] dial =
            [(0f, "88", 0f), (0.2f, "92", 0f), (0.25f, "92", 0.5f), (0.3f, "97", 1f), (0.6f, "101", 0f), (0.8f, "106", 0f), (0.9f, "106", 0.5f)];
        foreach (var (value, station, hiss) in dial)
        {
            TuneTo(value);
            Assert.Equal(station, Number);
            // Horn and hiss share one whole, such as 0.5 and 0.5 at 0.25; the comparison allows
            // 0.01 for both differences together.
            Assert.Equal((1f - hiss, hiss), (Horn.VolumeScale, Hiss.VolumeScale), static (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.01f);
            Assert.True(Horn.IsPlaying && Hiss.IsPlaying && RadioControllerV2.IsRadioPlaying(radio.WorldItem));
        }
        radio.VolumeKnobPos = 0.1f;
        Assert.True(Horn.IsPlaying);
        // Turned very low, the radio runs on but no longer counts as playing.
        Assert.False(RadioControllerV2.IsRadioPlaying(radio.WorldItem));
        TuneTo(1f);
        Assert.Equal("---", Number);
        Assert.False(Horn.IsPlaying || Hiss.IsPlaying);
    }

    [Fact]
    public void AStationIsOnTheAirAllTheTime()
    {
        TuneTo(0f);
        // The clock is read too, because TuneTo steps frames of its own besides the two seconds.
        float before = Horn.Time, start = Time.Now;
        TuneTo(0.4f);
        world.Run(2f);
        TuneTo(0f);
        Assert.Equal(Clip("low_tide"), Horn.Clip);
        // The station goes on while unheard. From 10 seconds, with 2 passed, it stands at 12, or
        // at 1 if the clip is 11 long.
        Assert.Equal((before + Time.Now - start) % Horn.Clip.Length, Horn.Time, 0.1f);
    }

    [Fact]
    public void TheLocalStationIntroducesItselfOnceAndKnowsThePlace()
    {
        TuneTo(0.8f);
        Assert.Equal(Clip("radio_intro"), Horn.Clip);

        // Turned away in the middle, it begins again.
        TuneTo(0.6f);
        TuneTo(0.8f);
        Assert.Equal(Clip("radio_intro"), Horn.Clip);
        Assert.True(radio.IsIntroCurrentlyPlaying);

        // Whoever leaves meanwhile still hears its end.
        world.Run(1f);
        world.GoTo("GuestRoom/AtMyWindow");
        Assert.Equal(Clip("radio_intro"), Horn.Clip);
        // One second and more of the introduction has gone by, so its full length surely covers
        // the rest.
        world.Run(Horn.Clip.Length);
        Assert.Equal(Clip("radio_window"), Horn.Clip);
        Assert.True(radio.WasIntroPlayed && !radio.IsIntroCurrentlyPlaying);

        world.GoTo("GuestRoom/AtMyDesk");
        // After the introduction the clip depends on where the guest is, and it changes with the
        // place without touching the dial.
        Assert.Equal(("106", Clip("radio_desk")), (Number, Horn.Clip));
    }

    [Fact]
    public void MusicMakesRoomForARadioThatIsNear()
    {
        // This is the modifier itself, not a number read from it, which is why both checks below
        // can use it and find different values.
        var music = MusicManager.Instance.volumeModifierLens;
        TuneTo(0f);
        world.Step(2);
        Assert.Equal(0.01f, music);
        TuneTo(1f);
        Assert.Equal(1f, music);
    }

    [Fact]
    public void PlaysOnInTheBackpack()
    {
        var backpack = BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
        TuneTo(0.4f);
        backpack.Deploy(radio.Transform.Position + Vector3.Up, Quaternion.Identity, expectingToBeHeld: false);
        world.Step(2);
        Assert.True(backpack.TryStowItem(radio.WorldItem));
        world.Step(2);
        // In the open backpack the radio still sounds through its own horn.
        Assert.True(Horn.IsPlaying);

        backpack.Stow();
        world.Step(3);
        // The same station must go on from the backpack, and the music must stay low for it.
        Assert.Equal(Clip("flip_flops"), Packed.Clip);
        Assert.True(Packed.IsPlaying && RadioBackpackController.AnyRadiosPlaying(InBackpack.WorldItem));
        Assert.Equal(0.01f, MusicManager.Instance.volumeModifierLens);

        backpack.Deploy(radio.Transform.Position + Vector3.Up, Quaternion.Identity, expectingToBeHeld: false);
        world.Step(3);
        Assert.True(Horn.IsPlaying);
        // Only one of the two sources may sound, or the song would be heard double.
        Assert.False(Packed.IsPlaying);
        Assert.Equal(Clip("flip_flops"), Horn.Clip);
    }

    [Fact]
    public void TheHandOnAKnobTakesTheRadioInsteadOfLettingItFall()
    {
        var hands = Rig.Hands;
        var (left, right) = (hands[0].InteractionHandController, hands[1].InteractionHandController);
        right.GrabGrabbable(radio.PickupableItem);
        left.GrabGrabbable(tuner.Grabbable);
        Assert.True(radio.PickupableItem.IsCurrInHand && tuner.IsHeld);
        // Releasing the hand that carries the radio passes it to the hand on the tuner, which lets
        // go of the knob in exchange.
        right.TryRelease(applyReleaseForces: true, forced: true);
        Assert.Same(radio.PickupableItem, left.CurrGrabbedItem);
        Assert.False(tuner.IsHeld);
    }

    [Fact]
    public void IsTakenBesideItsKnobs()
    {
        world.Take(radio.PickupableItem);
        Assert.True(radio.PickupableItem.IsCurrInHand);
    }

    [Fact]
    public void IsTunedWithTheMouse()
    {
        world.PointAt(tuner.Transform.ToWorldPoint(new Vector3(0f, 0f, 0.02f)), 110);
        world.HoldButton(true);
        Assert.True(tuner.IsHeld);
        for (int i = 0; i < 30; i++)
        {
            // Thirty moves of 6 make 180 in all, spread over frames as a real drag would be. The
            // knob starts at its off end, so it must leave it without running through to the
            // other.
            Input.Mouse.ReportMove(default, new Vector2(-6f, 0f));
            world.Step();
        }
        world.Step(10);
        Assert.InRange(tuner.NormalizedAxisValue, 0.1f, 0.9f);
        Assert.True(Horn.IsPlaying);
    }

    /// <summary>Off lies at the very end of either knob.</summary>
    [Theory]
    [InlineData("Tuner")]
    [InlineData("Volume")]
    public void AClickOnAKnobSwitchesItOffAndOnAgain(string name)
    {
        TuneTo(0f);
        var knob = radio.Transform.Find(name);
        var states = "";
        for (int i = 0; i < 4; i++)
        {
            ClickOn(knob);
            // Gathered in a string, so a failure shows the whole sequence and not just the first
            // wrong click.
            states += Horn.IsPlaying ? "on " : "off ";
        }
        Assert.Equal("off on off on ", states);
    }

    [Fact]
    public void AClickedKnobTurnsToItsEndAlsoForWhoLiftsTheRadioMeanwhile()
    {
        ClickUntilTunerIsOnItsWay();
        // Reaches the radio's body in four frames, while the knob is still turning.
        world.PointAt(radio.Transform.ToWorldPoint(new(-0.1f, 0.16f, -0.05f)), 4);
        world.HoldButton(true);
        world.Run(1f);
        // Lifting the radio must not stop the knob halfway: it arrives at 0, the first station.
        Assert.Equal((true, 0f, "88"), (radio.PickupableItem.IsCurrInHand, tuner.NormalizedAxisValue, Number));
    }

    [Fact]
    public void ASecondClickWhileAKnobTurnsSwitchesTheRadioBackOff()
    {
        ClickUntilTunerIsOnItsWay();
        // The pointer still rests on the knob from the first click, so this presses it again in
        // mid-turn.
        world.HoldButton(true);
        world.Step(4);
        world.HoldButton(false);
        world.Run(1f);
        Assert.Equal((1f, "---"), (tuner.NormalizedAxisValue, Number));
    }

    private void ClickUntilTunerIsOnItsWay()
    {
        TuneTo(1f);
        world.PointAt(tuner.Transform.ToWorldPoint(new Vector3(0f, 0f, 0.02f)), 110);
        world.HoldButton(true);
        world.Step(4);
        world.HoldButton(false);
        // Stops as soon as the knob has passed 0.8 on its way from 1 to 0. The limit of 100 frames
        // keeps a knob that never moves from hanging the test; the check below then fails instead.
        for (int i = 0; i < 100 && tuner.NormalizedAxisValue > 0.8f; i++) world.Step();
        Assert.InRange(tuner.NormalizedAxisValue, 0.5f, 0.8f);
    }

    /// <summary>Whichever knob keeps it silent.</summary>
    [Theory]
    [InlineData("Volume", 1f, 0.5f)] // as it stands there at first
    [InlineData("Tuner", 1f, 0.5f)]
    [InlineData("Tuner", 0.6f, 0f)]
    [InlineData("Tuner", 1f, 0f)]
    [InlineData("Volume", 1f, 0f)]
    public void AClickOnEitherKnobOfASilentRadioIsHeard(string name, float tuned, float volume)
    {
        // The radio is silent if either knob is at its off end, so one click has to mend whichever
        // is off, even both, and must not switch off the knob that was already on.
        radio.VolumeKnobPos = volume;
        TuneTo(tuned);
        Assert.False(Horn.IsPlaying);
        ClickOn(radio.Transform.Find(name));
        Assert.True(Horn.IsPlaying && RadioControllerV2.IsRadioPlaying(radio.WorldItem));
    }

    private void ClickOn(Transform knob)
    {
        world.PointAt(knob.ToWorldPoint(new Vector3(0f, 0f, 0.02f)), 110);
        world.HoldButton(true);
        // Pressed for four frames without moving the mouse, which makes it a click and not a drag.
        world.Step(4);
        world.HoldButton(false);
        // Long enough for the knob to finish its turn, so callers find it at rest.
        world.Run(1.2f);
    }
}
