using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Calls the whale with its song.</summary>
public class SummonWhaleOnSong : Component
{
    [Authored] private SongListener listener;
    [Authored] private string song = "";
    [Authored] private UniqueObjectData WhaleData;

    /// <summary>It was right: the whale takes a while. Where the player looks meanwhile.</summary>
    [Authored] private OneShotEffect answer;
    [Authored] private Transform sheet;
    [Authored] private SoundClip answerSound;

    protected override void OnEnabled() => listener.RegisterSong(song, Summon);
    protected override void OnDisabled() => listener.DeregisterSong(song, Summon);

    private void Summon()
    {
        if (!UniqueObjectManager.Instance.UniqueObjectExists(WhaleData)) return;

        OneShotEffectManager.Instance.PlayEffect(answer, sheet.Position, sheet.Rotation);
        AudioManager.Instance.Play(answerSound, sheet.Position);
        UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WhaleController>(WhaleData).DemoSummon(instant: false);
    }
}
