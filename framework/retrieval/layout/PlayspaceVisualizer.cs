using QuillfenVR;
using QuillfenVR.Teleportation;

namespace PSC;

/// <summary>Shows a developer how far the player reaches from each zone. <see cref="DebugGraphics"/> draws it.</summary>
public static class PlayspaceVisualizer
{
    public const float PLAYSPACE_HEIGHT = 2f;

    private static readonly PerWorld<TeleportZone[]> Zones = new();

    public static bool IsEnabled => Zones.Value is not null;

    /// <summary>Those that were there when it was switched on.</summary>
    public static TeleportZone[] ActiveTeleportZones => Zones.Value ?? [];

    public static void ShowVisualizer(bool isShown) => Zones.Value = isShown ? World.Current.Scenes.FindAll<TeleportZone>() : null;

    /// <summary>The player's own room around a zone, without its rim; as high as one likes.</summary>
    public static Bounds PlayAreaOf(TeleportZone zone, float rim = 0f)
    {
        var size = Room.HasActiveConfiguration ? Room.ActiveRoom.Configuration.SizeInMeters : TeleportZone.DEFAULT_LAYOUT_SIZE;
        return new Bounds(zone.Transform.Position, new Vector3(size.x - rim, 99f, size.y - rim) / 2f);
    }

    /// <summary>Once a frame.</summary>
    public static void Draw()
    {
        foreach (var zone in ActiveTeleportZones)
        {
            if (zone == null) continue;

            var reach = PlayAreaOf(zone).Size;
            DebugGraphics.SetColor(new Color(0f, 0.8f, 0.8f));
            DebugGraphics.DrawBox(zone.Transform.Position + (Vector3.Up * PLAYSPACE_HEIGHT / 2f), new Vector3(reach.x, PLAYSPACE_HEIGHT, reach.z), Quaternion.Identity);
        }
    }
}
