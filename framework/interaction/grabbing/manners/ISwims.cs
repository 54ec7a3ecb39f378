namespace QuillfenVR;

/// <summary>A fish: whoever lets go of it over a water that is farther away than the hand reaches means that, and not the table.</summary>
public interface ISwims;
