namespace Tidewick.Tests.Objects;

/// <summary>Writes down the calls of its life, and does what a test asks in the midst of them.</summary>
public class Probe : Component
{
    public static readonly List<string> Calls = [];

    [Authored] public string Label = "unset";

    public Action<Probe> WhenCreated, WhenEnabled, WhenDisabled, WhenDestroyed, WhenFrame;

    protected internal override void OnCreated() => Note("created", WhenCreated);
    protected internal override void OnEnabled() => Note("enabled", WhenEnabled);
    protected internal override void OnStarted() => Note("started", null);
    protected internal override void OnDisabled() => Note("disabled", WhenDisabled);
    protected internal override void OnDestroyed() => Note("destroyed", WhenDestroyed);
    protected internal override void OnFrame() => WhenFrame?.Invoke(this);

    private void Note(string call, Action<Probe> then)
    {
        Calls.Add($"{Label} {call}");
        then?.Invoke(this);
    }
}

[Order(Wake = OrderAttribute.Managers)]
public class ManagerProbe : Probe;

[Order(Wake = OrderAttribute.SceneControllers)]
public class ControllerProbe : Probe;

/// <summary>Puts a copy of its template under itself when it is created.</summary>
[Order(Wake = OrderAttribute.Spawners)]
public class SpawnerProbe : Probe
{
    public Probe Template, Spawned;

    protected internal override void OnCreated()
    {
        base.OnCreated();
        Spawned = Template.Copy(Transform);
    }
}
