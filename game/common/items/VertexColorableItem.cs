/// <summary>Takes on one colour all over, without a material of its own.</summary>
public class VertexColorableItem : Component
{
    [Authored] private MeshRenderer filter;
    [Authored] private bool setColorOnAwake;
    [Authored] public Color currentColor = Color.White;

    private Mesh mesh;
    private Color[] colorArray;

    protected override void OnCreated()
    {
        filter.Mesh = mesh = filter.Mesh.Copy(); // others keep their colour
        colorArray = new Color[mesh.VertexCount];
        if (setColorOnAwake) SetColor(currentColor);
    }

    protected override void OnDestroyed() => Destroy(mesh);

    public void SetColor(Color color)
    {
        currentColor = color;
        Array.Fill(colorArray, color);
        mesh.Colors = colorArray;
    }
}
