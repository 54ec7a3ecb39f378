/*
 * Makes a held balloon look like the item it hits. OnContactBegan lets a contact through only if
 * the balloon is in a hand, the cooldown is over and the blow is fast enough; then the replica
 * copies the item and bounces. The kind copied last is kept, and both HasDone and the contact
 * check compare with it, so the same kind isn't copied twice running.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A balloon that becomes whatever it is swung into.</summary>
public class BalloonCopier : Component, IWorksAtTip, IWorksByTrigger
{
    private const float Low = 0.1f;
    private static readonly Vector3 Middle = new(0f, 0.14f, 0f);

    [Authored] private PickupableItem pickupable;

    /// <summary>The balloon as it is before the first copy.</summary>
    [Authored] private SceneObject balloonGO;
    [Authored] private Replica replica;
    [Authored] private float minCopyVelocity = 5f, copyBounceTweenTime = 0.2f, copyBounceTweenScale = 1.1f, copyCooldownTime = 0.3f;
    [Authored] private SoundClip[] balloonCopyClip = [];

    /// <summary>
    /// Minus infinity lets the first copy through at any time.
    /// </summary>
    private float lastCopyTime = float.NegativeInfinity;
    private WorldItemData lastHitWorldItemData;

    /// <summary>Low on the balloon, however it is turned.</summary>
    public Ray Tip => new(Transform.ToWorldPoint(Middle) + (Low * Vector3.Down), Transform.Up);
    public bool Punches => true;
    public bool Pierces => true;

    /// <summary>It looks like this already.</summary>
    public bool HasDone(Body thing) => thing && thing.TryGet(out PickupableItem item) && item.WorldItem.Data == lastHitWorldItemData;

    protected override void OnContactBegan(Contact contact)
    {
        // Exactly 0.3 seconds after the last copy is still too soon, as a speed of exactly 5 is
        // too slow below.
        if (!pickupable.IsCurrInHand || Time.Now - lastCopyTime <= copyCooldownTime || contact.OtherBody is not { } body) return;
        if (pickupable.CurrInteractableHand.Guide is { } guide && !(guide.IsStriking && guide.Pointed == body)) return; // it is only in the way
        if (contact.RelativeVelocity.Length <= minCopyVelocity || !body.TryGet(out PickupableItem item) || item.WorldItem.Data == lastHitWorldItemData) return;

        replica.CopyFrom(item.Transform, item.Transform);
        AudioManager.Instance.Play(MathUtils.Random(balloonCopyClip), Transform);
        // A bounce cut short leaves an odd size, so it is stopped and the size reset before the
        // next one starts.
        replica.StopTweens();
        replica.Transform.LocalScale = Vector3.One;
        replica.Transform.ScaleTo(copyBounceTweenScale, copyBounceTweenTime).Repeat(2, pingPong: true);
        balloonGO.SetActive(false);
        (lastCopyTime, lastHitWorldItemData) = (Time.Now, item.WorldItem.Data);
    }
}
