/*
 * Lends out sound sources and takes them back. Resize fills the pool, GetAudioSourceFromPool moves
 * a source from the pooled list to the used one, and ReturnAudioSourceToPool moves it back,
 * silenced and switched off. The two lists together hold as many entries as Capacity says.
 */
namespace QuillfenVR.Audio;

/// <summary>Sources for sounds that nobody keeps a component for. The one that came back first goes out first.</summary>
public class AudioSourceHelperPool(Transform home)
{
    private const string SourceName = "Temporary QuillfenAudioSource";

    private readonly List<AudioSourceHelper> pooledSources = [], usedSources = [];

    public int Capacity { get; private set; }
    public int PooledCount => pooledSources.Count;
    public int UsedCount => usedSources.Count;

    public bool InUse(AudioSourceHelper source) => usedSources.Contains(source);
    public bool Owns(AudioSourceHelper source) => InUse(source) || pooledSources.Contains(source);

    public void Resize(int newCapacity)
    {
        if (newCapacity < Capacity) throw new NotImplementedException("Shrinking the QuillfenAudioSourcePool is not currently implemented.");

        for (; Capacity < newCapacity; Capacity++) CreateNewAudioSource();
    }

    /// <summary>
    /// Leaves Capacity alone, because it also replaces lost sources, which are counted already.
    /// </summary>
    private void CreateNewAudioSource()
    {
        var source = new SceneObject(SourceName).Add<AudioSourceHelper>();
        PrepareAudioSourceForPool(source);
        pooledSources.Add(source);
    }

    /// <summary>None when all are in use.</summary>
    public AudioSourceHelper GetAudioSourceFromPool()
    {
        // With 8 in use, 2 of them destroyed, two new ones are made and one goes out: 7 used, 1
        // pooled.
        if (pooledSources.Count == 0)
        {
            // Some may have gone down with whatever they were hung on.
            for (int lost = usedSources.RemoveAll(static s => s == null); lost > 0; lost--) CreateNewAudioSource();
            if (pooledSources.Count == 0) return null;
        }

        var source = pooledSources[0];
        pooledSources.RemoveAt(0);
        usedSources.Add(source);
        source.SceneObject.SetActive(true);
        return source;
    }

    public void ReturnAudioSourceToPool(AudioSourceHelper source)
    {
        // Removing doubles as the check: a source from elsewhere, or one returned twice, is not in
        // this list and is left untouched.
        if (!usedSources.Remove(source))
        {
            Log.Error("Tried returning an audio source to a pool it didn't originate from.", source);
            return;
        }
        PrepareAudioSourceForPool(source);
        pooledSources.Add(source);
    }

    private void PrepareAudioSourceForPool(AudioSourceHelper source)
    {
        source.ForgetFinishHandlers(); // they were the last user's
        // Comes after the handlers are gone, so that the last user hears nothing of this stop.
        source.Stop();
        source.Transform.SetParent(home, keepWorldPose: false);
        source.SceneObject.SetActive(false);
    }
}
