namespace Tidewick.Engine;

/// <summary>Everything of a world that takes part in drawing at the moment. Kept also where nothing draws.</summary>
internal sealed class Stage
{
    private readonly List<Renderer> renderers = [];
    private readonly List<Camera> cameras = [];
    private readonly List<PropertyBlock> spareBlocks = [];
    private bool areLooseMeshesOld;

    public List<Renderer> Renderers => renderers;

    /// <summary>Active cameras in the order in which they draw.</summary>
    public List<Camera> Cameras => cameras;
    public List<Light> Lights { get; } = [];
    public List<SceneLook> Looks { get; } = [];
    public Material? Sky { get; set; }
    public List<CullingSphere> Spheres { get; } = [];
    public List<ClosedRoom> ClosedRooms { get; } = [];

    /// <summary>Meshes to be drawn in this frame only. A picture that is taken before the next frame's have come still shows them.</summary>
    public List<LooseMesh> LooseMeshes { get; } = [];

    /// <summary>Grows when something that throws shadows comes, goes or changes its ways.</summary>
    public int ShadowVersion { get; set; }

    /// <summary>The last frame with a picture that isn't drawn in each, such as a photo or the screen of a slow camera.</summary>
    public int FrameOfExtraPicture { get; set; } = -1;

    /// <summary>All that can be seen from a point in a closed room; null elsewhere.</summary>
    public Bounds? SeenFrom(Vector3 eye)
    {
        foreach (var room in ClosedRooms)
            if (room.SeenFrom(eye) is { } seen) return seen;
        return null;
    }

    public void Add(Renderer renderer)
    {
        renderer.StagePlace = renderers.Count;
        renderers.Add(renderer);
        ShadowVersion++;
    }

    public void Remove(Renderer renderer)
    {
        var last = renderers[^1];
        renderers[renderer.StagePlace] = last;
        last.StagePlace = renderer.StagePlace;
        renderers.RemoveAt(renderers.Count - 1);
        ShadowVersion++;
        if (renderer.IsVisible) TellSight(renderer, false);
    }

    public void Add(Camera camera)
    {
        cameras.Add(camera);
        SortCameras();
    }

    public void Remove(Camera camera) => cameras.Remove(camera);

    /// <summary>By their order numbers; among equals, those that draw into targets come before those that may show them.</summary>
    public void SortCameras()
    {
        for (int i = 1; i < cameras.Count; i++)
            for (int k = i; k > 0 && Rank(cameras[k]) < Rank(cameras[k - 1]); k--)
                (cameras[k], cameras[k - 1]) = (cameras[k - 1], cameras[k]);

        static long Rank(Camera c) => ((long)c.Order * 2) + (c.Target == null ? 1 : 0);
    }

    public void Add(ReadOnlySpan<Matrix4x4> places, Mesh mesh, Material material, int layer, int subMesh, PropertyBlock? values)
    {
        ForgetOldLooseMeshes();
        var kept = Keep(values);
        for (int i = 0; i < places.Length; i++) LooseMeshes.Add(new LooseMesh(mesh, places[i], material, layer, subMesh, kept, i));
    }

    /// <summary>Their frame is over.</summary>
    public void AgeLooseMeshes() => areLooseMeshesOld = true;

    public void ForgetOldLooseMeshes()
    {
        if (!areLooseMeshesOld) return;

        areLooseMeshesOld = false;
        for (int i = 0; i < LooseMeshes.Count; i++)
            if (LooseMeshes[i] is { Number: 0, Values: { } block }) spareBlocks.Add(block);
        LooseMeshes.Clear();
    }

    /// <summary>The frame is drawn: tells who came into view and who left it.</summary>
    public void TellSight(int frame)
    {
        AgeLooseMeshes();
        for (int i = 0; i < renderers.Count; i++)
        {
            var renderer = renderers[i];
            if (renderer.IsVisible != (renderer.SeenInFrame == frame)) TellSight(renderer, !renderer.IsVisible);
        }
        for (int i = 0; i < Spheres.Count; i++) Spheres[i].Refresh();
    }

    private static void TellSight(Renderer renderer, bool isVisible)
    {
        renderer.IsVisible = isVisible;
        var neighbours = renderer.SceneObject.Components;
        for (int i = 0; i < neighbours.Length; i++)
        {
            if (!neighbours[i].Class.HearsSight) continue;

            if (isVisible) Guard.Run(neighbours[i], static c => c.OnSeen());
            else Guard.Run(neighbours[i], static c => c.OnUnseen());
        }
    }

    /// <summary>Keeps values as they are now: the caller may reuse its block at once.</summary>
    private PropertyBlock? Keep(PropertyBlock? values)
    {
        if (values is null || values.IsEmpty) return null;

        var copy = spareBlocks.Count > 0 ? spareBlocks[^1] : new PropertyBlock();
        if (spareBlocks.Count > 0) spareBlocks.RemoveAt(spareBlocks.Count - 1);
        copy.CopyFrom(values);
        return copy;
    }
}

/// <summary>A mesh that is drawn in one frame only.</summary>
internal readonly record struct LooseMesh(Mesh Mesh, Matrix4x4 Place, Material Material, int Layer, int SubMesh, PropertyBlock? Values, int Number);
