using QuillfenVR;

/// <summary>Counts towards an achievement, in all that a player saves. There is one of each kind.</summary>
[Order(Wake = OrderAttribute.Managers)]
public abstract class AchievementTracker<T> : PropertyItem where T : AchievementTracker<T>
{
    private static readonly PerWorld<T> Registered = new();

    /// <summary>Null where nobody counts.</summary>
    protected static T Instance => Registered.Value.Alive;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (Instance is null) Registered.Value = (T)this;
        else Log.Error($"Multiple {typeof(T).Name}s found -- this is Not Good!", this);
    }
}
