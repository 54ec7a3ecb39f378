/*
 * Turns amounts of fluid handed over each frame into impact records, launched through a PourStream
 * with a PourSound beside it. The feeder calls DispensingUpdate for each portion and
 * StopDispensing when it is done; a pour doesn't end merely because the calls cease. OnCreated
 * builds both helpers, so it must run before any other method here.
 */
namespace QuillfenVR;

/// <summary>Pours what another behaviour feeds it, frame by frame: melting ice drips through one.</summary>
[Needs(typeof(FluidParticleRaycastEmitter))]
public class FluidDispenser : Component
{
    [Authored] private FluidParticleRaycastEmitter fluidParticleRaycastEmitter;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private FluidOverflowParticle fluidOverflowParticleTemplate;
    [Authored] private SoundClip dispenseSound;

    private PourStream stream;
    private PourSound sound;
    /// <summary>
    /// The colour the stream was last given. OnCreated passes on its initial value, so the two
    /// agree from the start and later only a change is sent.
    /// </summary>
    private Color lastFluidColor;

    public bool IsDispensing { get; private set; }

    protected override void OnCreated()
    {
        if (fluidParticleRaycastEmitter == null) fluidParticleRaycastEmitter = Get<FluidParticleRaycastEmitter>();
        stream = new PourStream(fluidParticleRaycastEmitter, fluidOverflowParticleTemplate, Transform);
        stream.SetColor(lastFluidColor);
        sound = new PourSound(Transform, dispenseSound);
    }

    protected override void OnDisabled()
    {
        // Cleared so that the next portion after enabling begins the stream anew.
        IsDispensing = false;
        stream.Remove();
        sound.Stop();
    }

    protected override void OnFrame() => sound.Update();

    public void SetZeroGravityMode(bool isZeroGravity) => stream.IsZeroGravity = isZeroGravity;

    /// <summary>Pours this frame's amount.</summary>
    public void DispensingUpdate(float amountOfFluidML, WorldItemData fluidToDispense, float temperatureCelsius)
    {
        if (amountOfFluidML <= 0f)
        {
            if (IsDispensing) StopDispensing();
            Log.Warning("Can't pour negative or zero amount");
            return;
        }
        var color = fluidToDispense.OverallColor;
        if (color != lastFluidColor)
        {
            stream.SetColor(color);
            lastFluidColor = color;
        }
        // Without a record this frame's amount is dropped, not carried over, and a stream that
        // hasn't begun stays off.
        if (stream.Impacts == null || stream.Fetch() is not { } details) return;

        if (!IsDispensing) stream.Begin(instant: false);
        IsDispensing = true;
        sound.Play();
        details.Add(fluidToDispense, color, amountOfFluidML);
        details.particleColor = color;
        details.temperatureCelsius = temperatureCelsius;
        var body = physicsItem != null ? physicsItem.PrimaryRigidbody : null;
        // Only a failed launch gives the record back here. A queued one is released by the manager
        // on arrival, and releasing it twice would upset the pool's count.
        if (!stream.TryLaunch(details, stream.Transform.Position, null, body)) stream.Impacts.ReleasePooledFluidImpactDetails(details);
    }

    public void StopDispensing()
    {
        stream.End(instant: true);
        IsDispensing = false;
        sound.Stop();
    }
}
