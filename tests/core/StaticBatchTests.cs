/*
 * Checks that still scenery sharing a material is merged into one mesh below its place, and that
 * the original renderers are then switched off. Merging takes several frames, so the tests step
 * the world before they look. A renderer's IsActive is the measure of what is drawn: after a merge
 * the pieces drop out and the whole remains. The tests differ in when the pieces wake and in which
 * of them may go together.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class StaticBatchTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void SceneryOfOneMaterialBecomesOnePieceThatSleepsWithItsPlace()
    {
        var place = world.Make<RuntimeStaticBatchGroupOverride>("Place").SceneObject;
        // The projection runs inside ToArray, world steps included, so the plate arrives three
        // frames after the mug. Both must still draw themselves three frames after that.
        var pieces = new[] { "mug", "plate" }.Select((name, i) =>
        {
            var piece = new SceneObject(name, place.Transform, new(i, 0, 0));
            piece.Add(new MeshRenderer { Mesh = Assets.Load<Mesh>($"Models/{name}") });
            piece.Add<RuntimeStaticBatchObject>();
            world.Step(3); // a large place is built over several frames
            return piece.Get<MeshRenderer>();
        }).ToArray();
        Assert.All(pieces, static p => Assert.True(p.Enabled));
        world.Step(10);

        var whole = place.GetBelow<RuntimeStaticBatchGroup>();
        Assert.True(whole.HasBatchingRun && whole.Get<MeshRenderer>().IsActive);
        // No vertices are lost or shared in the merge: the whole has as many as its pieces
        // together.
        Assert.Equal(pieces.Sum(static p => p.Mesh.VertexCount), whole.Get<MeshRenderer>().Mesh.VertexCount);
        Assert.All(pieces, static p => Assert.False(p.Enabled));
        Assert.Equal(pieces[0].SharedMaterials, whole.Get<MeshRenderer>().SharedMaterials); // with an empty slot nothing is drawn
        // The whole lies below the place, so it goes to sleep with it and does not stay visible
        // alone.
        place.SetActive(false);
        Assert.False(whole.Get<MeshRenderer>().IsActive);
    }

    /// <summary>Signs are few, and the last of them may wake long after the first.</summary>
    [Fact]
    public void AGroupWaitsUntilThePlaceIsAwake()
    {
        var place = new SceneObject("Place");
        place.SetActive(false);
        for (int i = 0; i <= 20000; i++)
        {
            var piece = new SceneObject("Piece", place.Transform);
            // Lets just the first and the last of 20001 objects through; the others are there to
            // stretch the waking over time.
            if (i % 20000 > 0) continue;

            piece.Add(new MeshRenderer { Mesh = Assets.Load<Mesh>("Models/mug") });
            piece.Add<RuntimeStaticBatchObject>();
        }
        // Awaken does its work bit by bit. The manager merely serves as a component on which to
        // run it.
        var waking = world.Make<UniqueObjectManager>().Start(place.Awaken());
        world.RunUntil(() => !waking.IsRunning);
        world.Step(15);
        Assert.Empty(world.Warnings);
        // One drawn renderer means that both mugs ended up in the same whole. Had the group closed
        // early, the last mug would still draw itself.
        Assert.Single(World.Current.Scenes.FindAll<MeshRenderer>(), static r => r.IsActive);
    }

    [Fact]
    public void WhatThrowsNoShadowThrowsNoneInAWhole()
    {
        // The four crates share one mesh and differ in their shadow setting alone, so that must be
        // what parts them.
        world.WriteContent("Models/a.models", "crate: { box: [1 1 1] }");
        world.WriteContent("Place.template", """
            RuntimeStaticBatchGroupOverride: {}
            inside: {
              A: { MeshRenderer: crate RuntimeStaticBatchObject: {} }
              B: { MeshRenderer: crate RuntimeStaticBatchObject: {} }
              C: { MeshRenderer: { mesh: crate shadows: Off } RuntimeStaticBatchObject: {} }
              D: { MeshRenderer: { mesh: crate shadows: Off } RuntimeStaticBatchObject: {} }
            }
            """);
        var place = Assets.Load<SceneObject>("Place").Copy().Transform;
        world.Step(15);
        // Four pieces become two wholes, one per shadow setting, and the switched-off originals
        // are filtered out.
        Assert.Equal([ShadowMode.On, ShadowMode.Off], place.AllBelow<MeshRenderer>().Where(static r => r.IsActive).Select(static r => r.Shadows));
    }

    [Fact]
    public void WhatIsStillHiddenComesInOnePieceToo()
    {
        world.WriteContent("Models/a.models", "crate: { box: [1 1 1] }");
        // The Hideout starts switched off, so its pieces do not wake by themselves;
        // RuntimeStaticBatchForceInit names it to have them merged all the same.
        world.WriteContent("Place.template", """
            RuntimeStaticBatchGroupOverride: {} RuntimeStaticBatchForceInit: { parentObjects: ./Hideout }
            inside: { Hideout: { off: yes inside: {
              A: { MeshRenderer: crate RuntimeStaticBatchObject: {} }
              B: { at: [2 0 0] MeshRenderer: crate RuntimeStaticBatchObject: {} }
            } } }
            """);
        var hideout = Assets.Load<SceneObject>("Place").Copy().Transform.Find("Hideout");
        // Looks afresh at each call, so it can be used before and after the Hideout is switched
        // on.
        MeshRenderer[] Seen() => [.. hideout.AllBelow<MeshRenderer>().Where(static r => r.IsActive)];
        world.Step(10);
        Assert.Empty(Seen());

        hideout.SceneObject.SetActive(true);
        // No step follows the switching on, so the whole must have been ready. Boxes 1 wide at x =
        // 0 and x = 2 reach from -0.5 to 2.5, which is 3.
        Assert.Equal(3f, Assert.Single(Seen()).Bounds.Size.x, 0.01f);
    }
}
