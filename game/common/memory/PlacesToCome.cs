using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>What lies in places where nobody has been yet since the game was loaded: only the saved game knows it, and their templates how far they reach.</summary>
internal static class PlacesToCome
{
    private static IEnumerable<WorldItemState> Items => (SaveStateManager.Instance.SaveState?.SceneStates ?? []).SelectMany(static s => s.ItemsToCome);

    /// <summary>All that lies there, and whatever is on it or in it.</summary>
    public static IEnumerable<WorldItemState> Things => Items.SelectMany(StatesIn);

    public static bool Have(string template) => Things.Any(s => s.ID == template);

    /// <summary>What is made anew elsewhere no longer waits there, be it on a shelf or in a slot.</summary>
    /// <returns>As what it waited there.</returns>
    public static WorldItemState Forget(string origin)
    {
        WorldItemState left = null;
        foreach (var saved in Things.SelectMany(static s => s.PropertyItemStates).SelectMany(static p => p.Properties).ToArray())
            if (saved.Object is PlaceMemory.LooseItem[] items) saved.SetValue(Array.FindAll(items, i => !IsIt(i.Item)));
            else if (saved.Object is AttachItem._SerializedAttachment[] hung) saved.SetValue(Array.FindAll(hung, a => !a.IsLoose || !IsIt(a.ChildItemState)));
        return left;

        bool IsIt(WorldItemState item)
        {
            if (Origin.Of(item) != origin) return false;

            left = item;
            return true;
        }
    }

    /// <summary>What was thrown from there to this place on another day: the place has it from now on.</summary>
    public static IEnumerable<PlaceMemory.LooseItem[]> GiveStrays(PlaceMemory place)
    {
        var scene = SaveStateManager.Instance.SaveState?.GetSceneStateForScene(place.SceneObject.Scene.Name, createIfMissing: false);
        foreach (var saved in (scene?.ItemsToCome ?? []).SelectMany(static i => i.PropertyItemStates).SelectMany(static p => p.Properties))
        {
            if (saved.Object is not PlaceMemory.LooseItem[] items || Array.FindAll(items, i => i.IsBeyond && place.Covers(place.PoseOf(i).Position)) is not { Length: > 0 } strays) continue;

            saved.SetValue(items.Except(strays).ToArray());
            yield return strays;
        }
    }

    public static bool Cover(Vector3 position, Scene scene) =>
        scene.Roots.SelectMany(static r => r.AllBelow<ScenePlace>(includeInactive: true))
            .Where(static p => p.Near is { Later: not null })
            .OrderBy(p => Vector3.Distance(p.Transform.Position, position))
            .Any(p => Assets.Load<SceneObject>(p.Near.Later).AllBelow<PlaceMemory>(includeInactive: true).Any(m => m.Covers(p.Near.Transform.ToLocalPoint(position))));

    /// <summary>The item, and all that is saved with it.</summary>
    public static IEnumerable<WorldItemState> StatesIn(object saved) => saved switch
    {
        PlaceMemory.LooseItem loose => StatesIn(loose.Item),
        PlaceMemory.Fixture fixture => StatesIn(fixture.Item),
        AttachItem._SerializedAttachment attached => StatesIn(attached.ChildItemState),
        WorldItemState item => item.PropertyItemStates.SelectMany(static p => p.Properties.Concat(p.Fields)).SelectMany(static e => StatesIn(e.Object)).Prepend(item),
        Array list => list.Cast<object>().SelectMany(StatesIn),
        _ => [],
    };
}
