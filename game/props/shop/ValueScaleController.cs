using System.Collections;
using QuillfenVR;

/// <summary>A pair of scales that trades: what lies on the one pan for what lies on the other, if that is worth as much.</summary>
public class ValueScaleController : Component, ISetByHand
{
    private const float Level = 0.5f, SecondsToTip = 0.5f, SecondsToTipOn = 0.2f, SecondsBetweenItems = 1f / 3f, SecondsToHoard = 1f, SecondsUntilGone = 1.1f;

    [Authored] private ValueScalePlateController buyPlate, sellPlate;

    /// <summary>Turns about z, so many degrees to each side.</summary>
    [Authored] private Transform beam;
    [Authored] private float steepest = 13f;
    [Authored] private PushableButton tradeButton;

    /// <summary>Where the keeper puts what the player gave.</summary>
    [Authored] private Transform itemHoardPosition;
    [Authored] private OneShotEffect sellEffect;
    [Authored] private WorldItem worldItem;

    private int currentBuyValue, currentSellValue;
    private float tipsUntil;

    float ISetByHand.NormalizedAxisValue => BeamTarget(currentBuyValue, currentSellValue);

    protected override void OnEnabled()
    {
        buyPlate.OnValueChanged += ValueChanged;
        sellPlate.OnValueChanged += ValueChanged;
        tradeButton.OnButtonPushed += TradeButtonPushed;
        // Something may be gone since.
        buyPlate.RecomputeValue();
        sellPlate.RecomputeValue();
    }

    protected override void OnDisabled()
    {
        buyPlate.OnValueChanged -= ValueChanged;
        sellPlate.OnValueChanged -= ValueChanged;
        tradeButton.OnButtonPushed -= TradeButtonPushed;
        beam.StopTweens();
    }

    /// <summary>The pans hang as low as they did: level, they would throw out what lies in them.</summary>
    void ISetByHand.Restore(float normalizedValue)
    {
        beam.LocalRotation = TurnAt(normalizedValue);
        buyPlate.Hang();
        sellPlate.Hang();
        Tip();
    }

    private void ValueChanged(ValueScalePlateController plate, int value)
    {
        if (!IsActive) return; // what falls asleep in a pan leaves it, and lies there again on waking

        if (plate == buyPlate) currentBuyValue = value;
        else currentSellValue = value;
        Tip();
    }

    private void Tip()
    {
        float seconds = Time.Now < tipsUntil ? SecondsToTipOn : SecondsToTip;
        tipsUntil = Time.Now + seconds;
        beam.StopTweens();
        beam.TurnLocalTo(TurnAt(BeamTarget(currentBuyValue, currentSellValue)), seconds).Ease(Easing.QuadInOut);
    }

    private Quaternion TurnAt(float target) => Quaternion.Euler(0f, 0f, (Level - target) * 2f * steepest);

    /// <summary>0 with the buyer's pan all down, 1 with the seller's. A small difference shows at once, twice the worth is all the way.</summary>
    public static float BeamTarget(float buy, float sell) =>
        buy == sell ? Level
        : buy > sell ? sell == 0f ? 0f : Level * Maths.Clamp01(((2f * sell) - buy) / (2f * sell))
        : buy == 0f ? 1f : Level + (Level * MathF.Min(sell / (2f * buy), 1f));

    private void TradeButtonPushed(PushableButton button)
    {
        bool isFair = currentSellValue > 0 && currentBuyValue <= currentSellValue;
        worldItem.Report(isFair ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        if (!isFair) return;

        var sold = sellPlate.ItemsOnPlate.FindAll(sellPlate.Takes);
        foreach (var item in buyPlate.ItemsOnPlate) item.SetItemOwnership(ItemOwnerType.Player, isBeingStolen: false);
        for (int i = 0; i < sold.Count; i++) Start(VendorGotItemAsync(sold[i], i * SecondsBetweenItems));
        buyPlate.RecomputeValue();
        sellPlate.RecomputeValue();
    }

    /// <summary>Who leaves meanwhile has traded all the same.</summary>
    private IEnumerator VendorGotItemAsync(PickupableItem item, float delay)
    {
        item.SetItemOwnership(ItemOwnerType.TradeShop);
        try
        {
            yield return null; // the pan still counts what lies on it

            item.Enabled = false;
            if (item.Rigidbody) item.Rigidbody.IsKinematic = true;
            yield return Wait.Seconds(delay);

            if (!item) yield break;
            item.Transform.MoveTo(itemHoardPosition.Position, SecondsToHoard).Ease(Easing.QuadInOut);
            yield return Wait.Seconds(SecondsUntilGone);

            if (item) OneShotEffectManager.Instance.PlayEffect(sellEffect, item.Transform.Position);
        }
        finally
        {
            if (item) Destroy(item.SceneObject);
        }
    }
}
