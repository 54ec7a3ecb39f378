/*
 * Teleports a player to the surfing zone when their head enters the detection zone, and runs a
 * fixed set of waves while it stays there. The waves are made once, hidden, in OnCreated and used
 * again at each visit, each moved by its own Roll routine. When the head leaves, the routines are
 * stopped, and a player still in the surfing zone is sent to the water zone.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Whoever puts their head out here stands on a surfboard, and waves roll in until they leave.</summary>
public class SurfingController : Component
{
    [Authored] private BodyPartItemCollectionZone headDetectionZone;
    [Authored] private TeleportZoneData surfingZoneData, waterZoneData;
    [Authored] private SceneObject wavePrefab;

    /// <summary>Waves travel along its forward axis.</summary>
    [Authored] private Transform waveStartPosition;

    // Metres and seconds.
    [Authored] private float waveSpeed = 0.5f, waveTravelDistance = 10f;

    /// <summary>How large a wave is at which share of its way.</summary>
    [Authored] private Curve waveGrowthCurve = Curve.Constant(1f);
    [Authored] private int numberOfWaves = 5;
    [Authored] private float timeBetweenWaves = 1f;

    /// <summary>Half of them are mirrored.</summary>
    [Authored] private bool randomOrientation = true;

    private SceneObject[] waves = [];
    private Routine[] rolling = [];

    protected override void OnCreated()
    {
        // HeadEntered indexes both arrays up to numberOfWaves, so that number must not grow after
        // this.
        waves = new SceneObject[numberOfWaves];
        rolling = new Routine[numberOfWaves];
        for (int i = 0; i < numberOfWaves; i++)
        {
            waves[i] = wavePrefab.Copy(waveStartPosition.Position, waveStartPosition.Rotation, waveStartPosition);
            waves[i].SetActive(false);
        }
    }

    protected override void OnEnabled()
    {
        headDetectionZone.OnHeadEntered += HeadEntered;
        headDetectionZone.OnHeadExited += HeadExited;
    }

    protected override void OnDisabled()
    {
        headDetectionZone.OnHeadEntered -= HeadEntered;
        headDetectionZone.OnHeadExited -= HeadExited;
    }

    private void HeadEntered(BodyPartItem head)
    {
        GoTo(surfingZoneData);
        // Comes before the new routines, or an old one could go on moving the same wave.
        StopWaves();
        // The delays set the waves apart: with the defaults they start after 0, 1, 2, 3 and 4
        // seconds.
        for (int i = 0; i < numberOfWaves; i++) rolling[i] = Start(Roll(waves[i], i * timeBetweenWaves));
    }

    /// <summary>Who leaves for another place is there already; who only leans too far falls into the water.</summary>
    private void HeadExited(BodyPartItem head)
    {
        StopWaves();
        if (TeleportManager.Instance.CurrentZoneData == surfingZoneData) GoTo(waterZoneData);
    }

    private static void GoTo(TeleportZoneData zone)
    {
        // Does nothing for a player who is already in that zone.
        if (TeleportManager.Instance.CurrentZoneData != zone) TeleportManager.Instance.Teleport(TeleportManager.Instance.GetZoneByData(zone), instant: false);
    }

    private void StopWaves()
    {
        // The slots are null until a head has entered for the first time.
        foreach (var wave in rolling) wave?.Stop();
    }

    private IEnumerator Roll(SceneObject wave, float delay)
    {
        yield return Wait.Seconds(delay);

        try
        {
            wave.SetActive(true);
            while (true)
            {
                // Drawn anew for each trip, so the same wave may be mirrored on one and not on the
                // next.
                var size = new Vector3(randomOrientation && SharedRandom.Value < 0.5f ? -1f : 1f, 1f, 1f);
                for (float travelled = 0f; travelled < waveTravelDistance; travelled += waveSpeed * Time.Delta)
                {
                    // Local to waveStartPosition, the parent, which is why plain forward follows
                    // its axis. At 0.5 m/s, 10 metres take about 20 seconds.
                    wave.Transform.LocalPosition = Vector3.Forward * travelled;
                    // The curve is read by share of the way: 4 of 10 metres reads it at 0.4.
                    wave.Transform.LocalScale = size * waveGrowthCurve.Evaluate(travelled / waveTravelDistance);
                    yield return null;
                }
            }
        }
        finally
        {
            // The loop above has no end of its own, so hiding the wave depends on this block
            // running when the routine is ended from outside.
            wave.SetActive(false);
        }
    }
}
