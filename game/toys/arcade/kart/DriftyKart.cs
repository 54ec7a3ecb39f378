using QuillfenVR;

/// <summary>A road without an end: what the kart has left behind comes again ahead of it.</summary>
public class DriftyKart : Component
{
    private const int UpdatesAt = 2; // the piece under the kart, counted from the oldest
    private const float RiseFrom = -3f, RiseTime = 0.5f;

    /// <summary>Moves under the kart.</summary>
    [Authored] private Transform trackContainer;

    // More than are in play at a time.
    [Authored] private DriftyKartTrack[] straightTrackCache = [], leftTrackCache = [], rightTrackCache = [];
    [Authored] private int maxActiveTrackPieces;

    /// <summary>Oldest first.</summary>
    private readonly List<DriftyKartTrack> activeTrackPieces = [];
    private float heading;

    /// <summary>Under the kart.</summary>
    public DriftyKartTrack Current { get; private set; }

    protected override void OnCreated() => ResetTrack();

    public void ResetTrack()
    {
        foreach (var piece in activeTrackPieces) piece.SceneObject.SetActive(false);
        activeTrackPieces.Clear();
        (heading, trackContainer.LocalPosition) = (0f, default);
        while (activeTrackPieces.Count < maxActiveTrackPieces) Place(straightTrackCache);
        Current = activeTrackPieces[0];
    }

    /// <summary>Whether there is road under the kart; the road goes on as it gets ahead.</summary>
    public bool Carry(Vector3 kart)
    {
        if (Current.IsBelow(kart)) return true;
        if (activeTrackPieces.Find(p => p.IsBelow(kart)) is not { } next) return false;

        Current = next;
        if (activeTrackPieces.IndexOf(next) >= UpdatesAt) UpdateTrack();
        return true;
    }

    /// <summary>After each bend it goes straight on.</summary>
    private void UpdateTrack()
    {
        Place(activeTrackPieces[^1].Turn != 0f ? straightTrackCache : SharedRandom.Range(0, 3) switch { 0 => straightTrackCache, 1 => leftTrackCache, _ => rightTrackCache });
        var piece = activeTrackPieces[^1].Transform;
        var place = piece.LocalPosition;
        piece.LocalPosition += new Vector3(0f, RiseFrom, 0f);
        piece.MoveLocalTo(place, RiseTime);
        activeTrackPieces[0].SceneObject.SetActive(false);
        activeTrackPieces.RemoveAt(0);
    }

    private void Place(DriftyKartTrack[] cache)
    {
        var piece = Array.Find(cache, static p => !p.SceneObject.ActiveSelf);
        piece.Transform.StopTweens();
        piece.Transform.LocalPosition = activeTrackPieces.Count == 0 ? default : MathUtils.SetY(trackContainer.ToLocalPoint(activeTrackPieces[^1].Exit), 0f);
        piece.Transform.LocalRotation = Quaternion.Euler(0f, heading, 0f);
        piece.SceneObject.SetActive(true);
        activeTrackPieces.Add(piece);
        heading += piece.Turn;
    }
}
