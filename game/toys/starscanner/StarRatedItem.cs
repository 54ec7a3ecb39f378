using QuillfenVR;

/// <summary>Every kind of item deserves one to five stars. Its name decides, unless somebody has judged it before.</summary>
public class StarRatedItem : PropertyItem
{
    private const string OverrideFolder = "WorldItemDataCollections/StarRatingOverrides";
    private const int MostStars = 5;

    private static readonly PerWorld<WorldItemDataCollection[]> Judged = new(static () => Assets.LoadAll<WorldItemDataCollection>(OverrideFolder));

    /// <summary>What has one star, what has two...</summary>
    public static WorldItemDataCollection[] RatingOverrideCollections => Judged.Value;

    public static int GetStarRatingOfWID1To5(WorldItemData kind)
    {
        int judged = Array.FindIndex(RatingOverrideCollections, c => c.Collection.Contains(kind));
        return judged >= 0 ? judged + 1 : Math.Abs(NameDraws.HashOf(kind.ItemFullName) % MostStars) + 1;
    }

    // ---- what conditions ask ----

    /// <summary>True of a thing with so many stars, and of a sandwich with such a slice.</summary>
    public static bool DoesHaveStarRating(WorldItem item, int rating) =>
        GetStarRatingOfWID1To5(item.Data) == rating
        || (item.GetPropertyItem<SandwichItem>() is { } sandwich && Array.Exists(sandwich.GetAllSlices(), s => GetStarRatingOfWID1To5(s.WorldItem.Data) == rating));

    /// <param name="rating">A kind that is named after a number.</param>
    public static bool DoesHaveWIDStarRating(WorldItem item, WorldItemData rating)
    {
        if (int.TryParse(rating.ItemFullName, out int stars)) return DoesHaveStarRating(item, stars);

        Log.Info("<color=yellow>Could not parse WID into an INT!</color>");
        return false;
    }
}
