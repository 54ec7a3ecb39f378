namespace QuillfenVR;

/// <summary>Can be eaten only while nothing hangs on a certain point: a lollipop in its wrapper, a cob on its stick.</summary>
[Needs(typeof(EdibleItem))]
public class ConditionalEdibleItem : Component
{
    [Authored] private AttachPoint attachPoint;

    private EdibleItem edibleItem;

    protected override void OnCreated()
    {
        edibleItem = Get<EdibleItem>();
        edibleItem.Enabled = attachPoint.InitialChildCount == 0;
    }

    protected override void OnEnabled()
    {
        attachPoint.OnAttached += AttachPoint_OnAttached;
        attachPoint.OnDetached += AttachPoint_OnDetached;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        attachPoint.OnDetached -= AttachPoint_OnDetached;
    }

    private void AttachPoint_OnAttached(AttachPoint point, Attachment attachment) => edibleItem.Enabled = false;
    private void AttachPoint_OnDetached(AttachPoint point, Attachment attachment) => edibleItem.Enabled = true;
}
