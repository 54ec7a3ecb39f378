using QuillfenVR;

/// <summary>A water gun: the faster its pump goes in, the thicker the jet. The trigger pumps by itself, for whoever has no other hand free.</summary>
public class SuperSoaker : Component, IWorksByTrigger
{
    private const float StrokesByTrigger = 2.5f; // a second
    private const float SecondsBetweenSplashes = 0.039f;

    [Authored] private PickupableItem gun;

    /// <summary>0 is all the way in.</summary>
    [Authored] private GrabbableSlider slider;

    /// <summary>The jet; the first one's forward axis is the way out.</summary>
    [Authored] private ParticleSystem[] pfxs = [];

    /// <summary>Particles in a frame, for a whole stroke.</summary>
    [Authored] private float emissionMultiplyer = 100f;

    // What arrives where the jet ends.
    [Authored] private FluidParticleRaycastEmitter aim;
    [Authored] private WorldItemData water;
    [Authored] private float splashML = 4f, waterSpeed = 7f, waterCelsius = 20f;

    private readonly FluidParticleEmitCollisionInfo end = new();
    private float lastNormalizedSliderValue;
    private int emission, targetEmission;
    private float sinceSplash; // seconds
    private bool isPumped;

    protected override void OnEnabled()
    {
        slider.Grabbable.OnGrabbedUpdate += PumpHeld;
        gun.OnGrabbedUpdate += GunHeld;
        lastNormalizedSliderValue = slider.NormalizedAxisValue;
    }

    protected override void OnDisabled()
    {
        slider.Grabbable.OnGrabbedUpdate -= PumpHeld;
        gun.OnGrabbedUpdate -= GunHeld;
        emission = targetEmission = 0;
    }

    private void PumpHeld(GrabbableItem pump, InteractionHandController hand) => Pump();

    private void GunHeld(GrabbableItem item, InteractionHandController hand)
    {
        if (!hand.IsSqueezedButton() || slider.IsHeld) return;

        // From where it had been moved to: near its end, the pump slips back between two frames.
        if (lastNormalizedSliderValue <= 0.01f) lastNormalizedSliderValue = 1f;
        slider.SetNormalizedAxisValue(MathF.Max(0f, lastNormalizedSliderValue - (StrokesByTrigger * Time.Delta)));
        Pump();
    }

    private void Pump()
    {
        float value = slider.NormalizedAxisValue;
        targetEmission = (int)MathF.Round((lastNormalizedSliderValue - value) * emissionMultiplyer);
        lastNormalizedSliderValue = value;
        isPumped = true;
    }

    protected override void OnFrame()
    {
        if (!isPumped) targetEmission = 0;
        isPumped = false;
        emission = emission < targetEmission ? targetEmission : (int)MathF.Floor(((targetEmission - emission) * 0.5f) + emission);
        sinceSplash += Time.Delta;
        if (emission <= 0) return;

        foreach (var jet in pfxs) jet.Emit(emission);
        if (sinceSplash > SecondsBetweenSplashes) Splash();
    }

    private void Splash()
    {
        sinceSplash = 0f;
        var muzzle = pfxs[0].Transform;
        aim.DispensingFluidQuantity(muzzle.Position, muzzle.Forward, ignoreSelf: null, gun.Rigidbody, end);
        var impacts = FluidImpactParticleManager.Instance;
        if (end.distanceToHit >= FluidParticleRaycastEmitter.MAX_PARTICLE_DISTANCE
            || impacts == null
            || impacts.FetchPooledFluidImpactDetails() is not { } splash)
        {
            return;
        }

        splash.Add(water, water.OverallColor, splashML);
        (splash.particleColor, splash.temperatureCelsius) = (water.OverallColor, waterCelsius);
        (splash.pos, splash.zone, splash.time) = (muzzle.Position + (muzzle.Forward * end.distanceToHit), end.zone, Time.Now + (end.distanceToHit / waterSpeed));
        impacts.AddFluidImpact(splash);
    }
}
