/*
 * Checks that a collection zone reports one enter and one exit for each thing, even when things
 * are destroyed, stripped of colliders, attached or taken apart inside it. The caller sets the
 * zone, for the attach test also calls PrepareAttachTest, and then drives Run as a coroutine. Run
 * spawns the things, counts the zone's events, and lets a physics step and a frame pass between
 * the stages of the chosen way. Each way compares the counts with cacheObjectsSpawnedCount and
 * sends its verdict to AddToTestLog; End then clears up.
 */
using System.Collections;
using QuillfenVR;

public enum BCZ_Test
{
    /// <summary>
    /// The two EnterDetachExit tests run the same steps. What sets them apart is the zone's
    /// DetectChildrenEnterExit, which has to be set on the zone before the run.
    /// </summary>
    EnterAndExit, EnterAndDestroy, EnterAndDestroyDelay, EnterAndRemoveCollidersSingleFrame, EnterAndRemoveCollidersMultipleFrames,
    EnterAndAttachSameFrame, EnterDetachExitNoChildren, EnterDetachExitWithChildren,
}

public enum BCZ_LogType { Normal, Warning, Error }

/// <summary>Brings things into a zone and out of it again in one awkward way, and counts what the zone says about it.</summary>
public class BCZSingleTest : Asset
{
    /// <summary>
    /// Both a word in the log and the key by which Report picks its counter.
    /// </summary>
    private const string ENTER = "ENTER", EXIT = "EXIT";
    private const float ShortStep = 0.1f;

    [Authored] private BCZ_Test testType;
    [Authored] private short numberOfSimultaneousObjectsPerTest = 1;
    [Authored] private SceneObject testObjectPrefab;

    /// <summary>In the world: where the first thing waits, and how much farther each next one.</summary>
    [Authored] private Vector3 spawnPos = new(-3f, 1f, 0f), spawnOffset = new(0.3f, 0f, 0f);

    private readonly List<SceneObject> objectsSpawnedThisTest = [];
    private BaseCollectionZone bcz;
    private AttachItemAssimilator assimilator;
    private Transform attachPointSpawnPos;
    /// <summary>
    /// The last of these is the number of events expected. It is kept apart from the list because
    /// DestroyAll empties the list before the exits are reported.
    /// </summary>
    private int numEnterEventsFired, numExitEventsFired, cacheObjectsSpawnedCount;

    /// <summary>
    /// Begins with an empty handler, so Say can call it when nobody listens.
    /// </summary>
    public event Action<string, BCZ_LogType> AddToTestLog = delegate { };

    public BCZ_Test TestType => testType;
    /// <summary>
    /// Tells only that the run is over, also after a failure or an early stop; the verdict is in
    /// the log.
    /// </summary>
    public bool TestHasFinished { get; private set; }

    public void SetBaseCollectionZone(BaseCollectionZone zone) => bcz = zone;
    /// <summary>
    /// Needed before each attach run, because End forgets both. The point has to lie in the zone,
    /// as the things are moved there to enter it.
    /// </summary>
    public void PrepareAttachTest(AttachItemAssimilator taker, Transform nearItsPoint) => (assimilator, attachPointSpawnPos) = (taker, nearItsPoint);
    public void Refresh() => (numEnterEventsFired, numExitEventsFired, cacheObjectsSpawnedCount, TestHasFinished) = (0, 0, 0, false);

    /// <summary>From one step to the next, the zone hears what moved, and tells.</summary>
    public IEnumerator Run()
    {
        // Calling a way here only creates its iterator; the body begins at the first MoveNext,
        // after Begin has spawned the things. The zone must be set already, since the last title
        // reads it.
        var (title, steps) = testType switch
        {
            BCZ_Test.EnterAndExit => ("Enter and Exit.", EnterAndExit()),
            BCZ_Test.EnterAndDestroy => ("Enter and Destroy, Same Frame.", EnterAndDestroy()),
            BCZ_Test.EnterAndDestroyDelay => ("Enter and Destroy, Frame Delay.", EnterAndDestroyDelay()),
            BCZ_Test.EnterAndRemoveCollidersSingleFrame => ("Enter and Delete Colliders, Single Frame.", EnterAndRemoveColliders(isAtOnce: true)),
            BCZ_Test.EnterAndRemoveCollidersMultipleFrames => ("Enter and Delete Colliders, Multiple Frames.", EnterAndRemoveColliders(isAtOnce: false)),
            BCZ_Test.EnterAndAttachSameFrame => ("Enter and Attach, Same Frame.", EnterAndAttach()),
            _ => ($"Enter and Detach Child, Detect Children {(bcz.DetectChildrenEnterExit ? "On" : "Off")}", EnterDetachExit()),
        };
        Say($"Starting Test: {title}");
        Begin();
        try
        {
            // Only the pauses of the way are used, not what it yields: each one becomes a physics
            // step and then a frame.
            while (steps.MoveNext())
            {
                yield return Wait.PhysicsStep;
                yield return null;
            }
        }
        finally
        {
            // In finally, so handlers and things are also cleared away when a step throws or the
            // run is disposed midway.
            End();
        }
    }

    private void Begin()
    {
        Refresh();
        for (int i = 0; i < numberOfSimultaneousObjectsPerTest; i++)
            objectsSpawnedThisTest.Add(SpawnUtils.SpawnFromTemplate(testObjectPrefab, spawnPos + (spawnOffset * i)));
        cacheObjectsSpawnedCount = objectsSpawnedThisTest.Count;
        bcz.OnItemEnterTrigger += CountEnter;
        bcz.OnItemExitTrigger += CountExit;
    }

    private void End()
    {
        bcz.OnItemEnterTrigger -= CountEnter;
        bcz.OnItemExitTrigger -= CountExit;
        // Whatever the way left over goes here, including a shell that was added to the list and
        // no longer hangs on its crab.
        foreach (var thing in objectsSpawnedThisTest) Destroy(thing);
        objectsSpawnedThisTest.Clear();
        (assimilator, attachPointSpawnPos, TestHasFinished) = (null, null, true);
    }

    private void CountEnter(PhysicsItem item, BaseCollectionZone zone) => numEnterEventsFired += IsHand(item) ? 0 : 1;
    private void CountExit(PhysicsItem item, BaseCollectionZone zone) => numExitEventsFired += IsHand(item) ? 0 : 1;

    /// <summary>The one that pushed the button is still on its way.</summary>
    private static bool IsHand(PhysicsItem item) => item.TryGet(out HandFollower _);

    // ---- the ways ----
    private IEnumerator EnterAndExit()
    {
        yield return null;
        MoveTo(bcz.Transform.Position);
        yield return null;
        Report(ENTER);
        MoveTo(spawnPos);
        yield return null;
        Report(EXIT);
    }

    private IEnumerator EnterAndDestroy()
    {
        yield return null;
        MoveTo(bcz.Transform.Position);
        // No pause lies between the move and the destruction, so the zone has had no step in which
        // to notice the things: no enter is right, and no exit either.
        ReportNone(ENTER, numEnterEventsFired);
        DestroyAll();
        yield return null;
        ReportNone(EXIT, numExitEventsFired);
    }

    private IEnumerator EnterAndDestroyDelay()
    {
        yield return null;
        MoveTo(bcz.Transform.Position);
        yield return null;
        Report(ENTER);
        DestroyAll();
        yield return null;
        Report(EXIT);
    }

    private IEnumerator EnterAndRemoveColliders(bool isAtOnce)
    {
        yield return null;
        MoveTo(bcz.Transform.Position);
        yield return null;
        Report(ENTER);
        foreach (var thing in objectsSpawnedThisTest)
        {
            var item = thing.Get<PhysicsItem>();
            // From last to first, so that removing one leaves the indices still to come unchanged,
            // and i is the number left: three colliders log 2, 1, 0.
            for (int i = item.AllColliders.Count - 1; i >= 0; i--)
            {
                var collider = item.AllColliders[i];
                DestroyNow(collider);
                item.RemoveCollider(collider, updateState: true);
                Say($"{i} colliders remaining on object.");
                // In the slow variant the thing loses one collider per step, yet one exit for the
                // whole thing is expected, not one per collider.
                if (!isAtOnce) yield return null;
            }
        }
        yield return null;
        Report(EXIT);
    }

    private IEnumerator EnterAndAttach()
    {
        // Stopping here reports no counts, but Run still goes on to End.
        if (assimilator == null || attachPointSpawnPos == null)
        {
            Say("Stopping test! Did you call BCZSingleTest.PrepareAttachTest() before running the test?", BCZ_LogType.Error);
            yield break;
        }
        yield return null;
        MoveTo(attachPointSpawnPos.Position);
        foreach (var thing in objectsSpawnedThisTest)
        {
            if (thing.Get<WorldItem>() is not { } item)
            {
                Say("Stopping test! AttachItem not found at root level of spawned object!", BCZ_LogType.Error);
                yield break;
            }
            // Attached before the next pause, so the zone first hears of the thing when it already
            // hangs on something. A thing the assimilator gives nothing back for is not attached.
            assimilator.Assimilate(item)?.AttachItem.ForceAttachTo(assimilator.GetAbove<AttachItem>(), playEffects: false, mute: true);
        }
        Say($"{objectsSpawnedThisTest.Count} items put in BCZ and attached.");
        yield return null;
        foreach (var thing in objectsSpawnedThisTest) thing.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Say($"{objectsSpawnedThisTest.Count} items detached and removed from BCZ.");
        MoveTo(spawnPos);
        yield return null;
        // Both are judged only at the end: over the whole journey each thing must have entered
        // once and left once.
        Report(ENTER);
        Report(EXIT);
    }

    /// <summary>A crab comes with its shell, loses it there, and both go.</summary>
    private IEnumerator EnterDetachExit()
    {
        yield return null; // it moves in
        // Only the first thing is used, so the counts fit a run with one spawned crab that wears a
        // shell.
        var crab = objectsSpawnedThisTest[0].Get<HermitCrabController>();
        var shell = crab.ShellAttachPoint.FirstAttachedItem;
        objectsSpawnedThisTest.Add(shell.SceneObject);
        // With children detected the shell counts at once, so 2 enters are expected; otherwise 1,
        // for the crab alone.
        if (bcz.DetectChildrenEnterExit) cacheObjectsSpawnedCount++;
        crab.Transform.Position = bcz.Transform.Position;
        yield return null;
        Report(ENTER);
        shell.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // Once apart, the shell counts as a thing of its own whatever the zone's setting: the
        // total must now be 2 enters, and later 2 exits.
        cacheObjectsSpawnedCount = objectsSpawnedThisTest.Count;
        crab.Transform.Position += Vector3.Right * ShortStep;
        yield return null;
        Report(ENTER);
        MoveTo(spawnPos);
        yield return null;
        Report(EXIT);
    }

    private void MoveTo(Vector3 place)
    {
        // All go to the very same place; spawnOffset counts only when they are spawned.
        foreach (var thing in objectsSpawnedThisTest) thing.Transform.Position = place;
    }

    private void DestroyAll()
    {
        for (int i = objectsSpawnedThisTest.Count - 1; i >= 0; i--)
        {
            Destroy(objectsSpawnedThisTest[i]);
            objectsSpawnedThisTest.RemoveAt(i);
            Say($"1 object destroyed. {i} objects remaining.");
        }
    }

    // ---- what came of it ----
    private void Report(string kind)
    {
        // The counters run on from Begin, so a second report of the same kind judges the total,
        // not what came since the first.
        int fired = kind == ENTER ? numEnterEventsFired : numExitEventsFired;
        if (fired == cacheObjectsSpawnedCount) Say($"Fired {fired} {kind} events. SUCCESS");
        else Say($"Fired {fired} {kind} events. Should have fired {cacheObjectsSpawnedCount}. FAIL!", BCZ_LogType.Error);
    }

    private void ReportNone(string kind, int fired)
    {
        if (fired == 0) Say($"{cacheObjectsSpawnedCount} objects entered. No {kind} events fired. SUCCESS!");
        else Say($"{cacheObjectsSpawnedCount} objects entered but {fired} {kind} events fired. FAIL!", BCZ_LogType.Error);
    }

    private void Say(string line, BCZ_LogType type = BCZ_LogType.Normal) => AddToTestLog(line, type);
}
