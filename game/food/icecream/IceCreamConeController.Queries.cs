/*
 * Answers yes-or-no questions about a world item, so that callers need not know whether it is a
 * cone. Each query finds the cone through Of and then reads one of two sources: the live attach
 * point for scoop counts and flavours, or the snowballs list, which ScoopAttached and
 * ScoopDetached keep, for syrups. Sauces are looked up in the contents of the top scoop or of the
 * whole item. Nothing here changes the cone.
 */
using QuillfenVR;
using QuillfenVR.Saving;

// What conditions and brains ask of a cone. An item without one answers no.
public partial class IceCreamConeController
{
    [SaveResultWhenSerialized] public static bool HasAnyContents(WorldItem item) => CountOn(item) > 0;
    /// <summary>
    /// Seven or more: a count of 6 gives no, 7 and 8 give yes.
    /// </summary>
    [SaveResultWhenSerialized] public static bool HasSevenScoops(WorldItem item) => CountOn(item) > 6;

    public static bool IsScoopWithAtLeastWIDManyScoops(WorldItem item, WorldItemData numberData)
    {
        // The number arrives as the name of an item data: a full name of "3" asks for three
        // scoops. A name that is no integer is logged and answered with no.
        if (int.TryParse(numberData.ItemFullName, out int number)) return IsScoopWithAtLeastIntManyScoops(item, number);

        Log.Info($"<color=yellow>Could not convert worldItemData.ItemFullName to Int32: </color>{numberData.ItemFullName}");
        return false;
    }

    /// <summary>
    /// The cone is asked for separately because CountOn gives 0 for other items, and 0 &gt;= 0
    /// would otherwise say yes when no scoops are asked for.
    /// </summary>
    public static bool IsScoopWithAtLeastIntManyScoops(WorldItem item, int numberOfScoops) => Of(item) is not null && CountOn(item) >= numberOfScoops;

    public static bool IsAtLeastIntManyScoopsOfWIDFlavor(WorldItem item, int numberOfScoops, WorldItemData iceCreamFlavor) =>
        (Of(item)?.attachPoint.AttachedPoints.Count(p => p.AttachItem.WorldItem.Data == iceCreamFlavor) ?? 0) >= numberOfScoops;

    /// <summary>
    /// A bare cone, or a top item that is no ice cream scoop, has no top scoop here, so the pattern
    /// fails and the answer is no.
    /// </summary>
    public static bool IsInTopScoopWithSauceWID(WorldItem item, WorldItemData sauceWID) =>
        sauceWID != null && Of(item)?.GetTopScoop() is { ContentsItem: { } contents } && contents.GetContentsRecursive().Contains(sauceWID);

    public static bool IsContainedInIceCreamConeOrTopSauceWithWID(WorldItem item, WorldItemData sauceWID) =>
        sauceWID != null
        && item.GetPropertyItem<ContentsItem>() is { } contents
        && (IsInTopScoopWithSauceWID(item, sauceWID) || contents.GetContentsRecursive().Contains(sauceWID));

    public static bool HasCorrectSnowConeOneSnowball(WorldItem item, WorldItemData majorityFluidData) =>
        Of(item)?.snowballs is [var only, ..] && SyrupOn(only) == majorityFluidData;

    /// <summary>In either order.</summary>
    public static bool HasCorrectSnowConeTwoSnowballs(WorldItem item, WorldItemData majorityFluidDataA, WorldItemData majorityFluidDataB) =>
        Of(item)?.snowballs is [var lower, var upper, ..]
        && ((SyrupOn(lower) == majorityFluidDataA && SyrupOn(upper) == majorityFluidDataB) || (SyrupOn(lower) == majorityFluidDataB && SyrupOn(upper) == majorityFluidDataA));

    private static WorldItemData SyrupOn(SnowballController snowball) => snowball.ParticleCollectionZone.MajorityFluidData;
    private static IceCreamConeController Of(WorldItem item) => item.GetPropertyItem<IceCreamConeController>();
    private static int CountOn(WorldItem item) => Of(item) is { } cone ? cone.attachPoint.AttachedPoints.Count : 0;
}
