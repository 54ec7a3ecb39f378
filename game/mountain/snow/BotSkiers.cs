/*
 * Sends skiers down splines, each run a coroutine with a path and a speed drawn for it. OnFrame
 * starts a free skier at the top once enough time has passed since the last start; OnEnabled can
 * first set all of them off from random places. Travel notes the time of the start and marks its
 * skier as busy, and OnFrame chooses by these two.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Skiers on their runs. Each takes a run at random, and stands at the top again when the next one may start.</summary>
public class BotSkiers : Component
{
    // Set in the template.
    [Authored] private SplinePath[] Paths = [];
    [Authored] private SceneObject[] SkierObjects = [];

    /// <summary>Metres a second.</summary>
    [Authored] private float MinSpeed = 5f, MaxSpeed = 10f;

    /// <summary>Seconds.</summary>
    [Authored] private float MinTimeBetweenSkiiers = 2f;

    /// <summary>All are on their way at once.</summary>
    [Authored] private bool randomizeStartingPosition;

    private readonly List<BotSkier> skiers = [];
    /// <summary>
    /// So low that the first skier need not wait.
    /// </summary>
    private float previousSkiTime = float.MinValue;

    protected override void OnCreated()
    {
        foreach (var skier in SkierObjects)
        {
            skiers.Add(new(skier.Transform));
            skier.SetActive(false);
        }
    }

    protected override void OnEnabled()
    {
        if (!randomizeStartingPosition) return;

        foreach (var skier in skiers) Start(Travel(skier, SharedRandom.Value));
    }

    protected override void OnFrame()
    {
        if (Time.Now < previousSkiTime + MinTimeBetweenSkiiers || !skiers.Exists(static s => !s.Traveling)) return;

        Start(Travel(MathUtils.Random(skiers.FindAll(static s => !s.Traveling)), 0f));
    }

    private IEnumerator Travel(BotSkier skier, float progress)
    {
        previousSkiTime = Time.Now;
        var path = MathUtils.Random(Paths).GetOptimizedPath();
        float speed = SharedRandom.Range(MinSpeed, MaxSpeed);
        skier.Traveling = true;
        try
        {
            var last = skier.Transform.Position = path.GetPoint(progress);
            skier.Transform.SceneObject.SetActive(true);
            while (progress < 1f)
            {
                var place = path.GetPoint(progress);
                // On the first pass both places are the same and give no direction to look in, so
                // the skier keeps the rotation it had.
                if (place != last) skier.Transform.SetPose(place, Quaternion.LookRotation(place - last, Transform.Up));
                last = place;
                // Metres become a share of the path: 10 m/s for 0.02 s on 200 m adds 0.001.
                progress += speed * Time.Delta / path.SplineLength;
                // On a closed path the progress never stays at 1, so such a run has no end of its
                // own.
                if (progress >= 1f && path.IsLooping) progress -= 1f;
                yield return null;
            }
        }
        finally
        {
            // Makes the skier available to OnFrame again, also if the run breaks off with an
            // exception.
            skier.Traveling = false;
            skier.Transform.SceneObject.SetActive(false);
        }
    }

    private sealed class BotSkier(Transform transform)
    {
        public readonly Transform Transform = transform;
        public bool Traveling;
    }
}
