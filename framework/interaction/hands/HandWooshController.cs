/*
 * Plays a sound at a pickupable item that leaves a hand fast enough. Once enabled, it waits a
 * frame, then subscribes to the release event of each hand in the rig, and remembers these hands
 * so that it can unsubscribe when disabled. Released does the rest: it measures the speed and
 * turns it into volume and pitch.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>What is thrown fast is heard, the louder and higher the faster.</summary>
public class HandWooshController : Component
{
    private const float QuietestWoosh = 0.3f, LowestPitch = 0.9f, PitchRange = 0.5f;

    // Metres per second.
    [Authored] private float minVelocity = 4f, maxVelocity = 10f;
    [Authored] private SoundClip[] wooshClips = [];

    /// <summary>
    /// The hands subscribed to, kept so that exactly these are unsubscribed from later.
    /// </summary>
    private readonly List<InteractionHandController> hands = [];

    protected override void OnEnabled() => Start(FindHands());

    private IEnumerator FindHands()
    {
        yield return null; // the rig makes its hands

        foreach (var hand in Rig.Hands)
        {
            hands.Add(hand.InteractionHandController);
            hand.InteractionHandController.OnReleasedGrabbable += Released;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var hand in hands)
            if (hand) hand.OnReleasedGrabbable -= Released;
        hands.Clear();
    }

    private void Released(InteractionHandController hand, GrabbableItem item)
    {
        // The release itself may have destroyed the item, and a destroyed one has no place to play
        // a sound at.
        if (item is not PickupableItem || !item || wooshClips.Length == 0) return;

        // By now the item has its release velocity, if it has a body; without one, the speed last
        // measured in the hand must do.
        float speed = (item.Rigidbody != null ? item.Rigidbody.Velocity : hand.GrabbedItemCurrVelocity).Length;
        if (speed < minVelocity) return;

        // 0 at the lowest speed, 1 at the highest. With 4 and 10, a throw at 7 gives 0.5 and so
        // pitch 1.15; one at 4.6 gives 0.1, which is raised to volume 0.3 at pitch 0.95.
        float force = (speed - minVelocity) / (maxVelocity - minVelocity);
        AudioManager.Instance.Play(MathUtils.Random(wooshClips), item.Transform, Math.Clamp(force, QuietestWoosh, 1f), LowestPitch + (PitchRange * MathF.Min(force, 1f)));
    }
}
