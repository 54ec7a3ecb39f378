/*
 * Plays through what a guest hears at the sea: shells that tell stories, the muffling under water
 * and a whale's song. The tests open a scene, move head or hand by short scripts or teleport the
 * guest, and then look for playing sources by the beginning of their clip's name, or read the
 * mixer. Captions are compared with the words of the clip that is telling.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Audio;

/// <summary>What the sea tells.</summary>
public sealed class BeachSoundTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AShellTellsItsStoriesToAnEar()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        Resort.Open("Beach");
        var hand = Rig.Hands[1].InteractionHandController;
        var shell = Find<PickupableItem>("Shell-2");
        Play("0: { right: { at: [.3 1.2 .4] grip: down } }", 0.2f);
        // The shell is brought to the hand's grab point first, so that it is held without an
        // offset.
        shell.Rigidbody.SetPose(hand.GetGrabPointPos(), Quaternion.Identity);
        hand.GrabGrabbable(shell);
        world.Run(0.5f);

        var told = new List<string>();
        for (int i = 0; i < 2; i++)
        {
            // The hand is away from the ear here. On the second pass this also shows that the
            // first story fell silent when the shell was taken down.
            Assert.Null(Telling());
            Play("0: { right: { at: [.2 1.62 .02] in: 20 } }", 1.5f);
            told.Add(Telling());
            Assert.Contains(
                World.Current.Scenes.FindAll<CaptionBoxController>(),
                c => Assets.Load<SoundClip>($"Sounds/{told[^1]}").Words.StartsWith(c.Caption.Text.Split('\n')[0]));
            Play("0: { right: { at: [.3 1.2 .4] in: 20 } }", 4f);
        }
        Assert.Equal(2, told.Distinct().Count());
    }

    [Fact]
    public void WhoDivesHearsTheSeaFromWithin()
    {
        Resort.Open("Beach");
        // Above, below and above again: the third row shows that the muffling is undone on coming
        // up.
        foreach (var (height, cutoff) in new[] { (1.6f, 22000f), (-0.9f, 1600f), (1.6f, 22000f) })
        {
            Play($"0: {{ head: {{ at: [7 {height} 2] }} }}", 0.5f);
            AudioManager.Instance.MixerSettings.SpatializerMixer.TryGet("MasterLowpassFreq", out float now);
            Assert.Equal((height, cutoff), (height, now));
        }
    }

    [Fact]
    public void AWhaleSingsToWhoDivesAndFallsSilentBehindThem()
    {
        Resort.Open("DiveSite");
        Assert.Empty(Whale);
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("DiveSite/AtTheWhale"), instant: true);
        // Looks every 0.1 s for up to 10 s and stops as soon as the song plays.
        for (int i = 0; i < 100 && !Whale.Any(); i++) world.Run(0.1f); // the song is still being made
        Assert.Single(Whale);
        world.GoTo("Boatyard/AtTheCapstan");
        Assert.Empty(Whale);
    }

    private static IEnumerable<AudioSourceHelper> Whale =>
        World.Current.Scenes.FindAll<AudioSourceHelper>().Where(static s => s.IsPlaying && s.Clip.Name.StartsWith("whale_"));

    /// <summary>
    /// Gives null when no shell tells, and throws when two do at once.
    /// </summary>
    private static string Telling() =>
        World.Current.Scenes.FindAll<AudioSourceHelper>().SingleOrDefault(static s => s.IsPlaying && s.Clip.Name.StartsWith("shell_"))?.Clip.Name;
}
