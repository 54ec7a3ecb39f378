namespace QuillfenVR;

/// <summary>A doorway between two areas of different temperature. What leaves it belongs to the side on which it is then.</summary>
public class TemperaturePortal : Component
{
    // Set in the scene.
    [Authored] private TemperatureItemCollectionZone collectionZone;

    /// <summary>The border runs through its object.</summary>
    [Authored] private BoxCollider boxColliderForBuildingPlane;

    /// <summary>Across the border, towards the first area, as the portal is turned.</summary>
    [Authored] private Vector3 planeNormal = Vector3.Forward;
    [Authored] private TemperatureGeneralArea generalArea1;

    /// <summary>The air on the other side. Unless set, that of the scene that is the active one by then.</summary>
    [Authored] private TemperatureGeneralArea generalArea2;

    private Plane dividingPlane;

    protected override void OnEnabled()
    {
        RebuildPlane();
        collectionZone.OnPropertyItemExited += PropertyExited;
    }

    protected override void OnDisabled() => collectionZone.OnPropertyItemExited -= PropertyExited;

    /// <summary>After the portal has moved.</summary>
    public void RebuildPlane() => dividingPlane = new Plane(Transform.ToWorldDirection(planeNormal.Normalized), boxColliderForBuildingPlane.Transform.Position);

    private void PropertyExited(TemperatureItem item)
    {
        if (!item.IsActive) return; // it was put away, and finds its area when it comes back

        var otherArea = generalArea2 != null ? generalArea2 : TemperatureManager.Instance.ActiveTemperatureScene;
        var target = dividingPlane.DistanceTo(item.Transform.Position) > 0f ? generalArea1 : otherArea;
        var current = item.GetCurrentTemperatureArea();
        if (current == null) Log.Warning($"TemperatureItem had a null current area when it was changed: {item}", item.SceneObject);
        if (target == null || target == current) return;

        if (current != null && !current.RemoveTemperatureItem(item, findReplacement: false))
            Log.Warning($"Failed to remove {item.Name} from temp area {current.Name}");
        target.AddTemperatureItem(item);
        item.WakeUpSetToNonEquilibrium();
    }
}
