using System.Text;
using PSC;
using QuillfenVR.HandTracking;

namespace QuillfenVR;

/// <summary>Shows one thing at a time about the running game: how fast it draws, which bodies move, or for which play area the room is laid out.</summary>
public class DebugInfoText : Component
{
    // A list in the world can't be read faster than this, and costs much.
    private const int FramesBetweenLists = 6;

    [Authored] private Text textMesh;

    /// <summary>Tells of a bare hand; none for nothing.</summary>
    [Authored] private Text secondaryTextMesh;

    private readonly StringBuilder list = new();
    private float deltaTime;
    private int frameCounter;

    public enum DebugMode { Off, FPS, ActiveRB, LayoutName }

    public DebugMode CurrDebugMode { get; private set; }

    public void SwitchDebugMode()
    {
        CurrDebugMode = (DebugMode)(((int)CurrDebugMode + 1) % 4);
        frameCounter = 0;
    }

    protected override void OnFrame()
    {
        textMesh.SceneObject.SetActive(CurrDebugMode != DebugMode.Off);
        switch (CurrDebugMode)
        {
            case DebugMode.FPS:
                if (Time.FramesLeft == 1) deltaTime += (Time.SincePicture - deltaTime) * 0.1f;
                textMesh.Value = $"{deltaTime * 1000f:0.0} ms | {1f / deltaTime:0} fps";
                ShowBareHand();
                break;
            case DebugMode.ActiveRB when frameCounter++ % FramesBetweenLists == 0:
                textMesh.Value = ActiveBodies();
                break;
            case DebugMode.LayoutName:
                textMesh.Value = Room.DefaultLayoutToLoad == null ? "NULL" : Room.DefaultLayoutToLoad.Name;
                break;
        }
    }

    private void ShowBareHand()
    {
        if (secondaryTextMesh == null || Rig is not { IsUsingHandTracking: true } rig) return;

        var hand = rig.Hands[1].HandTrackingController;
        secondaryTextMesh.SceneObject.SetActive(true);
        float reach = hand.Get<HandTrackingGrabInput>().InternalGetGrabbedDistanceByFinger(HandFinger.Index);
        secondaryTextMesh.Value = $"Right Hand\nGrab(Index) Distance Mag:{reach:0.000}, PercentGrabbed:{hand.GetGrabPercentage():0.000}";
    }

    private string ActiveBodies()
    {
        list.Clear().Append("Active RBs:\n");
        foreach (var body in World.Current.Scenes.FindAll<Body>())
            if (!body.IsAsleep) list.Append(body.Name).Append('\n');
        return list.ToString();
    }
}
