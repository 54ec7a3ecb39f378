/// <summary>Nothing is written to the log while it is there, so that what it costs doesn't count.</summary>
public class DisableLogs : Component
{
    protected override void OnEnabled() => Log.IsOn = false;
    protected override void OnDisabled() => Log.IsOn = true;
}
