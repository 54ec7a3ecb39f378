using QuillfenVR;
using QuillfenVR.Environment;

/// <summary>Takes pictures of items as they are seen from their largest side, in the light of a fine morning and with nothing around them.</summary>
public class ItemPhotographer : Component
{
    private const float Distance = 10f;

    private static ItemPhotographer studio;

    [Authored] private Camera waffleCam;

    /// <summary>Shines during pictures alone; then it is the only sun.</summary>
    [Authored] private Light waffleCamLight;

    /// <summary>Items hang there while they are photographed, whatever they are: the assimilator gives each the point it needs.</summary>
    [Authored] private AttachPoint waffleCamAttach;
    [Authored] private AttachItemAssimilator waffleCamAssimilator;

    /// <summary>Builds the studio, once: before anybody waits for a picture.</summary>
    public static void InitializeWaffleCam()
    {
        if (studio == null) studio = Assets.Load<ItemPhotographer>("Items/PhotoStudio").Copy(QuillfenVRStorage.Instance.Transform);
    }

    /// <summary>A picture of the item, and on wish another of its back on the right. Give it back.</summary>
    /// <param name="item">It hangs elsewhere meanwhile.</param>
    /// <param name="size">Pixels, of each side.</param>
    /// <param name="withBack">On the right.</param>
    /// <param name="share">How much of the picture the item fills.</param>
    /// <param name="problem">Told of an item that has no size.</param>
    public static RenderTarget Shoot(WorldItem item, int size, bool withBack, float share, string problem)
    {
        var picture = RenderTarget.Borrow(withBack ? size * 2 : size, size, depthBits: 24);
        var details = Array.FindAll(item.AllBelow<LODController>(), static d => !d.LevelOverridden);
        foreach (var detail in details) detail.OverrideLOD(useHigh: true);
        var renderers = Array.FindAll(item.AllBelow<Renderer>(), static r => r is MeshRenderer or SkinnedMeshRenderer && r.Enabled && r.Bounds.extents != Vector3.Zero);
        if (renderers.Length == 0) Log.Error(problem, item);
        else
        {
            InitializeWaffleCam();
            studio.Shoot(item, renderers, picture, size, withBack, share);
        }
        foreach (var detail in details) detail.ClearLODOverride();
        return picture;
    }

    private void Shoot(WorldItem item, Renderer[] renderers, RenderTarget picture, int size, bool withBack, float share)
    {
        var (parent, position, rotation) = (item.Transform.Parent, item.Transform.Position, item.Transform.Rotation);
        var point = waffleCamAssimilator.Assimilate(item);
        point.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        point.ForceAttachTo(waffleCamAttach, playEffects: false, mute: true);
        // The camera sees the side by which it hangs. That is right for a back, where things show their face; they lie on the others.
        float first = point.AttachItem.GetDesiredProceduralAttachPointDirection(ProceduralAttachPointType.LargestSide) == ProceduralAttachPointDirection.Back
            ? 0f
            : 180f;
        waffleCamLight.SceneObject.SetActive(true);
        EnvironmentFog.SetGlobalFogEnable(false);
        for (int i = 0; i < (withBack ? 2 : 1); i++)
        {
            // The camera stays, and with it the sun over its shoulder: the item turns.
            waffleCamAttach.Transform.LocalRotation = Quaternion.AngleAxis(first + (180f * i), Vector3.Up);
            Draw(renderers, Bounds.Around(renderers.Select(static r => r.Bounds)), picture, new Rect(i * size, 0, size, size), share);
        }
        EnvironmentFog.SetGlobalFogEnable(true);
        waffleCamLight.SceneObject.SetActive(false);
        point.ForceDetachFromParent(playEffects: false, mute: true);
        item.Transform.SetParent(parent);
        item.Transform.SetPose(position, rotation);
    }

    private void Draw(Renderer[] renderers, Bounds bounds, RenderTarget picture, Rect area, float share)
    {
        waffleCam.Transform.Position = bounds.center + (Vector3.Back * Distance);
        waffleCam.OrthographicSize = MathF.Max(bounds.extents.x, bounds.extents.y) / share;
        waffleCam.Aspect = 1f;
        var list = new CommandList("RenderWaffle()");
        list.SetTarget(picture);
        list.SetView(waffleCam.WorldToCamera, waffleCam.Projection);
        if (area.x == 0f) list.ClearTarget(depth: true, color: true);
        list.SetViewport(area);
        foreach (var renderer in renderers) list.Draw(renderer);
        list.Run();
    }
}
