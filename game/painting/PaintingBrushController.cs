using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

namespace Painting;

/// <summary>A tool to paint with: what the hand feels and the ear hears while its tips touch the canvas.</summary>
public class PaintingBrushController : ChangesUnnoticed, IWorksAtTip
{
    private const float PulsePerValue = 100f, FadeTime = 0.1f, SecondsToTake = 0.5f, FirstMove = 0.12f; // the last in metres

    [Authored] private PaintBrush[] paintingBrushes = [];
    [Authored] private float continuousHapticsValue = 0.5f;
    [Authored] private bool modifyHapticsWithSpeed, modifyHapticsWithPressure;
    [Authored] private ParticleSystem paintingParticleEffect;
    [Authored] private bool useAudioEffect = true;
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>The faster the stroke, the louder, and it fades by itself. Else it is heard as it is, as long as the tool paints.</summary>
    [Authored] private bool useAudioPhysicsResponse;
    [Authored] private float maxVolume = 0.3f;

    /// <summary>Frames without paint after which the sound fades.</summary>
    [Authored] private int audioSleepFrameCount = 5;

    private readonly HapticInfoObject hapticInfo = new(0f);
    private int framesWithoutPaint;
    private float takenAt;
    private Vector3? restsAt;
    private bool isPainting, isBeingTaken;
    private Routine soundFade;

    public Ray Tip => paintingBrushes[0].Tip;
    public bool Draws => true;
    public float Give => paintingBrushes[0].Give;
    public PaintBrush[] PaintingBrushes => paintingBrushes;
    public ParticleSystem PaintingParticleEffect => paintingParticleEffect;

    /// <summary>The paint on each tip. A photo's doesn't keep.</summary>
    [SaveAndLoad]
    public Color[] Paint
    {
        get => Array.ConvertAll(paintingBrushes, static b => b.IsUsingSimpleColor ? b.CurrentSimpleColor : Color.White);
        set
        {
            for (int i = 0; i < Math.Min(value?.Length ?? 0, paintingBrushes.Length); i++)
                paintingBrushes[i].SetSimpleColorToUseForBrush(value[i], colorBrushTipToMatch: true);
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += FeelAgain;
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands += Taken;
        GrabbableItem.OnReleased += FeelNoMore;
        TeleportManager.Instance.OnTeleport += Arrived;
    }

    protected override void OnDisabled()
    {
        GrabbableItem.OnGrabbed -= FeelAgain;
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands -= Taken;
        GrabbableItem.OnReleased -= FeelNoMore;
        TeleportManager.Instance?.OnTeleport -= Arrived;
        base.OnDisabled();
    }

    private void Taken(GrabbableItem item, InteractionHandController hand) => WaitForMove();
    private void Arrived(TeleportZone to, TeleportZone from) => WaitForMove();
    private void WaitForMove() => (takenAt, restsAt, isBeingTaken) = (Time.Now, null, true);

    /// <summary>Whoever takes it from beside a canvas, or arrives there with it, doesn't mean to leave a blot: once in the hand, it has to move first.</summary>
    public bool IsReady()
    {
        if (GrabbableItem.CurrInteractableHand is { Guide.IsDrawing: false }) return false; // the hand lays it down
        if (!isBeingTaken) return true;

        if (Time.Now - takenAt < SecondsToTake || restsAt is not { } place) restsAt = Transform.Position;
        else isBeingTaken = Vector3.Distance(Transform.Position, place) < FirstMove;
        return !isBeingTaken;
    }

    private void FeelAgain(GrabbableItem item, InteractionHandController hand)
    {
        if (isPainting) Pulse(hand);
    }

    private void FeelNoMore(GrabbableItem item, InteractionHandController hand) => hand.HapticsController.RemoveHaptic(hapticInfo);

    private void Pulse(InteractionHandController hand)
    {
        if (!hand.HapticsController.ContainsHaptic(hapticInfo)) hand.HapticsController.AddNewHaptic(hapticInfo);
        if (!hapticInfo.IsRunning) hapticInfo.Restart();
    }

    /// <summary>Called in every frame in which it paints.</summary>
    public void DoBrushEffects(float speed, float pressure)
    {
        isPainting = true;
        hapticInfo.PulseRateMicroSec = continuousHapticsValue * PulsePerValue;
        hapticInfo.PulseRateMultiplier = (modifyHapticsWithSpeed ? speed : 1f) * (modifyHapticsWithPressure ? pressure : 1f);
        if (GrabbableItem.IsCurrInHand) Pulse(GrabbableItem.CurrInteractableHand);
        if (paintingParticleEffect != null && !paintingParticleEffect.IsPlaying) paintingParticleEffect.Play();
        if (!useAudioEffect || audioSourceHelper == null) return;

        if (!audioSourceHelper.IsPlaying)
        {
            if (useAudioPhysicsResponse) audioSourceHelper.VolumeScale = 0f;
            audioSourceHelper.Play();
        }
        if (!useAudioPhysicsResponse) return;

        framesWithoutPaint = 0;
        audioSourceHelper.StopVolumeCurve(); // it may be fading from the stroke before
        audioSourceHelper.VolumeScale = ((MathF.Min(speed, 1f) * maxVolume) + (4f * audioSourceHelper.VolumeScale)) / 5f;
        StartOnce(ref soundFade, EndSoundAfterwards());
    }

    private IEnumerator EndSoundAfterwards()
    {
        while (framesWithoutPaint++ < audioSleepFrameCount) yield return Wait.EndOfFrame;
        audioSourceHelper.FadeOutAndStop(Curve.Line(0f, audioSourceHelper.VolumeScale, 1f, 0f), FadeTime);
    }

    public void StopBrushEffects()
    {
        isPainting = false;
        hapticInfo.DeactiveHaptic();
        if (paintingParticleEffect != null) paintingParticleEffect.Stop();
        if (useAudioEffect && !useAudioPhysicsResponse && audioSourceHelper != null) audioSourceHelper.Stop();
    }
}

/// <summary>Notices paint tools.</summary>
public class PaintBrushItemCollectionZone : GenericPropertyItemCollectionZone<PaintingBrushController>;
