namespace QuillfenVR;

/// <summary>Whoever taps this goes on to what is beside it, as on a xylophone or from one singing stone to the next:
/// the picture stays meanwhile, and what one lets go of there goes back to where it was taken.</summary>
public class TappedInTurn : Component;
