/*
 * Switches a hob between on and off. The hinge's events, or an outside caller, reach TogglePower,
 * which sets IsOn and the heat area at once and starts a routine that fades the coils' glow.
 * BrainControlledModule_SoupStation only reads IsOn, so brains get the new state before the fade
 * has ended.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A hob: switched on, its coils glow and warm whatever stands on it.</summary>
public class SoupStationController : Component
{
    private const float HeatSeconds = 1.5f;
    private static readonly PropertyName EmissionColor = "_EmissionColor";

    [Authored] private MeshRenderer coilsRenderer;
    [Authored] private Color offColor = Color.Black, onColor = new(1f, 0.36f, 0.12f);
    [Authored] private TemperatureModifierArea heatArea;

    /// <summary>Switches the hob on at its upper end.</summary>
    [Authored] private GrabbableHinge powerSwitch;

    private readonly PropertyBlock look = new();
    private Routine heatCoilsRoutine;

    public bool IsOn { get; private set; }

    protected override void OnEnabled()
    {
        powerSwitch.OnHingeActivated += SwitchOn;
        powerSwitch.OnHingeDeactivated += SwitchOff;
        // Brings heat and glow in line with IsOn without a fade, so a hob that is enabled again
        // shows the state it had.
        heatArea.Enabled = IsOn;
        Glow(IsOn ? onColor : offColor);
    }

    protected override void OnDisabled()
    {
        powerSwitch.OnHingeActivated -= SwitchOn;
        powerSwitch.OnHingeDeactivated -= SwitchOff;
    }

    private void SwitchOn(GrabbableHinge hinge) => TogglePower(true);
    private void SwitchOff(GrabbableHinge hinge) => TogglePower(false);

    /// <summary>
    /// Sets the given state rather than flipping it, and leaves the hinge where it is.
    /// </summary>
    public void TogglePower(bool on)
    {
        // A fade still running would otherwise go on writing its own colours against the new one.
        Stop(heatCoilsRoutine);
        heatCoilsRoutine = Start(HeatCoilsRoutine(on));
        heatArea.Enabled = IsOn = on;
    }

    private IEnumerator HeatCoilsRoutine(bool on)
    {
        var (from, to) = on ? (offColor, onColor) : (onColor, offColor);
        // With way at 0.5 and the default colours, the glow is (0.5, 0.18, 0.06).
        yield return Wait.Over(HeatSeconds, way => Glow(Color.Lerp(from, to, way)));
    }

    private void Glow(Color color)
    {
        look.SetColor(EmissionColor, color);
        coilsRenderer.SetPropertyBlock(look);
    }
}

/// <summary>Lets brains ask whether the hob is on.</summary>
public class BrainControlledModule_SoupStation : BrainControlledModule
{
    [Authored] private SoupStationController soupStation;

    /// <summary>
    /// The two strings must match the outcomes declared in the attribute.
    /// </summary>
    [BrainEffectOutcomes("true", "false")]
    public void isOn(BrainEffectInstance requestingEffect) => Complete(requestingEffect, soupStation.IsOn ? "true" : "false");
}
