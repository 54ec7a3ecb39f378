using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>What all machines need that set off the geyser: its water, and the tree whose speakers sing to it.</summary>
public abstract class GeyserFountainShow : Component
{
    private const float MusicFadeTime = 1f; // seconds
    private const float MiddleOfJets = 1.5f; // metres

    [Authored] private UniqueObjectData fountainUnique, speakerTreeUnique;

    /// <summary>How the water swells, and how it plays.</summary>
    [Authored] private AnimationClip inflationAnimation, showAnimation;
    [Authored] private MusicSongCollectionData GeyserSongCollection;

    private MusicSource SpeakerTreeMusicSource;

    protected ClipPlayer fountainAnimation;

    protected UniqueObjectData SpeakerTree => speakerTreeUnique;
    protected AnimationClip InflationAnimation => inflationAnimation;
    protected AnimationClip ShowAnimation => showAnimation;

    protected override void OnEnabled()
    {
        SpeakerTreeMusicSource = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MusicSource>(speakerTreeUnique);
        fountainAnimation = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<ClipPlayer>(fountainUnique);
        CalmFountain();
    }

    protected void CalmFountain()
    {
        if (fountainAnimation == null) return; // it goes with the place

        fountainAnimation.Stop();
        fountainAnimation.SetToNormalizedTimeAndSample(inflationAnimation, 0f);
    }

    /// <summary>The tree sings, and eyes that were on the controls turn to the water.</summary>
    protected void BeginShow()
    {
        MusicManager.Instance.Play(GeyserSongCollection, SpeakerTreeMusicSource, 0f, 0f, crossfade: false, 0f, MusicManager.NextSong);
        DesktopPlayer.Show(fountainAnimation.Transform.Position + (Vector3.Up * MiddleOfJets));
    }

    /// <summary>The place has its own music back.</summary>
    protected void EndSong()
    {
        if (MusicManager.Instance.Alive is { } music && music.CurrentSongCollection == GeyserSongCollection)
            music.ReturnToDefaultMusic(MusicFadeTime, MusicFadeTime);
    }
}
