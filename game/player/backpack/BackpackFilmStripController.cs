using System.Collections;
using QuillfenVR;

/// <summary>A strip of slots for photos that hangs out of the backpack, as far as one pulls it.</summary>
public class BackpackFilmStripController : Component
{
    private const float OpeningTime = 0.2f;

    public class BackpackFilmStripRow
    {
        public SceneObject art;
        public AttachPoint[] attachPoints = [];

        public bool HasRoom => Array.Exists(attachPoints, static p => !p.HasChildren);
    }

    [Authored] private WorldItemData pictureWID;

    /// <summary>It clicks once for each row; fully in, there is none.</summary>
    [Authored] private GrabbableSlider filmSlider;
    [Authored] private BackpackFilmStripRow[] filmRows = [];

    public IEnumerable<AttachPoint> AttachPoints => filmRows.SelectMany(static r => r.attachPoints);

    private static List<HandController> Hands => Rig.Hands;

    protected override void OnEnabled()
    {
        filmSlider.OnSnapIndexSelected += FilmSlider_OnSnapIndexSelected;
        foreach (var hand in Hands) hand.InteractionHandController.OnGrabSuccess += OpenForPhoto;
        ShowRows(0);
        Start(OpenOnceReady());
    }

    /// <summary>The slider first goes to where it begins.</summary>
    private IEnumerator OpenOnceReady()
    {
        yield return null;

        OpenForPhoto(null, null);
    }

    protected override void OnDisabled()
    {
        filmSlider.OnSnapIndexSelected -= FilmSlider_OnSnapIndexSelected;
        if (!QuillfenVRStorage.Instance) return;

        foreach (var hand in Hands) hand.InteractionHandController.OnGrabSuccess -= OpenForPhoto;
        filmSlider.SetSnapIndex(0, suppressEvents: true);
    }

    private void FilmSlider_OnSnapIndexSelected(GrabbableSlider slider, int rows) => ShowRows(rows);

    private void ShowRows(int count)
    {
        for (int i = 0; i < filmRows.Length; i++) filmRows[i].art.SetActive(i < count);
    }

    /// <summary>Who has a photo in the hand sees a free slot for it.</summary>
    private void OpenForPhoto(InteractionHandController hand, GrabbableItem item)
    {
        if (!Hands.Any(h => h.InteractionHandController.CurrGrabbedItem.Alive is { } held && ReferenceEquals(held.WorldItem.Data, pictureWID))) return;

        int free = Array.FindIndex(filmRows, static r => r.HasRoom);
        int wanted = free < 0 ? filmRows.Length : free + 1;
        if (filmSlider.CurrentSnapIndex < wanted) filmSlider.TweenToNormalizedAxisValue((float)wanted / filmRows.Length, OpeningTime);
    }
}
