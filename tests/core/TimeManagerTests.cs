/*
 * Checks delayed calls on the game clock and on the real clock: their order, pauses, failures,
 * cancelling and destroyed owners. The callbacks write to the shared list calls, Tick moves the
 * world on and then lets TimeManager run what is due, and Taken empties the list so that the next
 * check sees new calls alone. TimeManager is static, so the constructor initialises it again for
 * each test, after the world exists.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class TimeManagerTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> calls = [];

    public TimeManagerTests()
    {
        // Ticks here last up to a full second, and the clock must not cut them short.
        world.Clock.LongestFrame = 1f;
        TimeManager.Init();
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void CallsComeInOrderOnceTheirTimeHasPassed()
    {
        TimeManager.Invoke(Say, "a 1", 1f);
        TimeManager.Invoke(Say, "b 1", 1f);
        TimeManager.Invoke(Say, "c 0.5", 0.5f);
        TimeManager.Invoke(Say, "at once", 0f);
        TimeManager.Invoke(Say, "at once", -1f);
        // Delays of zero or less run inside Invoke itself, before any tick.
        Assert.Equal(["at once", "at once"], Taken());

        Tick(0.5f);
        Assert.Empty(Taken()); // due now, so not yet passed
        Tick(0.25f);
        Assert.Equal(["c 0.5"], Taken());
        // The time is now 1.25 s. Calls due at the same moment come in the order in which they
        // were made.
        Tick(0.5f);
        Assert.Equal(["a 1", "b 1"], Taken());
    }

    [Fact]
    public void BothClocksStandStillInAPause()
    {
        TimeManager.Invoke(Say, "game", 1f);
        TimeManager.InvokeRealtime(SayReal, 1f);

        Time.Scale = 0f;
        for (int i = 0; i < 10; i++) Tick(1f);
        // The real clock follows pauses too; it ignores slow motion but not a scale of zero.
        Assert.Equal(0f, TimeManager.RealDeltaTime);
        Assert.Empty(Taken());

        Time.Scale = 0.5f;
        Tick(0.75f);
        // At half speed two ticks make 1.5 s of real time but 0.75 s of game time, so just the
        // real call is due. The third tick brings the game clock to 1.125 s.
        Tick(0.75f);
        Assert.Equal(["real"], Taken());
        Tick(0.75f);
        Assert.Equal(["game"], Taken());
    }

    [Fact]
    public void WhatACallSchedulesWaitsForALaterTick()
    {
        TimeManager.Invoke(Chain, 0.25f);
        Tick(1f);
        // The tick was long enough for the inner delay as well, but a call made during a tick
        // waits for a later one. This keeps a call that schedules itself from looping within one
        // tick.
        Assert.Equal(["chain"], Taken());
        Tick(1f);
        Assert.Equal(["real"], Taken());

        void Chain()
        {
            calls.Add("chain");
            TimeManager.InvokeRealtime(SayReal, 0.25f);
        }
    }

    [Fact]
    public void ACallThatFailsHoldsUpNoOther()
    {
        TimeManager.Invoke(static () => throw new InvalidOperationException("spilt"), 0.25f);
        TimeManager.Invoke(Say, "next", 0.25f);
        TimeManager.InvokeRealtime(SayReal, 0.25f);
        Tick(1f);
        // The exception is reported, and the calls after it still run, on both clocks.
        Assert.Equal(["next", "real"], Taken());
        world.ExpectError("spilt");
    }

    [Fact]
    public void CancellingMatchesCallbackArgumentAndClock()
    {
        // Builds a string with the same text as the literal "x1" but as a separate object, to show
        // that arguments of this kind are matched by identity: one of the two calls survives.
        string twin = new(['x', '1']);
        TimeManager.Invoke(SayNumber, 3, 1f);
        TimeManager.Invoke(SayNumber, 4, 1f);
        TimeManager.Invoke(Say, "x1", 1f);
        TimeManager.Invoke(Say, twin, 1f);
        TimeManager.Invoke(SayReal, 1f);
        TimeManager.Invoke(SayReal, 1f);
        TimeManager.InvokeRealtime(SayReal, 1f);

        TimeManager.CancelInvoke(SayNumber, 3);
        TimeManager.CancelInvoke(Say, twin);
        // Removes both game-clock calls of SayReal and leaves the one on the real clock.
        TimeManager.CancelInvoke(SayReal);

        Tick(1f);
        Tick(1f);
        Assert.Equal(["4", "x1", "real"], Taken());
    }

    [Fact]
    public void CallsOfTheDestroyedAreDropped()
    {
        var owner = new SceneObject().Add<Owner>();
        owner.Calls = calls;
        TimeManager.Invoke(owner.Call, 1f);
        TimeManager.Invoke(owner.Call, 3f);
        TimeManager.Invoke(Say, "other", 3f);
        EngineObject.DestroyNow(owner);

        // After two ticks the call due at 1 s has been passed over without running the dead
        // owner's method.
        Tick(1f);
        Tick(1f);
        Assert.Equal(1, TimeManager.TestingNextPoolIndex); // two wait
        // Drops the dead owner's second call before it is due, so one call is left waiting.
        TimeManager.CleanupNullEntries();
        Assert.Equal(0, TimeManager.TestingNextPoolIndex);
        Tick(1f);
        Tick(1f);
        Assert.Equal(["other"], Taken());
    }

    private void Say(object text) => calls.Add((string)text);
    private void SayNumber(int number) => calls.Add(number.ToString());
    private void SayReal() => calls.Add("real");

    private void Tick(float seconds)
    {
        // Time has to move first, because ManualUpdate compares the due times with the clock.
        world.Step(1, seconds);
        TimeManager.ManualUpdate();
    }

    private string[] Taken()
    {
        string[] taken = [.. calls];
        calls.Clear();
        return taken;
    }

    private sealed class Owner : Component
    {
        public List<string> Calls;
        /// <summary>
        /// No test expects "dead", so a call that reaches a destroyed owner shows up in the list.
        /// </summary>
        public void Call() => Calls.Add("dead");
    }
}
