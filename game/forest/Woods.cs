using System.Collections;
using QuillfenVR.SceneManagement;

/// <summary>Lets plants grow around its object, the same in every game: nobody has to set a wood tree by tree.</summary>
public class Woods : Component
{
    private const int Tries = 30, GrownInAFrame = 100;
    private const float TrunkHeight = 8f, BetweenTrunks = 2.4f; // metres

    /// <summary>As wide as shade may fall.</summary>
    private static readonly Mesh Ground = Mesh.Grid("Shade", 3, static t => 4f * t);

    [Authored] private Island ground;
    [Authored] private int seed = 1;
    [Authored] private Kind[] kinds = [];

    /// <summary>Where nothing grows: metres to the right, ahead and around.</summary>
    [Authored] private Vector3[] clearings = [];

    protected override void OnCreated() => MultiSceneController.Prepare(Grow());

    private IEnumerator Grow()
    {
        var random = new Random(seed);
        var (places, trunks) = (new List<Vector3>(), new List<Vector3>());
        int grown = 0;
        foreach (var kind in kinds)
        {
            places.Clear();
            for (int tries = kind.Count * Tries; tries > 0 && places.Count < kind.Count; tries--)
            {
                // Evenly over the ring, not crowded in its middle.
                float away = MathF.Sqrt(Maths.Lerp(kind.From * kind.From, kind.To * kind.To, random.NextSingle()));
                var (sin, cos) = MathF.SinCos(MathF.Tau * random.NextSingle());
                var place = new Vector3(sin * away, 0f, cos * away);
                if (clearings.Any(c => Vector2.Distance(new(c.x, c.y), new(place.x, place.z)) < c.z + kind.Apart)) continue;
                if (places.Any(p => Vector3.Distance(p, place) < kind.Apart)) continue;

                var at = ground.Transform.ToLocalPoint(Transform.ToWorldPoint(place));
                if (ground.HeightAt(at.x, at.z) < 0.5f || ground.IsOnWay(at.x, at.z, kind.Apart * 0.5f)) continue;
                if (kind.Level > 0f && ground.FacingAt(at.x, at.z).y < kind.Level) continue;
                if (kind.Bankside > 0f && !ground.IsByWater(at.x, at.z, kind.Bankside)) continue;

                places.Add(place);
                var look = (random.NextSingle(), random.NextSingle(), random.NextSingle(), random.NextSingle());
                if (kind.Trunk > 0f)
                {
                    if (trunks.Any(t => Vector3.Distance(t, place) < BetweenTrunks)) continue;

                    trunks.Add(place);
                }
                float height = ground.FootingAt(at.x, at.z, MathF.Max(2f * kind.Trunk, 0.25f * kind.Apart)); // on a slope, too
                Grow(kind, ground.Transform.ToWorldPoint(new(at.x, height, at.z)), look);
                if (kind.Shade != null) Darken(kind, at);
                if (++grown % GrownInAFrame == 0) yield return null;
            }
        }
    }

    /// <param name="look">From 0 to 1: how it is turned, its size, light and style.</param>
    private void Grow(Kind kind, Vector3 place, (float Turn, float Size, float Light, float Style) look)
    {
        var plant = new SceneObject(kind.Mesh.Name, Transform) { IsStatic = true };
        (plant.Transform.Position, plant.Transform.Rotation) = (place, Quaternion.Euler(0f, 360f * look.Turn, 0f));
        plant.Transform.LocalScale = Vector3.One * Maths.Lerp(kind.Size.x, kind.Size.y, look.Size);
        if (kind.Trunk > 0f) (plant.Add<CapsuleCollider>().Radius, plant.Get<CapsuleCollider>().Height) = (kind.Trunk, TrunkHeight);

        float light = 0.86f + (0.2f * look.Light), warmth = 0.08f * (look.Style - 0.5f);
        var renderer = plant.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Tint) = (kind.Mesh, new Color(light + warmth, light, light - warmth) * (kind.Styling == null ? Color.White : kind.Styling.GetColor(look.Style)));
        if (kind.Material != null) renderer.SharedMaterial = kind.Material;
        if (!kind.Shadows) renderer.Shadows = ShadowMode.Off;
    }

    /// <summary>What grew last seems to hover on its slope without.</summary>
    private void Darken(Kind kind, Vector3 at)
    {
        var size = Transform.Children[^1].LocalScale;
        var patch = new SceneObject("Shade", Transform) { IsStatic = true };
        patch.Transform.Position = ground.Transform.ToWorldPoint(new(at.x, ground.FootingAt(at.x, at.z, 0f), at.z));
        patch.Transform.Rotation = Quaternion.FromTo(Vector3.Up, ground.FacingAt(at.x, at.z));
        patch.Transform.LocalScale = size;
        var renderer = patch.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial, renderer.Shadows) = (Ground, kind.Shade, ShadowMode.Off);
    }

    /// <summary>Plants that look alike.</summary>
    public class Kind
    {
        [Authored] private Mesh mesh;
        [Authored] private Material material;

        /// <summary>Darkens the ground below it, for what stands too far away to throw a shadow.</summary>
        [Authored] private Material shade;
        [Authored] private int count = 10;

        /// <summary>Metres: the ring they stand in, and the least distance between two.</summary>
        [Authored] private float from = 8f, to = 30f, apart = 2f;
        [Authored] private Vector2 size = new(0.8f, 1.25f);

        /// <summary>Its radius, for what can't be walked or thrown through.</summary>
        [Authored] private float trunk;
        [Authored] private bool shadows = true;

        /// <summary>Colours that it comes in, besides its own.</summary>
        [Authored] private PlantStylingData styling;

        /// <summary>For what doesn't hold on banks: 1 grows on level ground only, .85 on slopes of up to 30 degrees, 0 anywhere.</summary>
        [Authored] private float level;

        /// <summary>Metres from a river, for what grows only there; 0 for all else.</summary>
        [Authored] private float bankside;

        public Mesh Mesh => mesh;
        public Material Material => material;
        public Material Shade => shade;
        public int Count => count;
        public float From => from;
        public float To => to;
        public float Apart => apart;
        public Vector2 Size => size;
        public PlantStylingData Styling => styling;
        public float Trunk => trunk;
        public bool Shadows => shadows;
        public float Level => level;
        public float Bankside => bankside;
    }
}
