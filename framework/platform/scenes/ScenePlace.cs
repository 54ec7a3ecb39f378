using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

namespace QuillfenVR.SceneManagement;

/// <summary>A place in a scene that has several. What is made here while the game runs sleeps with the place.</summary>
public class ScenePlace : Component
{
    private const float SettlingSeconds = 0.2f;

    [Authored] private Transform near;

    /// <summary>What players call it, where its object has another name.</summary>
    [Authored] private string title = "";

    /// <summary>For a room in a house: what players call the main one.</summary>
    [Authored] private string house = "";

    /// <summary>Of a room in a house: where its door to the street leads. That is all of the world outside that one can choose in there.</summary>
    [Authored] private TeleportZoneData wayOut;

    /// <summary>Of a room that is open to one side, from where one may go anywhere: but nobody points through these.</summary>
    [Authored] private Transform walls;

    /// <summary>What brains call it when somebody comes or goes.</summary>
    [Authored] private WorldItemData kind;

    private Transform transientRoot;
    private float settledAt = float.PositiveInfinity; // until its first frame

    public WorldItemData Kind => kind;
    public string Title => title.Length > 0 ? title : Name;
    public string House => house.Length > 0 ? house : Title;
    public bool IsIndoors => house.Length > 0;
    public TeleportZoneData WayOut => wayOut;
    public Transform Walls => walls;

    /// <summary>Nobody points from one to the other: the rooms of a house stand close to what lies below and behind them.</summary>
    public static bool HaveWallBetween(ScenePlace a, ScenePlace b) => (a is { IsIndoors: true } || b is { IsIndoors: true }) && a?.House != b?.House;

    /// <summary>What is switched off while the player is elsewhere, and may be built only when somebody first comes.</summary>
    public SceneObject Near => near == null ? null : near.SceneObject;

    /// <summary>Until then, no save knows of what lies in the place, and it would take that for its own.</summary>
    public bool WasAwake => Near is not { } place || Array.Exists(place.AllBelow<PersistentItem>(includeInactive: true), static i => i.IsRegistered);

    /// <summary>It has only just woken: what is full, shut or lit there was so before, and what falls there only finds its place. Nobody is to hear that.</summary>
    public static bool IsOpeningAround(Transform thing) => thing.GetAbove<ScenePlace>() is { near: { } near } place && Time.Now < place.settledAt && thing.IsBelow(near);

    protected override void OnFrame()
    {
        if (near is not null && (!near.SceneObject.ActiveInHierarchy || World.Current.IsAwakening || float.IsPositiveInfinity(settledAt))) settledAt = Time.Now + SettlingSeconds;
    }

    public Transform TransientRoot
    {
        get
        {
            if (transientRoot == null) transientRoot = new SceneObject("TransientRoot", near).Transform;
            return transientRoot;
        }
    }
}
