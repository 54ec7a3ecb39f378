namespace QuillfenVR;

/// <summary>Parts of a frame beside which custom steps can run.</summary>
public enum FramePart
{
    /// <summary>The components' late calls.</summary>
    LateCalls,

    /// <summary>The cameras' work.</summary>
    Drawing,
}

public enum InstallLocation { Before, After }

/// <summary>Puts steps of the game's own into the frame. Users of the same place share one step.</summary>
public static class CustomPlayerLoop
{
    private static readonly PerWorld<List<CustomPlayerLoopSystem>> InstalledSystems = new(static () => []);

    /// <summary>Null where the frame takes no steps.</summary>
    public static CustomPlayerLoopSystem Install(FramePart part, InstallLocation installLocation)
    {
        var installed = InstalledSystems.Value.Find(s => s.Part == part && s.InstallLocation == installLocation);
        if (installed is not null) return installed;

        var system = new CustomPlayerLoopSystem(part, installLocation);
        var world = World.Current;
        switch (part, installLocation)
        {
            case (FramePart.LateCalls, InstallLocation.Before): world.OnBeforeLateCalls += system.Update; break;
            case (FramePart.LateCalls, InstallLocation.After): world.OnAfterLateCalls += system.Update; break;
            case (FramePart.Drawing, InstallLocation.Before): world.OnBeforeDrawing += system.Update; break;
            case (FramePart.Drawing, InstallLocation.After): world.OnAfterDrawing += system.Update; break;
            default: return null;
        }
        InstalledSystems.Value.Add(system);
        return system;
    }

    /// <summary>Ends a step for all its users. Its place in the frame stays, and costs nothing.</summary>
    public static void Uninstall(CustomPlayerLoopSystem system) => system?.ClearActions();
}

/// <summary>One place in the frame, and what runs there in order.</summary>
public class CustomPlayerLoopSystem(FramePart part, InstallLocation installLocation)
{
    private readonly List<Action> _updateActions = [];

    public FramePart Part { get; } = part;
    public InstallLocation InstallLocation { get; } = installLocation;

    public void AddAction(Action action) => _updateActions.Add(action);
    public void RemoveAction(Action action) => _updateActions.Remove(action);
    public void ClearActions() => _updateActions.Clear();

    /// <summary>An action that is added meanwhile still runs.</summary>
    public void Update()
    {
        for (int i = 0; i < _updateActions.Count; i++) _updateActions[i]();
    }
}
