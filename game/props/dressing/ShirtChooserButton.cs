using QuillfenVR;

/// <summary>Puts a shirt on the player.</summary>
public class ShirtChooserButton : Component
{
    [Authored] private PushableButton button;

    private AvatarPartData partData;

    /// <summary>Tells the shirts apart, for who has worn them all.</summary>
    private int id;

    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    public void SetPartData(AvatarPartData part, int number)
    {
        (partData, id) = (part, number);
        ShirtAchievementTracker.ShirtButtonCreated(id);
    }

    protected override void OnEnabled() => button.OnButtonPushed += ButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= ButtonPushed;

    private void ButtonPushed(PushableButton pushed)
    {
        if (partData == null) return;

        Avatar.ChangePart(partData, destroyOldPart: true, saveChange: true);
        Avatar.ChangePart(Avatar.CustomizationData.HairPartDefinition, destroyOldPart: true, saveChange: true); // long hair lies on the shoulders
        ShirtAchievementTracker.ShirtChosen(id);
    }
}
