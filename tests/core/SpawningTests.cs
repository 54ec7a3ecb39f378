/*
 * Checks how templates become live copies, directly, through placeholders that stand for another
 * template, and out of pools. The constructor writes a small family of templates around Bowl,
 * whose OnCreated notes the parent, name, content and position it wakes with. That note is the
 * main evidence: its number of entries shows how often a copy woke, and its text shows what had
 * been set up before then. The two initers at the end are named in the templates and run while a
 * copy is prepared.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class SpawningTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly SceneObject bowl;

    public SpawningTests()
    {
        world.WriteContent("Bowl.template", "Bowl: {}");
        world.WriteContent("BowlHere.template", "SceneObjectTemplateSpawner: { template: Bowl }");
        // This placeholder stands for another placeholder, so reaching Bowl takes two hops:
        // BowlHereToo, BowlHere, Bowl.
        world.WriteContent("BowlHereToo.template", "scale: 2 ComponentTemplateSpawner: {} PlaceholderIniter: { baseTemplate: BowlHere }");
        // The dot makes the spawner use the initer on its own object.
        world.WriteContent("FullBowlHere.template", "ComponentTemplateSpawner: { templateIniter: . } BowlIniter: { baseTemplate: Bowl }");
        bowl = Assets.Load<SceneObject>("Bowl");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void CopiesWakeOnceInTheirPlace()
    {
        var shelf = new SceneObject("Shelf", null, new Vector3(0, 1, 0)).Transform;
        var copy = SpawnUtils.SpawnFromTemplate<Bowl>(bowl, new Vector3(1, 2, 3), Quaternion.Euler(0, 90, 0), shelf);
        // One entry with the shelf and the final position proves that the copy was parented and
        // placed before it woke.
        Assert.Equal(["Shelf/Bowl at (1.00, 2.00, 3.00)"], copy.Wakings);
        // The position passed in is a world position; less the shelf's height of 1 it becomes (1,
        // 1, 3) locally.
        Assert.Equal(new Vector3(1, 1, 3), copy.Transform.LocalPosition);

        var sleeper = SpawnUtils.SpawnFromTemplate(copy, spawnDeactivated: true); // live objects can be copied too
        // The source had already noted a waking, so an empty list shows both that the copy sleeps
        // and that the notes were not carried over.
        Assert.Empty(sleeper.Wakings);
        Assert.Same(world.Scenes.Active, sleeper.SceneObject.Scene);
        sleeper.SceneObject.SetActive(true);
        Assert.Equal(["/Bowl at (0.00, 0.00, 0.00)"], sleeper.Wakings);

        // The cast picks the overload for components. A null template gives null and a reported
        // error, not an exception.
        Assert.Null(SpawnUtils.SpawnFromTemplate<Bowl>((Bowl)null));
        world.ExpectError("SpawnFromTemplate was called with a null template");
    }

    [Theory] // whether the parent is active, so that placeholders wake by themselves
    [InlineData(true)]
    [InlineData(false)]
    public void PlaceholdersGiveWhatTheyStandFor(bool isParentActive)
    {
        var placeholder = Assets.Load<SceneObject>("BowlHereToo");
        var parent = new SceneObject("Parent");
        parent.SetActive(isParentActive);

        // The caller gets the Bowl at the end of the chain at once, not a placeholder that turns
        // into it later.
        var copy = SpawnUtils.SpawnFromTemplate<Bowl>(placeholder, new Vector3(1, 0, 0), parent: parent.Transform);
        Assert.Equal("Bowl", copy.Name);
        // In the second case this is what wakes the copy; in the first it changes nothing. The two
        // steps then give any leftover placeholder the chance to spawn again.
        parent.SetActive(true);
        world.Step(2);

        Assert.Same(copy.Transform, Assert.Single(parent.Transform.Children.ToArray())); // placeholders are gone, nothing came twice
        Assert.Equal(["Parent/Bowl at (1.00, 0.00, 0.00)"], copy.Wakings);
        // The base template is the end of the chain, and the type check looks at that end too, not
        // at the components on the placeholder.
        Assert.Same(bowl, SpawnUtils.GetBaseTemplate(placeholder));
        Assert.True(SpawnUtils.IsTemplateOrSpawnerOfType<Bowl>(placeholder));
        Assert.False(SpawnUtils.IsTemplateOrSpawnerOfType<Camera>(placeholder));
    }

    [Fact]
    public void InitialisersSetCopiesUpBeforeTheyWake()
    {
        world.WriteContent("Kitchen.scene", "Tap: {} Grandma: FullBowlHere Sink: {}");
        var kitchen = world.Scenes.Load("Kitchen");
        world.Step();

        // The copy takes over the placeholder's name and its place between Tap and Sink.
        Assert.Equal(["Tap", "Grandma", "Sink"], kitchen.Roots.Select(r => r.Name));
        // The word "(full)" is in the note, so the initer ran before OnCreated.
        Assert.Equal(["/Grandma (full) at (0.00, 0.00, 0.00)"], kitchen.Roots[1].Get<Bowl>().Wakings);
        Assert.Empty(world.Warnings);
    }

    [Fact]
    public void PoolsHandOutAndGrow()
    {
        // Starts with two bowls and may grow; the pool in PoolsRefuseWhatTheyCannotDo passes false
        // as its fourth argument and may not.
        var pool = new ObjectPool<Bowl>(bowl, 2, true, true, null, new Vector3(0, 1, 0));
        var (a, b) = (pool.Fetch(), pool.Fetch());
        Assert.Equal(new Vector3(-500, 1, 0), b.Transform.Position);
        pool.Release(a);
        Assert.False(a.SceneObject.ActiveSelf);
        // A released bowl is handed out again before the pool makes a new one.
        Assert.Same(a, pool.Fetch());

        Assert.False(pool.HasAvailableObject);
        // Both bowls are out, so this fetch grows the pool, here without a warning. The plain
        // Fetch further down grows it as well but leaves one.
        var c = pool.Fetch(new Vector3(1, 2, 3), Quaternion.Identity, true, new Vector3(4, 4, 4));
        Assert.Equal((new Vector3(1, 2, 3), new Vector3(4, 4, 4)), (c.Transform.Position, c.Transform.LocalScale));
        Assert.Empty(world.Warnings);
        Assert.True(pool.Fetch().IsActive);
        Assert.Equal("Insufficent Pooled Objects:Bowl", Assert.Single(world.Warnings));

        pool.Release(c);
        // The bowl dies while it waits in the pool. The next fetch has to notice, warn, and still
        // give a working bowl.
        EngineObject.DestroyNow(c.SceneObject);
        Assert.True(pool.Fetch().IsActive);
        Assert.Contains("Item from pool became null", world.Warnings[1]);
    }

    [Fact]
    public void PoolsRefuseWhatTheyCannotDo()
    {
        var single = new ObjectPool<SceneObject>(bowl, 1, true, false, null);
        single.Release(bowl);
        Assert.StartsWith("Nothing of this pool is handed out", Assert.Single(world.Warnings));
        Assert.Same(bowl.Name, single.Fetch().Name);
        // The one object is out and the pool may not grow, so both forms of Fetch answer with
        // null.
        Assert.True(single.Fetch() == null);
        Assert.True(single.Fetch(Vector3.Zero, Quaternion.Identity) == null);

        // Bowl has no Camera. The pool reports that and stays empty, and Fetch gives null.
        Assert.True(new ObjectPool<Camera>(bowl, 1, null).Fetch() == null);
        world.ExpectError("Bowl is not a template of type 'Camera' and cannot be used to initialize this object pool.");
    }
}

public class Bowl : Component
{
    public readonly List<string> Wakings = [];
    public string Content = "";

    /// <summary>
    /// Adds an entry per waking, such as "Shelf/Bowl at (1.00, 2.00, 3.00)". Without a parent the
    /// part before the slash is empty.
    /// </summary>
    protected internal override void OnCreated() =>
        Wakings.Add($"{(Transform.Parent == null ? "" : Transform.Parent.Name)}/{Name}{Content} at {Transform.Position}");
}

public class BowlIniter : ComponentTemplateIniter<Bowl>
{
    protected override void Init(Bowl copy) => copy.Content = " (full)";
}

/// <summary>
/// Works on the spawner component instead of a Bowl, which lets its base template be a placeholder
/// itself. It has nothing to set.
/// </summary>
public class PlaceholderIniter : ComponentTemplateIniter<SceneObjectTemplateSpawner>
{
    protected override void Init(SceneObjectTemplateSpawner copy) { }
}
