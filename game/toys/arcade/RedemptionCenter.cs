using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Sells prizes for the credit that each guest has here: a slider chooses one, a lever buys it.</summary>
public class RedemptionCenter : Component
{
    [Authored] private Text payoutCostText, balanceText;
    [Authored] private SpriteRenderer payoutIcon;

    /// <summary>Snaps to one place for each prize. It rests at one from the start, so the lever works at once: it buys what the display shows.</summary>
    [Authored] private GrabbableSlider selectorSlider;
    [Authored] private GrabbableHinge confirmationHinge;
    [Authored] private RedemptionItem[] items = [];
    [Authored] private SceneObjectTemplateSpawner payoutPrefabSpawner;
    [Authored] private int tempBalance = 1000;
    [Authored] private SoundClip errorClip, successClip;

    private RedemptionItem selectedItem;

    public int Balance => tempBalance;

    protected override void OnStarted() => ShowBalance();

    protected override void OnEnabled()
    {
        selectorSlider.OnSnapIndexSelected += Select;
        confirmationHinge.OnHingeActivated += Buy;
    }

    protected override void OnDisabled()
    {
        selectorSlider.OnSnapIndexSelected -= Select;
        confirmationHinge.OnHingeActivated -= Buy;
    }

    private void ShowBalance() => balanceText.Value = tempBalance.ToString();

    private void Select(GrabbableSlider slider, int index)
    {
        selectedItem = items[index];
        for (int i = 0; i < items.Length; i++) items[i].IsSelected = i == index;
        payoutCostText.Value = selectedItem.Cost.ToString();
        payoutIcon.Sprite = selectedItem.Icon;
        payoutPrefabSpawner.OverrideTemplate(selectedItem.Prize);
    }

    private void Buy(GrabbableHinge lever)
    {
        if (lever.IsBeingRestored) return;

        if (selectedItem == null || selectedItem.Prize == null || tempBalance < selectedItem.Cost)
        {
            AudioManager.Instance.Play(errorClip, Transform);
            return;
        }
        tempBalance -= selectedItem.Cost;
        ShowBalance();
        var prize = payoutPrefabSpawner.SpawnObject().Get<WorldItem>();
        prize.PutIntoWorld(); // nobody's any more but the guest's
        prize.GetPropertyItem<PhysicsItem>()?.GoBesideOthers();
        AudioManager.Instance.Play(successClip, Transform);
    }
}
