using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Keeps the story and the picture of every photo that was stowed, for as long as the saved game lives.</summary>
public class PhotoStorageManager : SingletonPropertyItem<PhotoStorageManager>
{
    private const string CarriedPhoto = "CameraPicture";

    private readonly List<WorldItemState> photoStates = [];
    private readonly HashSet<Vector3> takenPositionHash = [];

    public event Action<CameraPicture> OnSavePhoto = delegate { };

    [SaveAndLoad]
    public WorldItemState[] PhotoStates
    {
        get => [.. photoStates];
        set
        {
            photoStates.Clear();
            takenPositionHash.Clear();
            foreach (var state in value)
            {
                Add(state);
                if (state.GetPropertyStateValueByKey(nameof(CameraPicture), "worldPositionTakenFrom") is Vector3 position) takenPositionHash.Add(position);
            }
        }
    }

    public int NumSavedPhotos => photoStates.Count;
    public WorldItemState GetPhotoWorldItemState(int index) => photoStates[index];

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ExitBurrito.OnExitBurritoFullyConsumedPostFadeOut += KeepAll;
    }

    protected override void OnDisabled()
    {
        ExitBurrito.OnExitBurritoFullyConsumedPostFadeOut -= KeepAll;
        base.OnDisabled();
    }

    /// <summary>On the last evening there are also those that were left lying, or in the camera.</summary>
    private void KeepAll()
    {
        foreach (var photo in World.Current.Scenes.FindAll<CameraPicture>(includeInactive: true))
            if (photo.GrabbableItem != null && !string.IsNullOrEmpty(photo.SceneTakenFrom)) SavePhoto(photo);
    }

    /// <summary>Each photo once: no two are taken from exactly the same spot.</summary>
    public void SavePhoto(CameraPicture photo)
    {
        if (!takenPositionHash.Add(photo.WorldPositionTakenFrom)) return;

        Add(photo.WorldItem.BuildWorldItemState(representsInstance: true).Copy());
        StateChanged();
        OnSavePhoto(photo);
    }

    // The print may be lost, and so may copies of it: the picture stays.
    private void Add(WorldItemState state)
    {
        // The kiosk's display shows the first one and can't be carried: what is printed after it can.
        if (state.GetPrefab() is { } shown && !shown.TryGet(out AttachItem _)) state.SetID(CarriedPhoto);
        photoStates.Add(state);
        if (state.GetPropertyStateValueByKey(nameof(CameraPicture), nameof(CameraPicture.PictureTexture)) is SaveableTexture picture) picture.IsShared = true;
    }
}
