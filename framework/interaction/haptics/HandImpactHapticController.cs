/*
 * Turns the speed of each new contact into a vibration, with strength and length both set by where
 * that speed lies between the authored bounds. It plays on the controller given through
 * SetHapticsController, or else on one found at creation; with neither, contacts are ignored.
 */
namespace QuillfenVR;

/// <summary>The hand feels what it knocks against, the harder the longer.</summary>
public class HandImpactHapticController : Component
{
    [Authored] private float minImpactVelocity, maxImpactVelocity;
    [Authored] private float minHaptic, maxHaptic;
    [Authored] private float minHapticLength, maxHapticLength;

    private readonly List<HapticInfoObject> hapticInfoList = [];
    private HapticsController hapticController;

    public void SetHapticsController(HapticsController controller) => hapticController = controller;

    protected override void OnCreated()
    {
        if (hapticController == null) hapticController = Get<HapticsController>();
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (hapticController == null) return;

        float t = Maths.InverseLerp(minImpactVelocity, maxImpactVelocity, contact.RelativeVelocity.Length);
        // Impacts that overlap need an object each, as changing a running one would alter it
        // midway. Ended ones are used again, so the list grows only when all are busy.
        var haptic = hapticInfoList.Find(static h => !h.IsRunning);
        if (haptic == null) hapticInfoList.Add(haptic = new HapticInfoObject());
        haptic.PulseRateMicroSec = Maths.Lerp(minHaptic, maxHaptic, t);
        haptic.Length = Maths.Lerp(minHapticLength, maxHapticLength, t);
        hapticController.Play(haptic);
    }
}
