/// <summary>Finds colliders that move without a body, which is slow and pushes nothing.</summary>
public class FindUnsyncedColliders : Component
{
    private const float SmallestWay = 0.001f, SmallestTurn = 0.01f;

    /// <summary>
    /// Seconds between two checks. Movement is measured from one check to the next.
    /// </summary>
    [Authored] private float checkInterval = 0.1f;

    private readonly Dictionary<Collider, (Vector3 Position, Quaternion Rotation)> colliders = [];
    /// <summary>
    /// Lies before time zero, so at 0.1 seconds' interval the first frame already checks.
    /// </summary>
    private float lastCheck = -1f;

    protected override void OnEnabled()
    {
        // Begins afresh at each enabling; a collider made later is not watched until the next one.
        colliders.Clear();
        foreach (var collider in World.Current.Scenes.FindAll<Collider>())
            if (!collider.Body) colliders[collider] = (collider.Transform.Position, collider.Transform.Rotation);
    }

    protected override void OnFrame()
    {
        if (Time.Now < lastCheck + checkInterval) return;

        lastCheck = Time.Now;
        // Walks a copy, as the loop removes and rewrites entries.
        foreach (var (collider, last) in colliders.ToArray())
        {
            if (!collider || collider.Body)
            {
                colliders.Remove(collider);
                continue;
            }
            var place = collider.Transform;
            if (collider.IsActive && Vector3.Distance(place.Position, last.Position) >= SmallestWay)
                Log.Info($"{collider.Name} moved, not under rigidbody", collider);
            else if (collider.IsActive && Quaternion.Angle(place.Rotation, last.Rotation) >= SmallestTurn)
                Log.Info($"{collider.Name} rotated, not under rigidbody", collider);
            // Noted for inactive colliders too, so a move made while switched off isn't reported
            // once they are on again.
            colliders[collider] = (place.Position, place.Rotation);
        }
    }
}
