/// <summary>Nothing is written to the log while it is there, so that what it costs doesn't count.</summary>
public class DisableLogs : Component
{
    protected override void OnCreated() => Log.IsOn = false;
    protected override void OnDestroyed() => Log.IsOn = true;
}
