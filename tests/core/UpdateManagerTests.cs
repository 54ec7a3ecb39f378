/*
 * Checks that UpdateManager calls its registrants in the right pass and frame, and that it copes
 * with changes, failures and wrong registrations. Workers write their name to a shared list, so
 * the order of entries is the order of calls. Registration is static, but the passes are driven by
 * an UpdateManager component in the world, which the constructor adds. World.Step then runs the
 * passes.
 */
using QuillfenVR;
using static QuillfenVR.UpdateManager.LoadBalancedTypes;

namespace Tidewick.Tests.Core;

public sealed class UpdateManagerTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> calls = [];

    public UpdateManagerTests() => new SceneObject().Add<UpdateManager>();

    public void Dispose() => world.Dispose();

    [Fact]
    public void BucketsRunOnTheirFrames()
    {
        var worker = new Worker("a", calls);
        UpdateManager.RegisterManualUpdate(worker);
        UpdateManager.RegisterManualUpdate(worker, Frame1_Mod3);
        UpdateManager.RegisterManualLateUpdate(worker, Frame2_Mod3);
        UpdateManager.RegisterManualFixedUpdate(worker);

        world.Step(3); // frames 1 to 3

        // Frame 1 has two plain entries, from the registration for all frames and from the
        // Frame1_Mod3 bucket. The late entry comes in frame 2, the one frame of the three with
        // remainder 2, and two fixed passes fall into the three steps.
        Assert.Equal(["a", "a", "a fixed", "a", "a late", "a fixed", "a"], calls);
    }

    [Fact]
    public void RegistrantsMayComeAndGoDuringAPass()
    {
        var late = new Worker("late", calls);
        var leaver = new Worker("leaver", calls);
        // Changes the list while it is being walked. Removing the leaver moves "next" to the first
        // slot, which the pass has left behind, so it goes on with "last" and reaches "late",
        // added at the end.
        leaver.OnUpdate = () =>
        {
            UpdateManager.UnRegisterManualUpdate(leaver);
            UpdateManager.RegisterManualUpdate(late);
        };
        foreach (var worker in new[] { leaver, new Worker("next", calls), new Worker("last", calls) }) UpdateManager.RegisterManualUpdate(worker);

        world.Step();
        Assert.Equal(["leaver", "last", "late"], calls); // "next" took the leaver's place and waits for the next pass

        calls.Clear();
        world.Step();
        Assert.Equal(["next", "last", "late"], calls);
    }

    [Fact]
    public void WhoFailsStopsNobodyElse()
    {
        var failing = new Worker("failing", calls) { OnUpdate = () => throw new InvalidOperationException("spilt") };
        UpdateManager.RegisterManualUpdate(failing);
        UpdateManager.RegisterManualUpdate(new Worker("next", calls));

        world.Step();

        // The worker notes its name before it throws, so both entries are expected.
        Assert.Equal(["failing", "next"], calls);
        world.ExpectError("spilt");
    }

    [Fact]
    public void WrongRegistrationsAreReportedAndChangeNothing()
    {
        var worker = new Worker("a", calls);
        // None stands for no bucket, so this is the ordinary registration and the call after it is
        // the duplicate.
        UpdateManager.RegisterManualUpdate(worker, None);
        UpdateManager.RegisterManualUpdate(worker);
        UpdateManager.RegisterManualLateUpdate(worker, Frame0_Mod3);
        UpdateManager.RegisterManualLateUpdate(worker, Frame0_Mod3);
        UpdateManager.UnRegisterManualLateUpdate(worker, Frame1_Mod3);
        UpdateManager.UnRegisterManualFixedUpdate(worker);

        // Messages are compared letter by letter and in order, so a change of wording in the
        // manager has to be made here too. The part after the first colon is the worker's
        // ToString.
        Assert.Equal(
            [
                "Attempted to register manual update that was already registered:a",
                "Attempted to register manual lateupdate (load balanaced) that was already registered:a:Frame0_Mod3",
                "Attempted to unregister manual lateupdate (load balanced that was not registered:a:Frame1_Mod3",
                "Attempted to unregister manual fixedupdate that was not registered:a",
            ],
            world.Warnings);
        world.Step(3);
        // The refused duplicates add no calls: one update per frame, and one late update in frame
        // 3, whose remainder by 3 is 0.
        Assert.Equal(["a", "a", "a", "a late"], calls);
    }

    [Fact]
    public void ANewWorldStartsWithoutRegistrants()
    {
        UpdateManager.RegisterManualUpdate(new Worker("old", calls));
        // Takes over while the old world still exists. Registrations are static, so "old" would be
        // called by the new manager if they were not cleared.
        using var next = new World();
        new SceneObject().Add<UpdateManager>();
        next.Step(1f);
        Assert.Empty(calls);
    }

    private sealed class Worker(string name, List<string> calls) : IManualUpdate, IManualLateUpdate, IManualFixedUpdate
    {
        public Action OnUpdate;

        public void ManualUpdate()
        {
            calls.Add(name);
            // Runs after the name is noted, so the list shows the call even when the action throws
            // or unregisters the worker.
            OnUpdate?.Invoke();
        }

        public void ManualLateUpdate() => calls.Add(name + " late");
        public void ManualFixedUpdate() => calls.Add(name + " fixed");
        /// <summary>
        /// The manager's warnings contain this text.
        /// </summary>
        public override string ToString() => name;
    }
}
