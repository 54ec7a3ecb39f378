using QuillfenVR;

/// <summary>Nods with another object, but only so far; past that it makes way instead.</summary>
public class LimitRotation : Component
{
    // Degrees to look down and, below zero, up.
    [Authored] private float maxPitch = 180f, minPitch = -180f;

    /// <summary>Metres for each 30 degrees too much.</summary>
    [Authored] private Vector3 offsetPastMax, offsetPastMin;
    [Authored] private Transform pitchChecker;

    protected override void OnLateFrame()
    {
        float pitch = GetNormalizedAngle(pitchChecker.EulerAngles.x);
        bool isPastMax = pitch > maxPitch;
        if (!isPastMax && pitch >= minPitch)
        {
            Transform.LocalPosition = Vector3.Zero;
            return;
        }
        var (limit, offset, most) = isPastMax ? (maxPitch, offsetPastMax, 1.5f) : (minPitch, offsetPastMin, 4f);
        var world = Transform.EulerAngles;
        Transform.EulerAngles = new Vector3(limit, world.y, world.z);
        Transform.LocalEulerAngles = new Vector3(Transform.LocalEulerAngles.x, 0f, 0f);
        Transform.LocalPosition = offset * Math.Clamp(MathF.Abs(pitch - limit) / 30f, 0f, most);
    }

    public static float GetNormalizedAngle(float angle) => AngleUtils.NormalizedAngle(angle);
}

/// <summary>Doesn't turn about some of the world's axes, whatever it hangs on.</summary>
public class FreezeRotation : Component
{
    [Authored] private bool _freezeXRotation, _freezeYRotation, _freezeZRotation;

    private Vector3 _originalEulerAngles;

    protected override void OnEnabled()
    {
        _originalEulerAngles = Transform.EulerAngles;
        if (!_freezeXRotation && !_freezeYRotation && !_freezeZRotation) Enabled = false;
    }

    protected override void OnFrame()
    {
        var (now, kept) = (Transform.EulerAngles, _originalEulerAngles);
        Transform.EulerAngles = new Vector3(_freezeXRotation ? kept.x : now.x, _freezeYRotation ? kept.y : now.y, _freezeZRotation ? kept.z : now.z);
    }
}
