namespace QuillfenVR;

/// <summary>Shows the liquid in a vessel as a body that tilts with its surface, and knows whether that surface reaches the rim.</summary>
/// <remarks>Its own space begins in the middle of the vessel's bottom, with y along the vessel.</remarks>
public class FluidMeshVisualsController : Component
{
    private const float FADE_DISTANCE = 0.01f;
    private const float TimeToTurnOff = 2f;

    private static readonly PropertyName FadeDistance = "_FadeDistance", Vessel = "_Vessel", Ripples = "_Ripples";

    [Authored] private MeshRenderer meshRenderer;

    /// <summary>Lies where the surface is; its up is the surface's normal.</summary>
    [Authored] private Transform surfaceTransform;
    [Authored] private ParticleSystem steamParticle, bubblesParticle;

    private readonly PropertyName fluidSurfaceCenterPropId = "_SurfaceCenter", fluidSurfaceNormalPropId = "_SurfaceNormal";
    private FluidContainerController parentContainer;
    private float radius, height;
    private int numSides;
    private Mesh mesh;

    // The surface's ring and its middle, then the same at the bottom.
    private Vector3[] vertices = [];
    private Vector3[] normVerts = [];
    private HeatEffect steam, bubbles;

    public Transform SurfaceTransform => surfaceTransform;

    /// <summary>Liquid stands at the rim, or over it.</summary>
    public bool FluidHitRim { get; private set; }

    /// <summary>How steep a surface is that just reaches the rim of the upright vessel.</summary>
    public float SlopeToRim => height * (1f - parentContainer.FluidFullPercent) / (radius * WidthAt(parentContainer.FluidFullPercent));

    protected override void OnCreated()
    {
        steam = new HeatEffect(steamParticle, TemperatureItem.MIN_TEMP_FOR_STEAM);
        bubbles = new HeatEffect(bubblesParticle, TemperatureItem.MIN_TEMP_FOR_BOIL);
    }

    protected override void OnDestroyed()
    {
        if (mesh != null) Destroy(mesh);
    }

    public void SetParent(FluidContainerController container)
    {
        parentContainer = container;
        if (container == null) return;

        (radius, height) = (container.ContainerRadius, container.ContainerHeight);
        surfaceTransform.LocalScale = Vector3.One * radius;
        foreach (var effect in new[] { steamParticle, bubblesParticle })
        {
            if (effect == null) continue;

            effect.Transform.SetParent(Transform.Parent);
            effect.Transform.LocalPosition = new Vector3(0f, height, 0f);
        }
    }

    // ---- shape ----

    /// <param name="numSides">Of the vessel's cross-section.</param>
    /// <param name="includeSides">For vessels that can be looked through.</param>
    /// <param name="includeBottom">For those that can be looked through from below.</param>
    public void BuildMesh(int numSides, bool includeSides, bool includeBottom)
    {
        if (mesh != null) Destroy(mesh);
        mesh = new Mesh("Fluid");
        meshRenderer.Mesh = mesh;
        meshRenderer.Material.SetFloat(FadeDistance, includeSides || includeBottom ? 0f : FADE_DISTANCE);
        meshRenderer.Material.SetFloat(Vessel, radius);
        surfaceTransform.LocalPosition = Vector3.Zero;

        this.numSides = numSides;
        vertices = GetVertexPositions(numSides, radius * WidthAt(0f));
        normVerts = GetVertexPositions(numSides, 1f)[(numSides + 1)..^1];

        int middle = numSides, bottom = numSides + 1, bottomMiddle = (2 * numSides) + 1;
        var corners = new List<int>();
        for (int i = 0; i < numSides; i++)
        {
            int next = (i + 1) % numSides;
            corners.AddRange([next, i, middle]);
        }
        for (int i = 0; i < numSides && includeSides; i++)
        {
            int next = (i + 1) % numSides;
            corners.AddRange([i, next, bottom + i, bottom + i, next, bottom + next]);
        }
        for (int i = 0; i < numSides && includeBottom; i++) corners.AddRange([bottom + i, bottom + ((i + 1) % numSides), bottomMiddle]);

        mesh.Positions = vertices;
        mesh.SetTriangles(corners.ToArray());
        mesh.Normals = Enumerable.Repeat(Vector3.Up, vertices.Length).ToArray();
        mesh.Bounds = new Bounds(new Vector3(0f, height / 2f, 0f), new Vector3(radius, height / 2f, radius));
    }

    /// <summary>The corners of a vessel's liquid: the bottom's ring at height 0, all others at the origin.</summary>
    public static Vector3[] GetVertexPositions(int numSides, float radius)
    {
        var points = new Vector3[(2 * numSides) + 2];
        float offset = 360 / numSides / 2;
        for (int i = 0; i < numSides; i++)
        {
            var (sin, cos) = MathF.SinCos(((i * 360f / numSides) + offset) * Maths.ToRadians);
            points[numSides + 1 + i] = new Vector3(cos * radius, 0f, sin * radius);
        }
        return points;
    }

    /// <summary>How many radii wide the vessel is at a share of its height.</summary>
    protected virtual float WidthAt(float share) => 1f;

    /// <summary>Where the surface's corners meet.</summary>
    protected virtual Vector3 MiddleOf(ReadOnlySpan<Vector3> ring, float level) => new(0f, level, 0f);

    /// <summary>Tilts the surface; a zero normal leaves it as the vessel stands.</summary>
    public void UpdateMesh(Vector3 worldSurfaceNormal)
    {
        if (parentContainer == null) return;

        float level = parentContainer.FluidFullPercent * height;
        surfaceTransform.LocalPosition = new Vector3(0f, level, 0f);
        surfaceTransform.Up = worldSurfaceNormal;
        meshRenderer.Enabled = parentContainer.FluidFullPercent > 0f;
        if (!meshRenderer.Enabled || mesh == null) return;

        float tilt = Vector3.Angle(worldSurfaceNormal, Transform.Up);
        if (tilt >= 90f)
        {
            FluidHitRim = true;
            return;
        }
        float slope = MathF.Tan(tilt * Maths.ToRadians), foot = radius * WidthAt(0f), wide = radius * WidthAt(parentContainer.FluidFullPercent);
        // A surface that cuts the bottom leaves part of it dry, so the rest stands higher: the liquid's cross-section stays the same.
        if (level < slope * foot) level = slope * ((2f * MathF.Sqrt(level * foot / slope)) - foot);

        float overRim = (slope * wide) + level - height;
        FluidHitRim = overRim > 0f;
        float middle = FluidHitRim ? level - overRim : level;

        var normal = Transform.ToLocalDirection(worldSurfaceNormal);
        var up = normal.Normalized;
        for (int i = 0; i < numSides; i++)
        {
            var side = normVerts[i] * wide;
            float at = middle + (MathF.Abs(up.y) < 1e-6f ? 0f : -Vector3.Dot(up, side) / up.y);
            vertices[i] = (normVerts[i] * (radius * WidthAt(Maths.Clamp01(at / height)))) + new Vector3(0f, at, 0f);
        }
        vertices[numSides] = MiddleOf(vertices.AsSpan(0, numSides), middle);
        mesh.Positions = vertices;
        var material = meshRenderer.Material;
        material.SetVector(fluidSurfaceCenterPropId, new Vector4(vertices[numSides].x, vertices[numSides].y, vertices[numSides].z, 0f));
        material.SetVector(fluidSurfaceNormalPropId, new Vector4(normal.x, normal.y, normal.z, 0f));
    }

    // ---- looks ----

    public void SetFluidColor(Color color) => meshRenderer.Material.Color = color;

    /// <summary>Rings run over the surface from where something fell in.</summary>
    /// <param name="place">In the world.</param>
    /// <param name="strength">0 to 1.</param>
    public void ShowRipples(Vector3 place, float strength)
    {
        var local = Transform.ToLocalPoint(place);
        meshRenderer.Material.SetVector(Ripples, new Vector4(local.x, local.z, Time.Now, strength));
    }

    public void SetParticleEffectsBasedOnTemperature(float temperatureCelsius)
    {
        bubbles.Show(temperatureCelsius);
        steam.Show(temperatureCelsius);
    }

    public void TurnOffSteamEffect() => steam.TurnOff();
    public void TurnOffBubblesEffect() => bubbles.TurnOff();

    /// <summary>Particles from a certain warmth on. When it cools, the last ones have time to go.</summary>
    private sealed class HeatEffect
    {
        private readonly ParticleSystem particles;
        private readonly float fromCelsius;
        private readonly TimeManager.DelegateTimeComplete turnOff;
        private bool isOn, isWaitingToTurnOff;

        public HeatEffect(ParticleSystem particles, float fromCelsius)
        {
            (this.particles, this.fromCelsius, turnOff) = (particles, fromCelsius, TurnOff);
            TurnOff();
        }

        public void Show(float celsius)
        {
            bool isHot = celsius >= fromCelsius;
            if (particles != null) particles.IsEmissionOn = isHot;
            if (isHot)
            {
                if (isWaitingToTurnOff) TimeManager.CancelInvoke(turnOff);
                isWaitingToTurnOff = false;
                isOn = true;
                if (particles != null) particles.SceneObject.SetActive(true);
            }
            else if (isOn && !isWaitingToTurnOff)
            {
                isWaitingToTurnOff = true;
                TimeManager.Invoke(turnOff, TimeToTurnOff);
            }
        }

        public void TurnOff()
        {
            if (particles != null) particles.SceneObject.SetActive(false);
            isOn = isWaitingToTurnOff = false;
        }
    }
}
