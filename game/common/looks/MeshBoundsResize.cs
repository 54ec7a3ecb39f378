/// <summary>Widens the box by which a mesh is found in view, for shaders that move its corners. All who wear the mesh get it.</summary>
public class MeshBoundsResize : Component
{
    [Authored] private float boundsScale = 3f;

    protected override void OnCreated() => UpdateBounds();

    public void UpdateBounds()
    {
        var mesh = Get<MeshRenderer>().Mesh;
        mesh.ComputeBounds();
        mesh.Bounds = new Bounds(mesh.Bounds.center * boundsScale, mesh.Bounds.extents * boundsScale);
    }
}
