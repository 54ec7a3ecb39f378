using QuillfenVR;

/// <summary>A fish of any water.</summary>
public partial class FishController : PropertyItem;
