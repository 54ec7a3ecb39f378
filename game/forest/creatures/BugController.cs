/*
 * Moves a bug's body and legs with tweens, depending on where it is. In a hand the legs kick until
 * they are cancelled; attached outside a backpack, or kinematic when enabled, it runs
 * WiggleWhereStuck, which turns the body and kicks in bursts. Grabbing, releasing, attaching and
 * detaching all go through CancelWiggle first, so that two motions don't fight over the same
 * transforms.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Kicks while it is held, and twists about where it has been put.</summary>
public class BugController : Component
{
    private const float LegSwing = 30f; // degrees

    [Authored] private PickupableItem pickupable;
    [Authored] private AttachItem attachItem;

    /// <summary>One object for each group of legs that moves together.</summary>
    [Authored] private Transform[] legSets = [];
    [Authored] private float wiggleTime = 1f;

    // Degrees, and seconds in between.
    [Authored] private FloatRange wiggleTurnRange = new(60f, 100f), wiggleIntervalRange = new(1.5f, 3f);
    [Authored] private int numLegWiggles = 6;

    /// <summary>How it lies in a backpack, where it sleeps.</summary>
    [Authored] private AttachRelationData backpackAttachRelationData;

    private Routine stuckWiggle;

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnReleased += Pickupable_OnReleased;
        attachItem.OnAttached += AttachItem_OnAttached;
        attachItem.OnDetached += AttachItem_OnDetached;
        // A bug put in place before this was enabled gets no attach event here, so a kinematic
        // body stands for one that is stuck.
        if (pickupable.Rigidbody.Alive is { } body && body.IsKinematic) stuckWiggle = Start(WiggleWhereStuck());
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnReleased -= Pickupable_OnReleased;
        attachItem.OnAttached -= AttachItem_OnAttached;
        attachItem.OnDetached -= AttachItem_OnDetached;
        CancelWiggle();
    }

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        CancelWiggle();
        Kick(int.MaxValue);
    }

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand) => CancelWiggle();
    private void AttachItem_OnDetached(AttachItem item, Attachment attachment) => CancelWiggle();

    private void AttachItem_OnAttached(AttachItem item, Attachment attachment)
    {
        CancelWiggle();
        if (attachment.RelationData != backpackAttachRelationData) stuckWiggle = Start(WiggleWhereStuck());
    }

    private void CancelWiggle()
    {
        // The tweens run on without the routine that started them, so stopping the routine alone
        // would leave the legs kicking.
        Transform.StopTweens();
        foreach (var legs in legSets) legs.StopTweens();
        Stop(stuckWiggle);
        stuckWiggle = null;
    }

    /// <summary>Every other group goes the other way.</summary>
    private void Kick(int times)
    {
        for (int i = 0; i < legSets.Length; i++)
        {
            // Back to rest first, or a kick cut short would shift the next swing. With a
            // wiggleTime of 1 and 6 wiggles, a swing takes a sixth of a second, to -30 degrees for
            // even groups and 30 for odd ones. numLegWiggles is a divisor and must not be 0.
            legSets[i].LocalRotation = Quaternion.Identity;
            legSets[i].TurnLocalTo(Quaternion.Euler(0f, 0f, i % 2 == 0 ? -LegSwing : LegSwing), wiggleTime / numLegWiggles).Repeat(times, pingPong: true);
        }
    }

    private IEnumerator WiggleWhereStuck()
    {
        while (true)
        {
            Transform.TurnLocalBy(new Vector3(0f, MathUtils.RSign() * wiggleTurnRange.Random(), 0f), wiggleTime).Ease(Easing.CubicInOut);
            Kick(numLegWiggles);
            yield return Wait.Seconds(wiggleTime);
            // The wait before this covers the turn and its kicks, this one the pause. By default a
            // new burst begins 2.5 to 4 seconds after the last.
            yield return Wait.Seconds(wiggleIntervalRange.Random());
        }
    }
}
