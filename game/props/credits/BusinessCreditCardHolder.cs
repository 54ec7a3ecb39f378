using QuillfenVR;

/// <summary>Hands out the cards of the credits, one after another, and begins anew after the last.</summary>
public class BusinessCreditCardHolder : Component
{
    [Authored] private CreditsData cardletData;

    /// <summary>It fills itself again.</summary>
    [Authored] private AttachPoint businessCardAttachPoint;

    private int creditsBusinessCardIndex;
    private bool cardWasGrabbed = true;
    private GrabbableItem currentCardGrabbable;

    private int Count => cardletData.BusinessCardInfos.Length;

    protected override void OnEnabled()
    {
        businessCardAttachPoint.OnRefillStarted += BusinessCardAttachPoint_OnRefillStarted;
        if (currentCardGrabbable) currentCardGrabbable.OnGrabbed += CurrentCardGrabbable_OnGrabbed;
        businessCardAttachPoint.RefillIfEmpty(immediate: true, playAudio: false);
    }

    protected override void OnDisabled()
    {
        businessCardAttachPoint.OnRefillStarted -= BusinessCardAttachPoint_OnRefillStarted;
        if (currentCardGrabbable) currentCardGrabbable.OnGrabbed -= CurrentCardGrabbable_OnGrabbed;
    }

    public bool DoesAttachPointHaveChildren() => businessCardAttachPoint.HasChildren;

    /// <summary>0 ends the supply.</summary>
    public void SetAttachPointInitialAndMinChildCount(int count) => businessCardAttachPoint.InitialChildCount = businessCardAttachPoint.MinChildCount = count;

    /// <summary>The next guest begins with the first card.</summary>
    public void ResetToStart()
    {
        (creditsBusinessCardIndex, cardWasGrabbed) = (0, true);
        if (currentCardGrabbable) DestroyNow(currentCardGrabbable.SceneObject);
        SetAttachPointInitialAndMinChildCount(1);
    }

    private void BusinessCardAttachPoint_OnRefillStarted(AttachPoint point, Attachment attachment)
    {
        // Nobody has read the one before. After the last one it is the first all the same.
        if (!cardWasGrabbed) creditsBusinessCardIndex = Math.Max(creditsBusinessCardIndex - 1, 0);
        attachment.ChildItem.Get<BusinessCreditCard>().Initialize(cardletData.BusinessCardInfos[creditsBusinessCardIndex]);
        creditsBusinessCardIndex = (creditsBusinessCardIndex + 1) % Count;
        if (creditsBusinessCardIndex == 0) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.ThisTidewickBroughtToYouBy);
        currentCardGrabbable = attachment.ChildItem.WorldItem.GrabbableItem;
        currentCardGrabbable.OnGrabbed += CurrentCardGrabbable_OnGrabbed;
        cardWasGrabbed = false;
    }

    private void CurrentCardGrabbable_OnGrabbed(GrabbableItem card, InteractionHandController hand) => cardWasGrabbed = true;
}
