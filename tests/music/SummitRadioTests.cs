/*
 * Carries a copied radio through two places and checks what its horn sends. Both tests open a
 * place, copy the receiver, mark its intro as played and let two steps pass before they turn the
 * knob to 0.8. The same knob position gives the looping music at the summit and a spoken clip on
 * the hike.
 */
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Music;

/// <summary>A radio that was taken along on the mountain.</summary>
public sealed class SummitRadioTests
{
    [Fact]
    public void OnTheSummitTheLocalStationSendsTheMusicOfThePlace()
    {
        using var world = new TestWorld();
        Resort.Open("Summit");
        world.Run(8f);
        var here = Assets.Load<SceneObject>("GuestRoom/Receiver").Copy(new Vector3(0f, 1.2f, 0.4f), Quaternion.Identity).Get<RadioControllerV2>();
        here.WasIntroPlayed = true;
        world.Step(2);
        here.RadioKnobPos = 0.8f;
        world.Run(1f);
        var horn = here.Transform.Find("Horn").Get<AudioSourceHelper>();
        Assert.Equal(Assets.Load<SoundClip>("Sounds/first_snow"), horn.Clip);
        Assert.True(horn.Loop && MusicManager.Instance.IsPlaying);
        // The horn keeps pace with the manager's own source to a tenth of a second, so it can't
        // simply have started the clip from zero.
        Assert.Equal(MusicManager.Instance.GetCurrentTimeFromPlayingSource(), horn.Time, 0.1f);
        Assert.Equal(1f, MusicManager.Instance.volumeModifierLens);
    }

    [Fact]
    public void OnTheTrailItsWordsStayToBeReadFromStopToStop()
    {
        using var world = new TestWorld();
        Resort.Open("Hiking");
        world.GoTo("Hiking/AtTheGate");
        var radio = Assets.Load<SceneObject>("GuestRoom/Receiver").Copy(new Vector3(0f, 1.2f, 0.4f), Quaternion.Identity).Get<RadioControllerV2>();
        radio.WasIntroPlayed = true;
        world.Step(2);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(radio.GrabbableItem);
        radio.RadioKnobPos = 0.8f;
        world.Run(1f);
        var horn = radio.Transform.Find("Horn").Get<AudioSourceHelper>();
        Assert.Equal(Assets.Load<SoundClip>("Sounds/radio_trail"), horn.Clip);

        // Watched only once the clip runs, so the flag can tell of nothing but an end during the
        // walk.
        bool hasEnded = false;
        ((ICaptionTrigger)radio).OnStoppedPlayingCaptionedAudio += (_, _) => hasEnded = true;
        world.GoTo("Hiking/TrailNorth");
        Assert.True(horn.IsPlaying);
        Assert.False(hasEnded);
    }
}
