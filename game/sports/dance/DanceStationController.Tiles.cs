namespace QuillfenVR;

// The tiles, which rise along the track in time with the song: a ring, of which the topmost always comes back at the bottom.
public partial class DanceStationController
{
    /// <summary>Metres along the track. The dancer is judged at 0.</summary>
    [Authored] private float tileStartY = -1f, tileEndY = 1f, tileSize = 0.2f;

    /// <summary>Seconds; the window begins at the line.</summary>
    [Authored] private float flashLead = 0.25f, flashDuration = 0.5f, poseEvaluationWindow = 0.2f;
    [Authored] private Transform tileTrack;
    [Authored] private DancePoseTileController tilePrefab;

    /// <summary>The tiles from the bottom up.</summary>
    private readonly List<DancePoseTileController> tiles = [];
    private readonly List<float> initialTileYs = [];

    private List<DancePose> poseList; // of a level; none at random
    private bool skipEveryOtherBeat;
    private int numPossibleHeadPoses, numPossibleHandPoses;
    private float tilesAt; // the beat up to which they have come

    private void ComputeTiming()
    {
        beatDuration = (Level is { } level ? level.BeatsPerPose : 2) * 60f / Song.Bpm;
    }

    private float TileSpeed => tileSize / beatDuration;

    private void LayTiles()
    {
        int lowest = (int)MathF.Ceiling((tileStartY / tileSize) - 0.499f), highest = (int)MathF.Floor((tileEndY / tileSize) + 0.499f);
        for (int place = lowest; place <= highest; place++)
        {
            var tile = SpawnUtils.SpawnFromTemplate(tilePrefab, parent: tileTrack);
            tile.Transform.SetLocalPose(new(0f, place * tileSize, 0f), Quaternion.Identity);
            tile.Transform.LocalScale = Vector3.One;
            tiles.Add(tile);
            initialTileYs.Add(place * tileSize);
        }
    }

    /// <summary>The first pose comes to the line with the song's first beat.</summary>
    private void ResetTiles()
    {
        tilesAt = -BeatsOfCountIn;
        for (int i = 0; i < tiles.Count; i++)
        {
            tiles[i].Transform.LocalPosition = new(0f, initialTileYs[i], 0f);
            PrepareTile(tiles[i], (int)MathF.Round(-initialTileYs[i] / tileSize) - BeatsOfCountIn);
        }
    }

    private void PrepareTile(DancePoseTileController tile, int beat)
    {
        tile.ResetState(beat);
        tile.SetPose(FindPose(beat));
        tile.UpdateSymbols();
    }

    private DancePose FindPose(int beat)
    {
        if (beat < 0) return null;
        if (poseList is not null) return beat < poseList.Count ? poseList[beat] : null;
        return skipEveryOtherBeat && beat % 2 == 1 ? null : DancePose.CreateRandomPose(numPossibleHeadPoses, numPossibleHandPoses);
    }

    /// <summary>They go by the song, however long a frame takes.</summary>
    private void UpdateTiles()
    {
        float step = MathF.Max(0f, rhythmicTime - tilesAt) * tileSize;
        tilesAt = MathF.Max(tilesAt, rhythmicTime);
        float flashStartY = -flashLead * TileSpeed, poseEvalEndY = poseEvaluationWindow * TileSpeed;
        for (int i = 0; i < tiles.Count; i++)
        {
            var tile = tiles[i];
            float before = tile.Transform.LocalPosition.y, now = before + step;
            if (i == tiles.Count - 1 && now >= tileEndY + (tileSize * 0.5f))
            {
                BringToBottom(tile);
                return;
            }
            if (now >= flashStartY && before < flashStartY) tile.Flash(flashDuration);
            if (tile.Pose is not null && now >= 0f && before <= poseEvalEndY) Judge(tile, isLast: now > poseEvalEndY);
            tile.Transform.LocalPosition = new(0f, now, 0f);
        }
    }

    private void BringToBottom(DancePoseTileController tile)
    {
        tile.Transform.LocalPosition = new(0f, tiles[0].Transform.LocalPosition.y - tileSize, 0f);
        PrepareTile(tile, tiles[0].TargetBeatIndex + 1);
        tiles.RemoveAt(tiles.Count - 1);
        tiles.Insert(0, tile);
    }

    private void Judge(DancePoseTileController tile, bool isLast)
    {
        if (!tile.IsCorrect)
        {
            var (head, right, left) = EvaluatePose(tile.Pose);
            tile.Evaluate(head, right, left);
            if (tile.IsCorrect) HandleTileClear();
        }
        tile.UpdateSymbols();
        if (!isLast || tile.IsCorrect) return;

        clearStreak = 0;
        UpdateClearStreakText();
    }
}
