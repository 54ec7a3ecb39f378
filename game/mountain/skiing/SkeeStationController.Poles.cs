using System.Collections;
using QuillfenVR;

// The poles: they hang at the gate, and are back there whenever somebody is done with them.
public partial class SkeeStationController
{
    /// <summary>Beyond it nobody needs a pole.</summary>
    [Authored] private PickupableItemCollectionZone pickupCollectionZone;
    [Authored] private AttachPoint leftPoleSpawner, rightPoleSpawner;

    /// <summary>While the player has one hand, the other one stands in its place, without a pole.</summary>
    [Authored] private SceneObject leftGateRegular, leftGateOneHanded;
    [Authored] private float obstacleHitHapticRate = 400f, obstacleHitHapticLength = 0.25f;

    private SkeePoleController leftPole, rightPole;

    /// <summary>Off right after a ride: whoever holds the poles would ski on.</summary>
    public bool CanRespawnPoles
    {
        get;
        set
        {
            field = value;
            ShowHint();
        }
    } = true;

    /// <summary>The guest's hands are at the backpack or the options, or still full of what came out of there.</summary>
    private bool WaitsForPoles
    {
        get;
        set
        {
            if (field == value) return;

            field = value;
            if (value) BringPolesHome(); // after a mere glance, the hands would reach for poles that still fall, and lose them
            ShowHint();
        }
    }

    private static bool IsOneHanded => OneHandManager.Instance.IsOneHandMode;
    private bool ArePolesHeld => (IsOneHanded || (leftPole && leftPole.IsInHand)) && rightPole && rightPole.IsInHand;

    public SkeePoleController PartnerOf(SkeePoleController pole) => IsOneHanded ? null : pole == leftPole ? rightPole : leftPole;

    public void SendActivatedEventIfBothPolesAreHeld()
    {
        if (!IsRideInProgress && ArePolesHeld) WorldItem.Report(WorldEvents.ACTIVATED);
    }

    private void SetUpPoles()
    {
        leftPole = HangUp(leftPoleSpawner);
        rightPole = HangUp(rightPoleSpawner);
        OneHandedModeChanged(IsOneHanded);
    }

    private SkeePoleController HangUp(AttachPoint spawner)
    {
        if (!spawner.HasChildren) spawner.ForceRefill(immediate: true, playAudio: false);
        var pole = spawner.FirstAttachedItem.WorldItem.GetPropertyItem<SkeePoleController>();
        pole.SetStation(this);
        pole.OnCollidedOutOfHand += Pole_OnCollidedOutOfHand;
        return pole;
    }

    private void BringPolesHome()
    {
        // Who went to another place with one has it there.
        if (leftPole is not null && !leftPole) leftPole = HangUp(leftPoleSpawner);
        if (rightPole is not null && !rightPole) rightPole = HangUp(rightPoleSpawner);
        BringHome(leftPole);
        BringHome(rightPole);
    }

    private void BringHome(SkeePoleController pole)
    {
        if (pole && !(IsOneHanded && pole == leftPole)) pole.AppearAttachedTo(pole == leftPole ? leftPoleSpawner : rightPoleSpawner);
    }

    private void OneHandedModeChanged(bool isOneHanded)
    {
        leftGateRegular.SetActive(!isOneHanded);
        leftGateOneHanded.SetActive(isOneHanded);
        if (!leftPole) return;

        if (isOneHanded) leftPole.Vanish();
        else if (CanRespawnPoles && !leftPole.IsActive) BringHome(leftPole);
    }

    private void RespawnPole(SkeePoleController pole)
    {
        if (!pole) return;

        pole.Vanish();
        Start(ComeBack(pole));
    }

    private IEnumerator ComeBack(SkeePoleController pole)
    {
        while (!CanRespawnPoles) yield return null;

        BringHome(pole);
    }

    private void Pole_OnCollidedOutOfHand(SkeePoleController pole)
    {
        if (!pickupCollectionZone.CollectionList.Contains((PickupableItem)pole.GrabbableItem)) RespawnPole(pole);
    }

    /// <summary>Also without a hand: let go over the slope, it would touch nothing that sends it home.</summary>
    private void PickupZone_OnExited(PickupableItem item)
    {
        if (item
            && item.TryGet(out SkeePoleController pole)
            && pole.IsActive
            && (pole == leftPole || pole == rightPole))
        {
            RespawnPole(pole);
        }
    }

    private void ShakePoles(float pulseRate, float length)
    {
        if (leftPole) leftPole.PlayBasicHaptic(pulseRate, length);
        if (rightPole) rightPole.PlayBasicHaptic(pulseRate, length);
    }

    /// <summary>From -1 to 1: how the poles lean, and how far aside they are.</summary>
    private float CalculatePlayerLean()
    {
        Vector3 up = default, place = default;
        int count = 0;
        Add(rightPole);
        if (!IsOneHanded) Add(leftPole);
        if (count == 0) return 0f;

        float tilt = Math.Clamp(rideZone.Transform.ToLocalDirection(up / count).x, -1f, 1f);
        if (IsOneHanded) return Math.Clamp(2f * tilt, -1f, 1f);
        return Math.Clamp(tilt + Math.Clamp(rideZone.Transform.ToLocalPoint(place / count).x * positionLeanStrength, -1f, 1f), -1f, 1f);

        void Add(SkeePoleController pole)
        {
            if (!pole || !pole.IsInHand) return;

            up += pole.Transform.Up;
            place += pole.Transform.Position;
            count++;
        }
    }
}
