/// <summary>A blow on a rock face: where on its texture, and the mark that it leaves.</summary>
public class RockInteractableHit
{
    public Vector2 textureCoord;

    /// <summary>The place in the world, and the way out of the rock there.</summary>
    public Vector3 place, normal;
    public float interactionSize;
    public Color interactionColor;
    public Sprite interactionSprite;

    /// <summary>The face is to feel different from now on, too.</summary>
    public bool forceColliderUpdate;
}

/// <summary>A rock face that tells where it is struck.</summary>
public class RockInteractable : Component
{
    public event Action<RockInteractableHit> onHitRockStart, onHitRockUpdate;
    public event Action onHitRockEnd;

    public void OnRockHitStart(RockInteractableHit hit) => onHitRockStart?.Invoke(hit);
    public void OnRockHitUpdate(RockInteractableHit hit) => onHitRockUpdate?.Invoke(hit);
    public void OnRockHitEnd() => onHitRockEnd?.Invoke();
}
