using QuillfenVR.Teleportation;

/// <summary>Who flies the drone with a pad sees it from here at the press of a button, and with its own eye at the next.</summary>
public class GamepadActivateSpectatorViewPoint : Component
{
    [Authored] private SpectatorViewPoint spectatorViewPoint;

    protected override void OnFrame()
    {
        if (!Input.Pad.IsLent
            || !Input.Pad[PadControl.Action4].WentUp
            || spectatorViewPoint == null
            || spectatorViewPoint.TeleportZone != TeleportManager.Instance.CurrentZone)
        {
            return;
        }

        var views = SpectatorViewManager.Instance;
        if (views.CurrentViewPoint == spectatorViewPoint) views.ShowSpectatorDroneViewPoint();
        else spectatorViewPoint.ForceActiveViewPoint();
    }
}
