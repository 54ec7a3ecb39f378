namespace QuillfenVR;

/// <summary>A lamp for shaders that light their things themselves, as those that show no other light: they read where it is and how it shines.</summary>
public class SinglePassLight : Component
{
    private static readonly PropertyName Keyword = "USE_SINGLEPASS_POINTLIGHT", PlaceAndRange = "_PointLight0Position", Glow = "_PointLight0Color";
    private static readonly PerWorld<int> EnabledCount = new();

    [Authored] private Light _light;

    protected override void OnCreated()
    {
        if (_light == null) _light = Get<Light>();
    }

    protected override void OnEnabled()
    {
        if (EnabledCount.Value++ == 0) Shader.SetGlobalKeyword(Keyword, true);
    }

    protected override void OnDisabled()
    {
        if (--EnabledCount.Value == 0) Shader.SetGlobalKeyword(Keyword, false);
    }

    /// <summary>Of several lamps the last one shines.</summary>
    protected override void OnFrame()
    {
        if (_light == null) return;

        var place = _light.Transform.Position;
        Shader.Globals.SetVector(PlaceAndRange, new Vector4(place.x, place.y, place.z, _light.Range));
        Shader.Globals.SetVector(Glow, (Vector4)(_light.Color.Linear * _light.Intensity));
    }
}
