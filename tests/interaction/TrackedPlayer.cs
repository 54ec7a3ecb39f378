using System.Globalization;
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>Somebody who wears a headset.</summary>
public static class TrackedPlayer
{
    /// <summary>Has the right hand's grab point go to a place in the world, turned by so many degrees about y and its own forward axis.</summary>
    public static void Reach(Vector3 place, int frames, bool grip, float turn = 0f, float roll = 0f)
    {
        var rig = QuillfenVRStorage.Instance.MasterHMDAndInputController;
        var grabPoint = rig.Hands[1].Transform.ToLocalPoint(rig.Hands[1].InteractionHandController.GetGrabPointPos());
        var at = rig.Origin.ToLocalPoint(place) - (Quaternion.Euler(0f, turn, roll) * grabPoint);
        string pose = string.Create(CultureInfo.InvariantCulture, $"at: [{at.x} {at.y} {at.z}] turn: [0 {turn} {roll}]");
        _ = new InputScript($$"""0: { right: { {{pose}} in: {{frames}} grip: {{(grip ? "down" : "up")}} } }""", World.Current);
    }
}
