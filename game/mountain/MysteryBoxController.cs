using QuillfenVR;

/// <summary>A closed box with a little host in it. Which one, shows when the lid is off.</summary>
public class MysteryBoxController : Component
{
    // Set in the template.
    [Authored] private AttachPoint lidAttachPoint, figureAttachPoint;
    [Authored] private OneShotEffect openEffect;
    [Authored] private Transform openEffectPosition;
    [Authored] private BotCostumeData[] potentialBots = [];

    protected override void OnEnabled()
    {
        lidAttachPoint.OnChildDetached += LidDetached;
        figureAttachPoint.OnChildAttached += FigurePutIn;
    }

    protected override void OnDisabled()
    {
        lidAttachPoint.OnChildDetached -= LidDetached;
        figureAttachPoint.OnChildAttached -= FigurePutIn;
    }

    protected override void OnStarted()
    {
        if (!lidAttachPoint.HasChildren || figureAttachPoint.HasChildren) return; // as the guest left it

        figureAttachPoint.ForceRefill(immediate: true, playAudio: true);
        figureAttachPoint.FirstAttachedItem.Get<BotStatueController>().Setup(MathUtils.Random(potentialBots));
        ShowFigure(false);
    }

    /// <summary>A saved box gets its figure back after its lid.</summary>
    private void FigurePutIn(AttachPoint point, Attachment attachment) => ShowFigure(!lidAttachPoint.HasChildren);

    private void LidDetached(AttachPoint point, Attachment attachment)
    {
        var lid = attachment.ChildItem;
        if (lid.IsBeingDestroyed) return;

        lid.GrabbableItem?.LeaveHand(applyReleaseForces: true);
        Destroy(lid.SceneObject);
        if (openEffect != null) OneShotEffectManager.Instance.PlayEffect(openEffect, openEffectPosition.Position, openEffectPosition.Rotation);
        ShowFigure(true);
    }

    private void ShowFigure(bool isShown)
    {
        if (figureAttachPoint.FirstAttachedItem is { } figure) figure.SceneObject.SetActive(isShown);
    }
}
