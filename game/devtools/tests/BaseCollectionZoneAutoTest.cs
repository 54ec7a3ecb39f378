/*
 * A push of the button sets a flag, and from then on the frame loop takes the tests in their
 * order. Each test runs as a routine; once it says that it has finished, the index moves on, and a
 * later frame starts the next. Tests get their zone before any of them runs, and their lines reach
 * the log and the display only while this component is enabled. The second class just logs who
 * enters and leaves its own zone.
 */
using QuillfenVR;

/// <summary>A button that puts a zone to one test after the other.</summary>
public class BaseCollectionZoneAutoTest : Component
{
    /// <summary>The second one also tells of what hangs on others.</summary>
    [Authored] private BaseCollectionZone collectionZone, childDetectionCollectionZone;
    [Authored] private Text display;
    [Authored] private PushableButton testStartButton;
    [Authored] private Transform closeToAttachPoint;
    [Authored] private AttachItemAssimilator assimilator;
    [Authored] private BCZSingleTest[] tests = [];

    private int testIndex;
    private Routine testRoutine;
    private bool runningTests;

    protected override void OnStarted()
    {
        foreach (var test in tests)
        {
            test.SetBaseCollectionZone(collectionZone);
            test.Refresh();
        }
    }

    protected override void OnEnabled()
    {
        testStartButton.OnButtonPushed += RunTests;
        foreach (var test in tests) test.AddToTestLog += AddLine;
    }

    protected override void OnDisabled()
    {
        testStartButton.OnButtonPushed -= RunTests;
        foreach (var test in tests) test.AddToTestLog -= AddLine;
        testRoutine = null; // the one that was broken off begins anew
    }

    protected override void OnFrame()
    {
        // The flag falls once the index has passed the last test, so the lookup below stays within
        // the array. With no tests it falls in the first frame after the push.
        runningTests &= testIndex < tests.Length;
        if (!runningTests) return;

        var test = tests[testIndex];
        if (testRoutine is null)
        {
            // Both special cases must be settled before Run is called. The test with children gets
            // the second zone here, in place of the one from OnStarted.
            if (test.TestType == BCZ_Test.EnterAndAttachSameFrame) test.PrepareAttachTest(assimilator, closeToAttachPoint);
            if (test.TestType == BCZ_Test.EnterDetachExitWithChildren) test.SetBaseCollectionZone(childDetectionCollectionZone);
            testRoutine = Start(test.Run());
        }
        else if (test.TestHasFinished)
        {
            // Clearing the routine is what lets the next frame start a test: with two tests, one
            // frame ends the first and the frame after it starts the second.
            testRoutine = null;
            testIndex++;
        }
    }

    private void RunTests(PushableButton button)
    {
        runningTests = true;
        AddLine("test ran", BCZ_LogType.Normal);
    }

    private void AddLine(string line, BCZ_LogType type)
    {
        if (type == BCZ_LogType.Error) Log.Error(line, this);
        else if (type == BCZ_LogType.Warning) Log.Warning(line, this);
        else Log.Info(line);
        display.Value += line + "\n";
    }
}

/// <summary>Beside a zone that is put to the test.</summary>
public class BCZAttachTestManual : ZoneLog
{
    [Authored] private BaseCollectionZone bcz;

    protected override BaseCollectionZone Zone => bcz;
    protected override void Entered(PhysicsItem item, BaseCollectionZone zone) => Log.Info($"{item.Name} has entered base collection zone.");
    protected override void Exited(PhysicsItem item, BaseCollectionZone zone) => Log.Info($"{item.Name} has left base collection zone.");
}
