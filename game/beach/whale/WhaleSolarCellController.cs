using QuillfenVR.Audio;

/// <summary>A solar cell that has lain under water, and works only without the dust.</summary>
public class WhaleSolarCellController : Component
{
    [Authored] private ParticleSystem dustPfx, sparklesPfx;
    [Authored] private AudioSourceHelper cleanAudio;

    public bool IsClean { get; private set; }

    public void Clean()
    {
        dustPfx.SceneObject.SetActive(false);
        sparklesPfx.Play();
        cleanAudio.Play();
        IsClean = true;
    }
}
