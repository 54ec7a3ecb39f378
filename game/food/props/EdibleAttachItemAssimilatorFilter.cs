using QuillfenVR;

/// <summary>Lets in food that there is some left of.</summary>
public class EdibleAttachItemAssimilatorFilter : AttachItemAssimilatorFilter
{
    [Authored] private int minNumberOfBitesRemaining = 1;

    public override bool ShouldAssimilate(WorldItem worldItem) =>
        worldItem.GetPropertyItem<EdibleItem>() is { } food && food.NumOfBitesRemaining >= minNumberOfBitesRemaining;
}
