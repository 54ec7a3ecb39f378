using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Hovers before the door with a meal under its lid. When the guest has been there, it goes.</summary>
public class DeliveryCartController : Component
{
    /// <summary>How many things the first place takes, and the first two.</summary>
    private const int OnFirst = 5, OnFirstTwo = 8;

    /// <summary>The room over its lower shelf, in metres from its foot.</summary>
    private static readonly Bounds Load = new(new(0f, 0.85f, 0f), new(0.35f, 0.45f, 0.35f));

    /// <summary>Open at its lower end.</summary>
    [Authored] private GrabbableHinge lidHinge;
    [Authored] private AttachPoint deliveryAttach, deliveryAttach2, deliveryAttach3;
    [Authored] private TeleportZoneData elevatorZoneData;
    [Authored] private AudioSourceHelper hoverAudioSource;
    [Authored] private float pitchlow = 0.5f, pitchhigh = 1.1f;

    /// <summary>Metres from one thing to the next.</summary>
    [Authored] private float spacing = 0.1f;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleported;
        hoverAudioSource.Pitch = SharedRandom.Range(pitchlow, pitchhigh);
        lidHinge.SetNormalizedAxisValue(1f, suppressSounds: true);
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleported;

    /// <summary>Makes room for the next order.</summary>
    public void Clear()
    {
        TakeMealsAway();
        lidHinge.SetNormalizedAxisValue(1f);
    }

    /// <summary>Side by side, from the middle outwards. What is long and narrow lies across the row, or it would push its neighbours off the cart.</summary>
    /// <returns>The next number: a pillow has no room beside others, and lies behind them.</returns>
    public int Lay(AttachItem item, int number)
    {
        var size = item.PhysicsItem.LocalBounds.Size;
        if (number is > 0 and < OnFirst && MathF.Min(size.x, size.z) > 2f * spacing) number = OnFirst;
        var (point, place) = number < OnFirst
            ? (deliveryAttach, number)
            : number < OnFirstTwo
            ? (deliveryAttach2, number - OnFirst)
            : (deliveryAttach3, number - OnFirstTwo);
        float aside = spacing * ((place + 1) / 2) * (place % 2 == 0 ? 1f : -1f);
        float turn = size.x > spacing && size.z < spacing ? 90f : 0f;
        item.Transform.SetPose(point.Transform.ToWorldPoint(new(aside, 0f, 0f)), Transform.Rotation * Quaternion.AngleAxis(turn, Vector3.Up));
        item.ForceAttachTo(point, playEffects: true, mute: false);
        return number + 1;
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (!from || from.TeleportZoneData != elevatorZoneData) return;

        TakeMealsAway();
        Destroy(SceneObject);
    }

    /// <summary>What the guest has put there, or made of them, stays.</summary>
    private void TakeMealsAway()
    {
        foreach (var place in (AttachPoint[])[deliveryAttach, deliveryAttach2, deliveryAttach3]) place.ForceDetachChildren(playEffects: false);
        foreach (var thing in this.GetTransientSceneRoot().Children.ToArray())
            if (thing.TryGet(out PickupableItem item) && !item.IsCurrInHand && Load.Contains(Transform.ToLocalPoint(thing.Position)) && Meal.IsWhole(item))
                Destroy(thing.SceneObject);
    }
}
