/// <summary>Takes pictures of things that nobody has made yet: their templates sit for them.</summary>
public static class ItemPortrait
{
    private const int Size = 224, Detail = 2;

    /// <summary>Leaves room around the thing, so that its edges stay soft.</summary>
    private const float ShareOfPicture = 0.94f, Distance = 10f;

    /// <summary>Shines through at soft edges.</summary>
    private static readonly Color Around = new(1f, 0.98f, 0.94f, 0f);

    /// <summary>Seen from the front, a little from the side and from above.</summary>
    private static readonly Quaternion View = Quaternion.Euler(24f, 24f, 0f);

    /// <summary>Null when there is nothing to see.</summary>
    public static Sprite Take(SceneObject template)
    {
        var renderers = Array.FindAll(template.AllBelow<Renderer>(includeInactive: true), r => r is MeshRenderer or SkinnedMeshRenderer && IsShown(r, template));
        if (renderers.Length == 0) return null;

        var worldToCamera = Matrix4x4.PositionRotationScale(template.Transform.Position + (View * Vector3.Back * Distance), View, Vector3.One).Inverse;
        var seen = Measure(renderers, worldToCamera);
        float half = MathF.Max(seen.extents.x, seen.extents.y) / ShareOfPicture;
        var (x, y) = (seen.center.x, seen.center.y);

        var large = RenderTarget.Borrow(Size * Detail, Size * Detail, depthBits: 24);
        var picture = new RenderTarget(Size, Size, depthBits: 0);
        var list = new CommandList(nameof(ItemPortrait));
        list.SetTarget(large);
        list.SetView(worldToCamera, Projections.Orthographic(x - half, x + half, y - half, y + half, 0.1f, 2f * Distance));
        list.ClearTarget(depth: true, color: true, Around);
        foreach (var renderer in renderers) list.Draw(renderer);
        list.Copy(large, picture);
        RunByDay(list);
        RenderTarget.GiveBack(large);
        return new Sprite(picture) { Name = template.Name };
    }

    /// <summary>Whatever the hour: the picture is kept.</summary>
    private static void RunByDay(CommandList list)
    {
        SceneLook now = SceneLook.Active, kept = new(), day = new();
        kept.Blend(now, now, 0f);
        now.Blend(day, day, 0f);
        list.Run();
        now.Blend(kept, kept, 0f);
    }

    /// <summary>A template is never awake, so only its own switches count.</summary>
    private static bool IsShown(Renderer renderer, SceneObject template)
    {
        if (!renderer.Enabled || renderer.Bounds.extents == Vector3.Zero) return false;

        for (var at = renderer.Transform; at != null && at.SceneObject != template; at = at.Parent)
            if (!at.SceneObject.ActiveSelf) return false;
        return true;
    }

    /// <summary>The box around all their points as the camera sees them.</summary>
    private static Bounds Measure(Renderer[] renderers, in Matrix4x4 worldToCamera)
    {
        Vector3 min = Vector3.One * float.MaxValue, max = -min;
        foreach (var renderer in renderers)
        {
            if (renderer is MeshRenderer { Mesh: { } mesh }) Include(mesh.Positions, worldToCamera * renderer.Transform.ToWorld);
            else Include(Corners(renderer.Bounds), worldToCamera);
        }
        return new((min + max) * 0.5f, (max - min) * 0.5f);

        void Include(ReadOnlySpan<Vector3> points, in Matrix4x4 toCamera)
        {
            foreach (var point in points)
            {
                var seen = toCamera.Point(point);
                (min, max) = (Vector3.Min(min, seen), Vector3.Max(max, seen));
            }
        }
    }

    private static Vector3[] Corners(Bounds box) =>
        [.. Enumerable.Range(0, 8).Select(i => box.center + Vector3.Scale(box.extents, new((i % 2 * 2) - 1, (i / 2 % 2 * 2) - 1, (i / 4 * 2) - 1)))];
}
