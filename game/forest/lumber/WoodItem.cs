using QuillfenVR;

/// <summary>Makes an item wooden, for good.</summary>
public class WoodItem : PropertyItem
{
    private const string WoodPath = "Materials/WoodTest";

    protected override void FlexibleAwake()
    {
        if (TryGet(out ShrubItem shrub)) DestroyNow(shrub); // what is to be wood must be itself again
        var wood = Assets.Load<Material>(WoodPath);
        foreach (var renderer in AllBelow<MeshRenderer>(includeInactive: true))
        {
            var planks = new Material[Math.Max(renderer.SharedMaterials.Length, 1)];
            Array.Fill(planks, wood);
            renderer.SharedMaterials = planks;
        }
    }
}
