/*
 * Checks that a scene written as JSON can be rebuilt for looking at, and that meshes survive as
 * plain numbers. The first test builds a small scene, writes it, destroys it and compares what is
 * read back. The last hands over a SceneState made by hand, with parents and numbers that don't
 * fit together.
 */
using QuillfenVR.RuntimeSceneSerialization;

namespace Tidewick.Tests.DevTools;

public sealed class SceneSerializerTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ASceneComesBackToLookAt()
    {
        // Rig is made within the call, so the head hangs on a parent that has no component to
        // save.
        var head = new SceneObject("Head", new SceneObject("Rig").Transform, new(0f, 1.6f, 0f)) { Tag = "Eyes" };
        head.Add<Camera>().FieldOfView = 41f;
        new SceneObject("Sun").Add<Light>().Kind = LightKind.Sun;
        var box = new SceneObject("Box", head.Transform, Vector3.Forward);
        box.Add<MeshRenderer>().Mesh = Assets.Load<Mesh>("Cube");
        box.Add<ParticleSystem>();
        // Nothing on it can be seen, so it gets no number, only -1, and doesn't come back.
        _ = new SceneObject("Unseen");

        string text = SceneSerializer.SerializeScene(activeSceneOnly: true, includeInactive: true, prettyPrint: false);
        // The numbers don't follow the tree: the head with its camera is 0 and its parent 1, then
        // come the light and the mesh.
        Assert.Equal((0L, 1L, 2L, 3L, -1L), (Number("Head"), Number("Rig"), Number("Sun"), Number("Box"), Number("Unseen")));
        Assert.Contains("\"MeshFilters\":[{\"GameObjectIdentifier\":3,\"IsEnabled\":true,\"MeshName\":\"Cube\"}]", text);
        // The old objects go first, so what is found below can only be the rebuilt ones.
        foreach (var root in world.Scenes.Active.Roots) EngineObject.DestroyNow(root);

        var roots = SceneSerializer.DeserializeScene(text, null);
        Assert.Equal(["Rig", "Sun"], roots.Select(static r => r.Name));
        var rebuilt = roots[0].Transform.Find("Head");
        Assert.Equal((41f, "Eyes", new Vector3(0f, 1.6f, 0f)), (rebuilt.Get<Camera>().FieldOfView, rebuilt.SceneObject.Tag, rebuilt.LocalPosition));
        Assert.Equal(LightKind.Sun, roots[1].Get<Light>().Kind);
        // The mesh comes back by its name. Particles come back too, but don't emit.
        Assert.Equal(("Cube", false), (rebuilt.Find("Box").Get<MeshRenderer>().Mesh.Name, rebuilt.Find("Box").Get<ParticleSystem>().IsEmissionOn));

        static long Number(string name) => GameObjectDatabase.GetIdentifier(Find<Transform>(name).SceneObject);
    }

    [Fact]
    public void AMeshComesBackFromItsNumbers()
    {
        // Four points shared by two sub-meshes of one and two triangles, so a copy that mixes up
        // the lists would show.
        var mesh = new Mesh("Two") { Positions = [Vector3.Zero, Vector3.Up, Vector3.Right, Vector3.One], Uv = [default, new(0f, 1f), new(1f, 0f), new(1f, 1f)] };
        mesh.SetTriangles([0, 1, 2]);
        mesh.SetTriangles([1, 3, 2, 0, 2, 3], 1);
        var copy = new SerializedMesh(mesh).CreateMesh();
        Assert.Equal(mesh.Positions, copy.Positions);
        Assert.Equal(mesh.Uv, copy.Uv);
        Assert.Equal(2, copy.SubMeshCount);
        Assert.Equal(mesh.Triangles(1), copy.Triangles(1));
    }

    [Fact]
    public void NothingHangsOnItself()
    {
        // The light belongs to object 9, which isn't in the list; reading must get past it.
        var state = new SceneState { Lights = [new LightState { GameObjectIdentifier = 9 }] };
        // Objects 1 and 2 name each other as parent.
        foreach (var (number, parent) in ((long, long)[])[(1, 2), (2, 1)])
            state.GameObjects.Add(
                new GameObjectState
                {
                    Identifier = number,
                    ParentIdentifier = parent,
                    Name = $"{number}",
                    LocalRotation = Quaternion.Identity,
                    LocalScale = Vector3.One,
                });
        // Object 1 is hung on 2. Hanging 2 on 1 would then close a ring, so 2 stays a root, the
        // only one.
        Assert.Equal("2", SceneSerializer.DeserializeScene(state, null).Single().Name);

        // The same number twice leaves it open which object is meant, so the whole state is
        // refused.
        state.GameObjects.Add(state.GameObjects[0]);
        Assert.Throws<ArgumentException>(() => SceneSerializer.DeserializeScene(state, null));
    }
}
