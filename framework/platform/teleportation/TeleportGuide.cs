namespace QuillfenVR.Teleportation;

/// <summary>Shows where the player could go while they hold the teleport button: a ring on each place, and an arc to the one they point at.</summary>
public class TeleportGuide : Component
{
    private const int ArcPoints = 24;
    private const float ArcHeight = 0.35f, GrowSpeed = 14f, RestingSize = 0.75f, LabelHeight = 1.15f, LabelDistance = 0.3f;

    [Authored] private Transform ringPrefab;
    [Authored] private Line arc;
    [Authored] private Text label;

    private readonly List<Ring> rings = [];

    private readonly record struct Ring(TeleportZone Zone, Transform Look);

    protected override void OnLateFrame()
    {
        var teleports = TeleportManager.Instance;
        if (teleports.IsPressingTeleportButton && rings.Count == 0) Lay(teleports);
        else if (!teleports.IsPressingTeleportButton && rings.Count > 0) Clear();

        foreach (var (zone, look) in rings)
        {
            float size = zone == teleports.CurrentlyHighlightedZone ? 1f : RestingSize;
            look.LocalScale = Vector3.Lerp(look.LocalScale, Vector3.One * size, 1f - MathF.Exp(-GrowSpeed * Time.Delta));
        }
        var target = teleports.IsCurrentlyHighlightedLinkActive ? teleports.CurrentlyHighlightedZone : null;
        arc.Enabled = label.Enabled = target != null;
        if (target == null) return;

        Draw(GetPointingHand().Position, target.Position);
        label.Value = target.TeleportZoneData.FriendlyName;
        var above = target.Position + (Vector3.Up * LabelHeight);
        var view = (above - Rig.CameraTransform.Position).Normalized;
        label.Transform.SetPose(above - (view * LabelDistance), Quaternion.LookRotation(view, Vector3.Up));
    }

    private static MasterHMDAndInputController Rig => QuillfenVRStorage.Instance.MasterHMDAndInputController;

    private void Lay(TeleportManager teleports)
    {
        if (teleports.CurrentZone == null) return;

        foreach (var network in teleports.RegisteredNetworks)
        {
            foreach (var zone in network.Zones)
            {
                if (!zone.IsActive || !zone.GenerateRoomTrigger || !teleports.IsLinkBetweenZonesActive(zone, teleports.CurrentZone)) continue;

                var look = SpawnUtils.SpawnFromTemplate(ringPrefab, zone.Position, zone.Transform.Rotation, Transform);
                look.LocalScale = Vector3.Zero;
                rings.Add(new(zone, look));
            }
        }
    }

    private void Clear()
    {
        foreach (var ring in rings) Destroy(ring.Look.SceneObject);
        rings.Clear();
    }

    private static Transform GetPointingHand() => Rig.Hands[TeleportManager.Instance.GetTeleportButtonState(0) ? 0 : 1].Transform;

    private void Draw(Vector3 from, Vector3 to)
    {
        arc.Count = ArcPoints;
        for (int i = 0; i < ArcPoints; i++)
        {
            float t = i / (ArcPoints - 1f);
            arc[i] = Vector3.Lerp(from, to, t) + (Vector3.Up * (4f * ArcHeight * t * (1f - t)));
        }
    }
}
