/// <summary>Where the river leaves the picture, and takes along what nobody caught.</summary>
public class RaraVuvovi_KillZone : Component
{
    private Collider2D zone;

    /// <summary>
    /// Raised before the fish is destroyed, so listeners can still read it and take it off their
    /// lists.
    /// </summary>
    public event Action<RaraVuvovi_Fish> OnKillFish;
    public event Action<RaraVuvovi_Trash> OnKillTrash;

    protected override void OnCreated() => zone = Get<Collider2D>();
    protected override void OnEnabled() => zone.OnEntered += Touch;
    protected override void OnDisabled() => zone.OnEntered -= Touch;

    private void Touch(Collider2D other)
    {
        // Colliders without a body are passed over.
        if (other.Body is not { } body) return;

        if (body.Get<RaraVuvovi_Fish>() is { } fish)
        {
            // The effects hang on the fish, so they are moved to its parent first, or they would
            // vanish with it.
            fish.CleanupPFX();
            OnKillFish?.Invoke(fish);
            Destroy(fish.SceneObject);
        }
        else if (body.Get<RaraVuvovi_Trash>() is { } trash)
        {
            trash.CleanupRipple();
            OnKillTrash?.Invoke(trash);
            Destroy(trash.SceneObject);
        }
    }
}
