using QuillfenVR;

/// <summary>Writes a record onto the disc that lies on it.</summary>
public class DJRecordBurner : Component
{
    /// <summary>Is written onto what it burns.</summary>
    [Authored] private string label = "";

    private AttachPoint attachPoint;

    protected override void OnCreated() => attachPoint = GetBelow<AttachPoint>();

    /// <summary>Without a disc, it takes a blank one.</summary>
    public void BurnDisc(DJRecordData recordData)
    {
        if (!attachPoint.IsAttached) attachPoint.ForceRefill(immediate: true, playAudio: true);
        if (attachPoint.FirstAttachedItem is { } disc && disc.TryGet(out AudioCD burned)) burned.SetCDData(new DJStationCDData(recordData, label));
    }
}
