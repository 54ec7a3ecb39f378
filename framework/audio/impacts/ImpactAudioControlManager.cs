namespace QuillfenVR.Audio;

/// <summary>Chooses and plays the sound of two things that meet.</summary>
public static class ImpactAudioControlManager
{
    // Metres a second: softer ones are silent, from the second on it is a hard blow, from the third on it is as loud as can be.
    private const float MIN_IMPACT_VELOCITY = 0.5f, MIN_REGULAR_IMPACT_VELOCITY = 3f, HIGH_IMPACT_VELOCITY_VOLUME = 5f;

    /// <summary>Plays the sound that was chosen for the pair, or else that of their materials.</summary>
    /// <param name="size">Of the impacting item, in metres.</param>
    public static void ImpactSound(
        WorldItemData impactWorldItemData, SurfaceTypeData impactSurfaceType, WorldItemData otherWorldItemData, SurfaceTypeData otherSurfaceType,
        Vector3 contactPoint, float impactVelocity, float size = 0.1f)
    {
        if (impactVelocity < MIN_IMPACT_VELOCITY || !AudioManager.Instance) return;

        var matrix = QuillfenVRSettings.Instance?.ImpactAudioMatrix;
        if (matrix == null)
        {
            Log.Error("QuillfenVRSettings does not have a reference to ImpactAudioMatrix");
            return;
        }
        var type = impactVelocity <= MIN_REGULAR_IMPACT_VELOCITY ? ImpactAudioData.ImpactAudioTypes.SlowImpact : ImpactAudioData.ImpactAudioTypes.Impact;
        var data = matrix.GetAppropriateImpactAudioData(type, impactWorldItemData, impactSurfaceType, otherWorldItemData, otherSurfaceType);
        float volume = MathF.Min((impactVelocity - MIN_IMPACT_VELOCITY) / (HIGH_IMPACT_VELOCITY_VOLUME - MIN_IMPACT_VELOCITY), 1f);
        var clip = data is null
            ? ImpactSounds.Find(MaterialOf(impactSurfaceType), MaterialOf(otherSurfaceType), size, impactVelocity, out volume)
            : data.GetAudioClipByType(type);
        if (clip == null) Log.Warning($"Missing Impact Audio:{impactWorldItemData}vs {otherWorldItemData},{otherSurfaceType}");
        else AudioManager.Instance.Play(clip, contactPoint, volume, SharedRandom.Range(0.9f, 1.1f));
    }

    private static SoundMaterial MaterialOf(SurfaceTypeData surface) => surface == null ? SoundMaterial.Wood : surface.Sound;
}
