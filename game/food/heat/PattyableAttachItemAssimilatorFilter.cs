using QuillfenVR;

/// <summary>Lets in food that there is some left of, and certain other things.</summary>
public class PattyableAttachItemAssimilatorFilter : AttachItemAssimilatorFilter
{
    [Authored] private int minNumberOfBitesRemaining = 1;
    [Authored] private List<WorldItemData> allowedNonEdibles = [];

    public override bool ShouldAssimilate(WorldItem worldItem) =>
        allowedNonEdibles.Contains(worldItem.Data)
        || (worldItem.GetPropertyItem<EdibleItem>() is { } food && food.NumOfBitesRemaining >= minNumberOfBitesRemaining);
}
