using QuillfenVR;

/// <summary>One dial for the colour of all plants in the pots beside it.</summary>
public class OtherPlantsMakerController : Component
{
    private const float SecondsUntilFirstLook = 0.01f;

    /// <summary>Brings up one row of pots after the other.</summary>
    [Authored] private ToolChooser toolChooser;

    /// <summary>They make the dispensers where no chooser does.</summary>
    [Authored] private BaseTemplateSpawner[] dispenserSpawners = [];
    [Authored] private LimitedIndirectGrabbableController plantStyleDial;

    private List<PlantDispenserController> dispensers;
    private int plantStyleIndex = -1;

    /// <summary>None before somebody has gathered them.</summary>
    public IReadOnlyList<PlantDispenserController> Dispensers => dispensers;
    public int GetDesiredPlantStyleIndex() => plantStyleDial.CurrentSnapIndex;

    protected override void OnStarted() => TimeManager.Invoke(RefreshDispensers, SecondsUntilFirstLook);
    protected override void OnEnabled() => plantStyleDial.OnAxisValueChanged += Dial_OnAxisValueChanged;
    protected override void OnDisabled() => plantStyleDial.OnAxisValueChanged -= Dial_OnAxisValueChanged;
    private void Dial_OnAxisValueChanged(LimitedIndirectGrabbableController dial) => RefreshDispensers();

    public void RefreshDispensers()
    {
        int style = GetDesiredPlantStyleIndex();
        if (style < 0 || style == plantStyleIndex || !GrabDispenserReferences()) return;

        plantStyleIndex = style;
        foreach (var dispenser in dispensers) dispenser.SetPlantStyleIndex(style);
    }

    /// <summary>False while one of them is still missing.</summary>
    public bool GrabDispenserReferences()
    {
        if (dispensers is not null) return true;

        var found = new List<PlantDispenserController>();
        foreach (var row in Rows())
        {
            if (row == null) return false;

            found.AddRange(row.AllBelow<PlantDispenserController>(includeInactive: true));
        }
        dispensers = found;
        return true;
    }

    private IEnumerable<SceneObject> Rows() => toolChooser == null
        ? dispenserSpawners.Select(static s => s.LastSpawnedObject)
        : Enumerable.Range(0, toolChooser.NumContents).Select(i => toolChooser.GetContents(i)?.SceneObject);
}
