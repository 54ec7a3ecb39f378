using QuillfenVR;
using QuillfenVR.SceneManagement;

// Things sleep and wake with the place where they lie, wherever they were let go.
public partial class PlaceMemory
{
    private static readonly PerWorld<List<PlaceMemory>> known = new(static () => []);

    private bool IsVisited => SceneObject.ActiveInHierarchy;

    /// <summary>While the place sleeps, so does all that was brought to it: its tables are gone.</summary>
    private void TakeLooseThingsIn()
    {
        if (IsDoomed || IsVisited || this.GetSceneController() is not { TransientRoot: { } root } || !root.SceneObject.ActiveInHierarchy) return;

        foreach (var thing in root.Children.ToArray())
            if (IsHere(thing)) thing.SetParent(this.GetTransientSceneRoot());
    }

    private void ShareOut()
    {
        TakeLooseThingsIn();
        foreach (var asleep in known.Value)
            if (!asleep.IsVisited) asleep.GiveStraysAway();
    }

    /// <summary>What rolled through the door is to be seen by whoever follows it.</summary>
    private void GiveStraysAway()
    {
        foreach (var thing in this.GetTransientSceneRoot().Children.ToArray())
            if (!IsHere(thing) && known.Value.Find(p => p.IsVisited && p.IsHere(thing)) is { } place) thing.SetParent(place.GetTransientSceneRoot());
    }

    private bool IsHere(Transform thing) => Covers(thing.Position) && thing.TryGet(out PickupableItem item) && !item.IsCurrInHand;
}
