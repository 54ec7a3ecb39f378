namespace QuillfenVR;

/// <summary>An item that a hand can take hold of.</summary>
public class GrabbableItem : PropertyItem;
