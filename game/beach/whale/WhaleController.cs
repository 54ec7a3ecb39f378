using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A whale made of machines. It comes when it is called, and whoever steps inside can mend it: first water, then air, then the sun.</summary>
public partial class WhaleController : Component, IStocksItself
{
    private const int ExternalCameraOnly = 28; // so that the hull is not in the way of who stands in it

    [Authored] private SceneObject exteriorRoot;
    [Authored] private MeshRenderer exteriorMesh;
    [Authored] private SceneObject skin, interiorRoot;
    [Authored] private TeleportZoneData frontZoneData, backZoneData;

    [Authored] private Text statusText, nextStep;
    [Authored] private SpriteRenderer diagram;

    /// <summary>Nothing works, water, air, sun.</summary>
    [Authored] private Sprite[] diagramSprites = [];
    [Authored] private AudioSourceHelper systemOnlineAudio;
    [Authored] private GoalData mendedGoal;

    [Authored] private AttachPoint pipeSegmentAttachPoint;
    [Authored] private ParticleSystem[] waterFlowPfx = [];
    [Authored] private AudioSourceHelper waterFlowAudio;

    [Authored] private ParticleSystem airSuckPfx, airBlastPfx;
    [Authored] private AudioSourceHelper airFlowAudio;

    [Authored] private GrabbableSlider solarLever;
    [Authored] private AttachPoint solarCellAttachPoint;
    [Authored] private ClipPlayer solarBoxAnim;
    [Authored] private BaseCollectionZone cleaningTrigger;
    [Authored] private RotateAtSpeedWithAcceleration propellerRotator;

    /// <summary>Degrees a second.</summary>
    [Authored] private float propellerSpeed = -720f;
    [Authored] private AudioSourceHelper solarAudio;
    [Authored] private ParticleSystem[] solarPowerPfx = [];

    /// <summary>Where it waits for guests.</summary>
    [Authored] private UniqueObjectData demoSummonSpotData;

    // Seconds.
    [Authored] private float demoSummonDuration = 20f, demoPauseBeforeBreakdown = 1f;

    private Routine summonRoutine;
    private bool isWaterPowerOn, isAirPowerOn, isSolarPowerOn, hasStarted;

    private bool IsInside(TeleportZone zone) => zone.TeleportZoneData == frontZoneData || zone.TeleportZoneData == backZoneData;

    bool IStocksItself.RunsOut => true;

    protected override void OnStarted()
    {
        hasStarted = true;
        ReadGunAngles();
        exteriorRoot.SetActive(false);
        interiorRoot.SetActive(false);
        solarCellAttachPoint.Enabled = false;
        OpenWays(false);
        // Somebody went to sleep in it.
        if (TeleportManager.Instance.CurrentZone.Alive is { } zone && IsInside(zone)) Welcome();
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleport_OnTeleport;
        pipeSegmentAttachPoint.OnChildAttached += PipePutIn;
        solarLever.OnSliderActivated += SolarLever_OnActivated;
        solarLever.OnSliderDeactivated += SolarLever_OnDeactivated;
        cleaningTrigger.OnItemEnterTrigger += CleaningTrigger_OnItemEntered;
        ListenToGun();
        // Guests from far away arrive before it is awake.
        if (hasStarted && TeleportManager.Instance.CurrentZone.Alive is { } zone) ShowInside(IsInside(zone));
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleport_OnTeleport;
        if (pipeSegmentAttachPoint) pipeSegmentAttachPoint.OnChildAttached -= PipePutIn;
        if (solarLever)
        {
            solarLever.OnSliderActivated -= SolarLever_OnActivated;
            solarLever.OnSliderDeactivated -= SolarLever_OnDeactivated;
        }
        if (cleaningTrigger) cleaningTrigger.OnItemEnterTrigger -= CleaningTrigger_OnItemEntered;
        StopListeningToGun();
    }

    // ---- coming ----

    /// <summary>Once it is on its way, further calls change nothing.</summary>
    public void DemoSummon(bool instant)
    {
        StartOnce(ref summonRoutine, Come(instant));
    }

    private IEnumerator Come(bool instant)
    {
        exteriorRoot.SetActive(true);
        skin.SetActive(!interiorRoot.ActiveSelf);
        var spot = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(demoSummonSpotData).Transform;
        var (startPosition, startRotation) = (Transform.Position, Transform.Rotation);
        if (!instant) ShowItself(Vector3.Lerp(startPosition, spot.Position, 0.5f)); // who played its song has eyes for the keys
        try
        {
            for (float progress = 0f; !instant && progress < 1f;)
            {
                progress = MathF.Min(progress + (Time.Delta / demoSummonDuration), 1f);
                Transform.SetPose(Vector3.Lerp(startPosition, spot.Position, progress), Quaternion.Slerp(startRotation, spot.Rotation, progress));
                yield return null;
            }
        }
        finally
        {
            // Whoever goes away meanwhile finds it there.
            if (spot && Transform)
            {
                Transform.SetPose(spot.Position, spot.Rotation);
                OpenWays(true);
            }
        }
        if (instant) yield break;

        ShowItself(spot.Position + Vector3.Up);
        yield return Wait.Seconds(demoPauseBeforeBreakdown);
    }

    /// <summary>Whoever has gone in meanwhile looks at other things.</summary>
    private void ShowItself(Vector3 place)
    {
        if (!interiorRoot.ActiveSelf) DesktopPlayer.Show(place);
    }

    /// <summary>Its tail can only be reached through its head.</summary>
    private void OpenWays(bool open)
    {
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(frontZoneData, open);
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(backZoneData, false);
        TeleportManager.Instance.SetEnabledStateOfLink(frontZoneData, backZoneData, open);
    }

    // ---- going in and out ----
    private void Teleport_OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (from == null)
        {
            if (hasStarted && to && IsInside(to)) Welcome();
            return;
        }
        if (IsInside(to) != IsInside(from)) ShowInside(IsInside(to));
    }

    private void Welcome()
    {
        DemoSummon(instant: true);
        ShowInside(true);
    }

    private void ShowInside(bool isInside)
    {
        exteriorMesh.Shadows = isInside ? ShadowMode.Off : ShadowMode.On;
        exteriorMesh.SceneObject.Layer = isInside ? ExternalCameraOnly : 0;
        skin.SetActive(!isInside);
        interiorRoot.SetActive(isInside);
        Run();
    }

    // ---- its three powers ----
    public void TurnOnWaterPower() => TurnOn(ref isWaterPowerOn);
    public void TurnOnAirPower() => TurnOn(ref isAirPowerOn);
    public void TurnOnSolarPower() => TurnOn(ref isSolarPowerOn);

    private void TurnOn(ref bool power)
    {
        power = true;
        Run();
        UpdateDiagnostics();
        if (isWaterPowerOn && isAirPowerOn && isSolarPowerOn) GoalManager.Instance.CompleteGoal(mendedGoal);
    }

    /// <summary>What is mended is seen and heard; it falls silent whenever the guest leaves.</summary>
    private void Run()
    {
        if (!interiorRoot.ActiveSelf) return;

        if (isWaterPowerOn) Run(waterFlowAudio, waterFlowPfx);
        if (isAirPowerOn) Run(airFlowAudio, airSuckPfx, airBlastPfx);
        if (!isSolarPowerOn) return;

        Run(solarAudio, solarPowerPfx);
        propellerRotator.SetSpeed(new Vector3(0f, 0f, propellerSpeed));
    }

    private static void Run(AudioSourceHelper sound, params ParticleSystem[] effects)
    {
        if (!sound.IsPlaying) sound.Play();
        foreach (var pfx in effects) pfx.Play();
    }

    public void UpdateDiagnostics()
    {
        if (interiorRoot.ActiveSelf) systemOnlineAudio.Play();
        statusText.Value = $"WATER: {StateOf(isWaterPowerOn)}\nAIR: {StateOf(isAirPowerOn)}\nSOLAR: {StateOf(isSolarPowerOn)}";
        diagram.Sprite = diagramSprites[isSolarPowerOn ? 3 : isAirPowerOn ? 2 : isWaterPowerOn ? 1 : 0];
        ShowNextStep();
    }

    private void ShowNextStep() => nextStep.Value = !isWaterPowerOn
        ? "Pipe into the gap"
        : !isAirPowerOn && !octopusSeat.HasChildren // it lives elsewhere since yesterday
        ? "Fire the water gun"
        : !isAirPowerOn && !HasBothHandles
        ? "Handles from the shelf\nonto both cranks"
        : !isAirPowerOn
        ? "Aim with both cranks,\nwash the octopus off"
        : !isSolarPowerOn
        ? "In the tail: lever up,\nwashed cell in, lever down"
        : "Thank you!";

    private static string StateOf(bool isOn) => isOn ? "<color=green>ONLINE</color>" : "<color=red>OFFLINE</color>";

    private void PipePutIn(AttachPoint point, Attachment attachment)
    {
        attachment.ChildItem.PickupableItem.Enabled = false; // it stays
        TurnOnWaterPower();
    }

    // ---- the sun ----
    private void CleaningTrigger_OnItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.TryGet<WhaleSolarCellController>(out var cell) && !cell.IsClean) cell.Clean();
    }

    private void SolarLever_OnActivated(GrabbableSlider lever) => MoveSolarBox(1f);

    private void SolarLever_OnDeactivated(GrabbableSlider lever)
    {
        MoveSolarBox(-1f);
        if (solarCellAttachPoint.FirstAttachedItem is not { } item || !item.TryGet<WhaleSolarCellController>(out var cell) || !cell.IsClean) return;

        lever.Grabbable.Enabled = false;
        TurnOnSolarPower();
    }

    /// <summary>Opens it, or closes it from wherever it is.</summary>
    private void MoveSolarBox(float speed)
    {
        solarCellAttachPoint.Enabled = speed > 0f; // nothing gets there through the glass
        var state = solarBoxAnim[solarBoxAnim.Clip.Name];
        state.Speed = speed;
        if (solarBoxAnim.IsPlaying) return;

        state.NormalizedTime = speed > 0f ? 0f : 1f;
        solarBoxAnim.Play();
    }
}
