namespace QuillfenVR.Audio;

/// <summary>A board that is read while somebody speaks: captions stay beside it.</summary>
public class KeptClear : Component, IKeptClear
{
    /// <summary>Metres, across and up; its middle is here.</summary>
    [Authored] private Vector2 size;

    Vector3 IKeptClear.Middle => Transform.Position;
    Vector2 IKeptClear.HalfSize => size / 2f;

    protected override void OnEnabled() => CaptionManager.Instance.KeptClear.Add(this);

    protected override void OnDisabled()
    {
        if (CaptionManager.Instance) CaptionManager.Instance.KeptClear.Remove(this);
    }
}
