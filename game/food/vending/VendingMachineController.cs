/*
 * Keeps the credit and turns a pushed button into a product in the tray. Order starts Vend, which
 * finds the slot by its button, checks the price and either runs HandOut or shows a refusal.
 * Credit changes go through Count, which reports them as changed state, except in free play, where
 * ShowCredit sets a fixed sum. The status label is shared with the coin slot, so whoever writes
 * last is seen, and ResetLabel brings back the credit.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Takes play money through a slot, and hands out what is paid for through a flap.</summary>
public partial class VendingMachineController : PropertyItem
{
    /// <summary>
    /// HandOut never takes from it in free play, yet the price is still checked: a slot that costs
    /// 7 is refused there until a coin is added.
    /// </summary>
    private const int FreePlayCredit = 6;
    private const float TimeToVend = 0.6f, TimeToReadLabel = 0.8f, FailureVolume = 0.35f, VendVolume = 0.5f;

    /// <summary>Where things come out of the tray: in the middle, and then to both sides of it.</summary>
    private static readonly float[] Aside = [0f, 0.12f, -0.12f, 0.24f, -0.24f];
    /// <summary>
    /// Half sizes: the box is 0.09 m wide, so neighbours 0.12 m apart keep a gap of 0.03 m.
    /// </summary>
    private static readonly Vector3 HalfSnack = new(0.045f, 0.07f, 0.045f);

    [Authored] private string currencyLabel = "Coins";
    [Authored] private Text statusLabel;
    [Authored] private Transform vendTransform;
    [Authored] private bool freePlay;
    [Authored] private SoundClip failureSound, vendingSound;
    [Authored] private VendingMachineSlot[] slots = [];

    [SaveAndLoad] private int currentAmountOfMoney;
    private bool isDispensing;
    /// <summary>
    /// One entry is enough, as FindRoom only asks whether anything is there at all.
    /// </summary>
    private readonly Collider[] inTheWay = new Collider[1];

    // ---- life ----
    protected override void FlexibleAwake()
    {
        freePlay = ProgressionManager.IsFreeplay;
        ShowCredit();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ShowCredit();
    }

    /// <summary>In free play it is always the same, whatever a game has saved that went on otherwise.</summary>
    private void ShowCredit()
    {
        if (freePlay) currentAmountOfMoney = FreePlayCredit;
        ResetLabel();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Whatever is subscribed here must be taken off in OnDisabled, or a machine enabled twice
        // would answer each push twice.
        foreach (var slot in slots) slot.OrderButton.OnButtonPushed += Order;
        handDetectorForDoor.OnFirstPartEntered += Door_OnFirstPartEntered;
        handDetectorForDoor.OnLastPartExited += Door_OnLastPartExited;
        moneyAttachPoint.OnChildAttached += Money_OnAttached;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var slot in slots) slot.OrderButton.OnButtonPushed -= Order;
        handDetectorForDoor.OnFirstPartEntered -= Door_OnFirstPartEntered;
        handDetectorForDoor.OnLastPartExited -= Door_OnLastPartExited;
        moneyAttachPoint.OnChildAttached -= Money_OnAttached;
        ShutDoor();
    }

    /// <summary>
    /// A credit of 3 reads "$3.00", and 0 asks for coins.
    /// </summary>
    private void ResetLabel() => statusLabel.Value = currentAmountOfMoney != 0 ? $"${currentAmountOfMoney}.00" : $"Insert {currencyLabel}";

    private void Count(int coins)
    {
        currentAmountOfMoney += coins;
        StateChanged();
    }

    // ---- orders ----
    private void Order(PushableButton button)
    {
        // Pushes during an order are dropped, not queued. The flag also keeps a second order from
        // spending the same coins before they are deducted.
        if (!isDispensing) Start(Vend(button));
    }

    private IEnumerator Vend(PushableButton button)
    {
        isDispensing = true;
        try
        {
            var slot = Array.Find(slots, s => s.OrderButton == button);
            if (currentAmountOfMoney >= slot.CostInCurrency) yield return HandOut(slot);
            else
            {
                statusLabel.Value = $"Not Enough {currencyLabel}";
                PlayFailure(button.Transform.Position);
                WorldItem.Report(WorldEvents.DEACTIVATED);
            }
            // Holds back the next order, too, after a sale as well as after a refusal.
            yield return Wait.Seconds(TimeToReadLabel);
        }
        finally
        {
            isDispensing = false;
            ResetLabel();
        }
    }

    private IEnumerator HandOut(VendingMachineSlot slot)
    {
        statusLabel.Value = "Vending...";
        var place = slot.OptionalAlternateVendTransform != null ? slot.OptionalAlternateVendTransform : vendTransform;
        AudioManager.Instance?.Play(vendingSound, place, VendVolume);
        yield return Wait.Seconds(TimeToVend);

        // Room is sought only now, after the wait, so that what was taken out or put in meanwhile
        // counts.
        var thing = SpawnUtils.SpawnFromTemplate(slot.VendObject, FindRoom(place.Position), place.Rotation, this.GetTransientSceneRoot());
        ItemRetrievalManager.Instance?.NoteRenewal(slot.VendObject);
        if (slot.ShouldSetTemperatureOfVendedItem && thing.Get<TemperatureItem>() is { } temperature)
            temperature.ForceSetTemperature(slot.OptionalTemperatureToVendAt);
        WorldItem.Report(WorldEvents.ACTIVATED);
        AnalyticsManager.CustomEvent("Station_Used", "Station_Name", WorldItem.Data.Name);
        // Paid last: an order cut short before the product appears costs nothing.
        if (!freePlay) Count(-slot.CostInCurrency);
    }

    /// <summary>Beside what nobody has taken out yet.</summary>
    private Vector3 FindRoom(Vector3 place)
    {
        foreach (float aside in Aside)
        {
            var spot = place + (Transform.Right * aside);
            // Raised by half its height, so that the box stands on the spot and does not reach
            // below it.
            if (Physics.OverlapBox(spot + (Transform.Up * HalfSnack.y), HalfSnack, Transform.Rotation, inTheWay) == 0) return spot;
        }
        // With all five spots taken, things pile up in the middle.
        return place;
    }

    private void PlayFailure(Vector3 place)
    {
        AudioManager.Instance?.Play(failureSound, place, FailureVolume, SharedRandom.Range(0.9f, 1.1f));
    }
}
