using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Shares things out among a place and those around: each sleeps and wakes with the place where it lies, wherever it was let go.</summary>
internal static class Neighbours
{
    private static readonly PerWorld<List<PlaceMemory>> memories = new(static () => []);

    public static void Join(PlaceMemory place) => memories.Value.Add(place);
    public static void Leave(PlaceMemory place) => memories.Value.Remove(place);

    public static void ShareOut(PlaceMemory place)
    {
        TakeLooseThingsIn(place);
        foreach (var asleep in memories.Value)
            foreach (var awake in memories.Value)
                if (awake.IsVisited && !asleep.IsVisited) TakeStrays(asleep, awake);
    }

    /// <summary>While the place sleeps, so does all that lies in it: its tables are gone.</summary>
    public static void TakeLooseThingsIn(PlaceMemory place)
    {
        if (place.IsDoomed || place.IsVisited || place.GetSceneController() is not { TransientRoot: { } root } || !root.SceneObject.ActiveInHierarchy) return;

        foreach (var thing in root.Children.ToArray())
            if (LiesIn(place, thing)) thing.SetParent(place.GetTransientSceneRoot());
        foreach (var awake in memories.Value)
            if (awake.IsVisited) TakeStrays(awake, place);
    }

    /// <summary>What rolled through the door is to be seen by whoever follows it. And the reach of one place may end on a table of the next:
    /// what lies in both belongs to the smaller one, as to a room behind the terrace.</summary>
    private static void TakeStrays(PlaceMemory from, PlaceMemory to)
    {
        if (from.SceneObject.Scene != to.SceneObject.Scene) return; // their coordinates may be the same

        bool isSmaller = to.Area.extents.LengthSquared < from.Area.extents.LengthSquared;
        foreach (var thing in from.GetTransientSceneRoot().Children.ToArray())
            if (LiesIn(to, thing) && (isSmaller || !LiesIn(from, thing))) thing.SetParent(to.GetTransientSceneRoot());
    }

    private static bool LiesIn(PlaceMemory place, Transform thing) => place.Covers(thing.Position) && thing.TryGet(out PickupableItem item) && !item.IsCurrInHand;
}
