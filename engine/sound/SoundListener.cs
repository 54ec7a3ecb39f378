namespace Tidewick.Engine;

/// <summary>The ears of the world. Where there are several, the one enabled last is heard.</summary>
public sealed class SoundListener : Component
{
    protected internal override void OnEnabled() => World.Current.Sound.Add(this);
    protected internal override void OnDisabled() => World.Current.Sound.Remove(this);
}
