using QuillfenVR;

/// <summary>Soil takes a plant wherever there is room for the smallest that it can be.</summary>
public class AttachPointPlantPatchModifier : AttachPointSurfaceModifier
{
    [Authored] private PlantPatchController plantPatch;

    public override bool CanAcceptChild(AttachPoint childPoint)
    {
        if (!childPoint.AttachItem.TryGet(out PlantableItem newcomer)) return false;

        var place = AttachPoint.Transform.ToLocalPoint(childPoint.AttachItem.Transform.Position);
        foreach (var plant in plantPatch.Plants)
        {
            if (plant == null || plant == newcomer) continue;

            var way = plant.Transform.LocalPosition - place;
            float room = plant.MinRadius + newcomer.MinRadius;
            if (new Vector2(way.x, way.y).LengthSquared < room * room) return false;
        }
        return true;
    }
}
