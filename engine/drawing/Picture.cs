namespace Tidewick.Engine;

/// <summary>A flat picture, 1 by 1 metre before its object's scale, as painted whatever the light: a screen, a photo.</summary>
public sealed class Picture : MeshRenderer
{
    /// <summary>Faces -z, as what hangs on a wall does.</summary>
    public static readonly Mesh Sheet = MakeSheet();

    // Set in the template.
    [Authored] private Texture? texture;

    public Texture? Texture
    {
        get => texture;
        set
        {
            texture = value;
            if (SharedMaterial != null) SharedMaterial!.MainTexture = value;
        }
    }

    protected internal override void OnCreated()
    {
        Mesh = Sheet;
        Shadows = ShadowMode.Off;
        SharedMaterial = new Material(Shader.Unlit) { Name = "Picture", MainTexture = texture };
    }

    private static Mesh MakeSheet()
    {
        var sheet = new Mesh("Picture")
        {
            Positions = (Vector3[])[new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)],
            Uv = (Vector2[])[new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
        };
        sheet.SetTriangles([0, 1, 2, 0, 2, 3]);
        sheet.ComputeNormals();
        return sheet;
    }
}
