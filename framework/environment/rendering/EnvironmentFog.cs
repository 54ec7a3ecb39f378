using System.Collections;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace QuillfenVR.Environment;

/// <summary>Fog, and the colour that water gives to what lies in it. Changes show with the next frame, all of them at once.</summary>
/// <remarks>It also colours the <see cref="PatchOcean"/> and what the sky shows below the horizon: as the water is where it is deepest.</remarks>
public class EnvironmentFog : Component
{
    // Where the surface lies, and how deep is deep, in a place without water: everything is near the surface.
    private const float MagicSurfaceY = 10000f, MagicMaxDepth = 1000000f;

    private static readonly PropertyName WorldToMapspace = "_WorldToMapspace", FogParams = "_EnvironmentFogParams";
    private static readonly PropertyName LocalizedFogCenter = "_LocalizedFogCenter", LocalizedFogExtents = "_LocalizedFogExtents";
    private static readonly PropertyName TintTexture = "_TintTexture", WaterTint = "_WaterTint", WaterGlobalAlpha = "_WaterGlobalAlpha";
    private static readonly PropertyName OceanRegionLocal = "OCEAN_REGION_LOCAL", HasTint = "WATER_TINT";

    /// <summary>The one that is to be seen; others may wait for their turn.</summary>
    private static readonly PerWorld<EnvironmentFog> Shown = new();

    [Authored] private SkyboxRenderer sky;
    [Authored] private PatchOcean patchOcean;

    /// <summary>Metres below the surface at which the end of the gradient is reached.</summary>
    [Authored] private float underwaterTintMaxDepth = 4f;

    /// <summary>The water's colours from the surface down; their alpha says how much of a thing's own colour is lost.</summary>
    [Authored] private Gradient tintGradient;
    [Authored] private Color fogTint = Color.White;

    // Metres. Up to an end of 1 the air is clear.
    [Authored] private float fogStart, fogEnd = 1f;

    /// <summary>How much of the sky stays free of fog.</summary>
    [Authored] private float maskFade;

    /// <summary>Whether the water is only in a box, as in a bath; relative to this object.</summary>
    [Authored] private bool useLocalizedFog;
    [Authored] private Bounds localizedFogBounds;

    private bool propertiesDirty;
    private Texture tintGradientTexture;

    public SkyboxRenderer Sky => sky;
    public float UnderwaterTintMaxDepth { get => underwaterTintMaxDepth; set => Set(ref underwaterTintMaxDepth, value); }
    public Color FogTint { get => fogTint; set => Set(ref fogTint, value); }
    public float FogStart { get => fogStart; set => Set(ref fogStart, value); }
    public float FogEnd { get => fogEnd; set => Set(ref fogEnd, value); }
    public float MaskFade { get => maskFade; set => Set(ref maskFade, value); }
    public bool UseLocalizedFog { get => useLocalizedFog; set => Set(ref useLocalizedFog, value); }
    public Bounds LocalizedFogBounds { get => localizedFogBounds; set => Set(ref localizedFogBounds, value); }

    /// <summary>Colours are added up as light here, on all devices.</summary>
    public static bool UseLinear => true;

    /// <summary>Switches fog and water colours off for a while, as for a picture of a single thing.</summary>
    public static void SetGlobalFogEnable(bool isOn) => Shader.Globals.SetFloat(WaterGlobalAlpha, isOn ? 1f : 0f);

    protected override void OnCreated()
    {
        SetGlobalFogEnable(true);
        if (tintGradient is not null) tintGradientTexture = tintGradient.ToTexture();
        propertiesDirty = true;
    }

    protected override void OnEnabled()
    {
        Start(RefreshAfterThisFrame());
        TeleportManager.Instance?.OnTeleport += TeleportManager_OnTeleport;
    }

    protected override void OnDisabled()
    {
        UpdateMaterialProperties(disabled: true);
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
        if (IsPlayerHere)
        {
            TeleportManager.Instance.OnTeleport -= ClearAirOnArrival;
            TeleportManager.Instance.OnTeleport += ClearAirOnArrival;
        }
        else TimeManager.Invoke(ClearAir, 0.001f); // if no other fog takes over
    }

    protected override void OnDestroyed() => Destroy(tintGradientTexture);

    protected override void OnFrame()
    {
        if (propertiesDirty) UpdateMaterialProperties(disabled: false);
    }

    /// <summary>The air stays as it is for who stays.</summary>
    private bool IsPlayerHere =>
        TeleportManager.Instance?.CurrentZone.Alive is { } zone && zone.SceneObject.Scene == SceneObject.Scene
        && (GetAbove<ScenePlace>(includeInactive: true) is not { } place || place == zone.GetAbove<ScenePlace>(includeInactive: true));

    private static void ClearAirOnArrival(TeleportZone target, TeleportZone previous)
    {
        TeleportManager.Instance.OnTeleport -= ClearAirOnArrival;
        ClearAir();
    }

    /// <summary>Keeps fog from following the player to another place.</summary>
    private static void ClearAir()
    {
        if (Shown.Value == null || !Shown.Value.IsActive) Shader.Globals.SetVector(FogParams, default);
    }

    /// <summary>Shows all values now.</summary>
    /// <param name="disabled">Takes the water's colours away.</param>
    public void UpdateMaterialProperties(bool disabled)
    {
        propertiesDirty = false;
        if (!disabled) Shown.Value = this;
        var deepest = tintGradient is null ? Color.Clear : tintGradient.Evaluate(1f);
        if (patchOcean != null)
        {
            patchOcean.Color = deepest;
            if (!disabled && patchOcean.IsActive) patchOcean.ShowSurface(); // fog without a sea may have been before the eyes
        }
        else
        {
            Shader.Globals.SetMatrix(WorldToMapspace, Matrix4x4.Identity);
            PatchOcean.SetGlobalWaterParams(MagicSurfaceY, 0f, 1f);
        }

        Shader.SetGlobalKeyword(OceanRegionLocal, useLocalizedFog);
        if (useLocalizedFog)
        {
            Shader.Globals.SetVector(LocalizedFogCenter, new Vector4(localizedFogBounds.center + Transform.Position, 0f));
            Shader.Globals.SetVector(LocalizedFogExtents, new Vector4(localizedFogBounds.extents, 0f));
        }
        float depth = patchOcean != null || useLocalizedFog ? underwaterTintMaxDepth : MagicMaxDepth;
        Shader.Globals.SetVector(FogParams, new Vector4(fogStart, fogEnd, maskFade, depth));
        Shader.Globals.SetColor(WaterTint, fogTint);
        if (tintGradientTexture != null) Shader.Globals.SetTexture(TintTexture, disabled ? null : tintGradientTexture);
        Shader.SetGlobalKeyword(HasTint, tintGradientTexture != null && !disabled);
        if (sky != null) sky.GroundColor = deepest;
    }

    private void TeleportManager_OnTeleport(TeleportZone target, TeleportZone previous) => Start(RefreshAfterThisFrame());

    private IEnumerator RefreshAfterThisFrame()
    {
        yield return Wait.EndOfFrame;
        propertiesDirty = true;
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        propertiesDirty = true;
    }
}
