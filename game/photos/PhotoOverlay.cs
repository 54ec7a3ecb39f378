/// <summary>Lays something drawn over a photo: a frame, or a name.</summary>
public static class PhotoOverlay
{
    private static readonly PropertyName FrameTex = "_FrameTex", FrameArea = "_FrameArea";

    /// <param name="photo">It stays as it is.</param>
    /// <param name="drawn">Covers all of it, and leaves open what is to be seen.</param>
    /// <param name="material">Lays one over the other.</param>
    public static RenderTarget Make(Texture photo, Sprite drawn, Material material)
    {
        var both = new RenderTarget(photo.Width, photo.Height, depthBits: 0) { Name = photo.Name };
        var area = drawn.Uv; // its texture holds other pictures too
        material.SetTexture(FrameTex, drawn.Texture);
        material.SetVector(FrameArea, new(area.x, area.y, area.width, area.height));
        var steps = new CommandList("Draw over a photo");
        steps.Copy(photo, both);
        steps.SetTarget(both);
        steps.Cover(material);
        steps.Run();
        return both;
    }
}
