/// <summary>Where a bird that flies along a path may sit.</summary>
public class LandingSpot
{
    [Authored] private Transform place;
    [Authored] private float radiusToConsiderLanding = 0.5f;

    /// <summary>How much farther along the path it takes off again.</summary>
    [Authored] private float amountToMoveCursorAfterLanding;

    public Transform Place => place;
    public float AmountToMoveCursorAfterLanding => amountToMoveCursorAfterLanding;

    public bool IsNear(Vector3 position) => Vector3.Distance(position, place.Position) <= radiusToConsiderLanding;
}
