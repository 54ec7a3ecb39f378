/*
 * Answers who the partner is afresh at each request, by a walk over the enabled things whose pair
 * text is equal, so the answer changes as they move.
 */
namespace QuillfenVR;

/// <summary>Its partner is the nearest other thing of the same pair.</summary>
public class OneOfAPair : Component, IWorksInPairs
{
    private static readonly PerWorld<List<OneOfAPair>> All = new(static () => []);

    [Authored] private string pair = "";

    Ray? IWorksInPairs.End => null;

    GrabbableItem IWorksInPairs.Partner
    {
        get
        {
            OneOfAPair nearest = null;
            // Only a strictly smaller distance replaces the one found, so at equal distances the
            // first on the list stays.
            foreach (var other in All.Value)
                if (other != this && other.pair == pair && (nearest is null || DistanceTo(other) < DistanceTo(nearest))) nearest = other;
            return nearest?.Get<GrabbableItem>();
        }
    }

    protected override void OnEnabled() => All.Value.Add(this);
    protected override void OnDisabled() => All.Value.Remove(this);

    private float DistanceTo(OneOfAPair other) => Vector3.Distance(Transform.Position, other.Transform.Position);
}
