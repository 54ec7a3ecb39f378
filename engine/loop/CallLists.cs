using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Which running components want which of the frame's calls.</summary>
internal sealed class CallLists
{
    private readonly CallList frame = new(0), lateFrame = new(1), physicsStep = new(2), animation = new(3);
    private readonly List<Component> unstarted = [], programListeners = [], cameraListeners = [];

    /// <summary>How many are waking large groups, of which nobody may start before the others are awake.</summary>
    public int Holds { get; set; }

    /// <summary>How much work these groups were in this frame.</summary>
    public int WokenInFrame { get; set; }

    public void Add(Component c)
    {
        if (!c.IsStarted && !c.IsStartPending)
        {
            c.IsStartPending = true;
            unstarted.Add(c);
        }
        if (c.Class.HasFrame) frame.Add(c);
        if (c.Class.HasLateFrame) lateFrame.Add(c);
        if (c.Class.HasPhysicsStep) physicsStep.Add(c);
        if (c.Class.HasAnimation) animation.Add(c);
        if (c.Class.HearsProgram) programListeners.Add(c);
        if (c.Class.HearsCameras) cameraListeners.Add(c);
    }

    public void Remove(Component c)
    {
        if (c.Class.HasFrame) frame.Remove(c);
        if (c.Class.HasLateFrame) lateFrame.Remove(c);
        if (c.Class.HasPhysicsStep) physicsStep.Remove(c);
        if (c.Class.HasAnimation) animation.Remove(c);
        if (c.Class.HearsProgram) programListeners.Remove(c);
        if (c.Class.HearsCameras) cameraListeners.Remove(c);
    }

    /// <summary>Starts what woke since the last frame. What a start wakes is started too, so that nobody waits a frame.</summary>
    public void Start()
    {
        WokenInFrame = 0;
        if (Holds > 0) return;

        for (int i = 0; i < unstarted.Count; i++)
        {
            var c = unstarted[i];
            c.IsStartPending = false;
            if (!c.IsRunning) continue;

            c.IsStarted = true;
            if (c.Class.HasStarted) Guard.Run(c, static x => x.OnStarted());
        }
        unstarted.Clear();
    }

    public void Frame()
    {
        foreach (var c in frame.Begin())
        {
            if (c is not { IsStarted: true }) continue;

            try { c.OnFrame(); }
            catch (Exception fault) { Log.Exception(fault, c); }
        }
        frame.End();
    }

    /// <summary>Moves components on that haven't started yet, too: what was made in this frame is drawn in it.</summary>
    public void Animate()
    {
        foreach (var c in animation.Begin())
        {
            if (c is null) continue;

            try { c.OnAnimate(); }
            catch (Exception fault) { Log.Exception(fault, c); }
        }
        animation.End();
    }

    public void LateFrame()
    {
        foreach (var c in lateFrame.Begin())
        {
            if (c is not { IsStarted: true }) continue;

            try { c.OnLateFrame(); }
            catch (Exception fault) { Log.Exception(fault, c); }
        }
        lateFrame.End();
    }

    public void PhysicsStep()
    {
        foreach (var c in physicsStep.Begin())
        {
            if (c is not { IsStarted: true }) continue;

            try { c.OnPhysicsStep(); }
            catch (Exception fault) { Log.Exception(fault, c); }
        }
        physicsStep.End();
    }

    /// <summary>A listener may switch others on and off meanwhile: one that leaves early may miss a call, nobody hears one twice.</summary>
    public void TellCamera(Camera camera, Action<Component, Camera> call)
    {
        for (int i = cameraListeners.Count - 1; i >= 0; i--)
            if (i < cameraListeners.Count) Guard.Run(cameraListeners[i], camera, call);
    }

    public void Tell(Action<Component> call)
    {
        foreach (var c in programListeners.ToArray()) Guard.Run(c, call);
    }

    public void Tell<T>(T value, Action<Component, T> call)
    {
        foreach (var c in programListeners.ToArray()) Guard.Run(c, value, call);
    }

    /// <summary>Components in the order of their calls, which may come and go while the list is walked.</summary>
    /// <remarks>Each knows its place in the list, so that leaving costs the same in a list of ten or ten thousand.</remarks>
    private sealed class CallList(int number)
    {
        private readonly List<Component?> members = [];
        private readonly List<Component> arrivals = [];
        private bool isWalking, hasGaps;

        public void Add(Component c)
        {
            if (isWalking)
            {
                c.CallPlaces[number] = -1;
                arrivals.Add(c);
                return;
            }
            while (members.Count > 0 && members[^1] is null) members.RemoveAt(members.Count - 1);
            int at = members.Count; // nearly all belong at the end
            while (at > 0 && (members[at - 1] is not { } before || before.Class.FrameOrder > c.Class.FrameOrder)) at--;
            members.Insert(at, c);
            Number(at);
        }

        public void Remove(Component c)
        {
            int place = c.CallPlaces[number];
            if (place < 0)
            {
                arrivals.Remove(c);
                return;
            }
            members[place] = null;
            hasGaps = true;
        }

        /// <summary>The members as they stand now; one that leaves meanwhile reads null, one that comes waits for the next walk.</summary>
        public ReadOnlySpan<Component?> Begin()
        {
            if (hasGaps)
            {
                members.RemoveAll(static c => c is null);
                Number(0);
                hasGaps = false;
            }
            isWalking = true;
            return CollectionsMarshal.AsSpan(members);
        }

        public void End()
        {
            isWalking = false;
            if (arrivals.Count == 0) return;

            foreach (var c in arrivals) Add(c);
            arrivals.Clear();
        }

        private void Number(int from)
        {
            for (int i = from; i < members.Count; i++)
                if (members[i] is { } c) c.CallPlaces[number] = i;
        }
    }
}

/// <summary>A component's place in each of the call lists.</summary>
[InlineArray(4)]
internal struct CallPlaces
{
    private int first;
}
