using QuillfenVR;

/// <summary>Leaves out mitts, which know themselves where they are worn.</summary>
public class NonMittAttachItemAssimilatorFilter : AttachItemAssimilatorFilter
{
    public override bool ShouldAssimilate(WorldItem worldItem) => worldItem.GetPropertyItem<MittBase>() == null;
}
