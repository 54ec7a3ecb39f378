namespace QuillfenVR;

/// <summary>On an item that does its work at the player's face, as a toothbrush.</summary>
public interface IForTheFace;
