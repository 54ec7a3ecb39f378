/*
 * Shifts and turns the bot when hands push it, and plays a reaction when something hits it hard
 * enough. While hands touch the bot, the FollowHands routine calls GivePush for each of them once
 * a frame, which adds to a position offset and a rotation offset. GiveWay lays both offsets over
 * the pose it is given and lets them fade once no hand is left. Fast hands and colliding bodies
 * both end in DoBasicHitReaction, which ignores further hits while a secondary animation is held.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

// Hands push the bot, and things that hit it make it start.
public partial class Bot
{
    private const float SlowestPush = 0.1f, PullInfluence = 0.05f, FullPullAngle = 60f, NoPullAngle = 90f;
    /// <summary>
    /// Seconds after a change of scene group in which hits get no reaction.
    /// </summary>
    private const float PeaceAfterArrival = 2f;

    // Set in the template.
    [Authored] private AnimationClip impactAnimationClip;
    [Authored] private OneShotEffect impact1FX;
    [Authored] private float minimumImpactVelocity = 1f;
    [Authored] private float handImpactMultiplier = 1f, handRotationMultiplier = 1.5f;

    /// <summary>How much of a push still counts, by the metres that the bot has given way already.</summary>
    [Authored] private Curve handImpactInfluenceOverDistance = Curve.Line(0f, 1f, 0.25f, 0f);
    [Authored] private float handImpactVelocityDecay = 1f;
    /// <summary>
    /// Hand speed from which a push also counts as a hit.
    /// </summary>
    [Authored] private float handImpactSparkThreshold = 5f;

    private Routine handImpactDetection;
    /// <summary>
    /// The velocity belongs to SmoothDamp in GiveWay, which carries it from call to call. It is the
    /// speed of the way back, not that of the hand.
    /// </summary>
    private Vector3 handImpactPositionOffset, handImpactPositionOffsetVelocity;
    private Quaternion handImpactRotationOffset = Quaternion.Identity;
    /// <summary>
    /// GiveWay measures from this moment how far the turn has faded.
    /// </summary>
    private float lastRotationImpactTime;

    // ---- hands ----

    private void FirstHandTouches(BodyPartItem hand)
    {
        // The old routine has to end first: two at once would add each push twice a frame.
        StopHandDetectionIfNeeded();
        handImpactPositionOffsetVelocity = Vector3.Zero;
        handImpactDetection = Start(FollowHands());
    }

    private void LastHandLeft(BodyPartItem hand)
    {
        // The way back starts from rest, without speed left over from an earlier return.
        handImpactPositionOffsetVelocity = Vector3.Zero;
        StopHandDetectionIfNeeded();
    }

    private void StopHandDetectionIfNeeded() => Stop(handImpactDetection);

    private IEnumerator FollowHands()
    {
        var hands = bodyTouchZone.DetectedHandControllers;
        while (hands.Count > 0)
        {
            for (int i = 0; i < hands.Count; i++) GivePush(hands[i].InteractionHandController);
            yield return null;
        }
    }

    private void GivePush(InteractionHandController hand)
    {
        if (hand.Guide is { Wanted: not null }) return; // it is about to take a hat, which would get away

        var velocity = hand.GetHandVelocity();
        float speed = velocity.Length;
        if (speed <= SlowestPush) return;

        // With the default curve a bot already 0.125 m out takes half of a push, and at 0.25 m
        // none. Zero skips the blend below, which could otherwise raise it to PullInfluence again
        // and let the bot drift past the limit.
        float influence = handImpactInfluenceOverDistance.Evaluate(handImpactPositionOffset.Length);
        if (influence > 0f)
        {
            // A hand on its way out hardly pulls the bot along.
            float angle = Vector3.Angle(velocity, hand.Transform.Position - GetPosition());
            // The angle is small when the hand moves away from the bot. At 90 degrees the
            // influence stays whole, at 60 it is down to 0.05, and at 75 it is halfway: 1 becomes
            // 0.525.
            influence = Maths.Lerp(influence, PullInfluence, (NoPullAngle - angle) / (NoPullAngle - FullPullAngle));
        }
        handImpactPositionOffset += velocity * (Time.Delta * handImpactMultiplier * influence);
        // Squared below, so that slow hands hardly turn the bot: in a frame of 0.02 s, 2 m/s gives
        // 0.06 and a share of 0.0036, while 5 m/s gives 0.15 and 0.0225.
        float turn = Maths.Clamp01(speed * Time.Delta * handRotationMultiplier);
        // The hand's direction is put relative to the bot's own rotation, because GiveWay
        // multiplies this offset onto the right of the pose's rotation.
        handImpactRotationOffset = Quaternion.Lerp(handImpactRotationOffset, rotationWithoutAnimation.Inverse * Quaternion.LookRotation(velocity), turn * turn);
        lastRotationImpactTime = Time.Now;
        if (speed >= handImpactSparkThreshold && currentNestType != NestTypes.LockPositionAndRotation)
            DoBasicHitReaction(hand.HandWorldItem == null ? null : hand.HandWorldItem.Data);
    }

    /// <summary>Steps aside for the player's body and hands, and comes back slowly once they are gone.</summary>
    private void GiveWay(ref Pose pose)
    {
        var position = LocalAvoidanceManager.Instance
            ? LocalAvoidanceManager.Instance.AddAvoidanceVectorToPosition(pose.Position, localAvoidanceObstacle.Radius, localAvoidanceObstacle) : pose.Position;
        pose = new Pose(position + handImpactPositionOffset, pose.Rotation * handImpactRotationOffset);
        // With a hand still in the zone the offsets are held, so the bot doesn't push back against
        // it.
        if (bodyTouchZone != null && bodyTouchZone.DetectedHandControllers.Count > 0) return;

        handImpactPositionOffset = Vector3.SmoothDamp(handImpactPositionOffset, Vector3.Zero, ref handImpactPositionOffsetVelocity, handImpactVelocityDecay);
        // The share grows with the time since the last push: 0.1 after a tenth of a second, and
        // the whole remainder after one second.
        handImpactRotationOffset = Quaternion.Lerp(handImpactRotationOffset, Quaternion.Identity, Time.Now - lastRotationImpactTime);
    }

    // ---- hits ----

    private void BodyHit(CollisionEvents body, Contact contact)
    {
        // Passes over contacts without a body, with the bot's own parts and with other bots, and
        // those made while the bot is blending into or out of a nest.
        if (contact.OtherBody is not { } other || other.Transform.IsBelow(Transform) || other.TryGet<Bot>(out _) || IsNestingBlendMoving) return;

        other.TryGet(out WorldItem item);
        // Something fragile counts at its breaking speed if that is lower. With a minimum of 1, a
        // threshold of 0.6 lets a hit at 0.8 through; a threshold of 3 leaves the limit at 1.
        float speed = contact.RelativeVelocity.Length, hardest = item != null && item.GetPropertyItem<BreakableItem>() is { } fragile
            ? MathF.Min(minimumImpactVelocity, fragile.BreakThreshold)
            : minimumImpactVelocity;
        if (speed >= hardest) DoBasicHitReaction(item == null ? null : item.Data);
    }

    public void ForceBotHitReaction(BrainEffectInstance effect)
    {
        ForceBasicHitReaction();
        Complete(effect);
    }

    public void ForceBasicHitReaction() => DoBasicHitReaction(null);

    /// <param name="hitBy">None when nothing in particular did it.</param>
    public void DoBasicHitReaction(WorldItemData hitBy)
    {
        // Holding the animation is what keeps a fast hand from setting off a reaction every frame.
        if (currentSecondaryAnimation != null
            || (MultiSceneController.Instance && MultiSceneController.Instance.HasChangedSceneGroupRecently(PeaceAfterArrival)))
        {
            return;
        }

        if (impact1FX != null) OneShotEffectManager.Instance.PlayEffect(impact1FX, GetPosition(), Transform.Rotation);
        if (impactAnimationClip != null && BotManager.Instance)
        {
            // Without a clip or a BotManager this stays null; the hit is reported all the same.
            currentSecondaryAnimation = BotManager.Instance.FetchAnimationProxy(impactAnimationClip);
            currentSecondaryAnimation.OnPlayCompleted += AnimationProxyCompleted;
        }
        worldItem.Report(WorldEvents.BOT_HIT);
        if (hitBy != null) WorldEventsManager.Instance?.EventOccurredItemAppliedToItem(worldItem.Data, hitBy, WorldEvents.BOT_HIT_BY_ITEM);
    }
}
