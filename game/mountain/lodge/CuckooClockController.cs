/*
 * Runs a clock from cachedTime, which is read from the system on enabling and on each teleport,
 * and in between grows by Time.Delta in ManualUpdate. That method compares it with the second,
 * minute and hour last shown, and on a change ticks, turns a hand or chimes; it also swings the
 * pendulum. The hour, a hard hit and the test button all go through Chime, which runs one
 * ChimeAsync at a time to open the clock, call and close it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Shows the time of day where the player is. Its bird calls the hours, and whoever hits the clock.</summary>
[TestButton("Chime", nameof(PlayClockAnimation))]
public class CuckooClockController : Component, IManualUpdate
{
    private const float SecondsToTurn = 0.75f, Swing = 15f; // degrees to each side

    // Set in the template.
    [Authored] private int testChimeHourAmount = 1;

    /// <summary>They turn about z, which looks out of the clock.</summary>
    [Authored] private Transform minuteHand, hourHand;
    [Authored] private Transform pendulum;
    [Authored] private Body pendulumRB;

    /// <summary>The places from where one sees it swing; without any, it swings for all.</summary>
    [Authored] private TeleportZoneData[] pendulumAnimationZones = [];
    [Authored] private CollisionEvents collisionEvents;
    [Authored] private float collisionThreshold = 6f; // m/s
    [Authored] private AudioSourceHelper secondTickSound, chirpSoundSource;
    [Authored] private SoundClip[] tickSounds = [];
    [Authored] private SoundClip chirpSoundNormal, chirpSoundHit;
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip openClip, chirpClip, closeClip;
    [Authored] private SceneObject birdPostContainer;

    /// <summary>
    /// Below zero nothing has been shown yet: the hands then jump to their place without a tween,
    /// and the hour is not called.
    /// </summary>
    private int lastSecond = -1, lastMinute = -1, lastHour = -1;
    private DateTime cachedTime;
    private Routine chimeRoutine;

    private bool IsChiming => chimeRoutine is { IsRunning: true };
    private bool IsPendulumSeen => pendulumAnimationZones.Length == 0 || pendulumAnimationZones.Contains(TeleportManager.Instance.CurrentZoneData);

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualUpdate(this);
        collisionEvents.OnEnterCollision += CollisionEvents_OnEnterCollision;
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        birdPostContainer.SetActive(false);
        cachedTime = DateTime.UtcNow.ToLocalTime();
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this);
        collisionEvents.OnEnterCollision -= CollisionEvents_OnEnterCollision;
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
        anim.Stop();
        // Takes the last pose of the closing clip, so that a clock disabled in the middle of a
        // chime is not left open.
        anim.SetToNormalizedTimeAndSample(closeClip, 1f);
    }

    void IManualUpdate.ManualUpdate()
    {
        if (Time.Delta == 0f) return;

        cachedTime = cachedTime.AddSeconds(Time.Delta);
        if (cachedTime.Second != lastSecond)
        {
            lastSecond = cachedTime.Second;
            // Even seconds play the first sound and odd ones the second, so the array needs at
            // least two.
            secondTickSound.Play(tickSounds[lastSecond % 2]);
        }
        if (cachedTime.Minute != lastMinute)
        {
            TurnHand(minuteHand, cachedTime.Minute / 60f, atOnce: lastMinute < 0);
            lastMinute = cachedTime.Minute;
        }
        if (cachedTime.Hour != lastHour)
        {
            // The hour hand moves only when the hour changes. At 15 it gets 1.25 turns, or 450
            // degrees, which is the same rotation as 90 and points at three.
            TurnHand(hourHand, cachedTime.Hour / 12f, atOnce: lastHour < 0);
            // Midnight and noon leave no remainder and call twelve times; 15 calls three times.
            if (lastHour >= 0) Chime(cachedTime.Hour % 12 == 0 ? 12 : cachedTime.Hour % 12, chirpSoundNormal);
            lastHour = cachedTime.Hour;
        }
        if (IsPendulumSeen)
            pendulumRB.TurnTo(pendulum.Parent.Rotation * Quaternion.Euler(0f, 0f, Swing * MathF.Sin(MathF.Tau * cachedTime.Millisecond / 1000f)));
    }

    private static void TurnHand(Transform hand, float turns, bool atOnce)
    {
        var rotation = Quaternion.Euler(0f, 0f, 360f * turns);
        if (atOnce) hand.LocalRotation = rotation;
        else hand.TurnLocalTo(rotation, SecondsToTurn).Ease(Easing.BounceOut);
    }

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from) => cachedTime = DateTime.UtcNow.ToLocalTime();

    private void CollisionEvents_OnEnterCollision(CollisionEvents events, Contact contact)
    {
        if (contact.RelativeVelocity.Length >= collisionThreshold) Chime(1, chirpSoundHit);
    }

    public void PlayClockAnimation() => Chime(testChimeHourAmount, chirpSoundNormal);

    private void Chime(int calls, SoundClip sound)
    {
        // A call that comes during a chime is dropped, not kept for later.
        if (!IsChiming) chimeRoutine = Start(ChimeAsync(calls, sound));
    }

    private IEnumerator ChimeAsync(int calls, SoundClip sound)
    {
        birdPostContainer.SetActive(true);
        anim.Clip = openClip;
        anim.Play();
        yield return Wait.Seconds(openClip.Length);

        anim.Clip = chirpClip;
        for (int i = 0; i < calls; i++)
        {
            // The same clip plays for each call, so it is stopped and rewound before it can start
            // again.
            anim.Stop();
            anim.SetToNormalizedTimeAndSample(0f);
            anim.Play();
            chirpSoundSource.Play(sound);
            // Waits for the longer of the two, so that neither is cut off: a clip of 0.5 seconds
            // with a sound of 0.8 takes 0.8.
            yield return Wait.Seconds(MathF.Max(chirpClip.Length, sound.Length));
        }
        anim.Clip = closeClip;
        anim.Play();
        yield return Wait.Seconds(closeClip.Length);

        birdPostContainer.SetActive(false);
    }
}
