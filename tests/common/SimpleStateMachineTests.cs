/*
 * Checks when a state machine starts, restarts and drops its coroutines as states change. Each
 * routine writes numbered steps to a shared log and OnStateChanged adds "> state" to it, so the
 * order of entries shows what ran first. Expect compares the whole log and empties it, so each
 * call covers only what happened since the last clearing.
 */
using System.Collections;

namespace Tidewick.Tests.Common;

public sealed class SimpleStateMachineTests : IDisposable
{
    private enum Mood { Calm, Curious, Cross, Asleep }

    private class Gull : Component { }

    private readonly TestWorld world = new();
    private readonly List<string> log = [];
    private readonly Gull host;
    private readonly SimpleStateMachine<Mood> machine;

    public SimpleStateMachineTests()
    {
        host = world.Make<Gull>();
        machine = new(host, Mood.Curious) { [Mood.Calm] = () => Steps("calm"), [Mood.Curious] = () => Steps("curious"), [Mood.Cross] = CalmsDownAtOnce };
        machine.OnStateChanged += (_, state) => log.Add($"> {state}");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void EntersTheLastStateGivenWhenItRuns()
    {
        machine.ChangeState(Mood.Cross);
        machine.ChangeState(Mood.Calm);
        Expect();
        machine.Run();
        machine.Run();
        // The routine's first step runs inside Run, before the event is raised; the second Run
        // adds nothing.
        Expect("calm 0", "> Calm");
        world.Step(2);
        Expect("calm 1", "calm 2");
    }

    [Fact]
    public void GoesOnAfterAStopOnlyWithAChange()
    {
        machine.Run();
        machine.Stop();
        log.Clear();
        // Run after Stop sets the machine running without resuming Curious; it takes a change,
        // even to the same state, to start the routine again from 0.
        machine.Run();
        world.Step(2);
        Assert.True(machine.IsRunning);
        Expect();

        machine.Stop();
        machine.ChangeState(machine.CurrentState);
        machine.Run();
        Expect("curious 0", "> Curious");
        world.Step();
        machine.ChangeState(machine.CurrentState);
        Expect("curious 1", "curious 0", "> Curious");
    }

    [Fact]
    public void KeepsTheNewerRoutineWhenAFirstStepChangesTheState()
    {
        machine.Run();
        log.Clear();
        machine.ChangeState(Mood.Cross);
        // Cross changes the state during its own first step, so the nested change starts Calm and
        // reports it before the outer one reports. The outer report names the current state, hence
        // Calm twice and no Cross.
        Expect("cross", "calm 0", "> Calm", "> Calm");
        world.Step();
        Expect("calm 1");
        machine.Stop();
        world.Step(2);
        Expect();
    }

    [Fact]
    public void HoldsAChangeWhileItsHostSleeps()
    {
        machine.Run();
        host.SceneObject.SetActive(false);
        log.Clear();
        machine.ChangeState(Mood.Calm);
        host.SceneObject.SetActive(true);
        // Waking the host and calling Run again does not start the held change; Stop and then Run
        // does.
        machine.Run();
        Expect();
        machine.Stop();
        machine.Run();
        Expect("calm 0", "> Calm");

        machine.ChangeState(Mood.Asleep); // no routine: nothing goes on
        world.Step(2);
        Expect("> Asleep");
    }

    private void Expect(params string[] entries)
    {
        Assert.Equal(entries, log);
        log.Clear();
    }

    private IEnumerator Steps(string name)
    {
        // Has no end of its own, so silence after a Stop shows that the machine ended it.
        for (int i = 0; ; i++)
        {
            log.Add($"{name} {i}");
            yield return null;
        }
    }

    private IEnumerator CalmsDownAtOnce()
    {
        log.Add("cross");
        machine.ChangeState(Mood.Calm);
        yield break;
    }
}
