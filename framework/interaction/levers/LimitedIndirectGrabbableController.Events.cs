namespace QuillfenVR;

/// <summary>Tells its listeners what happens at the ends and the snaps, with itself as what it is.</summary>
public abstract class LimitedIndirectGrabbableController<T> : LimitedIndirectGrabbableController where T : LimitedIndirectGrabbableController<T>
{
    /// <summary>With whether that is how it began.</summary>
    public event Action<T, bool> OnUpperLocked;
    public event Action<T, bool> OnLowerLocked;
    public event Action<T> OnUpperUnlocked;
    public event Action<T> OnLowerUnlocked;
    public event Action<T, int> OnSnapIndexSelected;

    protected override void DoUpperLockedEvent(bool isInitial) => OnUpperLocked?.Invoke((T)this, isInitial);
    protected override void DoLowerLockedEvent(bool isInitial) => OnLowerLocked?.Invoke((T)this, isInitial);
    protected override void DoUpperUnlockedEvent() => OnUpperUnlocked?.Invoke((T)this);
    protected override void DoLowerUnlockedEvent() => OnLowerUnlocked?.Invoke((T)this);
    protected override void DoSnapSelectedEvent(int index) => OnSnapIndexSelected?.Invoke((T)this, index);
}
