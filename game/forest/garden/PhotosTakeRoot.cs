using QuillfenVR;

/// <summary>Photos grow, too, once they have been near the soil.</summary>
public class PhotosTakeRoot : ItemAssimilator
{
    public override void Admit(WorldItem worldItem)
    {
        if (worldItem.TryGet(out CameraPicture _) && !worldItem.TryGet(out PlantableItem _)) worldItem.Add<PlantableItem>();
    }
}
