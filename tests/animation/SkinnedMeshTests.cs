/*
 * Checks that a skinned mesh follows its bones and blend shapes, by baking it into a plain mesh
 * and measuring the positions. Models are written as content and loaded as assets, and a renderer
 * gets bones when its mesh is set. One test lends the bones to a second renderer, one changes the
 * mesh under a weight already set, and the last bends a hand's fingers around bars of two sizes.
 */
namespace Tidewick.Tests;

public sealed class SkinnedMeshTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>An arm along z, bent up at its elbow: the picture follows the bones wherever the whole thing stands, mirrored or not.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void BonesMoveTheMesh(float mirror)
    {
        world.WriteContent("arm.model", """
            arm: { tube: [[0 0 0] [0 0 1] [0 0 2]] r: .1 steps: 8 bone: [upper lower] seam: .1 }
            tip: { box: [.2 .2 .2] at: [0 3 0] shapes: { big: { box: [.6 .2 .2] } } }
            """);
        var skin = world.Make<SkinnedMeshRenderer>(at: new Vector3(5, 0, 0));
        skin.Transform.LocalScale = new Vector3(mirror, 1, 1);
        // Place, turn and mirroring must not show in the baked positions, which are in the
        // renderer's own space: the numbers below are the same for both rows.
        skin.Transform.LocalEulerAngles = new Vector3(0, 90, 0);
        skin.Mesh = Assets.Load<Mesh>("arm");
        // This bone turns what lies beyond the elbow at z = 1, so that the forearm points up along
        // y.
        skin.Bones[2].LocalEulerAngles = new Vector3(-90, 0, 0);
        skin.SetBlendShapeWeight("big", 50);

        var baked = new Mesh();
        skin.Bake(baked);

        var bounds = Engine.Bounds.Around(baked.Positions);
        // The raised forearm stands at z = 1 and is 0.1 thick to each side, hence 1.1.
        Assert.Equal(1.1f, bounds.Max.z, 0.02);
        // The box stands on its point at y = 3 and is 0.2 high.
        Assert.Equal(3.2f, bounds.Max.y, 0.02);
        // At weight 50 the half width lies midway between 0.1 and the 0.3 of the shape.
        Assert.Equal(0.2f, bounds.Max.x, 0.02);
        // The tube is rounded and ends 0.1 beyond its last point, 1.1 from the elbow; bent up,
        // that tip comes to (0, 1.1, 1). Its index is kept to compare the same vertex in the
        // second bake.
        int end = baked.Positions.ToArray().ToList().FindIndex(p => Vector3.Distance(p, new Vector3(0, 1.1f, 1)) < 0.01f);
        Assert.True(end >= 0, "the hand is not above the elbow");
        Assert.True(baked.Normals[end].y > 0.9f);

        // A highlight wears the same bones.
        var highlight = world.Make<SkinnedMeshRenderer>();
        highlight.Transform.SetParent(skin.Transform, keepWorldPose: false);
        (highlight.Mesh, highlight.Bones) = (skin.Mesh, skin.Bones);
        var copy = new Mesh();
        highlight.Bake(copy);
        Assert.True(Vector3.Distance(copy.Positions[end], baked.Positions[end]) < 1e-4f);
        // Bones that were lent must leave no bones of the highlight's own beneath it.
        Assert.Equal(0, highlight.Transform.ChildCount);

        // Whoever asks whether it is in sight gets a box with all of it.
        Assert.True(skin.Bounds.Contains(skin.Transform.ToWorldPoint(new Vector3(0, 1.09f, 1))));
        Assert.True(skin.Bounds.Contains(skin.Transform.ToWorldPoint(new Vector3(0, 3.19f, 0))));
    }

    /// <summary>As a highlight does, which is lent to one thing after the other.</summary>
    [Fact]
    public void AMeshWithoutShapesMayFollowOneThatHadThem()
    {
        world.WriteContent("blowfish.model", "body: { box: [.2 .2 .2] shapes: { big: { box: [.6 .6 .6] } } }");
        world.WriteContent("stick.model", "wood: { box: [.1 .1 1] }");
        var skin = world.Make<SkinnedMeshRenderer>();
        skin.Mesh = Assets.Load<Mesh>("blowfish");
        // The weight stays set while the mesh is exchanged for one that has no shape for it;
        // baking must cope with that.
        skin.SetBlendShapeWeight("big", 100);
        skin.Mesh = Assets.Load<Mesh>("stick");

        var baked = new Mesh();
        skin.Bake(baked);
        Assert.Equal(0.5f, Engine.Bounds.Around(baked.Positions).extents.z, 0.001f);
    }

    /// <summary>The same hand closes less around a thicker thing, and not into it.</summary>
    [Fact]
    public void FingersCloseAroundThings()
    {
        var hand = world.Make<SkinnedMeshRenderer>();
        hand.Mesh = Assets.Load<Mesh>("lefthand");
        var pose = hand.Add<FingerCurl>();

        var (thin, thick) = (Around(0.012f), Around(0.035f));
        // Finger 0 is left out of the comparison.
        for (int finger = 1; finger < 5; finger++)
        {
            Assert.InRange(thick[finger], 0.1f, 0.8f);
            Assert.True(thin[finger] > thick[finger]);
        }

        pose.Set(FingerCurls.Fist);
        Assert.True(hand.Transform.Find("index1/index2/index3").Position.y < -0.02f);

        FingerCurls Around(float radius)
        {
            // The centre goes down by the radius, so the top of both bars lies at y = -0.024 and
            // they differ in thickness alone: centres at -0.036 and -0.059.
            var bar = world.Make<CapsuleCollider>(at: new Vector3(0, -0.024f - radius, 0.035f));
            bar.Axis = 0;
            (bar.Radius, bar.Height) = (radius, 0.3f);
            var curls = pose.Around([bar]);
            // Destroyed at once, so that the thin bar is gone before the thick one is made.
            EngineObject.DestroyNow(bar.SceneObject);
            return curls;
        }
    }
}
