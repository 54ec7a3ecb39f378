using QuillfenVR;

/// <summary>Says what one track brings up, and how each of it is turned.</summary>
public class TheaterTrackPrefabIniter : ComponentTemplateIniter<TheaterTrackController>
{
    public class PayloadEntry
    {
        [Authored] public TheaterTrackPayload Prefab;

        /// <summary>Degrees about the track's up axis.</summary>
        [Authored] public float Angle;
    }

    [Authored] private PayloadEntry[] payloadEntries = [];

    /// <summary>-1 for none.</summary>
    [Authored] private int initialPayloadIndex = -1;

    protected override void Init(TheaterTrackController copy)
    {
        copy.InitialPayloadIndex = initialPayloadIndex;
        foreach (var entry in payloadEntries) copy.AddPayload(entry.Prefab, entry.Angle);
    }
}
