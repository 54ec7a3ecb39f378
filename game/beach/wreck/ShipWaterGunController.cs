/*
 * Aims a water cannon within its limits and shoots a column of water that grows to the nearest
 * wall, notifies a WaterGunTarget there and shrinks again. Aim stores a clamped target, and one
 * routine turns the pivots towards it; Shoot runs a second routine for the whole shot. The two
 * exclude each other: Aim is ignored during a shot, and Shoot while either routine runs. HasWater
 * is only kept here for others to ask, and Shoot doesn't check it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A water cannon that turns to where it is told, and shoots a column of water as far as the next wall.</summary>
public class ShipWaterGunController : Component
{
    private const int MostHits = 8;
    private const float ShortestTurn = 0.3f, PauseInTheOpen = 0.25f; // seconds
    private const float KeyStep = 5f; // degrees

    // Degrees.
    [Authored] private float minYaw = -45f, maxYaw = 45f, minPitch, maxPitch = 45f;

    /// <summary>Degrees a second.</summary>
    [Authored] private float turnSpeed = 15f;

    // Metres a second, seconds, metres.
    [Authored] private float waterTravelSpeed = 5f, waterHitDuration = 1f, defaultWaterTravelDistance = 3f;
    [Authored] private int waterHitLayerMask = -1;
    [Authored] private Transform yawPivot, pitchPivot;

    /// <summary>Its forward axis is the shot, and its length the water's.</summary>
    [Authored] private Transform waterColumnPivot;
    [Authored] private ParticleSystem[] waterColumnPfx = [];
    [Authored] private Transform waterEnd;
    [Authored] private ParticleSystem waterHitPfx;

    /// <summary>What is heard while it turns. How it starts and stops is heard in the same way.</summary>
    [Authored] private AudioSourceHelper aimAudio;
    [Authored] private SoundClip aimStartClip, aimStopClip;
    [Authored] private AudioSourceHelper waterShootAudio;

    /// <summary>For developers: the arrows aim, J shoots.</summary>
    [Authored] private bool listensToKeys;

    private readonly RayHit[] raycastResults = new RayHit[MostHits];
    private Routine aimCoroutine, shootCoroutine;

    public bool HasWater { get; private set; }
    /// <summary>
    /// The targets change as soon as an order is accepted, while Yaw and Pitch follow frame by
    /// frame. Both pairs stay within the limits.
    /// </summary>
    public float TargetYaw { get; private set; }
    public float TargetPitch { get; private set; }
    public float Yaw { get; private set; }
    public float Pitch { get; private set; }
    public bool IsAiming => aimCoroutine is { IsRunning: true };
    public bool IsShooting => shootCoroutine is { IsRunning: true };
    public bool IsBusy => IsAiming || IsShooting;

    protected override void OnCreated()
    {
        // Clamped as it stands, an angle of 350 would end at 45, so it is normalized before it
        // meets the limits. The targets start at the pose that the pivots already have, as far as
        // the limits allow.
        TargetYaw = Math.Clamp(AngleUtils.NormalizedAngle(yawPivot.LocalRotation.EulerAngles.y), minYaw, maxYaw);
        TargetPitch = Math.Clamp(AngleUtils.NormalizedAngle(pitchPivot.LocalRotation.EulerAngles.x), minPitch, maxPitch);
        TurnTo(TargetYaw, TargetPitch);
        waterColumnPivot.SceneObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (!listensToKeys) return;

        var keys = Input.Keys;
        // Steps count from the target and not from the present angle, so two quick presses from 0
        // ask for 10 degrees even while the cannon still turns.
        if (keys[Key.Left].WentDown) Aim(TargetYaw - KeyStep, TargetPitch, immediate: false);
        else if (keys[Key.Right].WentDown) Aim(TargetYaw + KeyStep, TargetPitch, immediate: false);
        else if (keys[Key.Up].WentDown) Aim(TargetYaw, TargetPitch - KeyStep, immediate: false);
        else if (keys[Key.Down].WentDown) Aim(TargetYaw, TargetPitch + KeyStep, immediate: false);
        if (keys[Key.J].WentDown) Shoot();
    }

    public void ReceiveWater() => HasWater = true;
    public void ForceSetHasWater(bool hasWater) => HasWater = hasWater;

    public void Aim(float targetYaw, float targetPitch, bool immediate)
    {
        // The ray is cast once, at the start of a shot. Turning during it would swing the column
        // away from the wall that was found.
        if (IsShooting) return;

        targetYaw = Math.Clamp(AngleUtils.NormalizedAngle(targetYaw), minYaw, maxYaw);
        targetPitch = Math.Clamp(AngleUtils.NormalizedAngle(targetPitch), minPitch, maxPitch);
        // The panel calls this every frame with the angles of its levers, so an unchanged target
        // must not start another turn and its sounds.
        if (targetYaw == TargetYaw && targetPitch == TargetPitch) return;

        (TargetYaw, TargetPitch) = (targetYaw, targetPitch);
        if (immediate)
        {
            // The new targets are stored by now, so a turn that is stopped here can only finish at
            // the new angles.
            aimCoroutine?.Stop();
            TurnTo(targetYaw, targetPitch);
        }
        else if (!IsAiming) aimCoroutine = Start(TurnToTarget());
    }

    public void Shoot()
    {
        if (!IsBusy) shootCoroutine = Start(ShootWater());
    }

    // ---- aiming ----
    private void TurnTo(float yaw, float pitch)
    {
        (Yaw, Pitch) = (yaw, pitch);
        yawPivot.LocalRotation = Quaternion.Euler(0f, yaw, 0f);
        pitchPivot.LocalRotation = Quaternion.Euler(pitch, 0f, 0f);
    }

    private IEnumerator TurnToTarget()
    {
        try
        {
            PlayOnce(aimStartClip);
            aimAudio.Play();
            // The targets are read anew each frame, so an order given meanwhile bends the running
            // turn and needs no second routine. The turn lasts at least 0.3 seconds of real time,
            // so that even a tiny one can be heard.
            for (float heard = 0f; Yaw != TargetYaw || Pitch != TargetPitch || heard < ShortestTurn; heard += Time.RealDelta)
            {
                yield return null;
                // Each axis turns at the full speed: at 15 degrees a second, 30 of yaw and 15 of
                // pitch take two seconds together, not three.
                float step = turnSpeed * Time.Delta;
                TurnTo(Maths.MoveTowards(Yaw, TargetYaw, step), Maths.MoveTowards(Pitch, TargetPitch, step));
            }
            PlayOnce(aimStopClip);
        }
        finally
        {
            aimAudio.Stop();
            TurnTo(TargetYaw, TargetPitch); // also for who leaves meanwhile: its levers say so
        }
    }

    private void PlayOnce(SoundClip clip)
    {
        if (clip != null) AudioManager.Instance.Play(clip, aimAudio, aimAudio.Transform.Position);
    }

    // ---- shooting ----
    private IEnumerator ShootWater()
    {
        try
        {
            // With no wall in range, reach is the default distance and wall stays empty, which
            // leads to the short pause further down.
            float reach = FindWall(out var wall);
            waterShootAudio.Play();
            waterColumnPivot.SceneObject.SetActive(true);
            waterEnd.LocalRotation = Quaternion.Identity;
            SetLength(0f);
            foreach (var pfx in waterColumnPfx) pfx.Play();
            // At 5 metres a second, a wall 3 metres away is reached in 0.6 seconds. The last step
            // is cut to reach, so the water doesn't go through the wall.
            for (float length = 0f; length < reach;)
            {
                length = MathF.Min(length + (waterTravelSpeed * Time.Delta), reach);
                SetLength(length);
                yield return null;
            }
            // The collider is asked for only now, after the water has travelled, as it may have
            // gone since the ray was cast.
            if (wall.Collider.Alive is { } hit)
            {
                if (hit.TryGet<WaterGunTarget>(out var target)) target._NotifyHit();
                // The end of the water faces out from the wall for the splash, and is turned back
                // before the column shrinks.
                waterEnd.Rotation = Quaternion.LookRotation(wall.Normal);
                waterHitPfx.Play();
                yield return Wait.Seconds(waterHitDuration);
                waterHitPfx.Stop();
            }
            else yield return Wait.Seconds(PauseInTheOpen);
            waterEnd.LocalRotation = Quaternion.Identity;
            for (float length = reach; length > 0f;)
            {
                length = MathF.Max(length - (waterTravelSpeed * Time.Delta), 0f);
                SetLength(length);
                yield return null;
            }
        }
        finally
        {
            // Reached after a whole shot and also when one is cut short, so neither the sound nor
            // the column outlasts the routine.
            waterHitPfx.Stop();
            foreach (var pfx in waterColumnPfx) pfx.Stop();
            waterColumnPivot.SceneObject.SetActive(false);
            waterShootAudio.Stop();
        }
    }

    /// <summary>Loose things don't stop the water.</summary>
    private float FindWall(out RayHit wall)
    {
        wall = default;
        float reach = defaultWaterTravelDistance;
        // The array is reused from shot to shot and holds eight hits at most. Only the first count
        // entries belong to this ray; the rest may be left from an earlier one.
        int count = Physics.RaycastAll(waterColumnPivot.Position, waterColumnPivot.Forward, raycastResults, reach, waterHitLayerMask);
        foreach (var hit in raycastResults.AsSpan(0, count))
        {
            // Each accepted hit shortens reach, so the nearest wins in any order: after walls at
            // 2.5 and 1.2 metres, one at 2 is skipped. Something without a body, or with a
            // kinematic one, counts as a wall.
            if (hit.Distance > reach || hit.Body is { IsKinematic: false }) continue;

            reach = hit.Distance;
            wall = hit;
        }
        return reach;
    }

    private void SetLength(float length)
    {
        // The length is used directly as the scale, so the column has to be one unit long along
        // its forward axis.
        waterColumnPivot.LocalScale = new Vector3(1f, 1f, length);
        waterEnd.LocalPosition = new Vector3(0f, 0f, length);
    }
}

/// <summary>A surface that wants to know when the water cannon hits it.</summary>
public class WaterGunTarget : Component
{
    public event Action<WaterGunTarget> OnHit = delegate { };

    public void _NotifyHit() => OnHit(this);
}
