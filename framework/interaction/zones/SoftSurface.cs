namespace QuillfenVR;

/// <summary>Beside colliders of clay, dough and the like, which a hand gets into.</summary>
public class SoftSurface : Component;
