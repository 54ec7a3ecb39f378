using System.Collections;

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

        if (Input.Keys[debugCycleKey].WentUp) fpsDisplay.SwitchDebugMode();
        if (Input.Keys[debugShaderKey].WentUp) ToggleShader();
    }

    protected override void OnDisabled()
    {
        if (shadedCamera != null) ToggleShader();
    }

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
