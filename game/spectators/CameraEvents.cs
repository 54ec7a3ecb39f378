/// <summary>On a camera: tells others when it is about to choose what it sees, to draw that, and when it has.</summary>
public class CameraEvents : Component
{
    private Camera own;

    public event Action<CameraEvents> OnPreCullEvent, OnPreRenderEvent, OnPostRenderEvent;

    protected override void OnCreated() => own = Get<Camera>();

    protected override void OnBeforeCull(Camera camera)
    {
        if (camera == own) OnPreCullEvent?.Invoke(this);
    }

    protected override void OnBeforeDraw(Camera camera)
    {
        if (camera == own) OnPreRenderEvent?.Invoke(this);
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (camera == own) OnPostRenderEvent?.Invoke(this);
    }
}
