namespace QuillfenVR;

/// <summary>Lets a texture run over its surface.</summary>
public class UVScroll : Component
{
    /// <summary>Widths of the texture a second.</summary>
    [Authored] private Vector2 offsetAmount;
    [Authored] private float manualX, manualY;

    // Which way it runs.
    [Authored] private bool x, y;
    [Authored] private int materialIndex;

    /// <summary>The main texture, unless told.</summary>
    [Authored] private string OptionalTextureName = "";

    private PropertyName TextureNameID;
    private Vector2 offset;
    private Material mat;

    /// <summary>Comes on top of what runs by itself.</summary>
    public Vector2 ManualOffset { get => new(manualX, manualY); set => (manualX, manualY) = (value.x, value.y); }

    protected override void OnCreated() => TextureNameID = string.IsNullOrEmpty(OptionalTextureName) ? PropertyName.MainTexture : OptionalTextureName;
    protected override void OnEnabled() => UpdateMaterial();

    /// <summary>Call it when the renderer got other materials.</summary>
    public void UpdateMaterial()
    {
        if (Get<Renderer>() is { } rend && rend.Materials is var materials && materialIndex < materials.Length) mat = materials[materialIndex];
    }

    protected override void OnFrame()
    {
        if (mat == null)
        {
            UpdateMaterial();
            return;
        }
        if (x) offset.x = (offset.x + (offsetAmount.x * Time.Delta)) % 1f;
        if (y) offset.y = (offset.y + (offsetAmount.y * Time.Delta)) % 1f;
        mat.SetTextureOffset(TextureNameID, offset + new Vector2(manualX, manualY));
    }
}
