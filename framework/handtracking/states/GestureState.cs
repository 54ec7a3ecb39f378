namespace QuillfenVR.HandTracking;

/// <summary>Down for as long as a gesture lasts, as a button is.</summary>
public abstract class GestureState
{
    private bool before;

    public bool IsDown { get; private set; }
    public bool WentDown => IsDown && !before;
    public bool WentUp => before && !IsDown;

    /// <summary>Once a frame.</summary>
    public void Set(bool isDown) => (before, IsDown) = (IsDown, isDown);
}
