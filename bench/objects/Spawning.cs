/*
 * Compares the engine's whole cycle of copying, waking, stepping and destroying with merely
 * constructing as many objects and components. Prepare builds the template once, and Ours leaves
 * no copies behind, so each round starts with the same world.
 */
namespace Tidewick.Bench;

/// <summary>Copies a template of four objects with two components each 200 times, lives through a frame and destroys the copies.</summary>
public class Spawning : Benchmark
{
    private readonly World world = new();
    private readonly List<SceneObject> copies = [];
    private SceneObject template;
    private object[] bare;

    public override string Name => "200 copies of a template made and destroyed | as many bare objects";
    public override double Target => 8;

    public override void Prepare()
    {
        template = new SceneObject("Lamp");
        // Switched off before it gets its parts and components; Ours therefore wakes each copy
        // itself.
        template.SetActive(false);
        for (int i = 0; i < 4; i++)
        {
            // The first turn fills the template itself, the other three hang a child directly
            // below it.
            var part = i == 0 ? template : new SceneObject("Part", template.Transform);
            part.Add<Ticker>();
            part.Add<Ticker>();
        }
    }

    public override void Ours()
    {
        for (int i = 0; i < 200; i++)
        {
            var copy = template.Copy();
            copy.SetActive(true);
            copies.Add(copy);
        }
        world.Step(1f / 90f);
        foreach (var copy in copies) EngineObject.DestroyNow(copy);
        copies.Clear();
    }

    public override void Bare()
    {
        // The field keeps the latest array reachable, so the objects count as used. The cast picks
        // the constructor that takes a scene, as a bare null could also mean a parent.
        for (int i = 0; i < 200 * 4; i++) bare = [new SceneObject("Part", (Scene)null), new Ticker(), new Ticker()];
    }

    private sealed class Ticker : Component
    {
        [Authored] private float speed = 1f;
        [Authored] private Transform hand;
        private float turned;

        protected internal override void OnFrame() => turned += speed * Time.Delta;
    }
}
