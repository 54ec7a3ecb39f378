namespace QuillfenVR;

/// <summary>Tells all shaders what holds for the whole game: two colours, and whether to take the cheap path.</summary>
public class GlobalShaderPropertyManager : SingletonBehaviour<GlobalShaderPropertyManager>
{
    protected override void OnCreated()
    {
        base.OnCreated();
        SetDefaultGlobalShaderProperties();
        SetShaderPerformaceMode(FenPlatformManager.GetPerformanceLevel() < PerformanceLevel.BelowAverage);
    }

    public static void SetDefaultGlobalShaderProperties()
    {
        Shader.Globals.SetColor("_HColor", new Color(0.785f, 0.785f, 0.785f));
        Shader.Globals.SetColor("_SColor", new Color(0.195f, 0.195f, 0.195f));
    }

    public static void SetShaderPerformaceMode(bool isLowPerformance)
    {
        Shader.SetGlobalKeyword("LOW_PERFORMANCE_OFF", !isLowPerformance);
        Shader.SetGlobalKeyword("LOW_PERFORMANCE_ON", isLowPerformance);
    }
}
