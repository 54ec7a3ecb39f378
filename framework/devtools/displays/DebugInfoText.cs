using System.Text;

namespace QuillfenVR;

/// <summary>Shows one thing at a time about the running game: how fast it draws, or which bodies move.</summary>
public class DebugInfoText : Component
{
    // A list in the world can't be read faster than this, and costs much.
    private const int FramesBetweenLists = 6;

    [Authored] private Text textMesh;

    private readonly StringBuilder list = new();
    private float deltaTime;
    private int frameCounter;

    public enum DebugMode { Off, FPS, ActiveRB }

    public DebugMode CurrDebugMode { get; private set; }

    public void SwitchDebugMode()
    {
        CurrDebugMode = (DebugMode)(((int)CurrDebugMode + 1) % 3);
        frameCounter = 0;
    }

    protected override void OnFrame()
    {
        textMesh.SceneObject.SetActive(CurrDebugMode != DebugMode.Off);
        switch (CurrDebugMode)
        {
            case DebugMode.FPS:
                deltaTime += (Time.Delta - deltaTime) * 0.1f;
                textMesh.Value = $"{deltaTime * 1000f:0.0} ms | {1f / deltaTime:0} fps";
                break;
            case DebugMode.ActiveRB when frameCounter++ % FramesBetweenLists == 0:
                textMesh.Value = ActiveBodies();
                break;
        }
    }

    private string ActiveBodies()
    {
        list.Clear().Append("Active RBs:\n");
        foreach (var body in World.Current.Scenes.FindAll<Body>())
            if (!body.IsAsleep) list.Append(body.Name).Append('\n');
        return list.ToString();
    }
}
