/*
 * Answers whether a snow figure wears everything it needs, and reports a change of state whenever
 * something is put on or taken off one of its attach points.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Somebody made of snow, who is complete with nose, hat and glasses.</summary>
public class SnowHumanController : PropertyItem
{
    [Authored] private AttachPoint noseAttachPoint, hatAttachPoint, glassesAttachPoint;

    private AttachPoint[] Points => [noseAttachPoint, hatAttachPoint, glassesAttachPoint];

    /// <summary>
    /// Each point must hold something, so nose and hat alone are not enough. An item without this
    /// component gives false.
    /// </summary>
    [SaveResultWhenSerialized]
    public static bool HasCompleteCostume(WorldItem item) =>
        item.GetPropertyItem<SnowHumanController>() is { } human && Array.TrueForAll(human.Points, static p => p.HasChildren);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var point in Points)
        {
            point.OnChildAttached += Point_OnChanged;
            point.OnChildDetached += Point_OnChanged;
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var point in Points)
        {
            point.OnChildAttached -= Point_OnChanged;
            point.OnChildDetached -= Point_OnChanged;
        }
    }

    /// <summary>
    /// What was put on or taken off may have changed the answer of HasCompleteCostume.
    /// </summary>
    private void Point_OnChanged(AttachPoint point, Attachment attachment) => StateChanged();
}
