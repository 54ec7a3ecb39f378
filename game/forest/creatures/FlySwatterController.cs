/*
 * Turns each swattable item that enters the zone of the net into a swat: the item reacts, sparks
 * play at the zone and the count on the text goes up. It listens to the zone only while enabled,
 * but Swat can also be called directly.
 */
using System.Globalization;
using QuillfenVR;

/// <summary>Hits what can be swatted, and keeps count.</summary>
public class FlySwatterController : Component, IWorksAtTip
{
    [Authored] private SwattableItemCollectionZone mosquitoDetectionZone;
    [Authored] private OneShotEffect sparksEffect;
    [Authored] private Text counterText;

    private int counter;

    /// <summary>The middle of its net.</summary>
    public Ray Tip => new(mosquitoDetectionZone.Transform.Position, Transform.Forward);
    public bool Catches => true;

    protected override void OnEnabled() => mosquitoDetectionZone.OnPropertyItemEntered += MosquitoEnteredZone;
    protected override void OnDisabled() => mosquitoDetectionZone.OnPropertyItemEntered -= MosquitoEnteredZone;

    public void MosquitoEnteredZone(SwattableItem item) => Swat(item);

    /// <summary>
    /// Each call adds one to the count, whether or not the item is destroyed by it.
    /// </summary>
    public void Swat(SwattableItem item)
    {
        item.Swat();
        OneShotEffectManager.Instance.PlayEffect(sparksEffect, mosquitoDetectionZone.Transform.Position, mosquitoDetectionZone.Transform.Rotation);
        counter++;
        counterText.Value = counter.ToString(CultureInfo.InvariantCulture);
    }
}
