/*
 * Sets its object's height in each frame to that of the sea at its x and z, which stay unchanged.
 */
namespace QuillfenVR.Environment;

/// <summary>Keeps its object on the waves.</summary>
public class MatchOceanHeight : Component
{
    [Authored] private PatchOcean patchOcean;

    protected override void OnFrame()
    {
        if (!patchOcean) return;

        var place = Transform.Position;
        Transform.Position = new Vector3(place.x, patchOcean.SampleWorldspaceOceanHeight(place), place.z);
    }
}
