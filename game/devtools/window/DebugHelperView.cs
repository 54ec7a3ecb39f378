/*
 * Holds what the menu and the view manager need to know of a page, and can switch off the controls
 * below it and give them back their former state. DebugHelperViewManager calls DisableInteraction
 * when the speech modal opens and EnableInteraction when it closes.
 */
namespace QuillfenVRTools.DebugHelper;

/// <summary>One page of the debug window.</summary>
public class DebugHelperView : Component
{
    [Authored] private string _title = "No Name";

    /// <summary>Works only while the game is made, not when it is played.</summary>
    [Authored] private bool _editorOnly;
    [Authored] private bool _availableInPublicBeta;

    private readonly Dictionary<Pressable, bool> selectableInteractableStates = [];

    public string Title => _title;
    public bool EditorOnly => _editorOnly;
    public bool AvailableInPublicBeta => _availableInPublicBeta;

    public void SetTitle(string title) => _title = title;

    public void DisableInteraction()
    {
        foreach (var control in SceneObject.AllBelow<Pressable>())
        {
            // Remembered per control, so that one which was unusable before stays unusable after
            // EnableInteraction. The two calls belong in pairs: disabling twice in a row would
            // record false for all of them.
            selectableInteractableStates[control] = control.IsUsable;
            control.IsUsable = false;
        }
    }

    public void EnableInteraction()
    {
        // Controls without a record are left as they are, so a call with nothing disabled before
        // it changes nothing.
        foreach (var control in SceneObject.AllBelow<Pressable>())
            if (selectableInteractableStates.TryGetValue(control, out bool wasUsable)) control.IsUsable = wasUsable;
    }
}
