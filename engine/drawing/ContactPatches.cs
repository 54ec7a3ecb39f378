namespace Tidewick.Engine;

/// <summary>Soft dark patches where things stand on something. They fade as a thing is lifted, and bend over whatever lies below it.</summary>
internal sealed class ContactPatches
{
    private const float LargestFoot = 2.5f, Strength = 0.55f;
    private const float Standing = 0.7f; // how far up its top points
    private static readonly Material Patch = new(Shader.Find("Contact")!);
    private static readonly Mesh Box = MakeBox();

    private readonly DrawList list = new();
    private readonly PropertyBlock values = new();
    private Vector4[] feet = new Vector4[64];
    private Vector3 eye;

    public void Begin(Vector3 from)
    {
        eye = from;
        list.Begin(from);
        values.SetVectorArray("_Foot", feet);
    }

    public void Add(MeshRenderer thing)
    {
        if (thing.Shadows != ShadowMode.On || thing.Mesh == null || thing.SceneObject.IsStatic && thing.Bounds.extents.x > LargestFoot) return;

        var box = thing.Bounds;
        float size = MathF.Max(box.extents.x, box.extents.z), height = box.extents.y * 2f;
        // Too small to be seen from here, or too large to have a foot: ground, walls, hills.
        if (size > LargestFoot || box.DistanceSquared(eye) > size * size * 1600f) return;

        var transform = thing.Transform;
        var (turn, scale) = (transform.Rotation, transform.WorldScale);
        var footprint = thing.Mesh!.Foot;
        Vector3 center;
        Vector2 half;
        if ((turn * Vector3.Up).y > Standing)
        {
            // It leans as what bears it does, as a hat on the head of who bows; on the ground, only its edge is near enough to darken that.
            var foot = footprint.Outline;
            center = transform.ToWorldPoint(new Vector3(foot.x + (foot.width * 0.5f), thing.Mesh.Bounds.Min.y, foot.y + (foot.height * 0.5f)));
            half = new Vector2(foot.width * MathF.Abs(scale.x), foot.height * MathF.Abs(scale.z)) * 0.5f;
        }
        else
        {
            // Lying, it touches with a part of its side.
            (center, half, turn) = (box.center with { y = box.Min.y }, new Vector2(box.extents.x, box.extents.z) * 0.6f, Quaternion.Identity);
        }
        if (list.Count == feet.Length)
        {
            Array.Resize(ref feet, feet.Length * 2);
            values.SetVectorArray("_Foot", feet);
        }
        feet[list.Count] = new Vector4(
            half.x,
            half.y,
            Math.Clamp(height * 0.35f, 0.012f, 0.22f),
            Strength * (0.5f + (0.5f * footprint.Fullness)) * Math.Clamp(height / 0.07f, 0.4f, 1f));
        list.Add(Box, 0, Patch, Matrix4x4.PositionRotationScale(center, turn, Vector3.One), values, 0, null, list.Count);
    }

    public void Finish(GraphicsDevice device) => list.Finish(device);

    /// <summary>Darkens the solid things that are drawn already.</summary>
    public void Draw(GraphicsDevice device, Surface surface)
    {
        if (list.Count == 0 || surface.Depth == 0) return;

        surface.BindForReadingDepth();
        device.Canvas.BindDepth(surface.Depth);
        list.Draw(device);
        device.Canvas.BindDepth(0);
        surface.Bind();
    }

    private static Mesh MakeBox()
    {
        var corners = new Vector3[8];
        for (int i = 0; i < 8; i++) corners[i] = new Vector3((i & 1) - 0.5f, ((i >> 1) & 1) - 0.5f, (i >> 2) - 0.5f);
        var box = new Mesh("Contact patch") { Positions = corners };
        box.SetQuads([0, 2, 3, 1, 5, 7, 6, 4, 4, 6, 2, 0, 1, 3, 7, 5, 2, 6, 7, 3, 4, 0, 1, 5]);
        return box;
    }
}
