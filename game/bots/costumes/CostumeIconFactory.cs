using QuillfenVR;

/// <summary>Takes the pictures for a <see cref="CostumeDisplayGrid"/>: one of each part, side by side on one texture.</summary>
public class CostumeIconFactory : Component
{
    private const int SmallestAtlas = 256, LargestAtlas = 4096;
    private const float Margin = 0.72f, Depth = 4f;

    [Authored] private CostumeDisplayGrid grid;
    [Authored] private RenderTarget atlas;

    /// <summary>How parts are turned for the picture.</summary>
    [Authored] private Vector3 angleOffset = new(-14f, 24f, 0f);

    /// <summary>The side of the smallest square texture that holds so many pixels; zero if none does.</summary>
    public static Vector2 GetAtlasSize(int pixelsNeeded)
    {
        for (int side = SmallestAtlas; side <= LargestAtlas; side *= 2)
            if (side * side > pixelsNeeded) return new Vector2(side, side);

        Log.Error("<color=red>Fatal error:</color> This atlas would require a texture greater than 4096 x 4096 pixels");
        return Vector2.Zero;
    }

    protected override void OnStarted()
    {
        var pictures = new CommandList("CostumeIcons");
        pictures.SetTarget(atlas);
        pictures.ClearTarget(depth: true, color: true);
        int columns = (int)(atlas.Width / grid.IconSize.x), place = 0;
        foreach (var part in grid.PartOptionCollections.parts)
        {
            if (part == null) continue;

            pictures.SetViewport(new Rect(place % columns * grid.IconSize.x, place / columns * grid.IconSize.y, grid.IconSize.x, grid.IconSize.y));
            place++;
            if (SpawnUtils.GetBaseTemplate(part.prefab).GetBelow<MeshRenderer>(includeInactive: true) is { Mesh: { } mesh } renderer)
                Take(pictures, mesh, renderer.SharedMaterial ?? Material.Plain);
        }
        pictures.Run();
    }

    private void Take(CommandList pictures, Mesh mesh, Material material)
    {
        // Far above the ground, where neither shadows nor haze reach.
        var place = Transform.Position + (Vector3.Up * 50f);
        var turn = Quaternion.Euler(angleOffset.x, angleOffset.y, angleOffset.z);
        float half = mesh.Bounds.extents.Length * Margin;
        var view = Matrix4x4.PositionRotationScale(place - (Vector3.Forward * (0.5f * Depth)), Quaternion.Identity, Vector3.One).Inverse;
        pictures.SetView(view, Projections.Orthographic(-half, half, -half, half, 0f, Depth));
        pictures.Draw(mesh, Matrix4x4.PositionRotationScale(place - (turn * mesh.Bounds.center), turn, Vector3.One), material);
    }
}
