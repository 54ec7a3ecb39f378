using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// A race ends at a finish line. Now and then there are ramps on all lanes, and whoever twists and waves in the air gets points for it.
public partial class SkeeStationController
{
    private const float TricksAbove = 0.75f, HigherPerLevel = 0.15f; // share of a jump's height, pitch

    /// <summary>No race: it goes on until too much was hit.</summary>
    [Authored] private bool endless = true;
    [Authored] private PushableButton modeButton;
    [Authored] private Text modeText;

    /// <summary>What the board says before a ride, during one, and until the poles are back after too many hits or a whole race.</summary>
    [Authored] private string polesHint = "", endlessHint = "", raceHint = "", crashHint = "", finishHint = "";

    /// <summary>How often its music plays until the fastest skier is there.</summary>
    [Authored] private float songsPerRace = 1f / 3f;

    // Metres that are clear before ramps and before the end.
    [Authored] private float preRampClearing = 5f, preFinishClearing = 5f;

    /// <summary>Over the way to the finish: metres from row to row, for who is slow and for who
    /// is fast, and how likely all lanes but one are blocked.</summary>
    [Authored] private Curve easyObstacleSpacingCurve, hardObstacleSpacingCurve, doubleObstacleChanceCurve;
    [Authored] private SceneObject finishLinePrefab;

    // Points for each centimetre and each degree.
    [Authored] private float headMoveTrickScoreFactor = 1f, headTurnTrickScoreFactor = 1f, handMoveTrickScoreFactor = 1f, handTurnTrickScoreFactor = 1f;
    [Authored] private int trickPointsPerTick = 10;
    [Authored] private int[] trickScoreThresholds = [360, 720, 1080];
    [Authored] private float trickScoreTickHapticRate = 600f, trickScoreTickHapticLength = 0.02f;
    [Authored] private SoundClip trickScoreTickClip, trickScoreThresholdClip, finishClip;
    [Authored] private OneShotEffect confetti;
    [Authored] private string trickLabel = "Trick Points";

    private ObjectPool<SkeeFinishLineController> finishLinePool;
    private Routine evaluateTricksCoroutine;
    private float maxFullRideDistance = float.PositiveInfinity;
    private int tricksScore;
    private bool isFinishInSight;

    private float MetresToGo => maxFullRideDistance - distanceTravelled;
    private bool IsRoomForRow => endless || (toNextRamp > preRampClearing && MetresToGo > preFinishClearing);

    private float ShareOfRace => Maths.Clamp01(distanceTravelled / maxFullRideDistance);
    private float DoubleRowChance => endless ? Maths.Lerp(doubleChance, doubleChance_Hard, Difficulty) : doubleObstacleChanceCurve.Evaluate(ShareOfRace);
    private float MetresToNextRow => endless
        ? Maths.Lerp(obstacleDistance, obstacleDistanceHard, Difficulty)
        : Maths.Lerp(easyObstacleSpacingCurve.Evaluate(ShareOfRace), hardObstacleSpacingCurve.Evaluate(ShareOfRace), Difficulty);

    private void ModeButton_OnPushed(PushableButton button)
    {
        if (IsRideInProgress) return;

        endless = !endless;
        ShowMode();
    }

    private void ShowMode()
    {
        ShowHint();
        RefreshScoreboard(0);
    }

    private void ShowHint() => modeText.Value = IsRideInProgress && !WaitsForPoles ? endless ? endlessHint : raceHint
        : CanRespawnPoles ? polesHint
        : numberOfHits >= numberOfHitsBeforeGameEnds ? crashHint
        : MetresToGo < 0f ? finishHint : polesHint;

    private void PrepareRace()
    {
        maxFullRideDistance = endless ? float.PositiveInfinity : MaxSpeed * musicClips[0].Length * songsPerRace;
        (tricksScore, isFinishInSight) = (0, false);
    }

    private void ExtendRace(float way)
    {
        toNextRamp = MathF.Max(toNextRamp - way, 0f);
        if (toNextRamp == 0f)
        {
            toNextRamp = rampSpacing;
            if (distanceTravelled > 0f && MetresToGo > preFinishClearing) MakeRampRow();
        }
    }

    /// <summary>Also below who flies.</summary>
    private void LayFinishLine()
    {
        if (isFinishInSight || MetresToGo > preFinishClearing) return;

        isFinishInSight = true;
        foreach (var treadmill in treadmills) treadmill.QueuePayload(finishLinePool.Fetch());
    }

    /// <summary>Nobody gets round them.</summary>
    private void MakeRampRow()
    {
        var row = Array.ConvertAll(treadmills, _ => MakeRamp());
        for (int i = 0; i < row.Length; i++)
        {
            row[i].SetNeighbours(row);
            treadmills[i].QueuePayload(row[i]);
        }
        toNextRow = treadmills[0].TotalTileTravelDistance + 1f; // they land where nothing is
    }

    private void FinishRace()
    {
        Celebrate();
        AudioManager.Instance.Play(finishClip, scoreboard.Transform.Position);
        WorldItem.Report(WorldEvents.ENDED);
        StopRide();
    }

    // ---- tricks ----

    private IEnumerator EvaluateTricks()
    {
        TrickTransformTracker head = new(Rig.CameraTransform, headMoveTrickScoreFactor, headTurnTrickScoreFactor);
        TrickTransformTracker[] trackers = [head, .. Rig.Hands.Select(h => new TrickTransformTracker(h.TrackedTransform, handMoveTrickScoreFactor, handTurnTrickScoreFactor))];
        int pointsAtLastTick = 0, level = 0, scoreBefore = tricksScore;
        yield return null;
        while (altitude > TricksAbove)
        {
            float moved = 0f;
            foreach (var tracker in trackers) moved += tracker.Update();
            int points = (int)moved;
            if (points - pointsAtLastTick > trickPointsPerTick)
            {
                pointsAtLastTick = points;
                ShakePoles(trickScoreTickHapticRate, trickScoreTickHapticLength);
                AudioManager.Instance.Play(trickScoreTickClip, treadmillWhirAudio.Transform.Position);
                WorldItem.Report(WorldEvents.SCORED);
                tricksScore = scoreBefore + points;
                RefreshScoreboard((int)distanceTravelled);
                if (level < trickScoreThresholds.Length && points >= trickScoreThresholds[level]) PlayTrickScoreThresholdEffect(level++);
            }
            yield return null;
        }
    }

    private void PlayTrickScoreThresholdEffect(int level)
    {
        AudioManager.Instance.Play(trickScoreThresholdClip, treadmillWhirAudio.Transform.Position, 1f, 1f + (HigherPerLevel * level));
        if (level == trickScoreThresholds.Length - 1) Celebrate();
    }

    private void Celebrate() => OneShotEffectManager.Instance.PlayEffect(confetti, jumpWindAudio.Transform.Position);

    /// <summary>Adds up how a head or a hand moves.</summary>
    private sealed class TrickTransformTracker(Transform transform, float perCentimetre, float perDegree)
    {
        private Vector3 prevPos = transform.LocalPosition;
        private Quaternion prevRot = transform.LocalRotation;
        private float total;

        public float Update()
        {
            total += (Vector3.Distance(transform.LocalPosition, prevPos) * 100f * perCentimetre) + (Quaternion.Angle(transform.LocalRotation, prevRot) * perDegree);
            (prevPos, prevRot) = (transform.LocalPosition, transform.LocalRotation);
            return total;
        }
    }
}
