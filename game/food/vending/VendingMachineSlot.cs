/*
 * Holds the settings of one product, which VendingMachineController reads when its button is
 * pushed.
 */
using QuillfenVR;

/// <summary>One product of a vending machine.</summary>
public class VendingMachineSlot
{
    /// <summary>
    /// Needs to be this slot's own: the controller takes the first slot whose button matches.
    /// </summary>
    [Authored] private PushableButton orderButton;
    [Authored] private SceneObject vendObject;

    /// <summary>Where it comes out, if not where the others do.</summary>
    [Authored] private Transform optionalAlternateVendTransform;
    /// <summary>
    /// In whole coins, as each valid coin adds 1 to the credit.
    /// </summary>
    [Authored] private int costInCurrency = 1;
    [Authored] private bool shouldSetTemperatureOfVendedItem;
    /// <summary>
    /// Counts only with the flag above set, and only for products that have a TemperatureItem.
    /// </summary>
    [Authored] private float optionalTemperatureToVendAt = TemperatureManager.ROOM_TEMPERATURE_CELSIUS;

    public PushableButton OrderButton => orderButton;
    public SceneObject VendObject => vendObject;
    public Transform OptionalAlternateVendTransform => optionalAlternateVendTransform;
    public int CostInCurrency => costInCurrency;
    public bool ShouldSetTemperatureOfVendedItem => shouldSetTemperatureOfVendedItem;
    public float OptionalTemperatureToVendAt => optionalTemperatureToVendAt;
}
