/*
 * Tests what meshes keep and compute: the winding of combined pieces, bounds set by hand, and
 * corners that are dropped and read again on demand. No test here needs a graphics device.
 */
namespace Tidewick.Tests;

public class MeshTests
{
    [Fact]
    public void MirroredPiecesOfACombinedMeshKeepTheirFront()
    {
        var triangle = new Mesh { Positions = [Vector3.Zero, Vector3.Up, Vector3.Right], Normals = [Vector3.Back, Vector3.Back, Vector3.Back] };
        triangle.SetTriangles([0, 1, 2]);
        // A mirror turns the winding round: up then right gives a normal of Back, up then left
        // gives Forward. AddMesh must therefore swap corners for the mirrored piece, or its cross
        // product below would point the wrong way.
        var mirror = Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, new Vector3(-1, 1, 1));

        var sum = new MutableMesh();
        sum.AddMesh(triangle, Matrix4x4.Identity);
        sum.AddMesh(triangle, mirror);
        var both = sum.CreateMesh();
        var (corners, places) = (both.Triangles().ToArray(), both.Positions.ToArray());
        Assert.Equal(6, corners.Length);
        for (int i = 0; i < 6; i += 3)
        {
            var (a, b, c) = (places[corners[i]], places[corners[i + 1]], places[corners[i + 2]]);
            Assert.Equal(Vector3.Back, Vector3.Cross(b - a, c - a).Normalized);
            Assert.Equal(Vector3.Back, both.Normals[corners[i]]);
        }
    }

    [Fact]
    public void FixedBoundsStayUntilTheyAreComputed()
    {
        var mesh = new Mesh { Positions = [Vector3.Zero, Vector3.One] };
        Assert.Equal(Vector3.One, mesh.Bounds.Max);

        mesh.Bounds = new Bounds(Vector3.Zero, Vector3.One * 9);
        mesh.Positions = [Vector3.Zero, Vector3.One * 2];
        // Bounds that were assigned outlast new positions; the 9 gives way to the real extent of 2
        // only when it is asked for.
        Assert.Equal(Vector3.One * 9, mesh.Bounds.Max);

        mesh.ComputeBounds();
        Assert.Equal(Vector3.One * 2, mesh.Bounds.Max);
    }

    /// <summary>Who leaves a place needs its models no more; but what was changed on one can't be read anywhere.</summary>
    [Fact]
    public void ForgottenCornersAreReadAgainUnlessTheyWereChanged()
    {
        int timesRead = 0;
        var (plain, changed) = (new Mesh("plain", Read), new Mesh("changed", Read));
        plain.Ready();
        // Replacing positions reads the mesh first, so together with Ready this makes two
        // readings.
        changed.Positions = [Vector3.Up];

        Mesh.ForgetCorners();
        Assert.Equal(2, timesRead);
        // The count of submeshes and the bounds survive the forgetting and must not cause a
        // reading.
        Assert.Equal((1, Vector3.One), (plain.SubMeshCount, plain.Bounds.Max));
        Assert.Equal(2, timesRead);
        Assert.Equal([Vector3.Zero, Vector3.One], plain.Positions.ToArray());
        Assert.Equal([Vector3.Up], changed.Positions.ToArray());
        // The third reading is that of the plain mesh. The changed one kept its corners, because
        // reading it again would bring back the old ones.
        Assert.Equal(3, timesRead);

        Mesh Read()
        {
            timesRead++;
            return new Mesh { Positions = [Vector3.Zero, Vector3.One] };
        }
    }
}
