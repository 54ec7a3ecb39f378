namespace QuillfenVR;

/// <summary>On a thing that goes round and shines or looks ahead. Whoever turns it with a pointer turns its front to what they point at.</summary>
public interface ITurnsItsFront;
