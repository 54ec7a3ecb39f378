namespace PSC;

public static class PSCConstants
{
    /// <summary>The setting that names the size for which somebody arranged a scene last.</summary>
    public const string LAST_CONFIGURATION_KEY = "PlaymodeStateHanlder:LastConfig";
}

/// <summary>What somebody who arranges a room has before them. It outlives the room's scene, which may be built anew meanwhile.</summary>
public class RoomState : Component
{
    private static readonly PerWorld<List<RoomState>> m_CachedStates = new(static () => []);

    private LayoutConfiguration m_BuildLayoutConfiguration;

    public string ID { get; private set; }
    public LayoutConfiguration ActiveConfiguration { get; set; }
    public bool BuildWasStarted { get; private set; }
    public bool HasSceneBuildError { get; set; }

    /// <summary>One for each name of a room.</summary>
    public static RoomState Get(Room room)
    {
        if (m_CachedStates.Value.Find(s => s != null && s.ID == room.ID) is { } known) return known;

        var made = new SceneObject("Room State " + room.ID).Add<RoomState>();
        World.Current.Scenes.Keep(made.SceneObject);
        made.ID = room.ID;
        m_CachedStates.Value.Add(made);
        return made;
    }

    public void SetPostBuildConfigurationToLoad(LayoutConfiguration configuration) => (BuildWasStarted, m_BuildLayoutConfiguration) = (true, configuration);

    /// <summary>Null when nothing was built since it was asked last.</summary>
    public LayoutConfiguration GetAndResetLastBuildConfiguration()
    {
        var last = m_BuildLayoutConfiguration;
        (BuildWasStarted, m_BuildLayoutConfiguration) = (false, null);
        return last;
    }
}
