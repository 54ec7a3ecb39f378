/*
 * Sets up a mill for one fluid: SpiceMillPrefabIniter hands its authored fluid to Setup, which
 * gives it to dispenser, label and contents together so that they agree.
 */
using QuillfenVR;

/// <summary>Pours what its label says.</summary>
public class SpiceMillController : Component
{
    [Authored] private GravityDispensingItem gravityDispensingItem;
    [Authored] private Text contentsLabel;

    /// <summary>
    /// The fluid must not be null, since its name and colour are read.
    /// </summary>
    public void Setup(WorldItemData fluid)
    {
        gravityDispensingItem.SetFluidToDispense(fluid);
        (contentsLabel.Value, contentsLabel.Color) = (fluid.ItemFullName, fluid.OverallColor);
        Get<ContentsItem>().SetContent(fluid);
    }
}

/// <summary>Fills a mill.</summary>
public class SpiceMillPrefabIniter : ComponentTemplateIniter<SpiceMillController>
{
    [Authored] private WorldItemData fluidToDispense;

    protected override void Init(SpiceMillController copy) => copy.Setup(fluidToDispense);
}
