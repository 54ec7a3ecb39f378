/*
 * Decides whether a plant may be set into the soil, and searches outwards from a place for a free
 * spot. Both ways end in HasRoom, which measures in the soil's own space against the plants listed
 * by PlantPatchController. Items that aren't plants are refused.
 */
using QuillfenVR;

/// <summary>Soil takes a plant wherever there is room for the smallest that it can be.</summary>
public class AttachPointPlantPatchModifier : AttachPointSurfaceModifier
{
    private const float BetweenTries = 0.015f, GoldenAngle = 137.5f;
    private const int Tries = 300; // as far as a quarter of a metre away

    [Authored] private PlantPatchController plantPatch;

    public override bool CanAcceptChild(AttachPoint childPoint) =>
        childPoint.AttachItem.TryGet(out PlantableItem newcomer) && HasRoom(newcomer, AttachPoint.Transform.ToLocalPoint(childPoint.AttachItem.Transform.Position));

    public override Vector3? FindRoom(AttachItem item, Vector3 place)
    {
        if (!item.TryGet(out PlantableItem newcomer)) return null;

        var middle = AttachPoint.Transform.ToLocalPoint(place);
        for (int i = 0; i < Tries; i++)
        {
            // Try 0 is the place itself, then a spiral leads outwards: try 100 lies 10 * 0.015 =
            // 0.15 m away before Within is applied.
            var there = Within(middle + (Quaternion.Euler(0f, 0f, i * GoldenAngle) * Vector3.Right * (MathF.Sqrt(i) * BetweenTries)));
            if (HasRoom(newcomer, there)) return AttachPoint.Transform.ToWorldPoint(there);
        }
        return null;
    }

    private bool HasRoom(PlantableItem newcomer, Vector3 place)
    {
        foreach (var plant in plantPatch.Plants)
        {
            // A plant that already stands here must not block its own move.
            if (plant == null || plant == newcomer) continue;

            var way = plant.Transform.LocalPosition - place;
            float room = plant.MinRadius + newcomer.MinRadius;
            // Comparing squares spares a root: smallest radii of 0.03 and 0.02 need 0.05, and
            // exactly that is enough.
            if (new Vector2(way.x, way.y).LengthSquared < room * room) return false;
        }
        return true;
    }
}
