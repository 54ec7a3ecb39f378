/*
 * Checks two separate steps between sound and a face. The first test hands an
 * AvatarLipSyncController made-up viseme weights through the fake Voice and reads the face's blend
 * shapes after each world step. The second feeds sine waves to a VisemeReader and looks at which
 * viseme comes to lead, with no world or face involved.
 */
using QuillfenVR;

namespace Tidewick.Tests.Avatars;

/// <summary>A face that follows what a runtime hears.</summary>
public sealed class LipSyncTests
{
    private sealed class Voice : ILipSyncContext
    {
        /// <summary>
        /// The test writes into this array between steps, and Visemes exposes the same memory, so
        /// new values count without setting the context again.
        /// </summary>
        public readonly float[] Heard = new float[15];
        public bool IsPlaying { get; set; } = true;
        public float LaughterScore { get; set; }
        public ReadOnlySpan<float> Visemes => Heard;
    }

    [Fact]
    public void AMouthShowsTheStrongestSoundAndLaughs()
    {
        using var world = new TestWorld();
        world.WriteContent(
            "Models/talker.models",
            "talker: { jaw: { bone: jaw ball: [.1 .1 .1] shapes: { open: { ball: [.1 .12 .1] } laugh: { ball: [.12 .1 .1] } smile: { ball: [.11 .1 .1] } } } }");
        world.WriteContent("Talker.template", """
            SkinnedMeshRenderer: talker
            AvatarLipSyncController: { faceRenderer: . laughterBlendShape: laugh speechInhibitedBlendShapes: smile
              visemeMappings: [{ PluginViseme: 10 ModelViseme: open } { PluginViseme: 13 ModelViseme: open } { PluginViseme: 1 ModelViseme: pout }] }
            """);
        var face = Assets.Load<SkinnedMeshRenderer>("Talker").SceneObject.Copy().Get<SkinnedMeshRenderer>();
        Assert.Contains(world.Warnings, static w => w.Contains("'pout'"));
        float Weight(string shape) => face.BlendShapeWeight(face.BlendShapeIndex(shape));
        var voice = new Voice();
        face.Get<AvatarLipSyncController>().LipSyncContext = voice;

        face.SetBlendShapeWeight("smile", 80f);
        (voice.Heard[10], voice.Heard[13]) = (0.5f, 0.25f);
        // Visemes 10 and 13 both map to "open", and the stronger one counts: 0.5 gives 50, where a
        // sum would give 75. Speech also brings the smile down from 80 to 20.
        world.Step();
        Assert.Equal((50f, 20f, 0f), (Weight("open"), Weight("smile"), Weight("laugh")));

        voice.LaughterScore = 0.5f;
        world.Step();
        // A laughter score of 0.5 is already enough for the full 100.
        Assert.Equal(100f, Weight("laugh"));

        voice.IsPlaying = false;
        voice.Heard[10] = 1f;
        world.Step();
        // The louder sound would give 100, so a mouth still at 50 shows that a context which isn't
        // playing is left unread.
        Assert.Equal(50f, Weight("open"));
    }

    [Theory]
    [InlineData(200f, 0.3f, 14)] // a hum rounds the lips
    [InlineData(775f, 0.3f, 10)]
    [InlineData(1400f, 0.3f, 12)]
    [InlineData(5000f, 0.3f, 7)] // a hiss
    [InlineData(775f, 0.002f, -1)] // somebody far away
    public void AVoiceShapesTheMouth(float hertz, float loudness, int viseme)
    {
        var samples = Enumerable.Range(0, 800).Select(i => loudness * MathF.Sin(i * hertz * MathF.Tau / Microphone.Rate)).ToArray();
        var reader = new VisemeReader();
        // Twenty reads of 0.05 seconds make one second of steady tone, which gives the weights
        // time to settle.
        for (int i = 0; i < 20; i++) reader.Read(samples, 0.05f);
        var visemes = reader.Visemes.ToArray();
        // FindIndex gives -1 when no weight is above 0.5, which is just what the quiet row
        // expects.
        Assert.Equal(viseme, Array.FindIndex(visemes, static v => v > 0.5f));
        Assert.InRange(visemes.Sum(), viseme < 0 ? 0f : 0.5f, viseme < 0 ? 0.01f : 1.01f);
    }
}
