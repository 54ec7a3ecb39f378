namespace Tidewick.Engine;

/// <summary>A room without a window: a camera inside sees nothing of the world outside while the door is shut, so that isn't drawn.</summary>
public sealed class ClosedRoom : Component
{
    [Authored] private Bounds area;
    [Authored] private Transform? door;
    private Quaternion shut;

    /// <summary>Up to its walls, which belong to it.</summary>
    public Bounds Area { get => area; set => area = value; }

    /// <summary>Shut as it is made. Without one, the room is always closed.</summary>
    public Transform? Door { get => door; set => door = value; }

    /// <summary>All that can be seen from here, or null if that is no closed room.</summary>
    internal Bounds? SeenFrom(Vector3 eye)
    {
        if (door != null && Quaternion.Angle(door!.LocalRotation, shut) > 0.5f) return null;

        var seen = area.Transformed(Transform.ToWorld);
        return seen.Contains(eye) ? seen : null;
    }

    protected internal override void OnCreated() => shut = door != null ? door!.LocalRotation : default;
    protected internal override void OnEnabled() => World.Current.Stage.ClosedRooms.Add(this);
    protected internal override void OnDisabled() => World.Current.Stage.ClosedRooms.Remove(this);
}
