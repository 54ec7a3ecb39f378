/*
 * Each test opens a forest place, lets six seconds pass, brings about something countable, three
 * blossoms in a bed or ten eaten berries, and then uses Hears to wait for the spoken line that
 * fits the count.
 */
using QuillfenVR;

namespace Tidewick.Tests.Forest;

/// <summary>What the gardener and the ranger notice.</summary>
public sealed class ForestHostTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looks once after each 0.2-second slice, so 12 seconds give about sixty looks. A line counts
    /// only if it is still playing at one of them.
    /// </summary>
    private bool Hears(string line, float seconds)
    {
        for (; seconds > 0f; seconds -= 0.2f)
        {
            world.Run(0.2f);
            if (world.Scenes.FindAll<BotVoiceController>().Any(v => v.IsVoicePlayingInProgress && v.GetTalkingAudioSource.Clip?.Name == line)) return true;
        }
        return false;
    }

    [Fact]
    public void TheGardenerCountsWhatIsInTheBed()
    {
        Resort.Open("Forest/AmongTheShrubs");
        world.Run(6f);
        var bed = world.FindAt<FlowerStation>("Garden").Single().Transform.Find("Surface").Get<AttachPoint>();
        // The x offsets come to -0.15, 0 and 0.15 in the bed's own space.
        for (int i = 0; i < 3; i++)
            Assets.Load<AttachItem>("Forest/RoseBlossom")
                .Copy(bed.Transform.ToWorldPoint(new((i - 1) * 0.15f, 0f, 0f)), Quaternion.Identity)
                .ForceAttachTo(bed, playEffects: false, mute: true);
        Assert.True(Hears("clover_three", 12f));
    }

    [Fact]
    public void TheRangerKnowsTheBerryBoard()
    {
        Resort.Open("Forest/InTheGlade");
        world.Run(6f);
        for (int i = 0; i < 10; i++)
        {
            var berry = Assets.Load<EdibleItem>("Forest/Raspberry").Copy(Vector3.Up * 2f, Quaternion.Identity);
            for (int bite = 0; bite < 2; bite++) Rig.Head.Mouth.ForceTakeBiteOfEdibleItem(berry);
            world.Step(4);
        }
        Assert.True(Hears("fern_berries", 12f));
    }
}
