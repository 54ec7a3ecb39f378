using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>The balls of one candle, made once. They fly where the candle is now, not where it came from.</summary>
public class CandleBursts(RomanCandleBurstController ball, int count)
{
    private ObjectPool<RomanCandleBurstController> pool;
    private SceneObject home;

    /// <summary>Takes its time, once.</summary>
    public void Prepare(Component candle)
    {
        if (home)
        {
            home.Transform.SetParent(candle.GetTransientSceneRoot());
            return;
        }
        home = new("RomanCandleBursts", candle.GetTransientSceneRoot());
        pool = new(ball, count, home.Transform);
    }

    public void Shoot(Component candle, Transform from)
    {
        Prepare(candle);
        pool.Fetch(from.Position, from.Rotation).Shoot(pool);
    }

    public void Destroy() => EngineObject.Destroy(home);
}
