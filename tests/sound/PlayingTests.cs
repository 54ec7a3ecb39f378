/*
 * Plays made-up clips in a TestWorld and measures the samples that come out. Time passes through
 * Step and Run, which move frames, and through Render, which returns the mix as floats with left
 * and right in turn. Steady clips turn the last sample into a reading of the gain, while sines
 * show clicks, direction and pitch. Expected levels contain 0.7079, the 3 dB of headroom before
 * the speakers. xUnit makes a new instance for each case, so every case has its own world.
 */
namespace Tidewick.Tests.Sound;

public sealed class PlayingTests : IDisposable
{
    private const int Rate = SoundWorld.Rate;

    private readonly TestWorld world = new() { IsHeard = true };

    public void Dispose() => world.Dispose();

    /// <summary>
    /// One channel, beginning at zero and rising, so the start of a tone makes no step of its own.
    /// </summary>
    private static SoundClip Tone(float hz, float seconds, float level = 0.5f) =>
        SoundClip.FromSamples("tone", [.. Enumerable.Range(0, (int)(seconds * Rate)).Select(i => level * MathF.Sin(MathF.Tau * hz * i / Rate))]);

    /// <summary>
    /// A tenth of a second of one constant value. Looped, it gives a flat signal whose height is
    /// the gain times the level.
    /// </summary>
    private static SoundClip Level(float level) => SoundClip.FromSamples("level", [.. Enumerable.Repeat(level, Rate / 10)]);

    private SoundSource Source(SoundClip clip, Vector3 at = default)
    {
        var source = world.Make<SoundSource>("Source", at);
        source.Clip = clip;
        return source;
    }

    [Fact]
    public void ALongGapIsNotMadeUpFor()
    {
        var source = Source(Level(0.5f));
        source.Loop = true;
        source.Play();
        world.Step(seconds: 100_000f);
        // The clock starts after the long step, since it is the following one that might try to
        // catch up on nearly 28 hours of sound.
        var clock = System.Diagnostics.Stopwatch.StartNew();
        world.Step();
        Assert.InRange(clock.Elapsed.TotalSeconds, 0, 5);
    }

    [Theory]
    [InlineData("loop")]
    [InlineData("song")]
    public void LongSoundsLeaveTheMemoryOnceNobodyPlaysThem(string name)
    {
        world.WriteContent("a.sounds", """
            loop: { kind: ambience  loop: 2  Noise: {} }
            song: { kind: song  bpm: 60  Track: { instrument: whistle  notes: "c5:24" } }
            """);
        var source = Source(Assets.Load<SoundClip>(name));
        source.Loop = name == "loop";
        source.Play();
        Assert.Contains(world.Sound.Render(0.5f), static s => s != 0f);
        Assert.Equal(SoundClipState.Loaded, source.Clip.State);

        source.Stop();
        // The mixer is run on after Stop, so that it can finish with the source before the memory
        // is expected back.
        for (int i = 0; i < 4; i++) world.Sound.Render(0.1f);
        Assert.True(SpinWait.SpinUntil(IsGone, TimeSpan.FromSeconds(20)), "It is still there"); // the thread that made it may hold it until its next task
        Assert.InRange(source.Clip.Length, 2f, 12f);
        Assert.Equal(SoundClipState.Unloaded, source.Clip.State); // also after somebody asked how long it is
        source.Play();
        Assert.Contains(world.Sound.Render(0.5f), static s => s != 0f);

        // Collects on each try, because the samples go only when the garbage collector takes them.
        bool IsGone()
        {
            GC.Collect();
            return source.Clip.State == SoundClipState.Unloaded;
        }
    }

    [Fact]
    public void TheVolumeIsThatOfAll()
    {
        var source = Source(Level(0.5f));
        source.Loop = true;
        source.Play();
        float loud = Loudest();
        world.Sound.Volume = 0.25f;
        // Thrown away: it lets the change of volume run its course before the reading that counts.
        Loudest();
        Assert.Equal(loud * 0.25f, Loudest(), 0.02f);

        float Loudest()
        {
            world.Step(20);
            return world.Sound.Render(0.05f).Max(MathF.Abs);
        }
    }

    [Theory]
    [InlineData(0)] // the frames drive the mixer
    [InlineData(1024)] // a device takes gulps of this many samples, in its own time
    public void SongClockIsSmoothAndShared(int gulp)
    {
        var sources = new[] { Source(Tone(100, 3)), Source(Tone(200, 3)) };
        foreach (var source in sources) source.Pitch = 1.5f;
        world.Sound.Latency = gulp;
        double taken = 0, asked = 0;
        float last = 0, longest = 0;
        for (int frame = 0; frame < 180; frame++)
        {
            if (frame == 5)
                foreach (var source in sources) source.Play();
            // Plays the part of the device: each frame adds its samples to what is asked for, and
            // whole gulps are taken as soon as they fit. A gulp is doubled for two channels. With
            // a gulp of 0 the loop does nothing.
            for (asked += TestWorld.Frame * Rate; gulp > 0 && taken + gulp <= asked; taken += gulp) world.Sound.Fill(new float[gulp * 2]);
            world.Step();

            Assert.Equal(sources[0].Time, sources[1].Time);
            Assert.True(sources[0].Time >= last, $"back from {last} to {sources[0].Time} in frame {frame}");
            // The first frames are left out, so that the clock may settle after the start in frame
            // 5.
            if (frame > 20) longest = MathF.Max(longest, sources[0].Time - last);
            last = sources[0].Time;
        }
        // Play comes in frame 5, and of the 175 steps from there on the first does not count in
        // full. At 90 frames a second 1.5 * 174 / 90 is 2.9 s, just within the clip of 3 s.
        Assert.Equal(1.5f * 174 * TestWorld.Frame, last, 0.05f);
        Assert.True(longest < 1.5f * TestWorld.Frame * 1.1f, $"it jumped by {longest} s");
    }

    /// <summary>
    /// Adds its sound to the shared channel and silences itself, so whatever is heard must have
    /// come through the receiver.
    /// </summary>
    private sealed class Sender : SoundFilter
    {
        public float[] Channel;

        protected internal override void OnSamples(Span<float> samples, int channels)
        {
            for (int i = 0; i < samples.Length; i++) Channel[i] += samples[i];
            samples.Clear();
        }
    }

    /// <summary>
    /// Replaces its own samples with the channel and empties that for the next block. The copy
    /// needs a block at least as long as the channel and the sender one no longer, so both count on
    /// BlockLength * 2 floats.
    /// </summary>
    private sealed class Receiver : SoundFilter
    {
        public float[] Channel;
        public readonly List<float> Played = [];

        /// <summary>
        /// Puts this filter after those of the other sources, whatever the order in which they were
        /// made.
        /// </summary>
        protected internal override bool HearsOthers => true;

        protected internal override void OnSamples(Span<float> samples, int channels)
        {
            Channel.CopyTo(samples);
            Array.Clear(Channel);
            // Notes a level only if the whole block has it and it differs from the last one noted.
            // Blocks in which a clip ends halfway are passed over.
            if (samples.IndexOfAnyExcept(samples[0]) < 0 && (Played.Count == 0 || Played[^1] != samples[0])) Played.Add(samples[0]);
        }
    }

    [Fact]
    public void ReceiversPlayWhatSendersSentInTheSameBlock()
    {
        float[] channel = new float[SoundWorld.BlockLength * 2];
        var receiver = Source(null).Add<Receiver>(); // stands first, yet must come last
        receiver.Channel = channel;
        foreach (float level in new[] { 0.25f, 0.5f })
        {
            var source = Source(Level(level));
            source.Add<Sender>().Channel = channel;
            source.Play();
        }
        float[] heard = world.Sound.Render(0.5f);

        // 0.25 + 0.5 arrive together as 0.75, then 0 once both clips are over. A sender that came
        // too late would leave a 0, 0.25 or 0.5 in front.
        Assert.Equal([0.75f, 0f], receiver.Played);
        Assert.Equal(0.75f * 0.7079f, heard.Max(), 0.01f); // once, by the receiver, with the speakers' headroom
    }

    [Theory]
    [InlineData("stop")]
    [InlineData("pause")]
    [InlineData("pause and resume")]
    [InlineData("play again")]
    [InlineData("jump")]
    [InlineData("mute")]
    [InlineData("disable")]
    [InlineData("destroy")]
    [InlineData("move to the other ear")]
    public void NothingClicks(string what)
    {
        world.Make<SoundListener>();
        var source = Source(Tone(110, 1), new(-2, 0, 0));
        (source.Loop, source.SpatialBlend) = (true, 1);
        source.Play();
        // The first tenth of a second is not measured, so that the start does not count as the
        // tone's usual steepness.
        world.Sound.Render(0.1f);
        float calm = Steepest(world.Sound.Render(0.1f));
        switch (what)
        {
            case "stop": source.Stop(); break;
            case "pause": source.Pause(); break;
            case "pause and resume": source.Pause(); world.Sound.Render(0.05f); source.Resume(); break;
            case "play again": source.Play(); break;
            // After 0.2 s the tone has made 22 whole waves and is near zero; at 0.3523 s it has
            // made 38.75 and is at its lowest. A bare jump would thus fall by the full height.
            case "jump": source.Time = 0.3523f; break;
            case "mute": source.Mute = true; break;
            case "disable": source.Enabled = false; break;
            case "destroy": EngineObject.DestroyNow(source.SceneObject); break;
            default: source.Transform.Position = new(2, 0, 0); break;
        }
        float[] after = world.Sound.Render(0.2f);

        // A sine that ends at once falls by its whole height between two samples; here that is 70 times its usual way.
        Assert.True(Steepest(after) < calm * 3, $"{Steepest(after) / calm} times as steep as the tone itself");

        // Compares samples two apart, since the neighbour of a sample belongs to the other ear.
        static float Steepest(float[] sound) => Enumerable.Range(2, sound.Length - 2).Max(i => MathF.Abs(sound[i] - sound[i - 2]));
    }

    [Fact]
    public void ALoopThatBeginsWithinAWaveDoesNotClick()
    {
        // A cosine begins at its peak, so starting it bare would leap from 0 to about 0.35. 110
        // whole waves fit into its second, and only 0.3 s are rendered, so the seam of the loop
        // plays no part.
        var source = Source(SoundClip.FromSamples("wave", [.. Enumerable.Range(0, Rate).Select(static i => 0.5f * MathF.Cos(MathF.Tau * 110 * i / Rate))]));
        source.Loop = true;
        source.Play();
        float[] heard = world.Sound.Render(0.3f);
        // The lower bound proves that the tone was heard at all.
        Assert.InRange(Enumerable.Range(2, heard.Length - 2).Max(i => MathF.Abs(heard[i] - heard[i - 2])), 0.004f, 0.015f); // its own steepest is 0.005
    }

    [Fact]
    public void AClipEndsByItselfAndALoopDoesNot()
    {
        SoundSource once = Source(Tone(100, 0.5f)), round = Source(Tone(100, 0.5f)), held = Source(Tone(100, 0.5f));
        round.Loop = true;
        foreach (var source in new[] { once, round, held }) source.Play();
        // After 0.25 s all three are halfway. By 0.6 s the first has ended, the loop is 0.1 s into
        // its second round, and the paused one still stands at 0.25 s, with less left than the 0.3
        // s it gets after Resume.
        world.Run(0.25f);
        held.Pause();
        Assert.Equal((true, true, false), (once.IsPlaying, round.IsPlaying, held.IsPlaying));
        world.Run(0.35f);
        Assert.Equal((false, true, true), (once.IsPlaying, round.IsPlaying, held.IsPaused));
        Assert.Equal(0.1f, round.Time, 0.03f);
        Assert.Equal(0.25f, held.Time, 0.03f);
        held.Resume();
        world.Run(0.3f);
        Assert.False(held.IsPlaying);
    }

    [Theory] // where it comes from, and how the ears compare: how much louder the right one is, in dB
    [InlineData(0, 0, 3, 0)]
    [InlineData(3, 0, 0, 12)]
    [InlineData(-3, 0, 0, -12)]
    [InlineData(2, 0, 2, 6)]
    public void SoundsComeFromWhereTheyAre(float x, float y, float z, float louder)
    {
        // The listener stands away from the origin and is turned by 90 degrees, so the cases,
        // given from its point of view, fail if world axes are used by mistake.
        var ear = world.Make<SoundListener>("Ear", new(5, 1, 5));
        ear.Transform.EulerAngles = new(0, 90, 0);
        var source = Source(Tone(3000, 1), ear.Transform.ToWorldPoint(new(x, y, z)));
        source.SpatialBlend = 1;
        source.Play();
        float[] heard = world.Sound.Render(0.5f);
        // These are sums of squares, hence 10 and not 20 before the logarithm: 6 dB means four
        // times the power, 12 dB about sixteen times.
        float right = Power(heard, 1), left = Power(heard, 0);
        Assert.Equal(louder, 10 * MathF.Log10(right / left), 3f);

        static float Power(float[] sound, int ear) => sound.Where((_, i) => i % 2 == ear).Sum(s => s * s);
    }

    /// <summary>
    /// The factors fit a speed of sound of 340 m/s, of which 34 is a tenth: 1 / 1.1 is 0.909 going
    /// away and 1 / 0.9 is 1.111 coming closer. A doppler of 0 switches this off.
    /// </summary>
    [Theory] // metres a second away from the listener, how fast the sound then plays
    [InlineData(0, 1, 1)]
    [InlineData(34, 1, 0.909f)]
    [InlineData(-34, 1, 1.111f)]
    [InlineData(34, 0, 1)]
    public void WhatFliesPastChangesItsPitch(float speed, float doppler, float factor)
    {
        world.Make<SoundListener>();
        // Two seconds at 34 m/s make 68 m, so from 200 m the source never reaches the listener,
        // where the sign would turn.
        var source = Source(Tone(100, 5), new(0, 0, 200));
        (source.SpatialBlend, source.Doppler) = (1, doppler);
        source.Play();
        float start = 0;
        for (int frame = 0; frame < 180; frame++)
        {
            source.Transform.Position += Vector3.Forward * speed * TestWorld.Frame;
            world.Step();
            // The first 90 frames let the pitch settle. The other 90 last one second, so the clip
            // time gained in them is the factor itself.
            if (frame == 89) start = source.Time;
        }
        Assert.Equal(factor, source.Time - start, 0.01f);
    }

    [Theory] // where the last key stands
    [InlineData(1f)]
    [InlineData(50f)]
    [InlineData(8f)]
    public void DistanceCurvesMayBeWrittenInMetres(float end)
    {
        var source = Source(Tone(1000, 1));
        // A straight line from 1 down to 0 at end, with the slopes to match. Stored, it must reach
        // from 0 to 1, so times are divided by end and slopes multiplied: for 50, -0.02 becomes
        // -1.
        source.SetCurve(DistanceCurve.Rolloff, new Curve(new(0, 1, 0, -1 / end), new(end, 0, -1 / end, 0)));
        var curve = source.GetCurve(DistanceCurve.Rolloff);
        Assert.Equal(1, curve[^1].time);
        Assert.Equal(0.5f, curve.Evaluate(0.5f), 1e-5f);
        // This is the point that tells whether the slopes were scaled. With slopes left too flat
        // the middle would still be 0.5 by symmetry, but the value here would be too low.
        Assert.Equal(0.25f, curve.Evaluate(0.75f), 1e-5f);
    }

    [Fact]
    public void TheMixerObeysNamesAndSnapshots()
    {
        world.WriteContent(
            "test.mixer",
            "groups: { Master: speakers Music: Master } parameters: { Loud: Master.volume Song: Music.volume } snapshots: { Quiet: { Music.volume: -20 } }");
        var mixer = Assets.Load<Mixer>("test");
        var source = Source(Level(0.5f));
        (source.Loop, source.Output) = (true, mixer.Find("Music"));
        source.Play();
        Assert.Equal(0, Heard(), 0.1f);

        Assert.True(mixer.Set("Loud", -6));
        Assert.False(mixer.Set("NoSuchName", -6));
        Assert.Equal(-6, Heard(), 0.1f);

        // Fades Music to -20 dB within a second while Master stays at -6. Halfway that makes -6 -
        // 10 = -16, at the end -6 - 20 = -26.
        mixer.FindSnapshot("Quiet").Apply(1);
        world.Run(0.5f);
        Assert.Equal(-16, Heard(), 1f);
        world.Run(0.6f);
        Assert.Equal(-26, Heard(), 0.1f);

        mixer.Set("Song", 0); // what code sets, stays
        // Quiet sets nothing but Music.volume, which the code has just taken over through Song. So
        // only Master's -6 remains.
        mixer.FindSnapshot("Quiet").Apply();
        Assert.Equal(-6, Heard(), 0.1f);

        float Heard()
        {
            // The first render is dropped so that a change can take effect; the last sample of the
            // second is then compared with the clip's undamped level.
            world.Sound.Render(0.05f);
            return 20 * MathF.Log10(world.Sound.Render(0.05f)[^1] / (0.5f * 0.7079f));
        }
    }

    /// <summary>
    /// The second case changes both values at once: the answer must fall with the group's 12 dB and
    /// not move with the density.
    /// </summary>
    [Theory] // dB of the sound's group, echoes in the tail, and dB that its room answers with, against the usual
    [InlineData(0, 25, 0)]
    [InlineData(-12, 100, -12)]
    public void ARoomAnswersAsLoudlyAsItIsAsked(float volume, float density, float answer)
    {
        world.WriteContent("test.mixer", """
            groups: { Master: speakers Talk: Master } values: { Reverb.room: -600 Reverb.decay: 1 }
            parameters: { Volume: Talk.volume Density: Reverb.density }
            """);
        var mixer = Assets.Load<Mixer>("test");
        float usual = Answer();
        mixer.Set("Volume", volume);
        mixer.Set("Density", density);
        Assert.Equal(answer, Answer() - usual, 3f);

        float Answer()
        {
            var source = Source(Tone(700, 0.1f));
            source.Output = mixer.Find("Talk");
            source.Play();
            world.Run(0.15f);
            // By now the tone of 0.1 s is over, so the tail that follows holds only the room's
            // answer.
            world.Sound.Render(0.15f);
            float[] tail = world.Sound.Render(0.3f);
            // Lets the echo die away, or it would add to the next measurement.
            world.Run(4f);
            world.Sound.Render(4f);
            return 10 * MathF.Log10(tail.Sum(static x => x * x));
        }
    }

    [Fact]
    public void LoudSoundsNeverClip()
    {
        for (int i = 0; i < 12; i++) Source(Tone(100 + (i * 37), 1, 0.9f)).Play();
        float[] heard = world.Sound.Render(1);
        // Twelve tones of 0.9 could add up to 10.8, or 7.6 after the headroom. The mix must stay
        // below 0.98, yet reach 0.9, so simply turning everything far down would not pass.
        Assert.InRange(heard.Max(MathF.Abs), 0.9f, 0.98f);
    }

    [Theory] // what is no number for a while, and how many of the two are heard then
    [InlineData("position", 1)]
    [InlineData("pitch", 1)]
    [InlineData("volume", 1)]
    [InlineData("time", 2)] // begins anew
    public void AValueThatIsNoNumberSilencesNobodyElse(string which, int heard)
    {
        world.Make<SoundListener>();
        SoundSource good = Source(Level(0.2f)), bad = Source(Level(0.2f));
        foreach (var source in new[] { good, bad })
        {
            (source.Loop, source.SpatialBlend) = (true, 1);
            source.Play();
        }
        world.Run(0.1f);
        Set(float.NaN);
        Assert.Equal(heard, Heard(), 0.01f);
        // Brings back a usable value: the listener's own place for the position, 1 for the others.
        // The source must then be heard again without another Play.
        Set(which == "position" ? 0 : 1);
        Assert.Equal(2, Heard(), 0.01f);

        float Heard()
        {
            world.Run(0.1f);
            // Divides by what one source alone gives, so the result is the number of sources
            // heard.
            return world.Sound.Render(0.1f)[^1] / (0.2f * 0.7079f);
        }

        void Set(float value)
        {
            switch (which)
            {
                case "position": bad.Transform.Position = new(value, 0, 0); break;
                case "pitch": bad.Pitch = value; break;
                case "volume": bad.Volume = value; break;
                default: bad.Time = value; break;
            }
        }
    }

    [Fact]
    public void AFrameFullOfSoundMakesNoGarbage()
    {
        world.Make<SoundListener>();
        for (int i = 0; i < 30; i++)
        {
            var source = Source(Tone(200, 1), new(i, 0, 1));
            (source.Loop, source.SpatialBlend, source.Pitch) = (true, 1, 1 + (i / 50f));
            if (i % 3 == 0) source.Add<LowPassFilter>();
            source.Play();
        }
        // The first second is for whatever is set up once, such as buffers. Only the next one is
        // measured, and only on this thread.
        world.Run(1);
        long before = GC.GetAllocatedBytesForCurrentThread();
        world.Run(1);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void AnUnattendedRunRepeatsToTheSample()
    {
        // Compares the lists value by value without tolerance, so a single differing sample fails.
        Assert.Equal(Record(), Record());

        static List<float> Record()
        {
            // Each recording has a world of its own, and the function is static, so nothing of the
            // test's world can slip in.
            using var run = new World();
            new SceneObject("Ear").Add<SoundListener>();
            var source = new SceneObject("Source").Add<SoundSource>();
            (source.Clip, source.SpatialBlend) = (Assets.Load<SoundClip>("plastic_toy"), 1);
            var heard = new List<float>();
            for (int frame = 0; frame < 60; frame++)
            {
                if (frame == 3) source.Play();
                source.Transform.Position = new(MathF.Sin(frame * 0.1f) * 3, 0, 1);
                run.Step(TestWorld.Frame);
                heard.AddRange(run.Sound.Render(TestWorld.Frame));
            }
            // The length and the loudness are checked here, because two empty or silent recordings
            // would be equal too.
            Assert.Equal(60 * TestWorld.Frame * Rate, heard.Count / 2f, 1f);
            Assert.Contains(heard, s => MathF.Abs(s) > 0.05f);
            return heard;
        }
    }

    [Fact]
    public void AComputerWithoutSpeakersPlaysInSilence()
    {
        var source = Source(Tone(100, 0.1f));
        using (SoundDevice.Open(world.Sound))
        {
            source.Play();
            var until = DateTime.UtcNow.AddSeconds(10);
            // The device works in real time, so the loop sleeps about as long as it steps. The
            // deadline of 10 s turns a clip that never ends into a failure instead of a hang.
            while (source.IsPlaying && DateTime.UtcNow < until)
            {
                Thread.Sleep(5);
                world.Step(1, 0.005f);
            }
            Assert.False(source.IsPlaying);
        }
        Assert.NotEmpty(world.Sound.Render(0.1f)); // and on without it
    }
}
