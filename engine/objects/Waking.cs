using System.Collections;

namespace Tidewick.Engine;

/// <summary>Wakes components, and puts them to rest, when objects or components are switched.</summary>
/// <remarks>
/// Waking is synchronous and re-entrant: any handler may switch, move, add or destroy objects, also above itself.
/// So nothing here trusts the batch it collected: each component is tested again right before its call.
/// </remarks>
internal static class Waking
{
    // Counted, not timed, so that each machine takes the same frames for it.
    private const int WorkInAFrame = 2500, CostOfCreation = 8;

    private static readonly Stack<List<Component>> Spare = new();

    /// <summary>Wakes what sleeps under these objects, though it could be awake.</summary>
    public static void Wake(ReadOnlySpan<SceneObject> roots)
    {
        var batch = Spare.TryPop(out var list) ? list : [];
        foreach (var root in roots)
            if (root.ActiveInHierarchy) Collect(root, batch);
        SortByWakeOrder(batch);
        for (int i = 0; i < batch.Count; i++) Refresh(batch[i]);
        batch.Clear();
        Spare.Push(batch);
    }

    public static void Wake(SceneObject root) => Wake(new ReadOnlySpan<SceneObject>(in root));

    /// <summary>Wakes a whole tree over several frames, in the usual order. Nobody starts before all are awake.</summary>
    public static IEnumerator WakeInSteps(SceneObject root)
    {
        var batch = new List<Component>();
        Collect(root, batch);
        SortByWakeOrder(batch);
        var calls = World.Current.Calls;
        int next = 0;
        calls.Holds++;
        try
        {
            while (next < batch.Count)
            {
                // Small groups that wake one after the other share a frame, and what somebody makes as it wakes counts, too.
                Refresh(batch[next++]);
                if (calls.WokenInFrame >= WorkInAFrame) yield return null;
            }
        }
        finally
        {
            while (next < batch.Count) Refresh(batch[next++]); // somebody is in a hurry
            calls.Holds--;
        }
    }

    /// <summary>Until the steps are done, nobody starts, and the world counts as awakening.</summary>
    public static IEnumerator Hold(IEnumerator steps)
    {
        var calls = World.Current.Calls;
        calls.Holds++;
        try
        {
            yield return steps;
        }
        finally
        {
            calls.Holds--;
        }
    }

    /// <summary>Puts everything under an object that has just become inactive to rest.</summary>
    public static void Rest(SceneObject root)
    {
        var batch = Spare.TryPop(out var list) ? list : [];
        CollectRunning(root, batch);
        for (int i = 0; i < batch.Count; i++) Refresh(batch[i]);
        batch.Clear();
        Spare.Push(batch);
        World.Current.Routines.StopInactive();
    }

    /// <summary>Brings one component to the state that its switches ask for.</summary>
    public static void Refresh(Component component)
    {
        // What is switched inside "created" takes effect once that call is over.
        if (component.IsEnding || component.IsBeingCreated) return;

        if (component.SceneObject.ActiveInHierarchy && !component.IsCreated)
        {
            component.IsCreated = component.IsBeingCreated = true;
            World.Current.Calls.WokenInFrame += CostOfCreation;
            Guard.Run(component, static c => c.OnCreated());
            component.IsBeingCreated = false;
            if (component.IsEnding) return;
        }

        bool run = component.IsActive && component.IsCreated;
        if (run == component.IsRunning) return;

        component.IsRunning = run;
        if (run)
        {
            World.Current.Calls.WokenInFrame++;
            World.Current.Calls.Add(component);
            Guard.Run(component, static c => c.OnEnabled());
        }
        else
        {
            World.Current.Calls.Remove(component);
            Guard.Run(component, static c => c.OnDisabled());
        }
    }

    /// <summary>The last "disabled" call of a component that is about to be destroyed.</summary>
    public static void Silence(Component component)
    {
        if (!component.IsRunning) return;

        component.IsRunning = false;
        World.Current.Calls.Remove(component);
        Guard.Run(component, static c => c.OnDisabled());
    }

    private static void Collect(SceneObject root, List<Component> batch)
    {
        if (!root.ActiveSelf) return;

        foreach (var component in root.Components)
            if (!component.IsCreated || component.IsRunning != component.Enabled) batch.Add(component);
        foreach (var child in root.Transform.ChildList) Collect(child.SceneObject, batch);
    }

    private static void CollectRunning(SceneObject root, List<Component> batch)
    {
        foreach (var component in root.Components)
            if (component.IsRunning) batch.Add(component);
        foreach (var child in root.Transform.ChildList) CollectRunning(child.SceneObject, batch);
    }

    /// <summary>Stable, and free where all orders are equal, as in most batches.</summary>
    private static void SortByWakeOrder(List<Component> batch)
    {
        for (int i = 1; i < batch.Count; i++)
        {
            var moving = batch[i];
            int order = moving.Class.WakeOrder, at = i;
            if (batch[i - 1].Class.WakeOrder <= order) continue;

            while (at > 0 && batch[at - 1].Class.WakeOrder > order) at--;
            batch.RemoveAt(i);
            batch.Insert(at, moving);
        }
    }
}
