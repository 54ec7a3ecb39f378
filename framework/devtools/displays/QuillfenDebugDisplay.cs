using System.Collections;
using Button = QuillfenVR.TrackedController.ControllerButton;

namespace QuillfenVR;

/// <summary>Hangs a <see cref="DebugInfoText"/> on the player's head and goes through what it can show.</summary>
public class QuillfenDebugDisplay : Component
{
    private const string OverrideFile = "ReplacementShaderOverride";

    [Authored] private bool enableRuntimeDebugControls;
    [Authored] private DebugInfoText fpsDisplay;
    [Authored] private Key debugCycleKey = Key.F7, debugShaderKey = Key.F8;

    private Camera shadedCamera;

    protected override void OnStarted() => Start(FollowHead());

    protected override void OnFrame()
    {
        if (!enableRuntimeDebugControls) return;

        if (Input.Keys[debugCycleKey].WentUp || IsPressedByBoth(Button.AButton, withTrigger: true)) fpsDisplay.SwitchDebugMode();
        if (Input.Keys[debugShaderKey].WentUp || IsPressedByBoth(Button.BButton, withTrigger: false)) ToggleShader();
    }

    protected override void OnDisabled()
    {
        if (shadedCamera != null) ToggleShader();
    }

    /// <summary>For who wears a headset and sees no keys. It counts once, until one of them is pressed anew.</summary>
    private static bool IsPressedByBoth(Button button, bool withTrigger) => Rig
        && Rig.GetButtonEitherHand(Button.Trigger) == withTrigger
        && Rig.GetButtonDownEitherHand(button) && Rig.Hands.TrueForAll(h => h.TrackedController.GetButton(button));

    /// <summary>Draws all with the shader whose name is in a file among the player's own.</summary>
    private void ToggleShader()
    {
        if (shadedCamera != null)
        {
            shadedCamera.OverrideShader = null;
            shadedCamera = null;
            Log.Info("Debug replacement shader reverted!");
            return;
        }
        string path = Path.Combine(Folders.Persistent, OverrideFile);
        if (!File.Exists(path))
        {
            Log.Error("No replacement shader override file found!");
            return;
        }
        string name = File.ReadAllText(path).Trim();
        if (Shader.Find(name) is not { } shader)
        {
            Log.Error($"Requested replacement shader not found! Shader: {name}");
            return;
        }
        shadedCamera = Rig.HMDCamera;
        shadedCamera.OverrideShader = shader;
        Log.Info($"Debug replacement shader set. Shader: {name}");
    }

    private IEnumerator FollowHead()
    {
        yield return Wait.Until(static () => Rig);
        yield return Wait.EndOfFrame;
        Transform.SetParent(Rig.Head.Transform);
        Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
    }
}
