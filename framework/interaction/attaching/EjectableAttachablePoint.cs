using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A slot that swallows what is put into it, and gives it back when its button is pushed.</summary>
/// <remarks>The item hangs on the point all the while: only the looks move, and nobody can take it.</remarks>
public class EjectableAttachablePoint : Component
{
    [Authored] private AttachPoint attachPointToControl;
    [Authored] private Animator ejectionAnimator;
    [Authored] private bool hasEjectButton = true;
    [Authored] private PushableButton ejectButton;
    [Authored] private string animationTriggerWhenObjectAttached = "insert";
    [Authored] private string animationTriggerWhenEjectButtonPressed = "eject";

    /// <summary>Both ways take as long as it does.</summary>
    [Authored] private AnimationClip insertionClip;
    [Authored] private SoundClip InsertionSoundClip, ejectSoundClip;

    /// <summary>Kinds that are attached without being swallowed.</summary>
    [Authored] private bool ignoreAnimationForCertainWorldItems;
    [Authored] private WorldItemData[] worldItemsToIgnore = [];

    private bool isWithdrawn, isBusy;
    private WorldItem movingItem;

    public event Action<WorldItem> OnItemInserted;
    public event Action<WorldItem> OnItemStartEjecting;
    public event Action<WorldItem> OnItemEjected;

    public bool IsInsertionInProgress { get; private set; }
    public bool HasEjectButton => hasEjectButton;
    public bool IgnoreCertainWorldItems => ignoreAnimationForCertainWorldItems;
    public bool ContainsItem => attachPointToControl.HasChildren;
    public bool CanAcceptItem => !ContainsItem;

    protected override void OnEnabled()
    {
        attachPointToControl.OnAttached += AttachPoint_OnAttached;
        if (hasEjectButton) ejectButton.OnButtonPushed += EjectButton_OnButtonPushed;
    }

    protected override void OnDisabled()
    {
        attachPointToControl.OnAttached -= AttachPoint_OnAttached;
        if (hasEjectButton && ejectButton is not null) ejectButton.OnButtonPushed -= EjectButton_OnButtonPushed;
        if (!isBusy) return;

        // Nothing stays stuck half way when the place is switched off.
        StopRoutines();
        if (IsInsertionInProgress) HaveInserted();
        else HaveEjected();
    }

    private void AttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        var item = attachment.ChildItem.WorldItem;
        if (ignoreAnimationForCertainWorldItems && Array.IndexOf(worldItemsToIgnore, item.Data) >= 0) Log.Info($"Ignore animation for {item.Data.ItemName}");
        else if (!isBusy && !isWithdrawn && !attachment.ChildItem.IsRestoredLoose) Start(Insert(item, point.AttachItem.IsBeingRestored ? null : InsertionSoundClip)); // what a saved game puts back is no news
    }

    private IEnumerator Insert(WorldItem item, SoundClip sound)
    {
        isBusy = IsInsertionInProgress = true;
        movingItem = item;
        SetGrabbable(item, false);
        yield return Move(animationTriggerWhenObjectAttached, sound);

        HaveInserted();
    }

    private void HaveInserted()
    {
        IsInsertionInProgress = isBusy = false;
        isWithdrawn = true;
        OnItemInserted?.Invoke(movingItem);
    }

    private void EjectButton_OnButtonPushed(PushableButton button)
    {
        if (!isBusy && isWithdrawn) Start(Eject());
    }

    public void ManuallyEject()
    {
        if (!hasEjectButton) Log.Error($"Can't manually eject {Name} because it isn't set up with an eject button", this);
        else if (isBusy || !isWithdrawn) Log.Warning($"{Name} tried to manually eject, but it was busy or not ready to eject at the time.", this);
        else Start(Eject());
    }

    private IEnumerator Eject()
    {
        isBusy = true;
        movingItem = attachPointToControl.FirstAttachedItem.Alive is { } attached ? attached.WorldItem : null;
        OnItemStartEjecting?.Invoke(movingItem);
        yield return Move(animationTriggerWhenEjectButtonPressed, ejectSoundClip);

        HaveEjected();
    }

    private void HaveEjected()
    {
        SetGrabbable(movingItem, true);
        isWithdrawn = isBusy = false;
        OnItemEjected?.Invoke(movingItem);
    }

    private Wait Move(string trigger, SoundClip sound)
    {
        ejectionAnimator.SetTrigger(trigger);
        if (sound != null) AudioManager.Instance?.Play(sound, attachPointToControl.Transform);
        return Wait.Seconds(insertionClip.Length);
    }

    private void SetGrabbable(WorldItem item, bool isGrabbable)
    {
        // The point first: whatever it says of its children, the item has the last word here.
        attachPointToControl.Enabled = isGrabbable;
        if (item == null || item.PickupableItem == null) return;

        item.PickupableItem.Enabled = isGrabbable;
        item.PickupableItem.StateChanged(); // the slot is saved with it
    }
}
