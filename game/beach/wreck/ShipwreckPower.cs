/*
 * Links the repairs of a shipwreck into one chain and saves how far it has come. Raising the lift
 * unfolds the sail; the open sail powers the wires to the gun and gives it water; each cleared
 * stain powers its own wire, and the last one opens the door and the teleport links to the cabin.
 * Only the sail flag and the socket bits are saved. Restore derives every machine's state from
 * those two, after each enabling and each load.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>One repair powers the next: the raised sail feeds the water cannon, and the sockets that it washes clean feed the door.</summary>
public class ShipwreckPower : PropertyItem
{
    [Authored] private ShipCrankLiftController lift;
    [Authored] private ShipSolarSailController sail;
    [Authored] private ShipPowerWireSegmentController[] wiresToGun = [];
    [Authored] private ShipWaterGunController gun;

    /// <summary>One on each socket, with the wire that leads from there.</summary>
    [Authored] private GunkStainController[] stains = [];
    /// <summary>
    /// Paired with stains by index, so it needs a wire for each stain, in the same order.
    /// </summary>
    [Authored] private ShipPowerWireSegmentController[] wiresToDoor = [];
    [Authored] private ShipDoorController door;
    [Authored] private TeleportZoneData cabin;

    [SaveAndLoad] private bool isSailOpen;
    [SaveAndLoad] private int cleanSockets; // a bit for each
    private bool isUnfolding;

    /// <summary>All the way: now the cannon has water.</summary>
    public static bool IsSailOpen(WorldItem item) => item.GetPropertyItem<ShipwreckPower>() is { isSailOpen: true, isUnfolding: false };
    public static bool IsDoorOpen(WorldItem item) => item.GetPropertyItem<ShipwreckPower>() is { IsDoorPowered: true };

    /// <summary>
    /// Three stains need the bits 1, 2 and 4, so the mask is 8 - 1 = 7. With the first and the
    /// third clean the value is 5, and the door stays shut.
    /// </summary>
    private bool IsDoorPowered => isSailOpen && cleanSockets == (1 << stains.Length) - 1;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        lift.OnStateChanged += Lift_OnStateChanged;
        sail.OnOpened += Sail_OnOpened;
        foreach (var stain in stains) stain.OnCleared += Stain_OnCleared;
        Start(Restore());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        lift.OnStateChanged -= Lift_OnStateChanged;
        sail.OnOpened -= Sail_OnOpened;
        foreach (var stain in stains) stain.OnCleared -= Stain_OnCleared;
        // A sail left half unfolded counts as open from here on, and Restore shows it so at the
        // next enabling.
        isUnfolding = false;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // While inactive there is nothing to start, as OnEnabled restores later from the loaded
        // values.
        if (IsActive) Start(Restore());
    }

    /// <summary>Once all machines are awake.</summary>
    private IEnumerator Restore()
    {
        yield return Wait.EndOfFrame;
        if (isSailOpen)
        {
            lift.ForceSetState(ShipCrankLiftController.CrankLiftState.Raised);
            sail.ForceSetOpen(true);
        }
        gun.ForceSetHasWater(isSailOpen);
        foreach (var wire in wiresToGun) wire.ForceSetPowered(isSailOpen);
        for (int i = 0; i < stains.Length; i++)
        {
            bool isClean = (cleanSockets & (1 << i)) != 0;
            stains[i].ForceSetCleared(isClean);
            wiresToDoor[i].ForceSetPowered(isClean && isSailOpen);
        }
        door.ForceSetOpen(IsDoorPowered);
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(cabin, IsDoorPowered);
    }

    private void Lift_OnStateChanged(ShipCrankLiftController moved)
    {
        // The lift can be cranked down and up again, but only the first arrival at the top unfolds
        // the sail. This also ignores the lift when Restore raises it.
        if (isSailOpen || moved.State != ShipCrankLiftController.CrankLiftState.Raised) return;

        isSailOpen = isUnfolding = true; // open also for who leaves before it is
        StateChanged();
        sail.Open();
    }

    private void Sail_OnOpened(ShipSolarSailController opened)
    {
        foreach (var wire in wiresToGun) wire.ReceivePower();
        gun.ReceiveWater();
        // Cleared before the change is reported, because IsSailOpen stays false as long as it is
        // set.
        isUnfolding = false;
        StateChanged();
    }

    private void Stain_OnCleared(GunkStainController stain)
    {
        // The place in the array is both the number of the bit and the index of the wire. Setting
        // a bit twice does no harm.
        int at = Array.IndexOf(stains, stain);
        cleanSockets |= 1 << at;
        StateChanged();
        wiresToDoor[at].ReceivePower();
        if (!IsDoorPowered) return;

        door.Open();
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(cabin, true);
    }
}
