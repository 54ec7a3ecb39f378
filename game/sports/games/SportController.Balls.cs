using QuillfenVR;
using QuillfenVR.Audio;

// Balls that are only there for a game: nobody fetches them back, and they go with a puff.
public abstract partial class SportController
{
    private const float WidestThrow = 2.5f, DeepestThrow = 0.5f; // metres

    [Authored] private OneShotEffect poofEffect;

    private readonly List<PhysicsItem> balls = [];

    protected PhysicsItem MakeBall(SceneObjectTemplateSpawner spawner)
    {
        var ball = spawner.SpawnObject().Get<PhysicsItem>();
        ball.Add<ItemRetrievalSettings>().SetRetrievedWhenDroppedSetting(false);
        ball.Add<LaidOutAnew>();
        balls.Add(ball);
        AudioManager.Instance.Play(manager.BallSpawnSound, spawner.Transform.Position, 1f, SharedRandom.Range(0.8f, 1.1f));
        return ball;
    }

    /// <summary>Once all is put away. A next game begins with new ones.</summary>
    protected void RemoveBallsLater()
    {
        TimeManager.CancelInvoke(RemoveBalls);
        TimeManager.Invoke(RemoveBalls, CleanUpSeconds);
    }

    public virtual void RemoveBalls()
    {
        TimeManager.CancelInvoke(RemoveBalls);
        foreach (var ball in balls)
        {
            if (!ball) continue;

            if (StaysInSport(ball)) Remove(ball);
            else Destroy(ball.Get<LaidOutAnew>()); // from now on it's the guest's
        }
        balls.Clear();
    }

    /// <summary>False for a ball that the guest has put away to keep it.</summary>
    protected virtual bool StaysInSport(PhysicsItem ball) => true;

    protected void Remove(PhysicsItem ball)
    {
        Puff(ball);
        Destroy(ball.SceneObject);
    }

    protected void Puff(PhysicsItem ball)
    {
        OneShotEffectManager.Instance?.PlayEffect(poofEffect, ball.Transform.Position);
    }

    /// <summary>No two throws go to the same spot. Most go near the middle.</summary>
    protected static Vector3 Scatter()
    {
        return new Vector3((Draw() - 0.5f) * WidestThrow, 0f, (Draw() - 0.5f) * DeepestThrow);

        static float Draw() => Maths.Noise(SharedRandom.Value, SharedRandom.Value);
    }

    protected static void Throw(PhysicsItem ball, Vector3 target, float speed)
    {
        ball.SetUseGravity(true); // the water may have carried it
        ball.PrimaryRigidbody.Velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(ball.PrimaryRigidbody, target, speed, out _);
    }
}
