/*
 * Moves an opponent under falling balls and counts the headers of a rally. Each frame FindGoal
 * picks a spot and the opponent eases towards it. BouncebackArea asks IsOpponentInRangeOfItem
 * before it bounces a ball, then raises the event that ItemBounced answers with effects and, after
 * a long rally, with a throw to givenBackTo. The teleport zone's events put a second bouncer on
 * the guest's head and take it off again.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Somebody slides under falling balls and heads them back. The guest has a head for it, too.</summary>
public class NetballGame_HeadBop : Component
{
    private const float LongestPass = 3f, SecondsBack = 1.1f;

    [Authored] private Transform opponentTransform;
    [Authored] private float opponentReach = 0.5f; // metres
    [Authored] private float opponentMaxMoveSpeed = 2f, opponentAcceleration = 2f;
    [Authored] private ParticleSystem[] bounceEffects = [];
    [Authored] private SoundClip bounceSound;

    /// <summary>Sits on the guest's head while they stand in the zone.</summary>
    [Authored] private Transform playerHeadBouncer;
    [Authored] private TeleportZoneData gameplayZoneData;

    /// <summary>Where a falling ball is noticed.</summary>
    [Authored] private PickupableItemCollectionZone anticipationTrackingZone;
    [Authored] private BouncebackArea bouncebackArea;

    /// <summary>Above a guest who stands still a ball would fly to and fro for ever: after so many headers the opponent gives it back.</summary>
    [Authored] private int longestRally = 6;
    [Authored] private Transform givenBackTo;

    private TeleportZone gameplayZone;
    private float currentMoveSpeed;
    private Vector3 currentMoveVector;
    private float headedAt = float.NegativeInfinity;
    private int headers;

    protected override void OnEnabled()
    {
        gameplayZone = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportZone>(gameplayZoneData);
        bouncebackArea.OnItemBounced += ItemBounced;
        gameplayZone.OnPlayerEntered += PlayerEnteredGameplayZone;
        gameplayZone.OnPlayerExited += PlayerExitedGameplayZone;
        // A guest who already stands in the zone raises no event by entering, so the handler is
        // called by hand.
        if (TeleportManager.Instance.CurrentZone == gameplayZone) PlayerEnteredGameplayZone(gameplayZone, null);
    }

    protected override void OnDisabled()
    {
        bouncebackArea.OnItemBounced -= ItemBounced;
        gameplayZone.OnPlayerEntered -= PlayerEnteredGameplayZone;
        gameplayZone.OnPlayerExited -= PlayerExitedGameplayZone;
        // The guest may still be in the zone; without this the bouncer would stay on their head.
        PlayerExitedGameplayZone(gameplayZone, null);
    }

    /// <summary>
    /// Height is left out: a ball far above him is in range if it is within reach to the side.
    /// </summary>
    public bool IsOpponentInRangeOfItem(PickupableItem item) =>
        MathUtils.SetY(item.Transform.Position - opponentTransform.Position, 0f).Length <= opponentReach;

    protected override void OnFrame()
    {
        var way = FindGoal() - opponentTransform.Position;
        // Near enough is 0.00001 m. The last direction is kept then, while the speed runs down.
        bool isThere = way.LengthSquared < 1e-10f;
        if (!isThere) currentMoveVector = way;
        currentMoveSpeed = Math.Clamp(currentMoveSpeed + ((isThere ? -opponentAcceleration : opponentAcceleration) * Time.Delta), 0f, opponentMaxMoveSpeed);
        // The speed is a share of the remaining way per second, not metres: at 2, a frame of 0.01
        // s covers 2% of it. The cap of 1 keeps a long frame from overshooting.
        opponentTransform.Position += currentMoveVector * MathF.Min(1f, currentMoveSpeed * Time.Delta);
    }

    /// <summary>Under the last ball that falls, or home.</summary>
    private Vector3 FindGoal()
    {
        var goal = Transform.Position;
        // A later falling ball in the list replaces an earlier one. Balls that rise or have no
        // body are passed over.
        foreach (var item in anticipationTrackingZone.CollectionList)
            if (item.Rigidbody is { Velocity.y: <= 0f }) goal = item.Transform.Position;
        return MathUtils.SetY(goal, opponentTransform.Position.y);
    }

    private void ItemBounced(PickupableItem item)
    {
        foreach (var effect in bounceEffects) effect.Play();
        AudioManager.Instance.Play(bounceSound, opponentTransform.Position, 1f, SharedRandom.Range(0.8f, 1.1f));
        // A header within 3 s of the last one continues the rally; after a longer gap the count
        // starts again at 1.
        headers = Time.Now < headedAt + LongestPass ? headers + 1 : 1;
        headedAt = Time.Now;
        if (headers < longestRally || givenBackTo == null) return;

        headers = 0;
        // Replaces the velocity that BouncebackArea has just set. Distance over time, plus half
        // the flight's gravity upwards, brings the ball there in 1.1 s: for 2.2 m on the level, 2
        // m/s forwards and about 5.4 m/s up.
        item.Rigidbody.Velocity = ((givenBackTo.Position - item.Rigidbody.Position) / SecondsBack) - (Physics.Gravity * (SecondsBack * 0.5f));
    }

    // ---- the guest's own head ----

    private void PlayerEnteredGameplayZone(TeleportZone zone, TeleportZone otherZone) => PutBouncer(Rig.Head.Transform, isWorn: true);
    private void PlayerExitedGameplayZone(TeleportZone zone, TeleportZone otherZone) => PutBouncer(Transform, isWorn: false);

    private void PutBouncer(Transform parent, bool isWorn)
    {
        if (!playerHeadBouncer) return;

        playerHeadBouncer.SceneObject.SetActive(isWorn);
        playerHeadBouncer.SetParent(parent);
        // Comes after the change of parent, so that the bouncer is reset where it now belongs.
        playerHeadBouncer.SetToDefaultPosRotScale();
    }
}
