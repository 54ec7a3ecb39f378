using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Engine.Synthesis;

namespace Tidewick.Tests.Audio;

/// <summary>What a guest hears on the terrace, by measure: nobody listens here.</summary>
public sealed class TerraceSoundTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Mixer mixer;

    public TerraceSoundTests()
    {
        Resort.Open("Resort");
        mixer = AudioManager.Instance.MixerSettings.SpatializerMixer;
        world.Run(2.2f); // the music has begun
    }

    public void Dispose() => world.Dispose();

    private static TeleportZone Zone(string name) => World.Current.Scenes.FindAll<TeleportZone>().Single(z => z.Name == name);

    private void GoTo(string zone)
    {
        TeleportManager.Instance.Teleport(Zone(zone).TeleportZoneData, false);
        world.Run(1.2f);
    }

    /// <summary>Decibels of one group of sounds over some seconds, and of what lies above 1500 Hz in it.</summary>
    private (double All, double Highs) Hear(string group, float seconds = 1)
    {
        foreach (string other in new[] { "AmbVolume", "SFXVolume", "MusicVolume", "VOVolume" }) mixer.Set(other, other == group ? 0 : Decibels.Silence);
        world.Step(3);
        var sound = new List<float>();
        for (int i = 0; i < seconds * 90; i++)
        {
            world.Step();
            sound.AddRange(world.Sound.Render(TestWorld.Frame));
        }
        float[] mono = [.. sound.Chunk(2).Select(static s => (s[0] + s[1]) / 2)], highs = new float[mono.Length];
        for (int i = 8; i < mono.Length; i++) highs[i] = mono[i] - mono.AsSpan(i - 8, 8).ToArray().Average();
        return (Levels.Loudness(mono, whole: true), Levels.Loudness(highs, whole: true));
    }

    [Fact]
    public void TheHornIsHeardBesideItAndNotFarAway()
    {
        GoTo("AtTheRailing");
        var near = Hear("MusicVolume", 4);
        GoTo("AtTheStove");
        var far = Hear("MusicVolume", 4);
        Assert.InRange(near.All, -48, -30);
        Assert.InRange(far.All, -80, near.All - 8);
    }

    [Fact]
    public void ATapeSilencesTheHornUntilItIsTakenOut()
    {
        var song = World.Current.Scenes.FindAll<ExternalMusic>(includeInactive: true)[0].SceneObject;
        Assert.True(MusicManager.Instance.IsPlaying);
        song.SetActive(true);
        world.Run(1);
        Assert.False(MusicManager.Instance.IsPlaying);
        song.SetActive(false);
        world.Run(0.2f);
        Assert.True(MusicManager.Instance.IsPlaying);
    }

    [Fact]
    public void TheCabinKeepsTheSeaOut()
    {
        GoTo("AtTheRailing");
        var outside = Hear("AmbVolume", 2);
        GoTo("InTheCabin");
        var inside = Hear("AmbVolume", 2);
        Assert.InRange(outside.All, -50, -28);
        Assert.True(inside.All < outside.All - 4, $"{outside} {inside}");
        Assert.True(inside.Highs < outside.Highs - 12, $"{outside} {inside}");
    }
}
