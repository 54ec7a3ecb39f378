namespace QuillfenVR.UI;

/// <summary>How pointing reaches the elements.</summary>
public partial class UIContext
{
    /// <summary>Sends an event to what lies at a point; gives the element that took it, or none.</summary>
    public UIElement SendInteractionEvent(Vector3 point, UIInteractionEvent interaction)
    {
        SetDirty();
        return container == null ? null : SendInteractionEventToContainer(container, point, interaction);
    }

    /// <summary>The point is in the container's own space.</summary>
    public static UIElement SendInteractionEventToContainer(UIContainer container, Vector3 point, UIInteractionEvent interaction)
    {
        if (!container.IsUIEnabled || !container.HitTest((Vector2)point, out var hit)) return null;
        if (hit is not UIContainer inner) return SendInteractionEventToElement(hit, point, interaction);

        var place = inner.Transform.LocalPosition;
        return SendInteractionEventToContainer(inner, new Vector3(point.x - place.x, point.y - place.y, point.z), interaction);
    }

    public static UIElement SendInteractionEventToElement(UIElement element, Vector3 point, UIInteractionEvent interaction)
    {
        if (!element.IsInteractable || !element.IsUIEnabled || !element.HitTest((Vector2)point)) return null;

        element.HandleInteractionEvent(point, interaction);
        return element;
    }

    /// <summary>Where a ray through a pixel meets an object's plane, in that object's space.</summary>
    public static bool RayCastScreenPointToLocalPoint(Camera camera, Transform plane, Vector2 screenPoint, out Vector3 local)
    {
        local = default;
        if (camera == null) return false;

        var ray = camera.ViewportRay(new Vector2(screenPoint.x / camera.PixelWidth, screenPoint.y / camera.PixelHeight));
        float slope = Vector3.Dot(plane.Forward, ray.direction);
        if (MathF.Abs(slope) < 1e-6f) return false;

        float distance = Vector3.Dot(plane.Forward, plane.Position - ray.origin) / slope;
        local = plane.ToLocalPoint(ray.At(distance));
        return distance > 0f;
    }

    /// <summary>Where the main camera's pixel falls on this screen, if it does.</summary>
    public bool ScreenPointToContextPoint(Vector2 screenPoint, out Vector3 contextPoint)
    {
        contextPoint = default;
        if (!RayCastScreenPointToLocalPoint(Camera.Main, proxy != null ? proxy.Transform : Transform, screenPoint, out var local)) return false;

        var size = CalculateUnitSize();
        var point = proxy != null ? proxy.LocalPointToNormalizedInputPoint(local) : new Vector3(local.x / size.x, local.y / size.y, 0f);
        if (point.x < 0f || point.x >= 1f || point.y < 0f || point.y >= 1f) return false;

        contextPoint = new Vector3(point.x * size.x, point.y * size.y, 0f);
        return true;
    }
}
