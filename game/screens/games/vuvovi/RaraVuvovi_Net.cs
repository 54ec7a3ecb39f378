/// <summary>The guest's net: it slides and turns with the stick, and its bag trails behind.</summary>
public class RaraVuvovi_Net : Component
{
    /// <summary>Degrees a second.</summary>
    [Authored] private float rotationSpeed = 5f;

    /// <summary>How far it slides to the side, and how fast.</summary>
    [Authored] private float maxMoveDistance = 5f, moveSpeed = 5f;

    /// <summary>Each part of the bag follows the one before, the first one the head.</summary>
    [Authored] private Transform netHead;
    [Authored] private Transform[] netWiggleFollows = [];
    [Authored] private float netWiggleFollowSpeed = 5f;

    /// <summary>Played after rubbish was caught. Meanwhile no more gets in.</summary>
    [Authored] private ClipPlayer hitCooldownAnimation;

    private Collider2D mouth;

    public event Action<RaraVuvovi_Fish> OnCaughtFish;
    public event Action<RaraVuvovi_Trash> OnCaughtTrash;

    protected override void OnCreated() => mouth = Get<Collider2D>();

    protected override void OnEnabled()
    {
        mouth.OnEntered += Touch;
        foreach (var part in netWiggleFollows) part.Position = netHead.Position;
    }

    protected override void OnDisabled() => mouth.OnEntered -= Touch;

    protected override void OnFrame()
    {
        var stick = ConsoleGame.Stick;
        var way = stick == Vector2.Zero ? Vector2.Up : stick;
        float most = rotationSpeed * Time.Delta;
        Transform.Rotate(new Vector3(0f, 0f, Math.Clamp(Vector2.SignedAngle((Vector2)Transform.Up, way), -most, most)));

        var at = Vector2.MoveTowards((Vector2)Transform.LocalPosition, new Vector2(way.x * maxMoveDistance, 0f), moveSpeed * Time.Delta);
        Transform.LocalPosition = new Vector3(at.x, at.y, Transform.LocalPosition.z);

        var leader = netHead;
        foreach (var part in netWiggleFollows)
        {
            var halfway = ((Vector2)part.Position + (Vector2)leader.Position) * 0.5f;
            at = Vector2.MoveTowards((Vector2)part.Position, halfway, netWiggleFollowSpeed * Time.Delta);
            part.Position = new Vector3(at.x, at.y, part.Position.z);
            leader = part;
        }
    }

    private void Touch(Collider2D other)
    {
        if (other.Body is not { } body) return;

        if (body.Get<RaraVuvovi_Fish>() is { } fish)
        {
            fish.CleanupPFX();
            OnCaughtFish?.Invoke(fish);
            Destroy(fish.SceneObject);
        }
        else if (body.Get<RaraVuvovi_Trash>() is { } trash && !hitCooldownAnimation.IsPlaying)
        {
            trash.CleanupRipple();
            OnCaughtTrash?.Invoke(trash);
            Destroy(trash.SceneObject);
            hitCooldownAnimation.Play();
        }
    }
}
