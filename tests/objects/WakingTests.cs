/*
 * Checks in which order components are created, enabled and started when objects are switched on,
 * copied or changed in the midst of it. The tests build a tree below an inactive object, where
 * nothing is called yet, then switch it on and compare the list in Probe.Calls with the expected
 * one. That list is static, so the constructor empties it before each test. Handlers on the probes
 * step in while the waking is still going on.
 */
namespace Tidewick.Tests.Objects;

public sealed class WakingTests : IDisposable
{
    private readonly TestWorld world = new();

    public WakingTests() => Probe.Calls.Clear();

    public void Dispose() => world.Dispose();

    [Fact]
    public void CopyIsSetUpBeforeItWakes()
    {
        var shelf = new SceneObject("Shelf");
        shelf.SetActive(false);
        var template = new SceneObject("Cup", shelf.Transform).Add<Probe>();

        var copy = template.Copy(shelf.Transform);
        // It must be switched off itself before it leaves the inactive shelf. Otherwise SetParent
        // would wake it at once, still without its label.
        copy.SceneObject.SetActive(false);
        copy.Transform.SetParent(null);
        copy.Label = "cup";
        Assert.Empty(Probe.Calls);
        copy.SceneObject.SetActive(true);

        Assert.Equal(["cup created", "cup enabled"], Probe.Calls);
    }

    /// <summary>
    /// Rank goes before place in the tree: the controller and the manager wake first although they
    /// lie deeper than "thing". Those of equal rank follow from parent to child. Created and
    /// enabled come as a pair for each, while the starts wait for the step and then keep the same
    /// order.
    /// </summary>
    [Fact]
    public void BatchWakesByRankThenFromTheTop()
    {
        var root = new SceneObject("Root");
        root.SetActive(false);
        Make<Probe>("thing", root);
        var room = Make<Probe>("room", root).SceneObject;
        Make<ManagerProbe>("manager", room);
        Make<ControllerProbe>("controller", room);
        Make<Probe>("lamp", room);

        root.SetActive(true);
        world.Step();

        Assert.Equal(
            ["controller created", "controller enabled", "manager created", "manager enabled", "thing created", "thing enabled",
            "room created", "room enabled", "lamp created", "lamp enabled",
            "controller started", "manager started", "thing started", "room started", "lamp started"],
            Probe.Calls);
    }

    [Fact]
    public void ControllerHoldsBackWhatIsBelowIt()
    {
        var root = new SceneObject("Root");
        root.SetActive(false);
        var controller = root.Add<ControllerProbe>();
        controller.Label = "controller";
        var early = Make<Probe>("early", root);
        // Switching its own object off stops the wave, so "early" can be edited and "late" added
        // before either wakes. Switching it on again wakes both before that call returns, and the
        // controller is enabled only after its handler is done.
        controller.WhenCreated = c =>
        {
            c.SceneObject.SetActive(false);
            early.Label = "edited";
            Make<ManagerProbe>("late", c.SceneObject);
            Assert.Equal(["controller created"], Probe.Calls);
            c.SceneObject.SetActive(true);
        };

        root.SetActive(true);

        Assert.Equal(
            ["controller created", "late created", "late enabled", "edited created", "edited enabled", "controller enabled"],
            Probe.Calls);
    }

    [Fact]
    public void SpawnedObjectsAreThereWhenOthersAreCreated()
    {
        var template = new SceneObject("Egg").Add<Probe>();
        template.Label = "egg";
        template.SceneObject.SetActive(false);
        var nest = new SceneObject("Nest");
        nest.SetActive(false);
        Probe found = null;
        // The nest lies above the spawner and would go first by place. The spawner's rank puts it
        // ahead, so its copy exists by now.
        nest.Add<Probe>().WhenCreated = p => found = p.GetBelow<SpawnerProbe>().Spawned;
        var spawner = new SceneObject("Spawner", nest.Transform).Add<SpawnerProbe>();
        // The nest is inactive, so the spawner hasn't been created yet and the template comes in
        // time.
        spawner.Template = template;

        nest.SetActive(true);

        Assert.NotNull(found);
        Assert.Equal("egg", found.Label);
        Assert.False(found.SceneObject.ActiveInHierarchy, "a copy of an inactive object is inactive");
    }

    [Fact]
    public void AddedToAnInactiveObjectItWaits()
    {
        var box = new SceneObject("Box");
        box.SetActive(false);
        var probe = box.Add<Probe>();
        probe.Enabled = false;
        probe.Label = "probe";
        Assert.Empty(Probe.Calls);

        box.SetActive(true);
        // Creation follows the object and not the component's own switch, so a disabled probe is
        // created but not enabled.
        Assert.Equal(["probe created"], Probe.Calls);

        probe.Enabled = true;
        probe.Enabled = false;
        Assert.Equal(["probe created", "probe enabled", "probe disabled"], Probe.Calls);
    }

    [Fact]
    public void HandlersMaySwitchAndDestroyWhatIsBeingSwitched()
    {
        // The first child, on waking, destroys the second and switches the third off for good.
        var root = new SceneObject("Root");
        root.SetActive(false);
        var first = Make<Probe>("first", root);
        var second = Make<Probe>("second", root);
        var third = Make<Probe>("third", root);
        var fourth = Make<Probe>("fourth", root);
        // Both are reached before their turn in the wave: the second vanishes without a single
        // call, and the third isn't even created.
        first.WhenEnabled = _ =>
        {
            EngineObject.DestroyNow(second.SceneObject);
            third.SceneObject.SetActive(false);
        };
        // The fourth refuses to rest: it switches the root on again while that is being switched off.
        fourth.WhenDisabled = p =>
        {
            Assert.False(p.SceneObject.ActiveInHierarchy);
            // It answers only once, so a later switching-off is not undone again.
            p.WhenDisabled = null;
            root.SetActive(true);
        };

        root.SetActive(true);
        Assert.Equal(["first created", "first enabled", "fourth created", "fourth enabled"], Probe.Calls);

        Probe.Calls.Clear();
        // Run again, this handler would reach for the second, which is destroyed by now.
        first.WhenEnabled = null;
        root.SetActive(false);
        Assert.True(root.ActiveInHierarchy);
        // The inner switching-on takes place within the outer switching-off and has the last word:
        // the root is active when SetActive(false) returns.
        Assert.Equal(["first disabled", "fourth disabled", "first enabled", "fourth enabled"], Probe.Calls);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WholePlaceWakesOverSomeFramesAndStartsAsOne(bool isInterrupted)
    {
        // There must be more than two frames can wake, or the range checks below fail.
        const int things = 2000;
        var place = new SceneObject("Place");
        place.SetActive(false);
        for (int i = 0; i < things; i++) Make<Probe>("thing", place);
        // The place is inactive, so the routine runs on another object. Its first part runs within
        // Start, which is why some are enabled before any step.
        var waking = new SceneObject("Guide").Add<Probe>().Start(place.Awaken());
        int first = Count("enabled");
        Assert.InRange(first, 1, things - 1);
        world.Step();
        Assert.InRange(Count("enabled"), first + 1, things - 1);
        Assert.Equal(0, Count("started"));

        // Stopping may not leave half a place asleep: the rest has to wake within this call, as no
        // step follows before the count.
        if (isInterrupted) waking.Stop();
        else world.RunUntil(() => !waking.IsRunning);
        Assert.Equal(things, Count("enabled"));
        world.Step();
        Assert.Equal(things, Count("started"));

        // The guide is a probe too but has another label, so it isn't counted.
        static int Count(string call) => Probe.Calls.Count(c => c == $"thing {call}");
    }

    /// <summary>
    /// The label is set after the component is added. It shows up in "created" only if the object
    /// above is inactive at that time.
    /// </summary>
    private static T Make<T>(string label, SceneObject under) where T : Probe, new()
    {
        var probe = new SceneObject(label, under.Transform).Add<T>();
        probe.Label = label;
        return probe;
    }
}
