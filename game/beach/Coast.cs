/// <summary>Sandy land that rises from the sea in the west, with grass on the dunes. The water stands at the height of its object.</summary>
/// <remarks>What is inside stands on the ground: its height counts from there.</remarks>
public class Coast : Component
{
    private const float Beach = 7f, MostHeight = 3.2f;  // metres
    private const float WalkedSize = 20f;               // metres to each side within which things can lie

    // Sand by the water, dry sand, and what grows on the dunes; as light, since land is blended.
    private static readonly Vector3 WetSand = new(0.6f, 0.42f, 0.24f), Sand = new(0.9f, 0.7f, 0.42f), Grass = new(0.22f, 0.46f, 0.13f);

    /// <summary>How far east the water begins, from south to north.</summary>
    [Authored] private Curve shoreline = Curve.Constant(0f);

    protected override void OnCreated()
    {
        // Fine where the player is, coarse up to the hills.
        Get<MeshRenderer>().Mesh = KeptMeshes.Get(this, () => Paint(Shape(lines: 141, static t => (26f * t) + (80f * MathF.Pow(t, 7)))));
        SceneObject.Add(new MeshCollider { IsGround = true, Mesh = Shape(lines: 31, static t => (0.65f * WalkedSize * t) + (0.35f * WalkedSize * MathF.Pow(t, 3))) });
        foreach (var child in Transform.Children)
        {
            var at = child.LocalPosition;
            child.LocalPosition = new Vector3(at.x, at.y + HeightAt(at.x, at.z), at.z);
        }
    }

    /// <summary>Metres above the water, below zero where there is some.</summary>
    public float HeightAt(float x, float z)
    {
        float inland = shoreline.Evaluate(z) - x;
        if (inland < 0f) return inland * 0.2f;

        float dunes = MostHeight + (0.5f * MathF.Sin(x * 0.2f)) - (0.5f * MathF.Sin(z * 0.17f));
        return MathF.Min((inland * 0.12f) + (MathF.Max(0f, inland - Beach) * 0.1f), dunes);
    }

    private Mesh Shape(int lines, Func<float, float> place)
    {
        var land = Mesh.Grid("Coast", lines, place);
        var corners = land.Positions.ToArray();
        foreach (ref var corner in corners.AsSpan()) corner.y = HeightAt(corner.x, corner.z);
        land.Positions = corners;
        land.ComputeNormals();
        return land;
    }

    private static Mesh Paint(Mesh land)
    {
        var colors = new Color[land.VertexCount];
        var finishes = new Finish[land.VertexCount];
        for (int i = 0; i < colors.Length; i++)
        {
            var (x, height, z) = land.Positions[i];
            var sand = Vector3.Lerp(WetSand, Sand, (height - 0.02f) / 0.3f);
            float waves = 1f + (0.05f * MathF.Sin((1.3f * x) + (2f * MathF.Sin(0.9f * z))));
            var paint = Vector3.Lerp(sand, Grass, Maths.SmoothStep(0f, 1f, (height - 1.5f) / 0.5f)) * waves;
            colors[i] = new Color(paint.x, paint.y, paint.z).Gamma;
            finishes[i] = new Finish(height < 0.2f ? 0.35f : 0.02f);
        }
        land.Colors = colors;
        land.Finishes = finishes;
        return land;
    }
}
