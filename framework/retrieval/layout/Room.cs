using System.Collections;

namespace PSC;

/// <summary>Arranges a scene for the player's play area.</summary>
public class Room : Component
{
    /// <summary>Off, things are moved first, and switched on or off at the end of the frame, when they have done so themselves.</summary>
    [Authored] private bool m_SingleStepLayout = true;

    private static readonly PerWorld<Room> Active = new();
    private static readonly PerWorld<LayoutConfiguration> Default = new();
    private static readonly PerWorld<Action<Room, LayoutConfiguration, LayoutConfiguration>> LayoutChanged = new();

    [Authored] private List<Layout> m_Layouts = [];
    [Authored] private string m_ID = "";

    /// <summary>The room, its configuration before, and the one that counts now.</summary>
    public static event Action<Room, LayoutConfiguration, LayoutConfiguration> OnRoomLayoutChanged
    {
        add => LayoutChanged.Value += value;
        remove => LayoutChanged.Value -= value;
    }

    /// <summary>The room of the scene that was set up last.</summary>
    public static Room ActiveRoom { get => Active.Value; set => Active.Value = value; }

    /// <summary>The layout that fits the play area measured at start-up.</summary>
    public static LayoutConfiguration DefaultLayoutToLoad { get => Default.Value; set => Default.Value = value; }
    public static bool HasActiveConfiguration => ActiveRoom != null && ActiveRoom.Configuration != null;

    public string ID => m_ID;
    public LayoutConfiguration Configuration { get; private set; }
    public Layout ActiveLayout => GetLayoutFromConfiguration(Configuration);

    public Placement GetPlacement(LayoutConfiguration configuration, Transform thing) => GetLayoutFromConfiguration(configuration)?.GetPlacement(thing);
    public List<Placement> GetPlacementsFor(Transform thing) => m_Layouts.ConvertAll(l => l.GetPlacement(thing)).FindAll(static p => p is not null);

    /// <summary>Only objects below the filter are touched.</summary>
    public void LoadDefaultLayout(Transform parentFilter = null) => LoadLayout(DefaultLayoutToLoad, parentFilter);

    public void LoadLayout(LayoutConfiguration configuration, Transform parentFilter = null)
    {
        var before = Configuration;
        Configuration = configuration;
        if (!m_SingleStepLayout) LoadLayoutTwoStep(configuration);
        else if (configuration != null) (GetLayoutFromConfiguration(configuration) ?? CreateNewLayout(configuration)).Apply(parentFilter);
        LayoutChanged.Value?.Invoke(this, before, configuration);
    }

    public void LoadLayoutTwoStep(LayoutConfiguration configuration)
    {
        Configuration = configuration;
        if (ActiveLayout is { } layout) Start(Load(layout));

        static IEnumerator Load(Layout layout)
        {
            layout.LoadPhaseOne();
            yield return Wait.EndOfFrame;
            layout.LoadPhaseTwo();
        }
    }

    /// <summary>An empty one: everything stays where the scene has it.</summary>
    public Layout CreateNewLayout(LayoutConfiguration configuration)
    {
        var layout = new Layout(configuration);
        m_Layouts.Add(layout);
        return layout;
    }

    protected override void OnEnabled()
    {
        if (m_ID.Length == 0) m_ID = SceneObject.Scene.Name;
        if (ActiveRoom == null) ActiveRoom = this;
        else if (ActiveRoom != this)
            Log.Warning($"Two instances of Room are in the current scene. {Name} and {ActiveRoom.Name}. Please delete the unnecessary one.", this);
    }

    /// <summary>Null when the room has none for it.</summary>
    public Layout GetLayoutFromConfiguration(LayoutConfiguration configuration) => m_Layouts.Find(l => l.Config == configuration);
}
