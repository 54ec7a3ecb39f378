using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Where a thing lay at first. It keeps that wherever it is taken, so that its place doesn't miss it: but for a core, a stick or an opened can, as its place wants the whole thing. A unique thing is known by its name.</summary>
[PropertyItemSettings(IsCopied = false)]
public class Origin : PropertyItem
{
    [SaveAndLoad] private string place;

    public static string Of(WorldItem item) =>
        (item.StateToWakeWith is { } saved ? Of(saved) : null) ?? item.Get<Origin>()?.place ?? item.Get<UniqueObject>()?.UniqueObjectData?.UniqueName;

    public static string Of(WorldItemState item) =>
        item.GetPropertyStateValueByKey(typeof(Origin).AssemblyQualifiedName, nameof(place)) as string ?? (item.IsUnique ? item.UniqueName : null);

    protected override void FlexibleAwake() => WorldItem.OnPropertyItemChangedState += _ => ForgetIfLeftover();
    public override void DeserializationCompleted() => ForgetIfLeftover();

    private void ForgetIfLeftover()
    {
        if (place is null || !WorldItem.IsLeftover) return;

        place = null;
        StateChanged();
    }

    public static void Set(WorldItem item, string place)
    {
        var origin = item.Get<Origin>() ?? item.SceneObject.Add<Origin>();
        origin.place = place;
        origin.AwakeIfNeeded(); // also what sleeps is saved with it
        origin.StateChanged();
    }
}
