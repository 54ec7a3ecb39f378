namespace QuillfenVR;

/// <summary>Says of a thing that it is of no use elsewhere, though a hand can hold it by itself, as the grip of a paddle.</summary>
public class BelongsToPlace : Component;
