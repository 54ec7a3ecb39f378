namespace QuillfenVR;

/// <summary>On an item that does its work at the player's face, as a toothbrush.</summary>
public interface IForTheFace
{
    /// <summary>What goes into the mouth, at an end of the item. Without one, its middle comes to the lips.</summary>
    Transform Tip => null;
}
