using System.Collections;
using QuillfenVR;

/// <summary>Turns the item that it sits on into a waffle, which stays where it is until somebody takes it.</summary>
public class ConvertToWaffleItem : PropertyItem, IBecomesAnother
{
    private static readonly PerWorld<Routine> conversion = new();

    [Authored] private bool instant = true;

    private bool isWaiting;

    private static WaffleItem Waffle => Assets.Load<WaffleItem>("Items/Waffle");
    SceneObject IBecomesAnother.Becomes => Waffle.SceneObject;

    protected override void OnStarted()
    {
        base.OnStarted();
        if (instant) Convert();
        else Start(ConvertInTurn());
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (isWaiting) Start(ConvertInTurn()); // the place slept before it was its turn
    }

    /// <summary>Several at once would be felt.</summary>
    private IEnumerator ConvertInTurn()
    {
        isWaiting = true;
        do yield return null; // by then, its place has noted what lies there
        while (conversion.Value is { IsRunning: true });

        isWaiting = false;
        Convert();
    }

    private void Convert()
    {
        bool stays = instant || Get<Body>() is not { IsKinematic: false }; // what came back to a place that was taken lies beside it
        if (ConvertToWaffle().Get<Body>() is { } body) body.IsKinematic = stays;
    }

    public WaffleItem ConvertToWaffle()
    {
        var waffle = SpawnUtils.SpawnFromTemplate(Waffle, Transform.Position, Transform.Rotation, Transform.Parent);
        if (Origin.Of(WorldItem) is { } place) Origin.Set(waffle.WorldItem, place);
        var kind = WorldItem.Data;
        conversion.Value = waffle.RenderItemToWaffle(WorldItem, instant);
        waffle.Get<ContentsItem>().SetContent(kind);
        return waffle;
    }
}
