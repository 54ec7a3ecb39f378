using QuillfenVR;
using QuillfenVR.Audio;

namespace Experimental;

/// <summary>Asks the player something in the room. Who asks the same again only reminds of it.</summary>
public class AlertManager : SingletonBehaviour<AlertManager>
{
    private const float PingStrength = 0.2f, PingTime = 0.5f;

    [Authored] private AlertPopup alertPrefab;
    [Authored] private SoundClip reminderSound;

    // A popup may also end with its scene.
    private readonly Dictionary<string, AlertPopup> activeAlerts = [];

    public void DoAlert(string id, Transform location, string text, string yesText, string noText, Action onYes, Action onNo) =>
        DoAlert(id, location.Position, location.Rotation, text, yesText, noText, onYes, onNo);

    public void DoAlert(string id, Vector3 position, Quaternion rotation, string text, string yesText, string noText, Action onYes, Action onNo)
    {
        if (!PingAlert(id)) Spawn(id).DoAlert(id, position, rotation, text, yesText, noText, onYes, onNo);
    }

    /// <summary>A message, which can only be confirmed.</summary>
    public void DoAlert(string id, Vector3 position, Quaternion rotation, string text, string okText, Action onOk)
    {
        if (!PingAlert(id)) Spawn(id).DoAlert(id, position, rotation, text, okText, onOk);
    }

    public bool AlertExists(string id) => activeAlerts.TryGetValue(id, out var popup) && popup != null && popup.IsWaiting;

    /// <summary>Reminds of a popup that waits. False if there is none.</summary>
    public bool PingAlert(string id)
    {
        if (!AlertExists(id)) return false;

        var popup = activeAlerts[id];
        AudioManager.Instance.Play(reminderSound, popup.Transform.Position);
        popup.Shake(PingStrength, PingTime);
        return true;
    }

    public void ForceClearAlert(string id)
    {
        if (AlertExists(id)) activeAlerts[id].ForceClose();
    }

    private AlertPopup Spawn(string id)
    {
        var popup = alertPrefab.Copy();
        activeAlerts[id] = popup;
        popup.OnFinished += Forget;
        return popup;
    }

    private void Forget(AlertPopup popup)
    {
        if (activeAlerts.GetValueOrDefault(popup.ID) == popup) activeAlerts.Remove(popup.ID); // it may have been asked again
    }
}
