/*
 * Links the canvas to the photo on the palette, so that a print can tell what was painted. Strokes
 * and the roller arrive as events; once enough strokes are made with a photo attached, its
 * subjects and place are copied into fields here. They outlast the photo's removal, until
 * ClearCanvas or the roller resets them. PaintingPrinter calls UpdateBackgroundTexture before it
 * uses BackgroundTexture, then ApplyDataToPicture. The lamps are a separate matter: their state is
 * saved here and brought back to Drawing after loading.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Painting;

/// <summary>The easel around a canvas: counts strokes, and remembers what the photos showed that became paint.</summary>
public class PaintingCanvasController : PropertyItem
{
    public const int MAX_SUBJECTS_IN_PAINTING = 20;
    private const float Shine = 2f;

    [Authored] private PaintPaletteController palette;
    [Authored] private Drawing drawingController;
    [Authored] private PaintRoller roller;
    [Authored] private WorldItem thisWorldItem;

    /// <summary>Strokes after which somebody has really painted.</summary>
    [Authored] private int numberOfBrushStrokesBeforeTransferringItemsAndActivatingWI = 30;

    /// <summary>Switch coloured lamps over the canvas, and shine with them.</summary>
    [Authored] private PushableButton redChannelButton, greenChannelButton, blueChannelButton;

    /// <summary>Of the buttons, in their order.</summary>
    [SaveAndLoad] private bool[] shiningLamps = new bool[3];

    /// <summary>
    /// Without duplicates, oldest first.
    /// </summary>
    private readonly List<CameraPictureSubject> subjects = [];
    private Vector3 takenFrom;
    private string scene, zoneID, zoneName;
    private CameraPicture attachedPicture;
    private int strokesSoFar;
    private bool hasGrabbedPictureData;

    /// <summary>The painting in the size of a photo.</summary>
    public RenderTarget BackgroundTexture { get; private set; }

    /// <summary>
    /// The index is also the lamp's number in Drawing and in shiningLamps, so the three orders must
    /// agree.
    /// </summary>
    private PushableButton[] ChannelButtons => [redChannelButton, greenChannelButton, blueChannelButton];

    protected override void OnCreated()
    {
        base.OnCreated();
        if (palette == null) palette = GetBelow<PaintPaletteController>();
        if (palette == null) Log.Error("No PaintPaletteController found.", this);
        BackgroundTexture = new RenderTarget(CameraPicture.Width, CameraPicture.Height, depthBits: 0) { Name = "PaintingCanvasController" };
    }

    protected override void OnDestroyed()
    {
        Destroy(BackgroundTexture);
        base.OnDestroyed();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // SwitchLamp toggles, so it runs just for lamps that differ from the saved state; it
        // brings the button's tint in line too.
        for (int i = 0; i < shiningLamps.Length; i++)
            if (shiningLamps[i] != drawingController.IsLampOn(i)) SwitchLamp(ChannelButtons[i]);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        palette.PhotoAttachPoint.OnChildAttached += PhotoAttached;
        palette.PhotoAttachPoint.OnChildDetached += PhotoDetached;
        drawingController.OnStrokeMade += CountStroke;
        if (roller != null) roller.OnCoveredCanvas += RollerCoveredCanvas;
        foreach (var button in ChannelButtons) button.OnButtonPushed += SwitchLamp;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        palette.PhotoAttachPoint.OnChildAttached -= PhotoAttached;
        palette.PhotoAttachPoint.OnChildDetached -= PhotoDetached;
        drawingController.OnStrokeMade -= CountStroke;
        if (roller != null) roller.OnCoveredCanvas -= RollerCoveredCanvas;
        foreach (var button in ChannelButtons) button.OnButtonPushed -= SwitchLamp;
    }

    private void SwitchLamp(PushableButton button)
    {
        int lamp = Array.IndexOf(ChannelButtons, button);
        bool shines = shiningLamps[lamp] = drawingController.SwitchLamp(lamp);
        // Multiplying undoes itself: on makes the tint 2 times as strong, off 0.5 times, back to
        // where it began. That holds only while on and off alternate.
        button.Get<MeshRenderer>().Tint *= shines ? Shine : 1f / Shine;
        StateChanged();
    }

    public void UpdateBackgroundTexture()
    {
        var steps = new CommandList("Copy the painting");
        steps.Copy(drawingController.CanvasRenderTexture, BackgroundTexture);
        steps.Run();
    }

    private void CountStroke(bool isSimpleColor)
    {
        int enough = numberOfBrushStrokesBeforeTransferringItemsAndActivatingWI;
        // Tests for equality, so the event is reported once per count: at stroke 30 by default,
        // and not again until CountAnew.
        if (++strokesSoFar == enough) thisWorldItem.Report(WorldEvents.ACTIVATED);
        // A stroke of simple colour counts, but can't take over the photo's data. If stroke 30 is
        // simple and stroke 31 is not, stroke 31 does it.
        if (hasGrabbedPictureData || strokesSoFar < enough || isSimpleColor || attachedPicture == null) return;

        GrabDataFromPicture(attachedPicture);
        hasGrabbedPictureData = true;
    }

    private void PhotoAttached(AttachPoint point, Attachment attachment) => UsePhoto(attachment.ChildItem.WorldItem.GetPropertyItem<CameraPicture>());
    private void PhotoDetached(AttachPoint point, Attachment attachment) => UsePhoto(null);

    /// <summary>
    /// Gets null when the photo comes off. The count starts anew, so a new photo needs its own full
    /// number of strokes; what earlier photos gave stays in subjects.
    /// </summary>
    private void UsePhoto(CameraPicture photo)
    {
        UpdateBackgroundTexture();
        attachedPicture = photo;
        CountAnew();
    }

    private void CountAnew() => (strokesSoFar, hasGrabbedPictureData) = (0, false);

    private void RollerCoveredCanvas()
    {
        // Simple colour empties the data. Otherwise an attached photo replaces it at once, without
        // waiting for strokes, and with no photo the data stays as it is.
        if (roller.IsUsingSimpleColor || attachedPicture != null) ResetPictureData();
        if (!roller.IsUsingSimpleColor && attachedPicture != null) GrabDataFromPicture(attachedPicture);
        CountAnew();
    }

    /// <summary>A new sheet, about nothing yet.</summary>
    public void ClearCanvas()
    {
        drawingController.Clear();
        ResetPictureData();
        CountAnew();
    }

    public void ResetPictureData()
    {
        subjects.Clear();
        (takenFrom, scene, zoneID, zoneName) = (Vector3.Zero, null, null, null);
    }

    public void GrabDataFromPicture(CameraPicture photo)
    {
        foreach (var subject in photo.Subjects ?? [])
            if (!subjects.Contains(subject)) subjects.Add(subject);
        // Drops the oldest from the front: 18 held and 5 new make 23, so the first 3 go.
        if (subjects.Count > MAX_SUBJECTS_IN_PAINTING) subjects.RemoveRange(0, subjects.Count - MAX_SUBJECTS_IN_PAINTING);
        (takenFrom, scene, zoneID, zoneName) = (photo.WorldPositionTakenFrom, photo.SceneTakenFrom, photo.TeleportZoneIDTakenFrom, photo.TeleportZoneTakenFrom);
    }

    /// <summary>
    /// Highest focus factor first, and in a new collection, so a later ResetPictureData doesn't
    /// empty what the picture was given.
    /// </summary>
    public void ApplyDataToPicture(CameraPicture picture) =>
        picture.OverrideMetadata([.. subjects.OrderByDescending(static s => s.GetCachedFocusFactor())], takenFrom, scene, zoneID, zoneName);
}
