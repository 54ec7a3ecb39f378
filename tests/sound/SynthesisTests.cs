using Tidewick.Engine.Synthesis;

namespace Tidewick.Tests.Sound;

public sealed class SynthesisTests : IDisposable
{
    private readonly TestWorld world = new() { IsHeard = true };

    public void Dispose() => world.Dispose();

    /// <summary>Faults that an ear hears at once, in each sound that the game ships.</summary>
    [Fact]
    public void EverySoundIsCleanAndAsLoudAsItsKind()
    {
        var clips = Assets.LoadAll<SoundClip>("Sounds");
        Assert.NotEmpty(clips);
        foreach (var clip in clips)
        {
            clip.Load();
            float[] sound = new float[clip.SampleCount];
            SpinWait.SpinUntil(() => clip.State != SoundClipState.Loading);
            Assert.True(clip.Read(sound, 0), $"{clip.Name} can't be read");

            float peak = sound.Max(MathF.Abs);
            Assert.True(peak is > 0.02f and <= 0.9f, $"{clip.Name} peaks at {peak}");
            Assert.True(MathF.Abs(sound.Average()) < 0.002f, $"{clip.Name} has an offset of {sound.Average()}");
            double loudness = Math.Max(Levels.Loudness(sound, whole: true), Levels.Loudness(sound, whole: false));
            Assert.True(loudness is > -40 and < -15, $"{clip.Name} is at {loudness} dB");

            // Both for the seam of a loop and for the start and end of a sound: no jump that isn't within it too.
            float steepest = Enumerable.Range(1, sound.Length - 1).Max(i => MathF.Abs(sound[i] - sound[i - 1]));
            Assert.True(MathF.Abs(sound[0] - sound[^1]) <= steepest, $"{clip.Name} clicks where it ends and begins");
            clip.Unload(); // all together fill a gigabyte
        }
    }

    [Theory] // text of a sound, what its fault must say
    [InlineData("kind: impact Hit: { what: jelly }", "a.sounds:2: bad/Hit.what: 'jelly' is not one of Metal")]
    [InlineData("kind: impact Hit: { speed: fast }", "a.sounds:2: bad/Hit.speed: 'fast' is not a number")]
    [InlineData("kind: impact Hitt: {}", "a.sounds:2: bad: there is no layer 'Hitt'; there are Hit,")]
    [InlineData("kind: impact", "a.sounds:2: bad: nothing to hear")]
    [InlineData("kind: note Track: { instrument: bass notes: \"c2 e2\n h9\" }", "a.sounds:3: bad/Track.notes: 'h9' is not a note")]
    [InlineData("kind: note Track: { instrument: bass notes: \"c2 c\" }", "Bass can't play all of its notes")]
    [InlineData("kind: music Track: { instrument: bass notes: \"c2:2\" } Track: { instrument: drums notes: k }", "loops and songs need them alike")]
    [InlineData("kind: song Track: { instrument: bass notes: \"c2:8 | c2:7\" } Track: { instrument: drums notes: \"k:16\" }", "Drums lasts 8 beats, Bass 7.5")]
    public void FaultsAreNamedWithTheirPlace(string sound, string fault)
    {
        world.WriteContent("a.sounds", $"// one that can't be made\nbad: {{ {sound} }}");
        Assets.Load<SoundClip>("bad");
        world.ExpectError(fault);
    }

    [Theory] // chord, its notes
    [InlineData("C", "c e g")]
    [InlineData("F#m", "a c# f#")]
    [InlineData("D7", "a c d f#")]
    [InlineData("F7", "a c eb f")]
    [InlineData("B7", "a b d# f#")]
    public void AChordHasAllItsNotes(string chord, string notes)
    {
        var heard = Melody.Read(Sheet.Word(chord)).Notes[0].Pitches;
        Assert.Equal(notes.Split(' ').Select(static n => Melody.Pitch($"{n}4")!.Value % 12).Order(), heard.Select(static p => p % 12).Distinct().Order());
        Assert.Equal(4, heard.Length);
    }

    [Fact]
    public void ATowelFallsMoreSoftlyThanACup()
    {
        Assert.InRange(Loudness(SoundMaterial.Cloth, SoundMaterial.Wood), -40, Loudness(SoundMaterial.Ceramic, SoundMaterial.Wood) - 6);
        Assert.Equal(Loudness(SoundMaterial.Cloth, SoundMaterial.Metal), Loudness(SoundMaterial.Metal, SoundMaterial.Cloth), 0.5);

        static double Loudness(SoundMaterial what, SoundMaterial on) => Levels.Loudness(Hit.Render(what, on, 0.12, 1), whole: false);
    }

    [Fact]
    public void AShortCreakInALoopSwellsAndFades()
    {
        world.WriteContent("a.sounds", "ship: { kind: ambience loop: 3 Rub: { what: wood on: wood slip: 40 length: 2 at: .5 attack: .9 release: .9 } }");
        var ship = Assets.Load<SoundClip>("ship");
        ship.Load();
        float[] sound = new float[ship.SampleCount];
        Assert.True(ship.Read(sound, 0));
        Assert.True(Power(0.5) * 10 < Power(1.4) && Power(2.3) * 10 < Power(1.4), $"{Power(0.5)}, {Power(1.4)}, {Power(2.3)}");

        float Power(double from) => sound.AsSpan((int)(from * SoundWorld.Rate), SoundWorld.Rate / 5).ToArray().Sum(static x => x * x);
    }

    /// <summary>Loops are kept on the disk, and outlast how somebody's voice was.</summary>
    [Fact]
    public void WhoSpeaksInALoopDoesSoWithTheirPresentVoice()
    {
        Assert.NotEqual(Say(hz: 120), Say(hz: 300));

        float[] Say(int hz)
        {
            world.WriteContent("a.voices", $"ann: {{ hz: {hz} }}");
            world.WriteContent("a.sounds", "hello: { kind: voice loop: 1 Speech: { voice: ann words: \"Good morning!\" } }");
            var clip = Assets.Load<SoundClip>("hello");
            float[] sound = new float[clip.SampleCount];
            clip.Load();
            Assert.True(clip.Read(sound, 0));
            return sound;
        }
    }

    [Fact]
    public void AKeptSoundThatAPowerCutHasDamagedIsMadeAnew()
    {
        var text = new ContentFile("hum", "a.sounds", Sheet.Parse("kind: machine loop: 1 Tone: { hz: 110 }"));
        var recipe = SoundRecipe.Read(text);
        float[] whole = SoundCache.Get(text, recipe, 1).ToArray();
        string kept = SoundCache.FileOf(text, recipe);
        byte[] file = File.ReadAllBytes(kept);
        byte[] noNumber = [.. file[..400], 255, 255, 255, 255, .. file[404..]]; // of the same length, and heard as silence of all there is
        foreach (byte[] left in (byte[][])[[], new byte[file.Length], file[..(file.Length / 2)], noNumber])
        {
            File.WriteAllBytes(kept, left);
            Assert.Equal(whole, SoundCache.Get(text, recipe, 1).ToArray());
        }
    }

    /// <summary>Whoever doesn't look hears all the same who speaks.</summary>
    [Fact]
    public void NoTwoHostsHaveTheSameVoice()
    {
        var voices = Array.ConvertAll(Assets.LoadAll<SpeechVoice>("Sounds"), Hear);
        Assert.NotEmpty(voices);
        for (int i = 0; i < voices.Length; i++)
            for (int j = 0; j < i; j++)
                Assert.True(Distance(voices[i], voices[j]) > 0.8, $"{voices[i].Name} sounds like {voices[j].Name}");

        // Two semitones, 3 dB in each band, or a tenth of the pace count as 1.
        static double Distance((string Name, double Pitch, double Seconds, double[] Timbre) a, (string Name, double Pitch, double Seconds, double[] Timbre) b)
        {
            double timbre = a.Timbre.Zip(b.Timbre, static (x, y) => (x - y) * (x - y)).Average();
            return Math.Sqrt(Math.Pow((a.Pitch - b.Pitch) / 2, 2) + (timbre / 9) + Math.Pow(Math.Log(a.Seconds / b.Seconds) / 0.1, 2));
        }

        static (string Name, double Pitch, double Seconds, double[] Timbre) Hear(SpeechVoice voice)
        {
            var tape = new Tape(0, isLoop: false);
            new Speech { voice = voice, words = "Good morning, it is a fine day by the sea!" }.Play(tape, 0, 1, new Random(1));
            float[] sound = Levels.Finish(tape, SoundKind.Voice);
            double[] bands = [.. Enumerable.Range(0, 12).Select(i => LevelAround(150 * Math.Pow(2, i * 0.5), sound))]; // up to 6.8 kHz
            return (voice.Name, 12 * Math.Log2(voice.Hz), (double)sound.Length / Tape.Rate, [.. bands.Select(b => b - bands.Average())]);
        }

        static double LevelAround(double hz, float[] sound)
        {
            var band = new BandPass();
            double tuned = BandPass.Tune(hz);
            return 10 * Math.Log10(sound.Sum(x => Math.Pow(band.Next(x, tuned, 0.4), 2)) + 1e-9);
        }
    }

    [Theory] // caption, its syllables
    [InlineData("Mind the ladder!", "mind the la der!")]
    [InlineData("Où est le thé ?", "u est le te?")]
    [InlineData("Привет, 42", "pri vet, 4 2")]
    [InlineData("こんにちは", "5 signs")]
    [InlineData("...", "hm.")]
    public void CaptionsOfAllLanguagesCanBeSpoken(string caption, string syllables)
    {
        int expected = syllables == "5 signs" ? 5 : syllables.Split(' ').Length;
        Assert.Equal(expected, Syllable.Split(caption).Count);

        world.WriteContent("a.sounds", $"line: {{ kind: voice Speech: {{ words: \"{caption}\" mood: happy }} }}");
        var line = Assets.Load<SoundClip>("line");
        Assert.Equal(caption, line.Words);
        Assert.InRange(line.Length, 0.1f, 3f);
    }
}
