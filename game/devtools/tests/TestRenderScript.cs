/// <summary>Draws a few things in other materials into a picture of their own, by a list of commands and without a camera at work.</summary>
public class TestRenderScript : Component
{
    /// <summary>Only says from where, and may be off.</summary>
    [Authored] private Camera ViewpointCam;
    [Authored] private Transform VisorStuff;

    /// <summary>One for each thing, in their order.</summary>
    [Authored] private Material[] AllMaterials = [];
    [Authored] private RenderTarget RenderTexBoy;

    private readonly CommandList drawing = new("TestRenderScript");

    protected override void OnEnabled()
    {
        drawing.Clear();
        drawing.SetTarget(RenderTexBoy);
        drawing.SetView(ViewpointCam.WorldToCamera, ViewpointCam.Projection);
        drawing.ClearTarget(depth: true, color: true, Color.Black);
        foreach (var (thing, material) in VisorStuff.AllBelow<Renderer>().Zip(AllMaterials)) drawing.Draw(thing, material);
    }

    protected override void OnFrame() => drawing.Run();
}
