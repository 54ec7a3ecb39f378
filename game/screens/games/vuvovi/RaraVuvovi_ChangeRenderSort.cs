/// <summary>Gives what is drawn here its place among the blended things around it.</summary>
public class RaraVuvovi_ChangeRenderSort : Component
{
    [Authored] private int sortingOrder;

    protected override void OnCreated() => Get<Renderer>().SortingOrder = sortingOrder;
}
