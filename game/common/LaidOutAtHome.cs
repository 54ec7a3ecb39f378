using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Its place lays it out anew each day. The one that the guest has taken elsewhere is theirs.</summary>
public class LaidOutAtHome : PropertyItem, ILaidOutAnew
{
    [SaveAndLoad] private string home = "";

    private string Place => $"{SceneObject.Scene.Name}/{GetAbove<ScenePlace>(includeInactive: true)?.Name}";

    bool ILaidOutAnew.IsLaidOutAnew => home.Length == 0 || home == Place;

    protected override void OnStarted()
    {
        base.OnStarted();
        if (home.Length > 0) return;

        home = Place;
        StateChanged();
        Start(MakeRoom());
    }

    /// <summary>A guest may have left something just there.</summary>
    private IEnumerator MakeRoom()
    {
        yield return null; // by then that is back, too

        if (Get<AttachItem>() is { HasParent: true }) yield break; // it hangs in its own place

        if (TryGet(out PhysicsItem item)) item.GoBesideOthers();
    }
}
