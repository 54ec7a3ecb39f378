using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>A part of a place with things of its own, which are there while the guest is in it.</summary>
public abstract class PlacePart : Component, IPutsAside
{
    private const string StorageName = "PhysicsItemStorage";

    /// <summary>What guests left here.</summary>
    public Transform Storage => field ??= new SceneObject(StorageName, Transform).Transform;

    protected bool IsEntered { get; set; }

    /// <summary>The part in which something lies, also while the player is elsewhere.</summary>
    public static PlacePart Of(Component thing) => thing.GetAbove<PlacePart>(includeInactive: true)
        ?? (thing.GetAbove<ScenePlace>(includeInactive: true) is { } place ? StandStill.Find(place, FindEntered) : null);

    private static PlacePart FindEntered(ScenePlace place) => place.AllBelow<PlacePart>(includeInactive: true).FirstOrDefault(static p => p.IsEntered);
}
