using QuillfenVR;
using QuillfenVR.SceneManagement;

// Things sleep and wake with the place where they lie, wherever they were let go.
public partial class PlaceMemory
{
    private static readonly PerWorld<List<PlaceMemory>> memories = new(static () => []);

    private bool IsVisited => SceneObject.ActiveInHierarchy;

    /// <summary>While the place sleeps, so does all that lies in it: its tables are gone.</summary>
    private void TakeLooseThingsIn()
    {
        if (IsDoomed || IsVisited || this.GetSceneController() is not { TransientRoot: { } root } || !root.SceneObject.ActiveInHierarchy) return;

        foreach (var thing in root.Children.ToArray())
            if (IsHere(thing)) thing.SetParent(this.GetTransientSceneRoot());
        foreach (var awake in memories.Value)
            if (awake.IsVisited) TakeStraysOf(awake);
    }

    private void ShareOut()
    {
        TakeLooseThingsIn();
        foreach (var asleep in memories.Value)
            foreach (var awake in memories.Value)
                if (awake.IsVisited && !asleep.IsVisited) awake.TakeStraysOf(asleep);
    }

    /// <summary>What rolled through the door is to be seen by whoever follows it. And the reach of one place may end on a table of the next:
    /// what lies in both belongs to the smaller one, as to a room behind the terrace.</summary>
    private void TakeStraysOf(PlaceMemory neighbour)
    {
        if (neighbour.SceneObject.Scene != SceneObject.Scene) return; // its coordinates may be the same

        bool isSmaller = area.extents.LengthSquared < neighbour.area.extents.LengthSquared;
        foreach (var thing in neighbour.GetTransientSceneRoot().Children.ToArray())
            if (IsHere(thing) && (isSmaller || !neighbour.IsHere(thing))) thing.SetParent(this.GetTransientSceneRoot());
    }

    /// <summary>What was thrown here on another day, and comes from where nobody has been since: only what was saved of that place knows of it, and forgets it now.</summary>
    private void TakeOverSavedStrays()
    {
        foreach (var saved in ItemsToComeIn(SceneObject.Scene).SelectMany(static i => i.PropertyItemStates).SelectMany(static p => p.Properties))
        {
            if (saved.Object is not LooseItem[] items || Array.FindAll(items, i => i.IsBeyond && Covers(PoseOf(i).Position)) is not { Length: > 0 } strays) continue;

            saved.SetValue(items.Except(strays).ToArray());
            Lay(strays, []);
        }
    }

    private bool IsHere(Transform thing) => Covers(thing.Position) && thing.TryGet(out PickupableItem item) && !item.IsCurrInHand;

    /// <summary>Whether it lies in a place where nobody has been yet today: so far, only its template knows how far it reaches.</summary>
    private bool IsInPlaceToCome(Vector3 position) =>
        SceneObject.Scene.Roots.SelectMany(static r => r.AllBelow<ScenePlace>(includeInactive: true))
            .Where(static p => p.Near is { Later: not null })
            .OrderBy(p => Vector3.Distance(p.Transform.Position, position))
            .Any(p => Assets.Load<SceneObject>(p.Near.Later).AllBelow<PlaceMemory>(includeInactive: true).Any(m => m.Covers(p.Near.Transform.ToLocalPoint(position))));
}
