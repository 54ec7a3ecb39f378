using System.Collections;

namespace QuillfenVR;

/// <summary>Knows which shaders are needed on which platform.</summary>
public class PlatformDependentShaderWarmUp : Component
{
    public struct PlatformShaderVariantInfoLists
    {
        public PlatformType Platform;
        public HardwareType Hardware;
        public ShaderVariantInfoList[] ShaderVariantInfoLists;
    }

    [Authored] private PlatformShaderVariantInfoLists[] _platformShaderVariantInfoLists = [];

    public bool TryGetShaderVariantInfoLists(out PlatformShaderVariantInfoLists found)
    {
        found = Array.Find(_platformShaderVariantInfoLists, static l => l.Platform == FenPlatformManager.CurrentPlatform && l.Hardware == FenPlatformManager.CurrentHardware);
        return found.ShaderVariantInfoLists is not null;
    }
}

/// <summary>Has the graphics card's programs made before the first play, a few each frame, while a screen
/// shows how far it has got. From then on the driver remembers them.</summary>
public class QuillfenShaderWarmUp : Component
{
    private const string CompleteKey = "QuillfenShaderWarmupComplete";

    [Authored] private int _prewarmPerFrame = 20;

    /// <summary>Stands before the player meanwhile. Made only when needed: just the first start takes so long.</summary>
    [Authored] private WarmUpScreen _uiObject;

    /// <summary>Nobody has played here yet.</summary>
    public static bool IsNeeded => Settings.GetInt(CompleteKey) == 0;

    public bool IsRunning { get; private set; }

    public void Warmup(ShaderVariantInfoList[] lists)
    {
        if (IsRunning) return;

        IsRunning = true;
        Start(WarmupCoroutine([.. lists.SelectMany(static list => list.VariantInfos)]));
    }

    private IEnumerator WarmupCoroutine(ShaderVariantInfo[] variants)
    {
        try
        {
            if (!IsNeeded) Log.Info("---- QUILLFEN SHADER WARMUP ALREADY COMPLETED ----");
            // Where nobody watches, a hitch is no harm.
            if (!IsNeeded || WorldDrawing.Current is not { Device.IsHidden: false }) yield break;

            Log.Info("---- QUILLFEN SHADER WARMUP BEGIN ----");
            if (WarmUpScreen.Current == null && _uiObject != null) WarmUpScreen.Open(_uiObject);
            for (int i = 0; i < variants.Length; i++)
            {
                if (i % _prewarmPerFrame == 0) yield return null; // the screen's bar grows with the frames

                var variant = variants[i];
                WorldDrawing.Current.Prepare(variant.shader, variant.isShadowCaster ? [.. variant.keywords, "SHADOW"] : variant.keywords);
            }
            Settings.Set(CompleteKey, 1);
            Log.Info("---- QUILLFEN SHADER WARMUP END ----");
        }
        finally
        {
            IsRunning = false; // the start of the game waits for it
        }
    }
}
