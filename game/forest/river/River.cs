using System.Collections;
using QuillfenVR.SceneManagement;

/// <summary>Makes a river along a path: its water, with falls where the path drops, and a bed of sand with banks that reach the ground.</summary>
public class River : Component
{
    private const float Step = 0.5f, Drop = 0.25f;

    // From the middle to what is hidden in the bank: metres beyond the water's edge, or a share of the way to it; and how high, or how deep. The last two count from the meadow behind the bank.
    private static readonly (float Share, float Beyond, float Height)[] Profile =
        [(0f, 0f, -1f), (0.5f, 0f, -0.94f), (0.8f, 0f, -0.6f), (1f, 0f, -0.08f), (1f, 0.25f, 0.08f), (1f, 0.6f, 0.14f), (1f, 1.05f, 0.02f), (1f, 1.6f, -0.3f)];

    private static readonly Color Deep = new(0.36f, 0.6f, 0.56f), Wet = new(0.72f, 0.7f, 0.5f), Dry = new(0.92f, 0.82f, 0.6f);

    [Authored] private SplinePath path;
    [Authored] private MeshRenderer water, bed;

    /// <summary>Metres from the middle to the water's edge, and down to the ground.</summary>
    [Authored] private float width = 1.8f, depth = 0.85f;

    /// <summary>Where a wall stands at the water, and so there is no bank: places, and how far it reaches.</summary>
    [Authored] private Vector4[] quays = [];

    protected override void OnCreated()
    {
        var rings = FindRings();
        water.Mesh = MakeWater(rings);
        bed.Mesh = MakeBed(rings, isGround: false);
        MultiSceneController.Prepare(LayBed(MakeBed(rings, isGround: true)));
    }

    /// <summary>In a frame of its own: the solver takes a while for so many triangles.</summary>
    private IEnumerator LayBed(Mesh ground)
    {
        yield return null;
        bed.SceneObject.Add(new MeshCollider { IsGround = true, Mesh = ground });
    }

    /// <summary>Middles, level ways to the right, metres so far, and how steeply the water falls.</summary>
    private (Vector3 At, Vector3 Right, float Along, float Fall)[] FindRings()
    {
        var spline = path.GetSpline();
        var rings = new (Vector3 At, Vector3 Right, float Along, float Fall)[(int)(spline.Length / Step) + 2];
        for (int i = 0; i < rings.Length; i++)
        {
            float share = i / (rings.Length - 1f);
            var way = spline.PointAt(share + 0.01f) - spline.PointAt(share - 0.01f);
            var right = Vector3.Cross(Vector3.Up, way).Normalized;
            rings[i] = (Transform.ToLocalPoint(spline.PointAt(share)), Transform.ToLocalDirection(right), share * spline.Length, Maths.Clamp01(-2f * way.Normalized.y));
        }
        return rings;
    }

    /// <summary>Its texture's x runs from -1 to 1 across, its y in metres along, stretched up to three times where the water falls and so runs faster. A colour's alpha is the foam.</summary>
    private Mesh MakeWater((Vector3 At, Vector3 Right, float Along, float Fall)[] rings)
    {
        const int Across = 7;
        var (corners, uv, colors, quads) = (new List<Vector3>(), new List<Vector2>(), new List<Color>(), new List<int>());
        float run = 0f, last = 0f;
        foreach (var (at, right, along, fall) in rings)
        {
            run += (along - last) / (1f + (2f * fall));
            last = along;
            for (int i = 0; i < Across; i++)
            {
                float side = (i * 2f / (Across - 1)) - 1f;
                corners.Add(at + (right * (side * (width + 0.12f))));
                uv.Add(new(side, run));
                colors.Add(new(1f, 1f, 1f, fall));
                if (i > 0 && corners.Count > Across)
                    quads.AddRange([corners.Count - Across - 2, corners.Count - 2, corners.Count - 1, corners.Count - Across - 1]);
            }
        }
        return MakeMesh("Water", corners, colors, quads, uv);
    }

    /// <param name="rings">The river's course.</param>
    /// <param name="isGround">Without the sheets that close the view between bed and quay: solid behind, they would be a ledge under water, on which fish strand.</param>
    private Mesh MakeBed((Vector3 At, Vector3 Right, float Along, float Fall)[] rings, bool isGround)
    {
        int across = (Profile.Length * 2) - 1;
        var (corners, colors, quads) = (new List<Vector3>(), new List<Color>(), new List<int>());
        var land = this.GetSceneController().GetBelow<Island>();
        int ring = 0;
        foreach (var (at, right, along, fall) in rings)
        {
            if (fall > Drop || at.y > Drop || at.y < -Drop) continue;

            for (int i = 0; i < across; i++)
            {
                var (share, beyond, height) = Profile[Math.Abs(i - Profile.Length + 1)];
                // Banks are never quite straight.
                float side = MathF.Sign(i - Profile.Length + 1), bank = beyond * (1f + (0.3f * MathF.Sin((along * 1.7f) + i)));
                var behind = land.Transform.ToLocalPoint(Transform.ToWorldPoint(at + (right * (side * (width + 1.4f)))));
                if (beyond > 1f) height += Math.Clamp(land.HeightAt(behind.x, behind.z) - behind.y, 0f, 0.25f);
                if (beyond > 0f && IsAtQuay(at + (right * (side * width)))) (bank, height) = (0f, isGround ? Profile[3].Height * depth : -0.5f);
                float outwards = side * ((share * width) + bank);
                corners.Add(at + (right * outwards) + new Vector3(0f, height < 0f && beyond == 0f ? height * depth : height, 0f));
                colors.Add(beyond > 0.3f ? land.ColorAt(behind.x, behind.z) : beyond > 0f ? Dry : Color.Lerp(Wet, Deep, -height));
                if (i > 0 && ring > 0) quads.AddRange([corners.Count - across - 2, corners.Count - 2, corners.Count - 1, corners.Count - across - 1]);
            }
            ring++;
        }
        var bed = MakeMesh("Riverbed", corners, colors, quads);
        bed.Finishes = [.. corners.Select(static c => new Finish(c.y < 0f ? 0.25f : 0.02f))]; // its banks are as dull as the meadow
        return bed;
    }

    private bool IsAtQuay(Vector3 place) => Array.Exists(quays, q => Vector3.Distance(new(q.x, place.y, q.z), place) < q.w);

    private static Mesh MakeMesh(string name, List<Vector3> corners, List<Color> colors, List<int> quads, List<Vector2> uv = null)
    {
        var mesh = new Mesh(name) { Positions = corners.ToArray(), Colors = colors.ToArray() };
        if (uv is not null) mesh.Uv = uv.ToArray();
        mesh.SetQuads(quads.ToArray());
        mesh.ComputeNormals();
        return mesh;
    }
}
