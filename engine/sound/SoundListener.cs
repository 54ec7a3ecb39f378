namespace Tidewick.Engine;

/// <summary>The ears of the world. One is active at a time: the one enabled last.</summary>
public sealed class SoundListener : Component;
