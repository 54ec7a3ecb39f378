using QuillfenVR.Audio;

/// <summary>A card on the screen, worked while somebody speaks: captions stay beside it.</summary>
public class KeptClearCard : Component, IKeptClear
{
    private Element card;

    Vector3 IKeptClear.Middle => InWorld(card.Place.Center);
    Vector2 IKeptClear.HalfSize => new Vector2(
        Vector3.Distance(InWorld(card.Place.Min), InWorld(new(card.Place.Max.x, card.Place.Min.y))),
        Vector3.Distance(InWorld(card.Place.Min), InWorld(new(card.Place.Min.x, card.Place.Max.y)))) / 2f;
    bool IKeptClear.IsBeforeEyes => true;

    protected override void OnCreated() => card = Get<Element>();

    protected override void OnEnabled() => CaptionManager.Instance.KeptClear.Add(this);

    protected override void OnDisabled()
    {
        CaptionManager.Instance?.KeptClear.Remove(this);
    }

    /// <summary>What lies behind a point of the panel, as far away as cards float.</summary>
    private Vector3 InWorld(Vector2 point)
    {
        var size = card.Panel.Size;
        return Rig.HMDCamera.ViewportToWorld(new((point.x / size.x) + 0.5f, (point.y / size.y) + 0.5f, 1f));
    }
}
