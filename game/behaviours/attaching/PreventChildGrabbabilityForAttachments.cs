using QuillfenVR;

/// <summary>A pile that comes along as a whole: as long as it hangs where it says, whoever reaches for its things takes all of it.</summary>
public class PreventChildGrabbabilityForAttachments : Component
{
    [Authored] private AttachItem attachItem;
    [Authored] private List<AttachRelationData> relationsThatPreventGrabbability = [];
    [Authored] private AttachPointStackWithFinalObjectModifier modifier;

    protected override void OnEnabled()
    {
        attachItem.OnAttached += Refresh;
        attachItem.OnDetached += Refresh;
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttached -= Refresh;
        attachItem.OnDetached -= Refresh;
    }

    private void Refresh(AttachItem item, Attachment attachment)
    {
        if (relationsThatPreventGrabbability.Contains(attachment.RelationData)) modifier.ForcePreventChildGrabability = IsPrevented();
    }

    private bool IsPrevented()
    {
        foreach (var point in attachItem.AttachPoints)
            foreach (var attachment in point.Attachments)
                if (relationsThatPreventGrabbability.Contains(attachment.RelationData)) return true;
        return false;
    }
}
