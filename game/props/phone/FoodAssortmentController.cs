using QuillfenVR;

/// <summary>A platter with a heap of each thing.</summary>
public class FoodAssortmentController : Component
{
    [Authored] private AttachPoint[] heapAttaches = [];

    public AttachPoint[] HeapAttaches => heapAttaches;
}
