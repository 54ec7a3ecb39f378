/// <summary>Feels the blows of a hammer, and tells.</summary>
public class HammerHittable : Component
{
    /// <summary>With the part that was struck, and where; the normal points out of it.</summary>
    public event Action<Collider, Vector3, Vector3> onHitByHammer;

    public void OnHammerHit(Collider struck, Vector3 point, Vector3 normal) => onHitByHammer?.Invoke(struck, point, normal);
}
