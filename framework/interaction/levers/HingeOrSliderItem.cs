using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Lets brains and conditions see what a hinge or slider does: locked, activated, restricted.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class HingeOrSliderItem : PropertyItem
{
    private LimitedIndirectGrabbableController controller;

    /// <summary>Called by the controller, which also tells of each change by <see cref="PropertyItem.StateChanged"/>.</summary>
    public void SetController(LimitedIndirectGrabbableController controller)
    {
        this.controller = controller;
        StateChanged();
    }

    public static bool IsLocked(WorldItem item) => IsUpperLocked(item) || IsLowerLocked(item);
    public static bool IsUpperLocked(WorldItem item) => ControllerOf(item) is { IsUpperLocked: true };
    public static bool IsLowerLocked(WorldItem item) => ControllerOf(item) is { IsLowerLocked: true };
    public static bool IsActivated(WorldItem item) => ControllerOf(item) is { IsActivated: true };
    public static bool IsRestricted(WorldItem item) => ControllerOf(item) is { IsRestricted: true };

    private static LimitedIndirectGrabbableController ControllerOf(WorldItem item) =>
        item.GetPropertyItem<HingeOrSliderItem>() is { } own && own.controller ? own.controller : null;
}
