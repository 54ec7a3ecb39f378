/*
 * Plays a copy of each one-shot effect under Effects and checks that none reports its end while a
 * particle still has visible time left. The handler takes a stopped effect off the list and notes
 * particles that were cut short. The world runs until that list is empty, for at most 20 seconds.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Effects;

/// <summary>Bursts of particles that go back to rest by themselves.</summary>
public sealed class OneShotEffectTests : IDisposable
{
    private const float Unseen = 0.05f; // seconds
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void NoneRestsBeforeItsLastParticleIsGone()
    {
        world.Make<AudioManager>(); // some sound as they emit
        var playing = new List<OneShotEffect>();
        var cutShort = new List<string>();
        foreach (var thing in Assets.LoadAll<SceneObject>("Effects"))
        {
            if (!thing.TryGet(out OneShotEffect template)) continue;

            var effect = template.Copy();
            playing.Add(effect);
            effect.OnStopped += Stopped;
            effect.Play(mute: true);
        }
        // Without enough effects found, both checks for emptiness below would pass without having
        // tested anything.
        Assert.True(playing.Count > 30);
        for (int seconds = 0; playing.Count > 0 && seconds < 20; seconds++) world.Run(1f);
        Assert.Empty(playing);
        Assert.Empty(cutShort);

        void Stopped(OneShotEffect effect)
        {
            playing.Remove(effect);
            foreach (var system in effect.AllBelow<ParticleSystem>())
                foreach (var particle in system.Particles)
                    if (particle.remaining > Unseen) cutShort.Add($"{effect.Name} {particle.remaining}");
        }
    }
}
