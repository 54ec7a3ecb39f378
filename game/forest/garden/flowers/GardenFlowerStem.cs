using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Grows under a blossom, and is gone when that is taken off.</summary>
public class GardenFlowerStem : PropertyItem
{
    private const float GrowVolume = 0.4f;

    [Authored] private AttachItem attachItem;

    // Where the blossom sits, and by what the stem stands in the garden.
    [Authored] private AttachPoint flowerStemAttach, gardenAttach;
    [Authored] private ClipPlayer growFlowerAnimation;
    [Authored] private ParticleSystem growPFX;
    [Authored] private SoundClip growClip;
    [Authored] private OneShotEffect detachFlower1FX;

    public AttachItem AttachItem => attachItem;
    public AttachPoint FlowerStemAttach => flowerStemAttach;
    public AttachPoint GardenAttach => gardenAttach;

    /// <summary>Puts a new stem under a blossom, which sits on it from then on.</summary>
    internal static GardenFlowerStem GrowUnder(GardenFlowerStem template, AttachItem flower)
    {
        var stem = SpawnUtils.SpawnFromTemplate(template, flower.Transform.Position, flower.Transform.Rotation);
        flower.MoveTo(stem.flowerStemAttach);
        return stem;
    }

    protected override void FlexibleAwake()
    {
        growFlowerAnimation.Play();
        growPFX.Play();
        if (growClip != null) AudioManager.Instance?.Play(growClip, Transform, GrowVolume);
        TimeManager.Invoke(StopParticles, growFlowerAnimation.Clip.Length);
    }

    private void StopParticles() => growPFX.Stop();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        flowerStemAttach.OnChildDetached += Top_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        flowerStemAttach.OnChildDetached -= Top_OnChildDetached;
    }

    protected override void OnDestroyed()
    {
        TimeManager.CancelInvoke(StopParticles);
        base.OnDestroyed();
    }

    private void Top_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        if (detachFlower1FX != null) OneShotEffectManager.Instance?.PlayEffect(detachFlower1FX, point.Transform.Position);
        Destroy(SceneObject);
    }
}
