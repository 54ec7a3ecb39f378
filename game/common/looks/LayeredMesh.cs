/// <summary>Gives a renderer one mesh of several models, so that each can wear a material of its own.</summary>
public class LayeredMesh : Component
{
    [Authored] private MeshRenderer meshRenderer;

    /// <summary>One for each of the renderer's materials, in their order.</summary>
    [Authored] private Mesh[] layers = [];

    protected override void OnCreated()
    {
        var sum = new Mesh(Name);
        var ends = Array.ConvertAll(layers, layer =>
        {
            sum.Append(layer, Matrix4x4.Identity);
            return sum.Triangles().Length;
        });
        var corners = sum.Triangles().ToArray();
        for (int i = ends.Length - 1; i >= 0; i--) sum.SetTriangles(corners.AsSpan()[(i == 0 ? 0 : ends[i - 1])..ends[i]], i);
        meshRenderer.Mesh = sum;
    }

    protected override void OnDestroyed() => Destroy(meshRenderer.Mesh);
}
