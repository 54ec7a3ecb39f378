/// <summary>A mesh that is put together from others.</summary>
public class MutableMesh
{
    private readonly Mesh sum = new();

    public void AddMesh(Mesh mesh, Matrix4x4 localToWorld) => sum.Append(mesh, localToWorld);
    public Mesh CreateMesh() => sum.Copy();
}
