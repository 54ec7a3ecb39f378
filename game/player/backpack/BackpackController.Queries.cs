/*
 * Answers yes-or-no questions about a backpack that is handed over as a plain world item. Of finds
 * the controller on that item, and ItemsIn lists what hangs in its inventory and film slots, only
 * the first item of each occupied one. An item without a controller counts as not taken out and as
 * empty, so each question about it gets false.
 */
using QuillfenVR;

// What conditions and brains ask about it.
public partial class BackpackController
{
    public static bool IsTakenOut(WorldItem backpackWorldItem) => Of(backpackWorldItem) is { IsDeployed: true };
    public static bool IsOutAndNotHeld(WorldItem backpackWorldItem) => Of(backpackWorldItem) is { IsDeployedAndNotHeld: true };

    /// <summary>
    /// The count never drops below one: asked for 0, an empty backpack still gives false, since 0
    /// &gt;= 1 fails. Two matching items satisfy 2 but not 3.
    /// </summary>
    public static bool DoesContainItem(WorldItem backpackWorldItem, WorldItemData desiredItem, int desiredCount) =>
        ItemsIn(backpackWorldItem).Count(i => ReferenceEquals(i.Data, desiredItem)) >= Math.Max(desiredCount, 1);

    public static bool DoesContainUniqueObject(WorldItem backpackWorldItem, UniqueObjectData uniqueObject) =>
        ItemsIn(backpackWorldItem).Any(i => i.Get<UniqueObject>() is { } unique && ReferenceEquals(unique.UniqueObjectData, uniqueObject));

    public static bool DoesContainPictureOf(WorldItem backpackWorldItem, WorldItemData desiredPictureSubject) =>
        ItemsIn(backpackWorldItem).Any(i => CameraPicture.DoesContainSubject(i, desiredPictureSubject));

    public static bool DoesContainPictureTakenNear(WorldItem backpackWorldItem, UniqueObjectData takenNear, float maxDistance) =>
        ItemsIn(backpackWorldItem).Any(i => CameraPicture.WasTakenNearLocation(i, takenNear, maxDistance));

    private static BackpackController Of(WorldItem item) => item.GetPropertyItem<BackpackController>();

    /// <summary>Photos on the film count too; what sits in the pockets belongs to the backpack.</summary>
    private static IEnumerable<WorldItem> ItemsIn(WorldItem backpackWorldItem) =>
        Of(backpackWorldItem) is not { } backpack
            ? []
            : backpack.inventory.Concat(backpack.photoFilm.AttachPoints).Where(static p => p.HasChildren).Select(static p => p.FirstAttachedItem.WorldItem);
}
