using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Assets that the whole framework shares, chosen by designers.</summary>
public class QuillfenVRSettings : SingletonBehaviour<QuillfenVRSettings>
{
    [Authored] private Material grabHighlightMaterial;
    [Authored] private Material attachHighlightMaterial;
    [Authored] private ImpactAudioMatrix impactAudioMatrix;

    public Material GrabHighlightMaterial => grabHighlightMaterial;
    public Material AttachHighlightMaterial => attachHighlightMaterial;
    public ImpactAudioMatrix ImpactAudioMatrix => impactAudioMatrix;
}
