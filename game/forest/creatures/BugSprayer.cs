using System.Collections;
using QuillfenVR;

/// <summary>A can with a pump. For a while after each stroke, everybody smells it. The trigger pumps by itself, for whoever has no other hand free.</summary>
public class BugSprayer : PropertyItem, IWorksByTrigger
{
    private const float StrokesByTrigger = 4f; // a second

    [Authored] private GrabbableSlider pump;
    [Authored] private ParticleSystem sprayPFX;

    /// <summary>Seconds.</summary>
    [Authored] private float cooldown = 5f;

    private bool hasBeenSprayed, isPumping;
    private float drawn; // by the trigger: the pump itself falls back from a step as small as on a fast display
    private Routine resetRoutine;

    public static bool HasBeenSprayed(WorldItem item) => item.GetPropertyItem<BugSprayer>() is { hasBeenSprayed: true };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        pump.OnSliderDeactivated += Pump_OnSliderDeactivated;
        GrabbableItem.OnGrabbedUpdate += Can_OnGrabbedUpdate;
    }

    protected override void OnDisabled()
    {
        pump.OnSliderDeactivated -= Pump_OnSliderDeactivated;
        GrabbableItem.OnGrabbedUpdate -= Can_OnGrabbedUpdate;
        base.OnDisabled();
    }

    /// <summary>However short the trigger is pulled, the stroke is whole.</summary>
    private void Can_OnGrabbedUpdate(GrabbableItem can, InteractionHandController hand)
    {
        if (!isPumping) drawn = pump.NormalizedAxisValue;
        isPumping = !pump.IsHeld && (isPumping || hand.IsSqueezedButton());
        if (!isPumping) return;

        isPumping = drawn > 0f;
        drawn = isPumping ? MathF.Max(drawn - (StrokesByTrigger * Time.Delta), 0f) : 1f;
        pump.SetNormalizedAxisValue(drawn);
    }

    private void Pump_OnSliderDeactivated(GrabbableSlider slider)
    {
        if (!sprayPFX.IsPlaying) sprayPFX.Play();
        Stop(resetRoutine);
        resetRoutine = Start(SmellForAWhile());
    }

    private IEnumerator SmellForAWhile()
    {
        Set(true);
        try
        {
            yield return Wait.Seconds(cooldown);
        }
        finally
        {
            Set(false);
        }

        void Set(bool value)
        {
            hasBeenSprayed = value;
            StateChanged();
        }
    }
}
