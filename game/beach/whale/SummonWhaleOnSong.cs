using QuillfenVR;

/// <summary>Calls the whale with its song.</summary>
public class SummonWhaleOnSong : Component
{
    [Authored] private SongListener listener;
    [Authored] private string song = "";
    [Authored] private UniqueObjectData WhaleData;

    protected override void OnEnabled() => listener.RegisterSong(song, Summon);
    protected override void OnDisabled() => listener.DeregisterSong(song, Summon);

    private void Summon()
    {
        if (UniqueObjectManager.Instance.UniqueObjectExists(WhaleData)) UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WhaleController>(WhaleData).DemoSummon(instant: false);
    }
}
