/*
 * Checks the audio manager's pool of temporary sources and the life of a single source: how it
 * ends, pauses, fades, wakes and takes over a preset. The constructor sets up the game's
 * TimeManager and a component that advances it on every frame, and then makes the manager. Times
 * in the tests are chosen around one clip of one second, so whether a sound still plays tells how
 * much of it has been used up.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Audio;

public sealed class AudioManagerTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly AudioManager manager;
    /// <summary>
    /// As many samples as there are in a second, all of them silent; the length is what matters
    /// here.
    /// </summary>
    private readonly SoundClip second = SoundClip.FromSamples("second", new float[SoundWorld.Rate]);

    public AudioManagerTests()
    {
        TimeManager.Init();
        world.Make<CoreClock>();
        manager = world.Make<AudioManager>();
    }

    public void Dispose() => world.Dispose();

    private sealed class CoreClock : Component
    {
        /// <summary>
        /// TimeManager does not advance by itself here: world steps reach it through this call.
        /// </summary>
        protected internal override void OnFrame() => TimeManager.ManualUpdate();
    }

    [Fact]
    public void TemporarySourcesFollowAndComeBack()
    {
        var target = new SceneObject("Target", null, new(1, 0, 0)).Transform;
        var sources = new List<AudioSourceHelper>();
        // Takes the whole pool; the sounds loop, so none comes back until it is stopped.
        for (int i = 0; i < AudioManager.TemporaryPoolInitialCapacity; i++) sources.Add(manager.PlayLooping(second, target, 1, 1));
        Assert.DoesNotContain(null, sources);
        Assert.Null(manager.PlayLooping(second, target, 1, 1)); // none is left: the newest sound is dropped

        target.Position = new(3, 0, 0);
        world.Step(2);
        Assert.All(sources, s => Assert.Equal(3, s.Transform.Position.x));
        // The sounds outlive what they followed: loops go on after their target is destroyed.
        EngineObject.DestroyNow(target.SceneObject);
        world.Run(1.5f);
        Assert.All(sources, s => Assert.True(s.IsPlaying));

        // Source 7 is stopped before source 2, yet the next sound gets 2. Both return in the same
        // step, so the order of the Stop calls does not decide.
        sources[7].Stop();
        sources[2].Stop();
        world.Step();
        manager.Play(second, Vector3.Zero, out var next, 0.5f, 1); // the first that came back
        Assert.Same(sources[2], next);
        Assert.Equal(0.5f, next.Volume);
        world.Run(1.2f);
        // The sound does not loop and lasts one second, so after 1.2 s its object is switched off
        // again.
        Assert.False(next.SceneObject.ActiveSelf);
    }

    [Theory] // what ends the sound, whether it is said to have run out
    [InlineData("time", true)]
    [InlineData("stop", false)]
    [InlineData("disable", false)]
    [InlineData("a sound that was paused before", true)]
    public void TheEndOfASoundIsToldOnce(string by, bool didComplete)
    {
        var source = world.Make<AudioSourceHelper>();
        var ends = new List<bool>();
        source.OnPlayFinished += (_, complete) => ends.Add(complete);
        source.Play(second);
        world.Run(0.5f);
        switch (by)
        {
            case "stop": source.Stop(); break;
            case "disable": source.Enabled = false; break;
            case "a sound that was paused before":
                source.Paused = true;
                // Ends told up to here are thrown away, so that what is counted belongs to the
                // second Play. That sound must run out by itself even though the source was
                // paused.
                ends.Clear();
                source.Play(second);
                break;
        }
        world.Run(1.5f);
        Assert.Equal(didComplete, ends[0]);
        Assert.False(source.IsPlaying);
        // The extra 1.5 s give a second, wrong report time to arrive.
        Assert.Single(ends);
    }

    [Fact]
    public void WhoHearsOfTheEndMayPlayTheNext()
    {
        var source = world.Make<AudioSourceHelper>();
        int ends = 0;
        source.OnPlayFinished += (_, _) =>
        {
            // Starts the sound again from within the report of its end, so the source must not
            // clear its playing state after calling its listeners. The first sound ends at 1 s and
            // the second at 2 s: at 1.5 s it plays, at 2.5 s two ends have been told.
            if (ends++ == 0) source.Play(second);
        };
        source.Play(second);
        world.Run(1.5f);
        Assert.True(source.IsPlaying);
        world.Run(1);
        Assert.Equal((2, false), (ends, source.IsPlaying));
    }

    [Fact]
    public void APauseMayLastLongerThanTheSound()
    {
        var source = world.Make<AudioSourceHelper>();
        source.Play(second);
        world.Run(0.5f);
        source.Paused = true;
        world.Run(3);
        source.Paused = false;
        world.Run(0.3f);
        // Half a second before and 0.3 s after the pause make 0.8 of one second. Counting the 3 s
        // of the pause would have ended the sound.
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void FadesFollowTheGameClock()
    {
        var source = world.Make<AudioSourceHelper>();
        source.Loop = true;
        source.Play(second);
        // A request halves what is heard without touching VolumeScale. Halfway through the fade
        // from 1 to 0.5 the scale is 0.75, and the engine's source gets 0.75 × 0.5 = 0.375.
        var duck = new LensRequest<float>(this, 0.5f);
        source.volumeScaleLens.AddRequest(duck);
        source.ApplyVolumeFadeToValue(0.5f, 2);
        world.Run(1);
        Assert.Equal(0.75f, source.VolumeScale, 0.01f);
        Assert.Equal(0.375f, source.EngineAudioSource.Volume, 0.01f);
        // With the game clock halted the fade stands still, so a second later the scale is
        // unchanged.
        Time.Scale = 0;
        world.Run(1);
        Assert.Equal(0.75f, source.VolumeScale, 0.01f);
        Time.Scale = 1;
        source.FadeOutAndStop(0.5f);
        world.Run(0.6f);
        Assert.False(source.IsPlaying);
        Assert.Equal(0, source.VolumeScale);
    }

    [Fact]
    public void ASoundThatBeginsInTheFadeOfAnotherIsHeard()
    {
        var source = world.Make<AudioSourceHelper>();
        source.Loop = true;
        source.Play(second);
        source.FadeOutAndStop(0.5f);
        world.Run(0.2f);
        // Comes 0.2 s into a fade of 0.5 s. The new Play must call off the rest of it, or the
        // sound would be silent and stopped by the time of the check at 0.8 s.
        source.VolumeScale = 1f;
        source.Play();
        world.Run(0.6f);
        Assert.Equal((true, 1f), (source.IsPlaying, source.VolumeScale));
    }

    [Fact]
    public void SourcesCanBeSetUpBeforeTheyWake()
    {
        var asleep = new SceneObject("Asleep");
        asleep.SetActive(false);
        var source = asleep.Add<AudioSourceHelper>();
        (source.Clip, source.Loop, source.Volume, source.PlayOnEnable) = (second, true, 0.3f, true);
        asleep.SetActive(true);
        Assert.True(source.IsPlaying);
        Assert.Equal((second, true, 0.3f), (source.EngineAudioSource.Clip, source.EngineAudioSource.Loop, source.EngineAudioSource.Volume));
    }

    [Fact]
    public void PresetsBringTheirCurves()
    {
        var preset = world.Make<SoundSource>();
        (preset.SpatialBlend, preset.MaxDistance, preset.Rolloff) = (0, 20, Rolloff.Custom);
        preset.SetCurve(DistanceCurve.Rolloff, new Curve(new(0.2f, 1), new(0.8f, 0)));
        var source = world.Make<AudioSourceHelper>();
        source.Preset = preset.Add<AudioSourceHelper>();

        var curve = source.EngineAudioSource.GetCurve(DistanceCurve.Rolloff);
        // The preset has keys at 0.2 and 0.8; the curve that arrives also has one at either end, 0
        // and 1. Rounding removes float noise from the times.
        Assert.Equal([0, 0.2f, 0.8f, 1], curve.Keys.ToArray().Select(k => MathF.Round(k.time, 5)));
        Assert.Equal(0, source.EngineAudioSource.GetCurve(DistanceCurve.SpatialBlend).Evaluate(0.5f)); // heard everywhere, as the preset is
        Assert.Equal(manager.MixerSettings.DefaultMixerGroup, source.EngineAudioSource.Output);
    }
}
