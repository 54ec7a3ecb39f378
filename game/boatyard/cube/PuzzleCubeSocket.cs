using QuillfenVR;

/// <summary>A socket for something that stays once it is in: the plate's own part, which works, takes its place.</summary>
[Needs(typeof(AttachPoint))]
public class PuzzleCubeSocket : Component
{
    [Authored] private SceneObject part;

    private AttachPoint point;

    public bool IsFilled => point.HasChildren;

    protected override void OnCreated() => point = Get<AttachPoint>();

    protected override void OnEnabled()
    {
        point.OnChildAttached += Point_OnChildAttached;
        point.OnChildDetached += Point_OnChildDetached;
        Show(part, IsFilled);
        foreach (var attachment in point.Attachments) Show(attachment.ChildItem.SceneObject, false);
    }

    protected override void OnDisabled()
    {
        point.OnChildAttached -= Point_OnChildAttached;
        point.OnChildDetached -= Point_OnChildDetached;
    }

    /// <summary>The plate's own part, which is there though the socket may be empty.</summary>
    public T Part<T>() where T : Component => part.Get<T>();

    public void Empty() => point.DestroyChildren(playEffects: true);

    private void Point_OnChildAttached(AttachPoint socket, Attachment attachment) => Swap(attachment, isIn: true);
    private void Point_OnChildDetached(AttachPoint socket, Attachment attachment) => Swap(attachment, isIn: false);

    private void Swap(Attachment attachment, bool isIn)
    {
        Show(attachment.ChildItem.SceneObject, !isIn);
        Show(part, isIn);
    }

    /// <summary>What isn't shown can't be touched either.</summary>
    private static void Show(SceneObject thing, bool isShown)
    {
        foreach (var renderer in thing.AllBelow<MeshRenderer>(includeInactive: true)) renderer.Enabled = isShown;
        foreach (var collider in thing.AllBelow<Collider>(includeInactive: true)) collider.Enabled = isShown;
    }
}
