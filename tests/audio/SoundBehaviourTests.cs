using System.Reflection;
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Audio;

/// <summary>Components that scenes put sounds together from.</summary>
public sealed class SoundBehaviourTests : IDisposable
{
    private readonly TestWorld world = new() { IsHeard = true };
    private readonly AudioManager manager;

    public SoundBehaviourTests()
    {
        world.WriteContent("Sounds/AudioMixerSettings.asset", "AudioMixerSettings: { defaultPreset: Usual }");
        world.WriteContent("Sounds/Usual.template", "SoundSource: {} AudioSourceHelper: {}");
        world.WriteContent("a.sounds", "second: { loop: 1 Tone: { hz: 440 length: 1 } } four: { loop: 4 Tone: { hz: 300 length: 4 } }");
        TimeManager.Init();
        world.Make<CoreClock>();
        manager = world.Make<AudioManager>();
    }

    public void Dispose() => world.Dispose();

    private sealed class CoreClock : Component
    {
        protected internal override void OnFrame() => TimeManager.ManualUpdate();
    }

    private T Build<T>(string name, string text) where T : Component
    {
        world.WriteContent($"{name}.template", text);
        return Assets.Load<SceneObject>(name).Copy().Get<T>();
    }

    private AudioSourceHelper[] Playing => [.. World.Current.Scenes.FindAll<AudioSourceHelper>().Where(static s => s.IsPlaying)];

    [Fact]
    public void ASequenceOverlapsItsParts()
    {
        world.WriteContent("Part.template", "SoundSource: { clip: four } AudioSourceHelper: {}");
        world.WriteContent("Hum.template", "SoundSource: { clip: second loop: yes } AudioSourceHelper: {}");
        var sequencer = Build<QuillfenAudioSequencer>("Sequencer", """
            QuillfenAudioSequencer: { sequence: {
              parts: [
                { partName: a presets: Part release: { 0: 1 1: 0 } }
                { partName: b presets: Hum attack: { 0: 0 .5: 1 } release: { 0: 1 .5: 0 } }
              ]
              outroPart: { partName: end presets: Part }
            } }
            """);
        sequencer.Play();
        world.Run(2.4f);
        Assert.Equal("a", Sounding());
        world.Run(0.2f); // b takes half a second to be there when a begins to go
        Assert.Equal("a b", Sounding());
        world.Run(1.5f);
        Assert.Equal("b", Sounding());
        Assert.Equal(1, Playing.Single().VolumeScale, 0.02f);

        sequencer.Stop(ignoreOutro: false, ignoreEnvelopes: false);
        world.Run(0.25f);
        Assert.Equal("b end", Sounding());
        Assert.Equal(0.5f, Playing.Min(static s => s.VolumeScale), 0.05f);
        sequencer.Stop(ignoreOutro: true, ignoreEnvelopes: true);
        Assert.Equal("", Sounding());
        Assert.Empty(Playing);

        string Sounding() => string.Join(' ', sequencer.GetDebugInfo().Where(static i => i.HasAudioSource).Select(static i => i.PartName));
    }

    [Fact]
    public void ACrossFaderGlidesFromOneSideToTheOther()
    {
        var fader = Build<AudioSourceCrossFader>("Fader", """
            AudioSourceCrossFader: { aAudioSourceHelper: ./A bAudioSourceHelper: ./B normalizedValue: 0 }
            inside: { A: { SoundSource: { clip: second loop: yes } AudioSourceHelper: {} } B: { SoundSource: { clip: four loop: yes } AudioSourceHelper: {} } }
            """);
        fader.SetNormalizedValue(0.25f);
        Assert.Equal([0.25f, 0.75f], Playing.Select(static s => s.VolumeScale).Order());
        fader.CrossfadeClips(1, CrossFaderTargetSource.B);
        world.Run(0.5f);
        Assert.Equal(0.625f, Playing.Single(static s => s.Name == "B").VolumeScale, 0.02f);
        world.Run(0.6f);
        Assert.Equal("B", Playing.Single().Name);
        fader.FadeOutAndStop(0.2f);
        world.Run(0.3f);
        Assert.Empty(Playing);
    }

    [Theory] // pictures a second, on which it must not depend how soon one hears the speed
    [InlineData(60)]
    [InlineData(90)]
    [InlineData(144)]
    public void WhatMovesFasterIsLouderAndRestsInSilence(int pictures)
    {
        var mill = Build<VelocityBasedLoopingSoundController>(
            "Mill", "VelocityBasedLoopingSoundController: { useAudioManagerAudioSource: yes sliderClip: second velocityForMaxValues: 2 }");
        float before = 0;
        world.Step(1, 1f / pictures);
        for (int i = 0; i < pictures / 3; i++)
        {
            mill.VelocityChanged(1);
            world.Step(1, 1f / pictures);
            Assert.InRange(Playing.Single().VolumeScale, before, before + 0.21f);
            before = Playing.Single().VolumeScale;
            if (i == pictures / 12) Assert.Equal(0.39f, before, 0.04f);
        }
        Assert.Equal(0.5f, before, 0.02f);
        world.Run(1.3f);
        Assert.Empty(Playing);
    }

    [Theory] // how the sound gets from one source to the other
    [InlineData("SendAudioEffect", "ReceiveAudioEffect")]
    [InlineData("RouteAudio_Out: { initOnAwake: yes }", "")]
    public void SoundCanComeOutElsewhere(string sender, string receiver)
    {
        world.WriteContent("Receiver.template", "SoundSource: { loop: yes spatialBlend: 0 } RouteAudio_In: { audioSource: . }");
        world.WriteContent("Sounds/RouteAudioSettings.asset", "RouteAudioSettingsData: { receiverBase: Receiver }");
        var from = Build<SoundSource>(
            "From",
            $"SoundSource: {{ clip: four loop: yes spatialBlend: 0 pan: -1 }} AudioSourceHelper: {{}} {(sender.Contains(':') ? sender : sender + ": {}")}");
        if (receiver.Length > 0) Build<SoundSource>("To", $"SoundSource: {{ loop: yes spatialBlend: 0 pan: 1 }} AudioSourceHelper: {{}} {receiver}: {{}}");
        from.SpatialBlend = 0;
        from.Get<AudioSourceHelper>().Play();
        world.Run(0.3f);
        float[] sound = world.Sound.Render(0.2f);
        float left = sound.Where(static (_, i) => i % 2 == 0).Max(Math.Abs), right = sound.Where(static (_, i) => i % 2 == 1).Max(Math.Abs);
        Assert.InRange(right, 0.005f, 1); // the sender stands at the left
        Assert.Equal(receiver.Length > 0 ? 0 : right, left, 0.001f);
    }

    [Fact]
    public void TheWorldIsDullUnderWater()
    {
        world.WriteContent("Sounds/main.mixer", "groups: { Master: speakers } parameters: { MasterPitchShift: Master.pitchShift MasterLowpassFreq: Master.lowPass }");
        typeof(AudioMixerSettings).GetField("spatializerMixer", BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(manager.MixerSettings, Mixer.Main);
        var mixer = Mixer.Main;
        world.WriteContent("a.assets", "Skull: { WorldItemData: {} }");
        world.Make<ManagerBaseCollectionZone>();
        world.Make<WorldItemTrackingManager>();
        world.WriteContent("Water.template", "BuoyancyManager: { qualitySettings: [{}] }");
        Assets.Load<SceneObject>("Water").Copy();
        Build<BuoyancyFluidArea>(
            "Pool",
            "BuoyancyFluidArea: { baseCollectionZone: . surfacePlanePoint: . } BaseCollectionZone: {} BoxCollider: { size: [4 2 4] center: [0 -1 0] isTrigger: yes }");
        var head = Build<Body>("Head", """
            Body: { isKinematic: yes useGravity: no } WorldItem: Skull PhysicsItem: { primaryRigidbody: . } SphereCollider: .1
            BuoyancyBodyController: {} UnderwaterAudioMixerController: { headBuoyancyBody: . underwaterLoopAudioSourceHelper: . }
            SoundSource: { clip: second loop: yes } AudioSourceHelper: {}
            """);
        foreach (var (height, cutoff) in new[] { (1f, 22000f), (0.03f, 22000f), (-0.03f, 1600f), (-1f, 1600f), (0.5f, 22000f) })
        {
            head.Transform.Position = new(0, height, 0);
            world.Step(5);
            mixer!.TryGet("MasterLowpassFreq", out float now);
            Assert.Equal((height, cutoff), (height, now));
        }

        // What a place asks for meanwhile is heard once the head is up again.
        foreach (var (height, cutoff) in new[] { (-1f, 1600f), (0.5f, 2500f) })
        {
            head.Transform.Position = new(0, height, 0);
            world.Step(5);
            if (height < 0f) mixer!.Set("MasterLowpassFreq", 2500f);
            world.Step();
            mixer!.TryGet("MasterLowpassFreq", out float now);
            Assert.Equal((height, cutoff), (height, now));
        }
    }

    [Fact]
    public void AnimationsBringTheirSoundsAtTheirFrames()
    {
        world.WriteContent("wave.clip", "length: 2 rate: 30");
        var figure = Build<AnimationSoundController>("Figure", """
            AnimationSoundController: { positions: [{ transform: . }]
              animationSounds: [{ animationClip: wave animationSoundEvents: [{ frame: 0 audioClip: second } { frame: 15 audioClip: second } { frame: 60 audioClip: second }] }] }
            """);
        figure.PlayAnimationSound(Assets.Load<AnimationClip>("wave"));
        Assert.Single(Playing);
        world.Run(0.6f);
        Assert.Equal(2, Playing.Length);
        figure.StopAnimationSound();
        world.Run(2);
        Assert.Empty(Playing);
    }

    [Fact]
    public void AnEffectFallsSilentWithItsPlace()
    {
        var whistle = Build<StandaloneLoopingEffect>("Whistle", "StandaloneLoopingEffect: { audioClip: second }");
        whistle.Play();
        world.Run(0.2f);
        Assert.Single(Playing);
        whistle.SceneObject.SetActive(false);
        world.Run(0.2f);
        Assert.Empty(Playing);
    }

    [Theory]
    [InlineData(MusicNote.G, MusicNote.C, 5)]
    [InlineData(MusicNote.C, MusicNote.G, 7)]
    [InlineData(MusicNote.A, MusicNote.a, 11)]
    public void NotesAreReachedUpwards(MusicNote from, MusicNote to, int semiTones)
    {
        Assert.Equal(semiTones, MusicNoteCalculator.GetSemiToneBetweenNotes(from, to));
        Assert.Equal(MathF.Pow(2, semiTones / 12f), MusicNoteCalculator.GetPitchForInterval(from, to), 0.001f);
    }
}
