/*
 * Collects placed sprites and turns them into a single mesh with one quad for each instance.
 * Sprites has to be filled first, since AddSpriteInstance checks its index against that array and
 * Bake looks the sprite up there again. Bake sorts the collected instances but keeps them, so a
 * second bake contains the earlier ones as well.
 */
namespace QuillfenVR.Environment;

/// <summary>Makes one mesh out of many sprites that share a texture. What is far from the middle comes first.</summary>
public class CombinedSpriteMeshBaker
{
    private readonly record struct SpriteInstance(int SpriteIndex, Matrix4x4 Matrix, Vector3 Position);

    private static readonly Matrix4x4 Mirror = Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, new Vector3(-1f, 1f, 1f));

    private readonly List<SpriteInstance> spriteInstances = [];

    public Sprite[] Sprites { get; set; } = [];
    public int InstanceCount => spriteInstances.Count;

    public void AddSpriteInstance(int spriteIndex, in Matrix4x4 matrix)
    {
        if (spriteIndex < 0 || spriteIndex >= Sprites.Length)
            throw new ArgumentOutOfRangeException(nameof(spriteIndex), $"SpriteIndex={spriteIndex} out of range (total sprites {Sprites.Length})");

        // The mirror works first, in the sprite's own space: a corner at x = 2 goes to -2 before
        // the matrix places it. The matrix's position stays the same, so the sorting isn't
        // affected.
        var place = matrix * Mirror;
        spriteInstances.Add(new SpriteInstance(spriteIndex, place, place.Position));
    }

    public void ZSort() => spriteInstances.Sort(static (a, b) => b.Position.LengthSquared.CompareTo(a.Position.LengthSquared));

    public Mesh Bake()
    {
        ZSort();
        var (positions, uvs, quads) = (new List<Vector3>(), new List<Vector2>(), new List<int>());
        foreach (var instance in spriteInstances)
        {
            var sprite = Sprites[instance.SpriteIndex];
            var (box, uv) = (sprite.Bounds, sprite.Uv);
            int first = positions.Count;
            for (int i = 0; i < 4; i++)
            {
                // The corners go round the box as (0, 0), (1, 0), (1, 1), (0, 1), the order in
                // which the quad below joins them.
                float right = i is 1 or 2 ? 1f : 0f, up = i >= 2 ? 1f : 0f;
                positions.Add(instance.Matrix.Point(box.Min + Vector3.Scale(box.Size, new Vector3(right, up, 0f))));
                uvs.Add(new Vector2(uv.x + (right * uv.width), uv.y + (up * uv.height)));
            }
            quads.AddRange([first, first + 1, first + 2, first + 3]);
        }
        var mesh = new Mesh("Sprites") { Positions = positions.ToArray(), Uv = uvs.ToArray(), Bounds = Everywhere };
        mesh.SetQuads(quads.ToArray());
        mesh.Bounds = Everywhere;
        return mesh;
    }

    /// <summary>Seen from wherever one looks.</summary>
    private static Bounds Everywhere => new(Vector3.Zero, Vector3.One * 1e6f);
}
