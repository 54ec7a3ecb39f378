/*
 * Holds the sea and fog values for one place and offers them to a manager while it is enabled.
 * OnEnabled looks the manager up and registers, upon which the manager chooses anew among its
 * markers; OnDisabled takes the marker out again. The manager copies the values instead of
 * watching them, so a later write shows only after InformManagerOfChanges or when this marker is
 * next applied.
 */
namespace QuillfenVR.Environment;

/// <summary>How sea and fog look around here. The marker nearest to where the player stands counts.</summary>
public class EnvironmentSettingsMarker : Component
{
    [Authored] private UniqueObjectData uniqueObjectDataOfManager;

    // The sea; see PatchOcean.
    [Authored] private float surfaceY;
    /// <summary>
    /// One wave is a full turn, so 123.42 gives about 19.6 waves across map space (123.42 / 6.283).
    /// The height of 0.15 lifts the water by 0 to 0.075.
    /// </summary>
    [Authored] private float displacementUVScale = 123.42f, displacementMaxHeight = 0.15f;
    [Authored] private Vector2 crestsUVScale = Vector2.One, crestsUVOffset;
    [Authored] private float crestsDistortion = 0.28f, crestsDistortionSpeed = 0.049f;
    [Authored] private bool flippedRenderQueueForUnderWaterCamera;
    [Authored] private float underwaterWallDistance = 1f;

    // The fog; see EnvironmentFog.
    [Authored] private float underwaterTintMaxDepth = 2f;
    [Authored] private Color fogTint = Color.White;
    [Authored] private float fogStart, fogEnd = 1f, maskFade;
    [Authored] private bool useLocalizedFog;

    /// <summary>Half the sides of the fog's box, around the marker.</summary>
    [Authored] private Vector3 localizedFogExtents;

    private EnvironmentSettingsManager environmentSettingsManager;

    public float SurfaceY => surfaceY;
    public float DisplacementUVScale => displacementUVScale;
    public float DisplacementMaxHeight => displacementMaxHeight;
    public Vector2 CrestsUVScale => crestsUVScale;
    public Vector2 CrestsUVOffset => crestsUVOffset;
    public float CrestsDistortion => crestsDistortion;
    public float CrestsDistortionSpeed => crestsDistortionSpeed;
    public bool FlippedRenderQueueForUnderWaterCamera => flippedRenderQueueForUnderWaterCamera;
    public float UnderwaterWallDistance => underwaterWallDistance;
    public float FogStart => fogStart;
    public float FogEnd => fogEnd;
    public float MaskFade => maskFade;
    public bool UseLocalizedFog => useLocalizedFog;

    // Who writes these, or moves the marker, calls InformManagerOfChanges.
    public float UnderwaterTintMaxDepth { get => underwaterTintMaxDepth; set => underwaterTintMaxDepth = value; }
    public Color FogTint { get => fogTint; set => fogTint = value; }
    public Vector3 LocalizedFogExtents { get => localizedFogExtents; set => localizedFogExtents = value; }

    /// <summary>
    /// In world space, from the marker's position at the time of the call; extents of (2, 1, 2)
    /// make a box of 4 by 2 by 4.
    /// </summary>
    public Bounds GetLocalizedFogBounds() => new(Transform.Position, localizedFogExtents);

    public void InformManagerOfChanges()
    {
        // The manager copies its current marker, which may be another one; then nothing of this
        // one shows yet.
        if (environmentSettingsManager) environmentSettingsManager.UpdateFromCurrentMarker();
    }

    protected override void OnEnabled()
    {
        environmentSettingsManager = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<EnvironmentSettingsManager>(uniqueObjectDataOfManager);
        if (environmentSettingsManager) environmentSettingsManager.RegisterSettingsMarker(this);
    }

    protected override void OnDisabled()
    {
        if (environmentSettingsManager) environmentSettingsManager.UnregisterSettingsMarker(this);
        // From here on InformManagerOfChanges does nothing until the marker is enabled again.
        environmentSettingsManager = null;
    }
}
