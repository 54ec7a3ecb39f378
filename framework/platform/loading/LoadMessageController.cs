/*
 * Shows messages to the player through one text in the loading scene. The first controller created
 * in a world registers itself as that world's instance, and the static methods reach the text
 * through it. Once an instruction or error has been displayed, a flag stays set, which the task
 * that leaves the scene reads.
 */
namespace QuillfenVR;

public enum LoadMessageType { Instruction, Error, Success }

/// <summary>Tells the player in the loading scene what is wrong, or what to do.</summary>
public class LoadMessageController : Component
{
    private static readonly PerWorld<LoadMessageController> Instance = new();

    [Authored] private Text textMesh;

    private bool hasPrevError;

    /// <summary>
    /// Without a controller this is true as well, so false means that one exists and has shown
    /// neither instruction nor error.
    /// </summary>
    public static bool HasPrevError => Instance.Value == null || Instance.Value.hasPrevError;

    protected override void OnCreated()
    {
        if (Instance.Value != null)
        {
            Destroy(this);
            return;
        }
        Instance.Value = this;
        textMesh.Value = "";
    }

    public static void Display(string message, LoadMessageType type)
    {
        // Comes before the check for a controller, so the fade is requested even when the message
        // itself can only end in a logged error.
        if (type != LoadMessageType.Success && Rig.Alive is { } rig) rig.ScreenFader.FadeIn();
        if (!Exists()) return;

        var controller = Instance.Value;
        if (type != LoadMessageType.Success)
        {
            controller.textMesh.SceneObject.SetActive(true);
            controller.hasPrevError = true;
        }
        controller.textMesh.Color = Color.White;
        controller.textMesh.Value = message;
    }

    public static void Clear()
    {
        if (Exists()) Instance.Value.textMesh.Value = "";
    }

    private static bool Exists()
    {
        if (Instance.Value != null) return true;

        Log.Error(World.Current.Scenes.Active.Name != Scenes.LOADING
            ? "You can't use the LoadMessageController outside of the Loading scene!" : "LoadMessageController hasn't initialized yet.");
        return false;
    }
}
