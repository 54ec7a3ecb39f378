using System.Collections;

namespace QuillfenVR.Environment;

/// <summary>Measures a shore from above when its scene starts, for the ocean that washes it. Its object lies at the water's height.</summary>
public class SDFBakerVolume : Component
{
    /// <summary>What shapes the shoreline: beaches, rocks. They must reach below the water.</summary>
    [Authored] private Renderer[] includedMeshs = [];
    [Authored] private int textureWidth = 512, textureHeight = 256;
    [Authored] private SDFSliceAsset sdfSliceAsset;

    /// <summary>Shows the shore as soon as it is measured.</summary>
    [Authored] private PatchOcean ocean;

    private RenderTarget map;

    protected override void OnEnabled()
    {
        if (map == null) Start(BakeOnceMade());
    }

    protected override void OnDestroyed()
    {
        if (sdfSliceAsset is not null) sdfSliceAsset.Texture = null;
        Destroy(map);
    }

    /// <summary>Land that has never been shown before is still being shaped: until then the sea does without its shore.</summary>
    private IEnumerator BakeOnceMade()
    {
        do yield return null;
        while (Array.Exists(includedMeshs, static m => m is MeshRenderer { Mesh.IsMade: false }));

        Bake();
    }

    /// <summary>Call it again when part of the shore has moved.</summary>
    public void Bake()
    {
        if (includedMeshs.Length == 0) return;

        var area = Bounds.Around(includedMeshs.Select(static m => m.Bounds));
        var (center, half) = (area.center, area.extents);
        if (map == null) map = new RenderTarget(textureWidth, textureHeight, format: TextureFormat.RFloat);

        // An eye high above that looks straight down, its top to the north.
        var down = Matrix4x4.PositionRotationScale(new Vector3(center.x, area.Max.y + 1f, center.z), Quaternion.Euler(90f, 0f, 0f), Vector3.One).Inverse;
        var measure = new Material(Shader.Find("Height"));
        measure.SetFloat("_Level", Transform.Position.y);
        var commands = new CommandList("Shore");
        commands.SetTarget(map);
        commands.SetView(down, Projections.Orthographic(-half.x, half.x, -half.z, half.z, 0f, area.Size.y + 2f));
        commands.ClearTarget(depth: true, color: true, new Color(-1000f, 0f, 0f, 0f));
        foreach (var mesh in includedMeshs) commands.Draw(mesh, measure);
        commands.Run();

        (sdfSliceAsset.Position, sdfSliceAsset.Size, sdfSliceAsset.Texture) = (center, new Vector2(area.Size.x, area.Size.z), map);
        if (ocean != null) ocean.UpdateOceanMaterial();
    }
}
