using QuillfenVR;

/// <summary>On all that comes from the hotel's kitchen, and saved with it: what nobody takes goes back there.</summary>
public class Meal : PropertyItem
{
    /// <summary>Whether the guest has added nothing.</summary>
    public static bool IsWhole(PickupableItem item) => Array.TrueForAll(item.AllBelow<PickupableItem>(), static i => i.TryGet(out Meal _));
}
