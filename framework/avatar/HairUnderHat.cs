namespace QuillfenVR;

/// <summary>Hair of which less shows while the player wears a hat, so that none pokes through it.</summary>
public class HairUnderHat : Component
{
    [Authored] private SceneObject full, underHat;

    private AttachPoint hat;

    protected override void OnEnabled()
    {
        hat = GetAbove<PlayerPropertyItem>() is { } player && player ? player.HatAttachPoint : null;
        if (hat == null) return;

        hat.OnChildAttached += Hat_Changed;
        hat.OnChildDetached += Hat_Changed;
        Hat_Changed(hat, null);
    }

    protected override void OnDisabled()
    {
        if (hat is null) return;

        hat.OnChildAttached -= Hat_Changed;
        hat.OnChildDetached -= Hat_Changed;
    }

    private void Hat_Changed(AttachPoint point, Attachment attachment)
    {
        full.SetActive(!point.HasChildren);
        underHat.SetActive(point.HasChildren);
    }
}
