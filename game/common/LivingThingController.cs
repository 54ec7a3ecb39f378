using QuillfenVR;

/// <summary>Marks a living thing, which no machine may take in.</summary>
public class LivingThingController : PropertyItem
{
    public static bool IsLivingThing(WorldItem item) => item != null && item.GetPropertyItem<LivingThingController>() != null;
}
