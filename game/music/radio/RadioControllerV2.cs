using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>A radio to carry about. One knob leads over all stations, which are on the air whether one
/// listens or not, to the local one, and then off; another is for the volume.</summary>
/// <remarks>Here: the knobs, and what is heard. Beside it: Music makes room for it, Carrying in hands and in the backpack.</remarks>
public partial class RadioControllerV2 : RadioSpeaker, IAnswersClicks
{
    private const int Off = -1;

    /// <summary>Below it, one may well miss that the radio is on.</summary>
    private const float MIN_VOLUME_TO_CONSIDER_PLAYING = 0.15f;

    private const float NearOff = 0.98f, SecondsToTurn = 0.35f;

    [Authored] private GrabbableHinge radioKnob, volumeKnob;

    /// <summary>The needle slides by so much to either side.</summary>
    [Authored] private Transform dialTransform;
    [Authored] private float dialSlideSize = 0.067f;
    [Authored] private Text channelNumberText, channelInfoText;

    /// <summary>The stations in the order of the dial. The local one comes after them.</summary>
    [Authored] private RadioChannelData[] channelDatas = [];
    [Authored] private LocalLocalRadioData localLocalRadio;

    /// <summary>There the local station plays the music of the place.</summary>
    [Authored] private TeleportZoneData elevatorTeleportZone;
    [Authored] private SoundClip hikingHomeSound;
    [Authored] private float initialVolume = 0.5f;

    private bool isDeviceOn, areKnobsSet;
    private int currentChannel = Off;

    /// <summary>The introduction of the local station was heard to its end.</summary>
    [SaveAndLoad] public bool WasIntroPlayed { get; set; }
    [SaveAndLoad] public bool IsIntroCurrentlyPlaying { get; set; }
    [SaveAndLoad] public float RadioKnobPos { get => radioKnob.NormalizedAxisValue; set => SetKnob(radioKnob, value); }
    [SaveAndLoad] public float VolumeKnobPos { get => volumeKnob.NormalizedAxisValue; set => SetKnob(volumeKnob, value); }

    public float Volume => volumeKnob.NormalizedAxisValue;
    public LocalLocalRadioData GetLocalLocalRadio => localLocalRadio;
    public TeleportZoneData ElevatorTeleportZone => elevatorTeleportZone;
    public SoundClip HikingHomeSound => hikingHomeSound;

    private static RadioBackpackController InBackpack => MiscAudioDataManager.Instance?.RadioController;
    private bool IsOnLocalStation => currentChannel >= channelDatas.Length;

    public static bool IsRadioPlaying(WorldItem item) =>
        item.GetPropertyItem<RadioControllerV2>() is { isDeviceOn: true } radio && radio.Volume > MIN_VOLUME_TO_CONSIDER_PLAYING;

    // ---- life ----
    protected override void FlexibleAwake()
    {
        PrepareMusic();
        attachItem.OnAttachedToParent += AttachedToParent;
        attachItem.OnDetachedFromParent += DetachedFromParent;
        TeleportManager.Instance.OnTeleport += Teleported;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        RaiseCaptionTriggerEnabled();
        InBackpack?.RegisterRadio(this);
        radioKnob.OnAxisValueChanged += RadioKnobChanged;
        volumeKnob.OnAxisValueChanged += VolumeChanged;
        PickupableItem.OnGrabbed += Grabbed;
        PickupableItem.OnReleased += Released;
        if (!areKnobsSet)
        {
            VolumeKnobPos = initialVolume;
            RadioKnobPos = 1f;
        }
        VolumeChanged(volumeKnob);
        Tune();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        RaiseCaptionTriggerDisabled();
        if (InBackpack.Alive is { } substitute) substitute.DeregisterRadio(this);
        radioKnob.OnAxisValueChanged -= RadioKnobChanged;
        volumeKnob.OnAxisValueChanged -= VolumeChanged;
        PickupableItem.OnGrabbed -= Grabbed;
        PickupableItem.OnReleased -= Released;
    }

    protected override void OnDestroyed()
    {
        if (InBackpack.Alive is { } substitute) substitute.Forget(this);
        ReleaseMusic();
        attachItem.OnAttachedToParent -= AttachedToParent;
        attachItem.OnDetachedFromParent -= DetachedFromParent;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        base.OnDestroyed();
    }

    // ---- knobs ----
    private void SetKnob(GrabbableHinge knob, float value)
    {
        areKnobsSet = true;
        knob.SetNormalizedAxisValue(value);
    }

    private void RadioKnobChanged(LimitedIndirectGrabbableController knob)
    {
        float value = Maths.Clamp01(knob.NormalizedAxisValue);
        dialTransform.LocalPosition = new Vector3(dialSlideSize * (1f - (2f * value)), 0f, 0f);
        if (value >= 1f) TurnOffRadio();
        else if (isDeviceOn) Tune();
        else VolumeChanged(volumeKnob);
        Tell();
    }

    private void VolumeChanged(LimitedIndirectGrabbableController knob)
    {
        Programme.Volume = Static.Volume = Volume;
        if (Volume <= 0f || radioKnob.NormalizedAxisValue >= 1f) TurnOffRadio();
        else if (!isDeviceOn)
        {
            isDeviceOn = true;
            Tune();
        }
        Tell();
    }

    /// <summary>On either knob it switches the radio on and off. The other knob turns along if it would keep the radio silent.</summary>
    float IAnswersClicks.Answer(LimitedIndirectGrabbableController clicked)
    {
        // A hand that takes a knob may just have moved it out of its end.
        bool isTuner = clicked == radioKnob, isOnStation = RadioKnobPos < NearOff, isLoud = Volume > MIN_VOLUME_TO_CONSIDER_PLAYING;
        if (isOnStation && isLoud) return isTuner ? clicked.UpperLimit : clicked.LowerLimit;

        if (isTuner && !isLoud) volumeKnob.TweenToNormalizedAxisValue(initialVolume, SecondsToTurn);
        if (!isTuner && !isOnStation) radioKnob.TweenToNormalizedAxisValue(0f, SecondsToTurn);
        return isTuner ? clicked.LowerLimit : clicked.UpperLimit;
    }

    public void TurnOffRadio()
    {
        if (!isDeviceOn) return;

        EndBroadcast();
        Static.Stop();
        (isDeviceOn, currentChannel) = (false, Off);
        RefreshMusic();
        Show("---", "OFF");
        Tell();
    }

    /// <summary>Who asks whether any radio plays, asks the one in the backpack.</summary>
    private void Tell()
    {
        StateChanged();
        InBackpack?.ForceStateChanged();
    }

    // ---- stations ----

    /// <summary>Stations stand evenly over the dial, with static between them.</summary>
    private void Tune()
    {
        if (!isDeviceOn) return;

        int local = channelDatas.Length;
        float at = (local + 1) * radioKnob.NormalizedAxisValue;
        int channel = at > local ? local : (int)MathF.Round(at);
        float off = at > local ? at - local : 2f * MathF.Abs(at - channel);
        Programme.VolumeScale = 1f - off;
        Static.VolumeScale = off;
        if (channel != currentChannel || !IsOnAir)
        {
            currentChannel = channel;
            if (IsOnLocalStation) PlayLocalStation(0f);
            else
            {
                var station = channelDatas[channel];
                Broadcast(PlayLive(station.StationAudioClip));
                Show(station.ChannelNumber, station.ChannelInfo);
            }
        }
        if (Static.IsPlaying) return;

        Hiss(0f);
        Static.PlayFromAnywhere();
    }

    /// <param name="first">None for what is due now.</param>
    private void PlayLocalStation(float startTime, SoundClip first = null)
    {
        if (!IsActive) return;

        var entry = localLocalRadio.GetLocalRadioData(Here);
        Broadcast(PlayLocal(this, entry, first ?? (WasIntroPlayed ? entry.stationClip : localLocalRadio.IntroClip), startTime));
        Show(localLocalRadio.ChannelNumber, entry.channelInfo);
    }

    private void Show(string number, string info) => (channelNumberText.Value, channelInfoText.Value) = (number, info);

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        RefreshMusic();
        if (IsOnLocalStation) PlayLocalStation(0f);
    }
}
