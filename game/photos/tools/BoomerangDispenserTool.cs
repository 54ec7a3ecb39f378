using QuillfenVR;

/// <summary>A glove with a boomerang on it: squeeze it, and off that goes. It comes back to the glove.</summary>
public class BoomerangDispenserTool : BackpackStowableHandTool
{
    [Authored] private AttachPoint boomerangAttachPoint;
    [Authored] private ClipPlayer dispenserAnimation;
    [Authored] private AnimationClip dispenseClip, retractClip;

    private BoomerangController_Tool boomerang;

    protected override void StartUsing()
    {
        if (!boomerangAttachPoint.HasChildren) return;

        boomerang = boomerangAttachPoint.Attachments[0].ChildItem.Get<BoomerangController_Tool>();
        dispenserAnimation.Play(dispenseClip.Name);
    }

    protected override void StopUsing()
    {
        if (boomerang && boomerangAttachPoint.HasChildren && CurrentUser != null) boomerang.TryThrow(CurrentUser.HandController);
    }

    /// <summary>The shelf from which it came may be gone, and takes it along: what still flies would find no glove.</summary>
    public override void Stow()
    {
        if (CurrentUser != null && Place.Alive is { IsActive: false } && boomerang && boomerang.IsLoose) boomerang.ReturnTo(boomerangAttachPoint);
        base.Stow();
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (boomerang is null || boomerangAttachPoint.HasChildren || (boomerang && !boomerang.HasReturned)) return;

        if (boomerang) boomerang.ReturnTo(boomerangAttachPoint);
        else boomerangAttachPoint.ForceRefill(immediate: true, playAudio: true); // a machine has swallowed it on its way
        dispenserAnimation.Play(retractClip.Name);
    }
}
