namespace QuillfenVR.Environment;

/// <summary>What cameras see of a <see cref="PatchOcean"/>, which adds it to its object.</summary>
internal sealed class OceanSurface : Renderer
{
    public PatchOcean Ocean { get; set; }

    // As far as the horizon, whatever the object's scale.
    protected override Bounds LocalBounds => new(Vector3.Zero, new Vector3(1500f, 2f, 1500f));

    protected override void OnCreated() => Shadows = ShadowMode.Off;
    protected override void Emit(DrawList list, Material replacement = null, int subMesh = -1)
    {
        if (Ocean.IsActive) Ocean.Emit(list, replacement);
    }
}
