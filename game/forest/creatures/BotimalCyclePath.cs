/*
 * Moves a Body from waypoint to waypoint in a coroutine started on enabling, one step a frame, and
 * ends after one round if loopPath is off.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Sends a robot animal round and round along a path. It rests before each round.</summary>
public class BotimalCyclePath : Component
{
    private const float Arrived = 0.1f, TurnsPerSecond = 5f;

    [Authored] private UniqueObjectData botToSendPathTo;
    [Authored] private QuillfenVR.Path path;
    [Authored] private float timeToWaitBeforeMoving = 1f;

    /// <summary>Metres a second.</summary>
    [Authored] private float movementSpeed = 1f;
    [Authored] private bool loopPath = true;

    protected override void OnEnabled() => Start(Ride());

    private IEnumerator Ride()
    {
        // Leaves other objects a frame to wake up before the animal is looked for.
        yield return null;

        var bot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Body>(botToSendPathTo);
        if (!bot) yield break;

        do
        {
            yield return Wait.Seconds(timeToWaitBeforeMoving);

            foreach (var waypoint in path.Waypoints)
                while (Vector3.Distance(bot.Position, waypoint.Position) > Arrived)
                {
                    // The step follows height too, while the heading drops it, so that the animal
                    // stays level on a slope. At 1 metre a second, a frame of 0.02 seconds moves
                    // it 0.02 metres; less way than that is not overshot.
                    var way = waypoint.Position - bot.Position;
                    var ahead = Quaternion.LookRotation(MathUtils.SetY(way, 0f), Vector3.Up);
                    bot.MoveTo(
                        bot.Position + Vector3.ClampLength(way, movementSpeed * Time.Delta),
                        Quaternion.Slerp(bot.Rotation, ahead, Maths.Clamp01(TurnsPerSecond * Time.Delta)));
                    yield return null;
                }
            yield return null;
        }
        while (loopPath);
    }
}
