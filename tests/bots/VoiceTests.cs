/*
 * Checks which lines are heard when two bots want to speak, and a few things that hang on a voice:
 * a loudspeaker, the dealing of lines and the wave of a mouth. The constructor makes both bots,
 * whose voice events all write into one list, heard. Tests ask for silent clips of known length
 * through PlayAudio, let the world run and compare that list as text. Its order is the order of
 * the events, so it shows overlaps as well as interruptions.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Bots;

/// <summary>Who speaks, and who gives way.</summary>
public sealed class VoiceTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> heard = [];
    private readonly Bot pip, bolt;

    /// <summary>
    /// The world has no scene here, so the layers, the storage and a temperature area are set up by
    /// hand before the bots are made. They get five steps before a test uses them.
    /// </summary>
    public VoiceTests()
    {
        LayerSettings.Apply(Physics.Layers);
        Assets.Load<SceneObject>("Core/Storage").Copy();
        world.Make<TemperatureSceneArea>();
        (pip, bolt) = (MakeBot("pip"), MakeBot("bolt"));
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    private Bot MakeBot(string name)
    {
        var bot = Assets.Load<Bot>("Hosts/Bot").Copy();
        bot.SetUseReplicaOptimization(false);
        // A begun line is noted as "pip A", a finished one as "pip ends A" and one cut short as
        // "pip breaks off A".
        bot.VoiceController.OnBotVoiceBeganPlaying += l => heard.Add($"{name} {l.Info.Text}");
        bot.VoiceController.OnVOPlayComplete += (_, l) => heard.Add($"{name} ends {l.Info.Text}");
        bot.VoiceController.OnVOPlayInterrupted += (_, l) => heard.Add($"{name} breaks off {l.Info.Text}");
        return bot;
    }

    private static BotActionData Line(string text, float seconds = 1f)
    {
        var line = new BotActionData();
        line.EditorSetText(text);
        // Silence will do, as only the length matters: 1 second is 48000 samples at a rate of
        // 48000.
        line.EditorSetVoClip(SoundClip.FromSamples(text, new float[(int)(seconds * 48000)], rate: 48000));
        return line;
    }

    [Theory] // how the second line is asked for, 0.3 s into pip's first; by whom; whether it is said at all; what is heard by then
    [InlineData("OverrideOnlySelf", "pip", true, "pip A, pip breaks off A, pip B, pip ends B")]
    [InlineData("OverrideOnlySelf", "bolt", true, "pip A, bolt B, pip ends A, bolt ends B")]
    [InlineData("OverrideAllSpeakers", "bolt", true, "pip A, pip breaks off A, bolt B, bolt ends B")]
    [InlineData("DontPlayIfAnyoneSpeaking", "bolt", false, "pip A, pip ends A")]
    [InlineData("DontPlayIfSelfSpeaking", "pip", false, "pip A, pip ends A")]
    [InlineData("DontPlayIfSelfSpeaking", "bolt", true, "pip A, bolt B, pip ends A, bolt ends B")]
    public void TheMoreImportantLineIsHeard(string importance, string speaker, bool isSaid, string expected)
    {
        Assert.True(pip.VoiceController.PlayAudio(Line("A"), BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType.Normal));
        world.Run(0.3f);
        var voice = (speaker == "pip" ? pip : bolt).VoiceController;
        // PlayAudio tells whether the line was accepted. When bolt may speak too, A lasts from 0
        // to 1 second and B from 0.3 to 1.3, so A ends first and both are over when 1.8 seconds
        // have passed.
        Assert.Equal(isSaid, voice.PlayAudio(Line("B"), Enum.Parse<BotVoiceController.VOImportance>(importance), BotVoiceController.VOType.Normal));
        world.Run(1.5f);
        Assert.Equal(expected, string.Join(", ", heard));
        Assert.False(BotVoiceController.IsAnyoneSpeaking);
    }

    [Fact]
    public void ALineThatNeverBeganIsReportedToo()
    {
        pip.VoiceController.PlayAudio(Line("A"), BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType.Normal);
        // Asked for in the same step, before A could begin. A is therefore reported as broken off
        // without ever being reported as begun, and doesn't count as speaking, so B and C are
        // accepted. The two are one request, and its end is reported once, with C.
        pip.VoiceController.PlayAudio([Line("B"), Line("C")], BotVoiceController.VOImportance.DontPlayIfSelfSpeaking, BotVoiceController.VOType.Normal);
        world.Run(2.5f);
        Assert.Equal("pip breaks off A, pip B, pip C, pip ends C", string.Join(", ", heard));
    }

    [Fact]
    public void ALoudspeakerSaysWhatHeIsAboutToSay()
    {
        var name = Assets.Load<UniqueObjectData>("VEROdirav/ThePierHorn");
        var horn = world.Make<SoundSource>().Add<AudioSourceHelper>();
        horn.Add<UniqueObject>().ManualChangeUniqueObjectData(name);
        var line = Line("A");
        pip.PlayBotAction(null, line);
        // The horn is found by its unique data, so it must have been given that name before.
        // Mirroring is asked for after the action, and still has to hand over the very same clip.
        pip.MirrorBotVoiceToAudioSource(null, name);
        world.Run(0.3f);
        Assert.Same(line.VoClip, horn.EngineAudioSource.Clip);
    }

    [Fact]
    public void EachActionIsDealtOnceARound()
    {
        var lines = new BotActionDataParameterList();
        // The property isn't public, so the list is filled by reflection.
        typeof(QuillfenVR.Brain.ParameterList<BotActionData>).GetProperty("Items", System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)!
            .SetValue(lines, new[] { Line("A"), Line("B"), Line("C"), Line("D") });
        string dealt = string.Concat(Enumerable.Range(0, 40).Select(_ => lines.GetNextBotActionData(preShuffle: true).Text));
        // 40 lines make ten rounds of four. Sorted, a round such as "BDAC" must give "ABCD": each
        // once, none left out.
        for (int i = 0; i < 40; i += 4) Assert.Equal("ABCD", string.Concat(dealt.Substring(i, 4).Order()));
        // Looks across the rounds, too: after "BDAC" the next one must not begin with C.
        for (int i = 4; i < 40; i += 4) Assert.NotEqual(dealt[i - 1], dealt[i]);
    }

    [Fact]
    public void TheWaveOfAMouthRunsOnHoweverLoudItGets()
    {
        var (mouth, face) = (new MouthLineSettings(), new PropertyBlock());
        mouth.ApplyToPropertyBlock(face, volume: 10f);
        // Time has to have passed, for at time 0 any speed would give the same wave.
        world.Run(seconds: 2);
        float before = Wave();
        mouth.ApplyToPropertyBlock(face, volume: 60f);
        // No time passes between the two readings. If the speed went from 1 to 3 at time 2, the
        // product would grow by 4, and the offset would have to fall by 4 for the wave not to
        // jump.
        Assert.Equal(before, Wave(), 0.001f);

        float Wave() => (Time.Now * face.GetFloat("_SlideAutomatically")) + face.GetFloat("_Slid"); // as its shader has it
    }
}
