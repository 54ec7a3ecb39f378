using QuillfenVR;

/// <summary>Shows its pictures in turn, one further each time something is taken off. "He loves me, he loves me not."</summary>
public class BotLovesMeController : Component
{
    private const float Swelling = 1.05f;

    [Authored] private AttachPoint attach;
    [Authored] private Renderer[] renderers = [];
    [Authored] private float scaleTweenTime = 0.2f;

    private int currentRenderer;

    protected override void OnEnabled() => attach.OnChildDetached += ChildDetached;
    protected override void OnDisabled() => attach.OnChildDetached -= ChildDetached;

    protected override void OnDestroyed()
    {
        foreach (var renderer in renderers)
            if (renderer != null) Rest(renderer);
    }

    private void ChildDetached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.IsBeingDestroyed) return; // nobody took it: a saved game replaces it with its own

        currentRenderer = (currentRenderer + 1) % renderers.Length;
        for (int i = 0; i < renderers.Length; i++) renderers[i].Enabled = i == currentRenderer;
        Rest(renderers[currentRenderer]);
        renderers[currentRenderer].Transform.ScaleTo(Vector3.One * Swelling, scaleTweenTime * 0.5f).Ease(Easing.CubicOut).Repeat(2, pingPong: true);
    }

    private static void Rest(Renderer renderer)
    {
        renderer.Transform.StopTweens();
        renderer.Transform.LocalScale = Vector3.One;
    }
}
