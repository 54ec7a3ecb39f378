namespace Tidewick.Engine;

/// <summary>Soft dark patches where things stand on something; they fade as a thing is lifted.</summary>
internal sealed class ContactPatches
{
    private static readonly Material Patch = new(Shader.Find("Contact")!);

    private readonly DrawList list = new();

    public void Begin(Vector3 eye) => list.Begin(eye);
    public void Add(Renderer renderer) { }
    public void Finish(GraphicsDevice device) => list.Finish(device);
    public void Draw(GraphicsDevice device, Surface surface) { }
}
