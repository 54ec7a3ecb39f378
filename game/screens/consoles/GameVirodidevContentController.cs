/// <summary>A console game: it draws with a camera of its own, in every frame.</summary>
public class GameVirodidevContentController : VirodidevContentController
{
    [Authored] private VirodidevContentID contentId;
    [Authored] private Camera gameCamera;

    public override VirodidevContentID ContentID => contentId;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Virodidev.OverrideCamera = true;
        gameCamera.Target = Virodidev.RenderCamera.Target;
        gameCamera.Enabled = true;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Virodidev.OverrideCamera = false;
        gameCamera.Enabled = false;
        if (gameCamera != Virodidev.RenderCamera) gameCamera.Target = null;
    }
}
