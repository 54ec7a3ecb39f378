/*
 * Each time it is enabled, picks one of two materials by platform or by hardware and gives the
 * renderer a new material made from it; without a match, or with the chosen material unassigned,
 * the renderer keeps what it has.
 */
namespace QuillfenVR;

/// <summary>Gives a renderer the material of the headset in use, as for pictures of its controllers.</summary>
public class PlatformDependentMaterial : Component
{
    [Authored] private Renderer matRenderer;
    [Authored] private Material oculusMaterial;
    [Authored] private Material viveMaterial;
    [Authored] private bool useHardwareInsteadOfPlatform;

    protected override void OnEnabled()
    {
        if (matRenderer == null) return;

        var material = useHardwareInsteadOfPlatform ? ByHardware() : ByPlatform();
        if (material != null) matRenderer.Material = new Material(material);
    }

    private Material ByPlatform() => FenPlatformManager.CurrentPlatform switch
    {
        PlatformType.Oculus => oculusMaterial,
        PlatformType.SteamVR => viveMaterial,
        _ => null,
    };

    /// <summary>
    /// The guarded arm ignores the switched value and asks the manager, so Quest and Pico4 get
    /// oculusMaterial, while WindowsMR matches nothing.
    /// </summary>
    private Material ByHardware() => FenPlatformManager.CurrentHardware switch
    {
        HardwareType.Rift => oculusMaterial,
        _ when FenPlatformManager.IsAndroidMobile() => oculusMaterial,
        HardwareType.Vive or HardwareType.SteamVRCompatible => viveMaterial,
        _ => null,
    };
}
