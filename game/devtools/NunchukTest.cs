/*
 * Joins two sticks by a single spring joint that sits on the leading one and names the other as
 * its connected body. Grabbing and releasing both end in HoldChanged, which decides who leads and
 * has Join move the joint. The line between them is only a picture, drawn anew in each late frame.
 */
using QuillfenVR;

/// <summary>Two sticks on a short chain: whichever a hand holds swings the other.</summary>
public class NunchukTest : Component
{
    [Authored] private GrabbableItem leftChuk, rightChuk;

    /// <summary>The length of the chain.</summary>
    [Authored] private float maxDistance = 0.2f;
    [Authored] private Line chainLine;

    private readonly Vector3[] chainPoints = new Vector3[2];

    protected override void OnEnabled()
    {
        foreach (var stick in (GrabbableItem[])[leftChuk, rightChuk])
        {
            stick.OnGrabbed += HoldChanged;
            stick.OnReleased += HoldChanged;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var stick in (GrabbableItem[])[leftChuk, rightChuk])
        {
            stick.OnGrabbed -= HoldChanged;
            stick.OnReleased -= HoldChanged;
        }
    }

    /// <summary>
    /// Gives the chain a joint before any hand has touched it.
    /// </summary>
    protected override void OnStarted() => Join(leftChuk, rightChuk);

    protected override void OnLateFrame()
    {
        (chainPoints[0], chainPoints[1]) = (leftChuk.Transform.Position, rightChuk.Transform.Position);
        chainLine.IsInWorld = true;
        chainLine.Points = chainPoints;
    }

    private void HoldChanged(GrabbableItem item, InteractionHandController hand)
    {
        // With both or neither held the joint stays where it is. If the left leads and the right
        // is grabbed too, nothing changes until one lets go.
        if (leftChuk.IsCurrInHand != rightChuk.IsCurrInHand) Join(leftChuk.IsCurrInHand ? leftChuk : rightChuk, leftChuk.IsCurrInHand ? rightChuk : leftChuk);
    }

    /// <summary>The chain belongs to the stick that leads.</summary>
    private void Join(GrabbableItem holder, GrabbableItem other)
    {
        // The follower's joint goes first, or two springs would pull at once.
        if (other.Get<SpringJoint>() is { } old) Destroy(old);
        if (holder.Get<SpringJoint>() || !holder.Rigidbody || !other.Rigidbody) return;

        holder.SceneObject.Add(new SpringJoint { ConnectedBody = other.Rigidbody, AutoConnectedAnchor = false, LetsCollide = true, MaxDistance = maxDistance, Spring = 900f, Damper = 6f });
    }
}
