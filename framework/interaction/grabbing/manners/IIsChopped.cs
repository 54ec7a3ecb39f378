namespace QuillfenVR;

/// <summary>Beside the collider of what a bare hand chops, and what feels how fast it was.</summary>
public interface IIsChopped;
