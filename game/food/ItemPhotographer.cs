using QuillfenVR;

/// <summary>Takes pictures of items as they are seen from their largest side, in the sun and with nothing around them.</summary>
public static class ItemPhotographer
{
    /// <summary>High above everything that could cast a shadow or stand behind them.</summary>
    private static readonly Vector3 Studio = new(0f, 400f, 0f);
    private const float Distance = 10f;

    /// <summary>A picture of the item, and on wish another of its back on the right. The item fills a share of it. Give the picture back.</summary>
    public static RenderTarget Shoot(WorldItem item, int size, bool withBack, float share = 1f)
    {
        var picture = RenderTarget.Borrow(withBack ? size * 2 : size, size, depthBits: 24);
        var renderers = Array.FindAll(item.AllBelow<Renderer>(), static r => r is MeshRenderer or SkinnedMeshRenderer && r.Bounds.extents != Vector3.Zero);
        if (renderers.Length == 0)
        {
            Log.Error($"Trying to waffle {item.Name} but the physicsItem bounds are zeroed out. Probably no colliders or incorrectly set up PhysicsItem", item);
            return picture;
        }
        var (position, rotation, side) = (item.Transform.Position, item.Transform.Rotation, LargestSide(item));
        for (int i = 0; i < (withBack ? 2 : 1); i++)
        {
            // The camera stays, and with it the sun over its shoulder: the item turns.
            item.Transform.SetPose(Studio, Quaternion.AngleAxis(180f * i, Vector3.Up) * side.Inverse);
            var bounds = renderers[0].Bounds;
            foreach (var renderer in renderers) bounds.Encapsulate(renderer.Bounds);
            Draw(renderers, bounds, picture, new Rect(i * size, 0, size, size), share);
        }
        item.Transform.SetPose(position, rotation);
        return picture;
    }

    private static void Draw(Renderer[] renderers, Bounds bounds, RenderTarget picture, Rect area, float share)
    {
        float half = MathF.Max(bounds.extents.x, bounds.extents.y) / share;
        var list = new CommandList("RenderWaffle()");
        list.SetTarget(picture);
        list.SetView(Matrix4x4.PositionRotationScale(bounds.center + (Vector3.Back * Distance), Quaternion.Identity, Vector3.One).Inverse,
            Projections.Orthographic(-half, half, -half, half, 0.1f, 2f * Distance));
        if (area.x == 0f) list.ClearTarget(depth: true, color: true);
        list.SetViewport(area);
        foreach (var renderer in renderers) list.Draw(renderer);
        list.Run();
    }

    /// <summary>How a camera looks at the item, in the item's own space.</summary>
    private static Quaternion LargestSide(WorldItem item)
    {
        var side = (item.GetPropertyItem<AttachItem>() ?? item.SceneObject.Add<AttachItem>()).GetDesiredProceduralAttachPointDirection(ProceduralAttachPointType.LargestSide);
        return side switch
        {
            ProceduralAttachPointDirection.Bottom => Quaternion.LookRotation(Vector3.Down, Vector3.Forward),
            ProceduralAttachPointDirection.Left => Quaternion.LookRotation(Vector3.Left, Vector3.Up),
            _ => Quaternion.Identity,
        };
    }
}
