using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A rack of postcards, made of the photos that were kept last.</summary>
public class PostcardRackController : Component
{
    [Authored] private UniqueObject uniqueObject;

    /// <summary>Each makes a slot.</summary>
    [Authored] private BaseTemplateSpawner[] slotSpawners = [];

    private PostcardRackSlotController[] slots = [];
    private int currPostcardIndex, numKeptWhenShown;

    private static PhotoStorageManager Storage => PhotoStorageManager.Instance;

    /// <summary>Makes a rack fresh from its template that of a certain place. It is still asleep.</summary>
    public void Init(UniqueObjectData identity) => uniqueObject.ManualChangeUniqueObjectData(identity);

    protected override void OnCreated() =>
        slots = Array.ConvertAll(slotSpawners, static s => (s.LastSpawnedObject ?? s.SpawnObject()).Get<PostcardRackSlotController>());

    protected override void OnEnabled()
    {
        Storage.OnSavePhoto += ShowNewest;
        Start(CatchUp());
    }

    protected override void OnDisabled()
    {
        if (Storage) Storage.OnSavePhoto -= ShowNewest;
    }

    // Photos are kept while the place sleeps, too. The slots wake after the rack.
    private IEnumerator CatchUp()
    {
        yield return null;
        if (Storage.NumSavedPhotos != numKeptWhenShown) ShowNewest(null);
    }

    private void ShowNewest(CameraPicture photo)
    {
        numKeptWhenShown = Storage.NumSavedPhotos;
        int count = Math.Min(Storage.NumSavedPhotos, slots.Length);
        var newest = new WorldItemState[count];
        for (int i = 0; i < count; i++) newest[i] = Storage.GetPhotoWorldItemState(Storage.NumSavedPhotos - 1 - i);
        SetPostcardStates(newest);
    }

    /// <summary>Fills the next slot; a full rack stays as it is.</summary>
    public void UnlockPostcardFromPicture(CameraPicture photo)
    {
        if (currPostcardIndex < slots.Length) slots[currPostcardIndex++].SetSourcePicture(photo);
    }

    public void Clear()
    {
        foreach (var slot in slots) slot.SetSourcePicture(null);
        currPostcardIndex = 0;
    }

    public WorldItemState[] GetPostcardStates() =>
        [.. slots.Where(static s => s.SourcePicture).Select(static s => s.SourcePicture.WorldItem.BuildWorldItemState(representsInstance: false))];

    public void SetPostcardStates(WorldItemState[] states)
    {
        Clear();
        currPostcardIndex = Math.Min(states.Length, slots.Length);
        for (int i = 0; i < currPostcardIndex; i++) slots[i].SetSourceState(states[i]);
    }
}
