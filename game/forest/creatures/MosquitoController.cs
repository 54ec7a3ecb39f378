/*
 * Sways its object around the place where it started, with one sine wave for each axis. OnStarted
 * draws a speed and a time offset for each axis, and OnFrame works out the position from the clock
 * alone, so no error adds up over time.
 */
using QuillfenVR;

/// <summary>Dances about its place, in a box as large as it is told.</summary>
public class MosquitoController : Component
{
    [Authored] private Vector3 maxDistanceFromOrigin = new(0.5f, 0.5f, 0.5f);
    [Authored] private MinMaxRangedFloat speedMinMax = new(1f, 4f);
    [Authored] private float minTimeOffset = 0.1f, maxTimeOffset = 1f;

    private Vector3 startPos, speed, timeOffset;

    protected override void OnStarted()
    {
        startPos = Transform.Position;
        speed = new Vector3(speedMinMax.GetRandomInRange(), speedMinMax.GetRandomInRange(), speedMinMax.GetRandomInRange());
        timeOffset = new Vector3(Offset(), Offset(), Offset());

        float Offset() => SharedRandom.Range(minTimeOffset, maxTimeOffset);
    }

    protected override void OnFrame()
    {
        float now = Time.Now;
        var way = new Vector3(MathF.Sin((now + timeOffset.x) * speed.x), MathF.Sin((now + timeOffset.y) * speed.y), MathF.Sin((now + timeOffset.z) * speed.z));
        // A sine lies between -1 and 1, so with the defaults it strays at most 0.5 from its start
        // on each axis.
        Transform.Position = startPos + Vector3.Scale(maxDistanceFromOrigin, way);
    }
}
