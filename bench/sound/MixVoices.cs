/*
 * Times one 90th of a second of the engine's sound work for 64 looping sources against a plain
 * loop that adds the same samples into a stereo buffer. Prepare must run first, since it makes the
 * world that Ours steps and fills the samples that both sides use.
 */
namespace Tidewick.Bench;

/// <summary>A frame of 64 sounds, each with a pitch and a place of its own, against adding up 64 that are played as they are.</summary>
public sealed class MixVoices : Benchmark
{
    private const int Count = 64, FrameLength = SoundWorld.Rate / 90;

    private readonly float[] sound = new float[SoundWorld.Rate], sum = new float[FrameLength * 2];
    private World world;
    private int at;

    public override string Name => $"Mixing {Count} sounds for a frame, each pitched and placed | adding them up";
    public override double Target => 12;

    public override void Prepare()
    {
        world = new World();
        new SceneObject("Ear").Add<SoundListener>();
        // At an amplitude of 0.01, 64 voices add up to 0.64 at most in the plain sum.
        for (int i = 0; i < sound.Length; i++) sound[i] = MathF.Sin(i * 0.05f) * 0.01f;
        var clip = SoundClip.FromSamples("hum", sound);
        for (int i = 0; i < Count; i++)
        {
            var source = new SceneObject("Source", null, new Vector3(i - 32, 0, 3)).Add<SoundSource>();
            (source.Clip, source.Loop, source.SpatialBlend, source.Pitch) = (clip, true, 1, 0.8f + (i * 0.007f));
            source.Play();
        }
    }

    public override void Ours() => world.Step(1f / 90f);

    public override void Bare()
    {
        // Wrapping at one frame short of the end keeps at + i inside the array for the whole
        // frame.
        at = (at + FrameLength) % (sound.Length - FrameLength);
        Array.Clear(sum);
        for (int voice = 0; voice < Count; voice++)
        {
            for (int i = 0; i < FrameLength; i++)
            {
                sum[i * 2] += sound[at + i];
                sum[(i * 2) + 1] += sound[at + i];
            }
        }
    }
}
