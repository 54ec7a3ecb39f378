using QuillfenVR;
using QuillfenVR.Teleportation;

namespace VirtualSteadyCamera;

/// <summary>Moves the mark that the steady camera follows. Arrows lead it along and aside, Page Up and Down lift it; with Ctrl, arrows turn it.</summary>
public class CameraTargetDriver : Component
{
    private const string PivotXPosKey = "CTD_PX", PivotYPosKey = "CTD_PY", PivotZPosKey = "CTD_PZ";
    private const float DegreesPerSecond = 90f;

    private Transform pivot;

    /// <summary>Metres a second.</summary>
    public float Speed { get; set; } = 1f;

    private static Transform Head => Rig.CameraTransform;

    /// <summary>What it always looks at; none, and it looks where it is turned.</summary>
    public void SetPivot(Transform pivot)
    {
        this.pivot = pivot;
        LookAtPivot();
    }

    /// <summary>To where the player is seen well.</summary>
    public void ResetTransform()
    {
        if (TeleportManager.Instance.CurrentZone.Alive is not { } zone) return;

        var place = SpectatorViewManager.Instance.GetViewFromOutside(zone).Transform.Position;
        Transform.SetPose(place, LevelLook(Head.Position - place));
    }

    /// <summary>As seen from the pivot, so that it finds the same shot elsewhere.</summary>
    public void SavePivotData()
    {
        if (pivot == null) return;

        var place = pivot.ToLocalPoint(Transform.Position);
        Settings.Set(PivotXPosKey, place.x);
        Settings.Set(PivotYPosKey, place.y);
        Settings.Set(PivotZPosKey, place.z);
        Settings.Flush();
    }

    public void ApplyPivotData()
    {
        if (pivot == null || !Settings.Has(PivotXPosKey)) return;

        Transform.Position = pivot.ToWorldPoint(new(Settings.GetFloat(PivotXPosKey), Settings.GetFloat(PivotYPosKey), Settings.GetFloat(PivotZPosKey)));
        LookAtPivot();
    }

    protected override void OnFrame()
    {
        if (!Input.Keys.IsTyping)
        {
            var push = new Vector3(Axis(Key.Right, Key.Left), Axis(Key.PageUp, Key.PageDown), Axis(Key.Up, Key.Down));
            if (Input.Keys.Control && pivot == null) Transform.Rotate(new Vector3(-push.z, push.x, 0f) * (Speed * DegreesPerSecond * Time.Delta));
            else Transform.Position += Transform.Rotation * push * (Speed * Time.Delta);
        }
        LookAtPivot();
    }

    private static float Axis(Key more, Key less) => (Input.Keys[more].IsDown ? 1f : 0f) - (Input.Keys[less].IsDown ? 1f : 0f);

    private void LookAtPivot()
    {
        if (pivot != null) Transform.Rotation = LevelLook(pivot.Position - Transform.Position);
    }

    private Quaternion LevelLook(Vector3 way) =>
        way == Vector3.Zero ? Transform.Rotation : Quaternion.Euler(MathUtils.SetZ(Quaternion.LookRotation(way).EulerAngles, 0f));
}
