using QuillfenVR;

/// <summary>Turns the item that it sits on into a waffle.</summary>
public class ConvertToWaffleItem : PropertyItem
{
    [Authored] private bool instant = true;

    protected override void OnStarted()
    {
        var waffle = ConvertToWaffle();
        if (waffle.Get<Body>() is { } body) body.IsKinematic = true;
    }

    public WaffleItem ConvertToWaffle()
    {
        var waffle = SpawnUtils.SpawnFromTemplate(Assets.Load<WaffleItem>("Items/Waffle"), Transform.Position, Transform.Rotation, Transform.Parent);
        var kind = WorldItem.Data;
        waffle.RenderItemToWaffle(WorldItem, instant);
        waffle.Get<ContentsItem>().SetContent(kind);
        return waffle;
    }
}
