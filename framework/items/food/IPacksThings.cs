namespace QuillfenVR;

/// <summary>What hangs in it is put away for later: however near it comes to the player's mouth, nobody eats it there, and nothing falls or runs out.</summary>
public interface IPacksThings;
