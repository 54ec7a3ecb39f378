/*
 * Checks the questions that can be put to the physics: rays, swept and overlapping shapes, nearest
 * points and penetration. Most tests place colliders and ask without a step in between, so a query
 * has to see changes to places, sizes and bodies at once. The two arrays are buffers that queries
 * fill, and their length of 8 limits what is returned.
 */
namespace Tidewick.Tests;

public sealed class QueryTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly RayHit[] hits = new RayHit[8];
    private readonly Collider[] found = new Collider[8];

    public void Dispose() => world.Dispose();

    [Fact]
    public void RaysSeeThingsWhereTheyWereJustPut()
    {
        var box = world.Make<BoxCollider>("Box", new(0, 0, 5));
        var ball = world.Make<SphereCollider>("Ball", new(0, 0, 9));
        ball.SceneObject.Add<Body>();

        Assert.True(Physics.Raycast(default, Vector3.Forward, out var hit));
        Assert.Same(box, hit.Collider);
        Assert.Equal(4.5f, hit.Distance, 4);
        Assert.True(hit.Normal == Vector3.Back);
        Assert.False(Physics.Raycast(default, Vector3.Forward, out _, distance: 4.4f));

        box.Transform.Position = new(0, 3, 5);
        Assert.True(Physics.Raycast(default, Vector3.Forward, out hit));
        Assert.Same(ball, hit.Collider);
        Assert.Equal(8.5f, hit.Distance, 4);

        ball.Radius = 1;
        ball.Transform.LocalScale = new(1, 2, 1);
        Assert.True(Physics.Raycast(default, Vector3.Forward, out hit));
        // A sphere stays round under an uneven scale and takes the largest one: radius 1 * 2
        // reaches from z = 9 to 7.
        Assert.Equal(7f, hit.Distance, 4);
        ball.Enabled = false;
        Assert.False(Physics.Raycast(default, Vector3.Forward, out _));
    }

    [Fact]
    public void ARayThatStartsInsideDoesntSeeWhatItStartsIn()
    {
        var box = world.Make<BoxCollider>("Box");
        var behind = world.Make<BoxCollider>("Behind", new(0, 0, 5));
        Assert.False(box.Raycast(new(0, 0, 0.2f), Vector3.Forward, out _));
        Assert.True(Physics.Raycast(new(0, 0, 0.2f), Vector3.Forward, out var hit));
        Assert.Same(behind, hit.Collider);
        // The ray starts in the middle of the first box, so only the one behind is counted.
        Assert.Equal(1, Physics.RaycastAll(default, Vector3.Forward, hits));
    }

    [Fact]
    public void LayersTriggersAndFullBuffers()
    {
        for (int i = 0; i < 12; i++) world.Make<BoxCollider>("Box", new(0, 0, i)).SceneObject.Layer = i % 2;
        var trigger = world.Make<BoxCollider>("Trigger", new(0, 0, 20));
        trigger.IsTrigger = true;

        // Twelve boxes lie on the ray but the buffer holds 8: the count stops there and nothing is
        // thrown.
        Assert.Equal(8, Physics.RaycastAll(new(0, 0, -2), Vector3.Forward, hits));
        Assert.Equal(6, Physics.RaycastAll(new(0, 0, -2), Vector3.Forward, hits, layers: 1 << 1));
        Assert.Equal(0, Physics.OverlapSphere(trigger.Transform.Position, 0.1f, found));
        Assert.Equal(1, Physics.OverlapSphere(trigger.Transform.Position, 0.1f, found, triggers: true));
        // The second vector is half the size. The box reaches from z = 4.4 to 5.6 and so touches
        // those at 4, 5 and 6, which meet at 4.5 and 5.5. The sweep of length 0 below has to find
        // the same three.
        Assert.Equal(3, Physics.OverlapBox(new(0, 0, 5), new(0.1f, 0.1f, 0.6f), Quaternion.Identity, found));
        Assert.Equal(3, Physics.SweepBox(new(0, 0, 5), new(0.1f, 0.1f, 0.6f), Quaternion.Identity, Vector3.Up, 0, hits));
        // The two points are the centres of the round ends. The capsule spans z = 0.8 to 2.2 and
        // reaches in to x = 0.4, past the faces at 0.5 of the boxes at 1 and 2.
        Assert.Equal(2, Physics.OverlapCapsule(new(0.6f, 0, 1), new(0.6f, 0, 2), 0.2f, found));
    }

    [Fact]
    public void SweptBoxStopsAtTheSurface()
    {
        var wall = world.Make<BoxCollider>("Wall", new(0, 0, 5));
        int count = Physics.SweepBox(default, new(0.5f, 0.5f, 0.5f), Quaternion.Identity, Vector3.Forward, 10, hits);
        Assert.Equal(1, count);
        Assert.Same(wall, hits[0].Collider);
        // The distance is how far the box travels, not where its centre meets the wall: 5 - 0.5 -
        // 0.5 = 4. A sweep of 3.9 ends just short of it.
        Assert.Equal(4f, hits[0].Distance, 3);
        Assert.True(Vector3.Dot(hits[0].Normal, Vector3.Back) > 0.999f);
        Assert.Equal(0, Physics.SweepBox(default, new(0.5f, 0.5f, 0.5f), Quaternion.Identity, Vector3.Forward, 3.9f, hits));
    }

    [Fact]
    public void NearestPointAndPenetration()
    {
        var box = world.Make<BoxCollider>("Box");
        Assert.True(Vector3.Distance(new(0.5f, 0.1f, 0), box.ClosestPoint(new(3, 0.1f, 0))) < 1e-3f);
        Assert.Equal(new Vector3(0.1f, 0.2f, 0.3f), box.ClosestPoint(new(0.1f, 0.2f, 0.3f)));

        var other = world.Make<BoxCollider>("Other", new(0.9f, 0, 0));
        // The way is the one in which the first collider has to go to leave the second. Swapping
        // the arguments would turn it round.
        Assert.True(world.Physics.FindPenetration(other, box, out var way, out float depth));
        Assert.True(Vector3.Dot(way, Vector3.Right) > 0.999f);
        Assert.Equal(0.1f, depth, 3);
        other.Transform.Position = new(1.2f, 0, 0);
        Assert.False(world.Physics.FindPenetration(other, box, out _, out _));
    }

    /// <summary>
    /// At 0 both centres are in one place, so the line between them gives no direction. There still
    /// has to be a way out, and going 1 % further than the depth must end the contact.
    /// </summary>
    [Theory]
    [InlineData(0f)]
    [InlineData(0.01f)]
    [InlineData(0.04f)]
    public void RoundThingsHaveAWayOutOfEachOther(float apart)
    {
        var sphere = world.Make<SphereCollider>("Sphere", new(0f, apart, 0f));
        var capsule = world.Make<CapsuleCollider>("Capsule");
        (sphere.Radius, capsule.Radius, capsule.Height) = (0.05f, 0.05f, 0.3f);
        Assert.True(world.Physics.FindPenetration(sphere, capsule, out var way, out float depth));
        sphere.Transform.Position += 1.01f * depth * way;
        Assert.False(world.Physics.FindPenetration(sphere, capsule, out _, out _));
    }

    /// <summary>
    /// The box spans x = 0.5 to 1.5 before scaling, and both scales multiply: -2 * -1 = 2 puts its
    /// far end at 3, and 1 * -2 puts it at -3. Adding a body to the parent may not change that.
    /// </summary>
    [Theory] // scale of the parent, and of the object; where a box of size (1, 2, 1) at (1, 0, 0) ends then
    [InlineData(2f, 1f, 3f)]
    [InlineData(-1f, 1f, -1.5f)]
    [InlineData(1f, -2f, -3f)]
    [InlineData(-2f, -1f, 3f)]
    public void ScaledAndMirroredColliders(float above, float own, float end)
    {
        var parent = new SceneObject("Parent");
        parent.Transform.LocalScale = new(above, 1, 1);
        var thing = new SceneObject("Thing", parent.Transform);
        thing.Transform.LocalScale = new(own, 1, 1);
        thing.Add(new BoxCollider { Size = new(1, 2, 1), Center = new(1, 0, 0) });

        // The ray comes from the side of the far end. Its height of 0.9 hits only if the box
        // really is 2 high.
        var (from, way) = (new Vector3(MathF.Sign(end) * 9, 0.9f, 0), new Vector3(-MathF.Sign(end), 0, 0));
        Assert.True(Physics.Raycast(from, way, out var hit));
        Assert.Equal(end, hit.Point.x, 4);
        parent.Add<Body>();
        Assert.True(Physics.Raycast(from, way, out hit));
        Assert.Equal(end, hit.Point.x, 4);
    }

    [Fact]
    public void OnABodyAMeshIsItsConvexHull()
    {
        // An arch of two posts, open in the middle, and a sheet without any thickness.
        var arch = new Mesh { Positions = [new(-1, 0, 0), new(-0.8f, 1, 0), new(-0.8f, 0, 1), new(1, 0, 0), new(0.8f, 1, 0), new(0.8f, 0, 1)] };
        arch.SetTriangles([0, 1, 2, 3, 5, 4]);
        var collider = world.Make<MeshCollider>("Arch");
        collider.Mesh = arch;
        Assert.False(Physics.Raycast(new(0, 5, 0.2f), Vector3.Down, out _));
        collider.SceneObject.Add<Body>().IsKinematic = true;
        Assert.True(Physics.Raycast(new(0, 5, 0.2f), Vector3.Down, out var hit));
        // The hull closes the gap between the posts. Its sloping face runs from (y 1, z 0) to (y
        // 0, z 1), so at z = 0.2 it is 0.8 high.
        Assert.Equal(0.8f, hit.Point.y, 2);

        // Four points in one plane enclose no volume, yet the sheet has to fall 0.1 m and stay on
        // the floor rather than sink through.
        var sheet = new Mesh { Positions = [new(-0.1f, 0, -0.1f), new(-0.1f, 0, 0.1f), new(0.1f, 0, 0.1f), new(0.1f, 0, -0.1f)] };
        sheet.SetQuads([0, 1, 2, 3]);
        world.Make<BoxCollider>("Floor", new(5, -0.5f, 0));
        var paper = world.Make<MeshCollider>("Paper", new(5, 0.1f, 0));
        paper.Mesh = sheet;
        paper.SceneObject.Add<Body>();
        world.Run(1);
        Assert.Equal(0f, paper.Transform.Position.y, 0.003f);
    }

    [Fact]
    public void MeshesTellTheirPictureAndTurnTheirBacks()
    {
        var mesh = new Mesh
        {
            Positions = [new(0, 0, 0), new(0, 0, 1), new(1, 0, 1), new(1, 0, 0)],
            Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
        };
        mesh.SetQuads([0, 1, 2, 3]);
        var floor = world.Make<MeshCollider>("Floor");
        floor.Mesh = mesh;

        // A mirrored scale turns the winding of the triangles round. The upper side still has to
        // be the one that is hit, with the same picture coordinates, which equal x and z of the
        // unmirrored mesh.
        foreach (float mirror in (float[])[1, -1])
        {
            floor.Transform.LocalScale = new(mirror, 1, 1);
            Assert.True(Physics.Raycast(new(0.25f * mirror, 1, 0.75f), Vector3.Down, out var hit));
            Assert.Equal(0.25f, hit.Uv.x, 3);
            Assert.Equal(0.75f, hit.Uv.y, 3);
            Assert.False(Physics.Raycast(new(0.25f * mirror, -1, 0.75f), Vector3.Up, out _));
        }
    }
}
