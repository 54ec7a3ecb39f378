/*
 * Sends idle skiers one at a time along random spline paths, in either direction. SetUp prepares
 * the paths and figures once, OnFrame starts a Run at random intervals, and Run moves its skier
 * until it leaves the path, then parks it for reuse. The traveling flags and availableBots are
 * shared by these steps and must change together.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Skiers on a small mountain: now and then one sets out on a run, and keeps clear of the others.</summary>
public class MuseumBots : Component
{
    private const float Settling = 0.1f, LeastDistance = 0.00001f, BeforeSetUp = 0.01f; // share in a usual step, metres, seconds

    [Authored] private SplinePath[] Paths = [];

    /// <summary>Hosts with skis, or plain figures.</summary>
    [Authored] private SceneObject[] Bots = [];
    [Authored] private FloatRange SpeedRange = new(0.3f, 0.6f); // m/s
    [Authored] private FloatRange SpawnTimeRange = new(1f, 4f); // seconds
    [Authored] private FloatRange XOffsetRange; // metres

    /// <summary>Nearer than this they push each other away.</summary>
    [Authored] private float BotDistTol = 1f;
    [Authored] private float BotRepelPow = 1f;

    private BotSkier[] skiers = [];
    private SplinePathOptimized[] optimizedPaths = [];
    private float nextSkiTime;
    private int availableBots;

    private sealed class BotSkier(Transform transform)
    {
        public readonly Transform transform = transform;
        public bool traveling;
    }

    protected override void OnEnabled()
    {
        if (skiers.Length == 0) Start(SetUp());
    }

    protected override void OnDisabled()
    {
        // Runs cut short by disabling do not reach their own parking and counting, so all skiers
        // are parked and the count is made full again here.
        foreach (var skier in skiers) Park(skier);
        availableBots = skiers.Length;
    }

    private IEnumerator SetUp()
    {
        yield return Wait.Seconds(BeforeSetUp); // hosts have yet to be made

        nextSkiTime = Time.Now + SpawnTimeRange.Random();
        optimizedPaths = Array.ConvertAll(Paths, static p => p.GetOptimizedPath());
        skiers = Array.ConvertAll(Bots, SetUp);
        // Until this is set the count is zero, which keeps OnFrame from using paths and skiers not
        // yet made.
        availableBots = skiers.Length;
    }

    private BotSkier SetUp(SceneObject figure)
    {
        if (figure.GetBelow<Bot>() is { } bot)
        {
            var place = figure.GetBelow<BotPrefabIniter>() is { } maker ? maker.Transform.Parent : figure.Transform;
            bot.Transform.SetParent(Transform);
            bot.NestWithinObject(place, 0f, Bot.NestTypes.LockPositionAndRotation);
        }
        else (figure.Transform.LocalPosition, figure.Transform.LocalRotation, figure.Transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        figure.SetActive(false);
        return new BotSkier(figure.Transform);
    }

    protected override void OnFrame()
    {
        // At least one skier must be idle, or the search below would hand null to Run.
        if (availableBots < 1 || Time.Now < nextSkiTime) return;

        // Shuffling makes the first idle skier a random one; nothing relies on the order of the
        // array.
        MathUtils.Shuffle(skiers);
        Start(Run(Array.Find(skiers, static s => !s.traveling)));
        nextSkiTime = Time.Now + SpawnTimeRange.Random();
    }

    private IEnumerator Run(BotSkier skier)
    {
        float aside = XOffsetRange.Random();
        var path = MathUtils.Random(optimizedPaths);
        bool isBackwards = SharedRandom.Value > 0.5f;
        float progress = isBackwards ? 1f : 0f, speed = SpeedRange.Random() * (isBackwards ? -1f : 1f);
        var push = Vector3.Zero;
        availableBots--;
        skier.traveling = true;
        skier.transform.Position = path.GetPoint(progress);
        skier.transform.SceneObject.SetActive(true);
        while (progress is >= 0f and <= 1f)
        {
            var place = path.GetPoint(progress);
            var way = path.GetForward(progress) * (isBackwards ? -1f : 1f);
            if (way != Vector3.Zero) skier.transform.Rotation = Quaternion.LookRotation(way, Transform.Up);
            // Right is read after the turn, so the same offset puts skiers going opposite ways on
            // opposite sides of the path.
            place += skier.transform.Right * aside;
            skier.transform.Position = place;
            // Turns metres into a share of the path: 0.5 m/s for 0.02 s on 20 m adds 0.0005.
            progress += speed * Time.Delta / path.SplineLength;
            // A forward run on a loop wraps, 1.03 to 0.03, and goes on until disabled; a backward
            // one ends below 0.
            if (path.IsLooping && progress >= 1f) progress %= 1f; // however long a frame is
            // Eases towards the wanted push at the same rate whatever the frame time: 0.1 of the
            // gap in one usual step, 0.19 in two. The position was just set without the old push,
            // so that does not feed into the skier's own measurement.
            push = Vector3.Lerp(push, PushFor(skier), 1f - MathF.Pow(1f - Settling, Time.Delta / Time.UsualStep));
            skier.transform.Position = place + push;
            yield return null;
        }
        Park(skier);
        availableBots++;
    }

    private Vector3 PushFor(BotSkier skier)
    {
        var push = Vector3.Zero;
        foreach (var other in skiers)
        {
            if (other == skier || !other.traveling) continue;

            var way = skier.transform.Position - other.transform.Position;
            float distance = way.Length;
            // Grows evenly from nothing at BotDistTol: with the defaults, 0.25 m apart gives a
            // push of 0.75 m. The lower limit avoids dividing by almost zero when two skiers
            // coincide.
            if (distance < BotDistTol && distance > LeastDistance) push += way / distance * (BotRepelPow * (BotDistTol - distance) / BotDistTol);
        }
        return push;
    }

    private static void Park(BotSkier skier)
    {
        skier.traveling = false;
        if (skier.transform) skier.transform.SceneObject.SetActive(false);
    }
}
