using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Blows up whatever sits on its nozzle, stroke by stroke, until it is a balloon on a string. Air leaks out all the time.</summary>
public class BalloonMakingMachine : Component
{
    /// <summary>How much faster air leaks without a thing on the nozzle.</summary>
    private const float FasterLeak = 5f;
    private const float LowestCreak = 0.8f, HighestCreak = 1.9f;

    // Set in the template.
    [Authored] private AttachPoint itemAttachPoint;
    [Authored] private AttachItemSizeNormalizer sizeNormalizer;
    [Authored] private GrabbableSlider pump;
    [Authored] private Transform pressureNeedle;

    /// <summary>Degrees: empty, and full.</summary>
    [Authored] private FloatRange needleAngleRange = new(0f, 180f);

    /// <summary>What a whole stroke downwards adds, and what is lost in a second.</summary>
    [Authored] private float inflationScale = 0.5f, inflationDecay = 0.3f;
    [Authored] private SoundClip strokeClip;
    [Authored] private BalloonItem balloonContainerPrefab;
    [Authored] private BalloonHandle handlePrefab;
    [Authored] private Transform handleSpawnLocation;

    private float pressure, lastStroke;
    private bool isPressing;
    private BalloonHandle storedHandle;

    /// <summary>0 to 1.</summary>
    public float Pressure => pressure;

    protected override void OnEnabled() => lastStroke = pump.NormalizedAxisValue;

    protected override void OnFrame()
    {
        float stroke = pump.NormalizedAxisValue, pressed = MathF.Max(lastStroke - stroke, 0f);
        lastStroke = stroke;
        if (pressure == 0f && pressed == 0f)
        {
            isPressing = false;
            return;
        }
        var item = itemAttachPoint.FirstAttachedItem;
        bool isSealed = item != null;
        pressure = MathF.Max(pressure - (inflationDecay * (isSealed ? 1f : FasterLeak) * Time.Delta), 0f) + (pressed * inflationScale);
        if (pressed > 0f && !isPressing) AudioManager.Instance.Play(strokeClip, pump.Transform.Position, 1f, Maths.Lerp(LowestCreak, HighestCreak, pressure));
        isPressing = pressed > 0f;
        if (isSealed) Inflate(item);
        pressureNeedle.LocalRotation = Quaternion.Euler(0f, 0f, needleAngleRange.Lerp(Maths.Clamp01(pressure)));
    }

    private void Inflate(AttachItem item)
    {
        if (pressure >= 1f) MakeBalloon(item.WorldItem);
        else itemAttachPoint.Transform.LocalScale = Vector3.One * Maths.Lerp(sizeNormalizer.TargetScale, FullSizeOf(item.PhysicsItem), pressure);
    }

    /// <summary>Makes a thing as large as the balloon that it becomes.</summary>
    private float FullSizeOf(PhysicsItem item)
    {
        Vector3 size = item.LocalBounds.Size, full = balloonContainerPrefab.Replica.FitDimensions;
        return 1f / MathF.Max(size.x / full.x, MathF.Max(size.y / full.y, size.z / full.z));
    }

    private void MakeBalloon(WorldItem item)
    {
        pressure = 0f;
        if (storedHandle) storedHandle.ComeLoose(); // there is one hook
        var home = this.GetTransientSceneRoot();
        storedHandle = SpawnUtils.SpawnFromTemplate(handlePrefab, handleSpawnLocation.Position, handleSpawnLocation.Rotation, home);
        var nozzle = itemAttachPoint.Transform;
        var balloon = SpawnUtils.SpawnFromTemplate(balloonContainerPrefab, nozzle.Position, Transform.Rotation, home);
        balloon.InitializeBalloon(item, storedHandle);
        balloon.WorldItem.Report(WorldEvents.STARTED);
    }
}
