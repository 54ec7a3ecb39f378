using QuillfenVR;

/// <summary>One of two weights. Whoever takes it wants the other one, too.</summary>
public class Dumbbell : PropertyItem, IWorksInPairs
{
    private static readonly PerWorld<List<Dumbbell>> All = new(static () => []);

    [Authored] private UniqueObjectData rack;

    /// <summary>How many of them the player holds.</summary>
    public static int CountHeld => All.Value.Count(static d => d.GrabbableItem.IsCurrInHand);

    GrabbableItem IWorksInPairs.Partner => Nearest?.GrabbableItem;
    Ray? IWorksInPairs.End => null;

    private Dumbbell Nearest
    {
        get
        {
            Dumbbell nearest = null;
            foreach (var other in All.Value)
                if (other != this && (nearest is null || Distance(other) < Distance(nearest))) nearest = other;
            return nearest;
        }
    }

    private float Distance(Dumbbell other) => Vector3.Distance(Transform.Position, other.Transform.Position);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        All.Value.Add(this);
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
    }

    protected override void OnDisabled()
    {
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        All.Value.Remove(this);
        base.OnDisabled();
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<DumbbellPairController>(rack) is { } home && home && home.IsActive) home.DumbbellGrabbed();
    }
}
