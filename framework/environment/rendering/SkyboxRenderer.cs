using System.Collections;
using QuillfenVR.SceneManagement;

namespace QuillfenVR.Environment;

/// <summary>Draws a scene's open sky: its colours, sun or moon, and stars; before it clouds and
/// pictures, as flat sprites on a sphere around the viewer.</summary>
public class SkyboxRenderer : Component
{
    /// <summary>A sprite's place in the sky, in degrees.</summary>
    public class SkyboxSpriteElement
    {
        public Sprite Sprite;
        public float Azimuth, Elevation, Roll, Scale = 1f;
    }

    /// <summary>Clouds that drift around together.</summary>
    public class SkyboxCloudRing
    {
        // Degrees, added to those of each cloud, and degrees a second.
        public float Elevation, Azimuth, RotationSpeed;
        public SkyboxSpriteElement[] Clouds = [];
    }

    private const float maxSunSize = 0.117f;

    private static readonly PropertyName GradientName = "_SkyGradientTexture", SunColorName = "_SunColor", GroundColorName = "_GroundColor";
    private static readonly PropertyName ScatterPower = "_ScatterPower", Exposure = "_Exposure", SunSmoothstep = "_SunSmoothstep", RotationParams = "_RotationParams";
    private static readonly PropertyName NoiseTexture = "_NoiseTexture", DitherPower = "_DitherPower", SkyViewMatrix = "_SkyViewMatrix", Stars = "_Stars";
    private static readonly PropertyName UseDither = "SKY_USE_DITHER", HasGradient = "SKY_GRADIENT", HasStars = "STARS";

    // Set in the scene. The sun stands where the scene's light comes from; sizes and sharpnesses are 0 to 1.
    [Authored] private Color sunColor = new(1f, 235f / 255f, 4f / 255f);
    [Authored] private float sunSize = 0.1f, sunSharpness = 1f;
    [Authored] private float sunGlowSize = 0.1f, sunGlowSharpness = 1f;

    /// <summary>The sky's colours from the horizon up. Without one it has those of the scene's look.</summary>
    [Authored] private Gradient skyColor;
    [Authored] private Color groundColor;
    [Authored] private float scatterPower = 0.25f;
    [Authored] private float exposure;

    /// <summary>How many stars there are, and how bright.</summary>
    [Authored] private float stars;
    [Authored] private Texture noiseTexture;
    [Authored] private float ditherPower;

    // What shows the sprites.
    [Authored] private MeshRenderer backgroundMeshRenderer, cloudsMeshRenderer;
    [Authored] private SkyboxCloudRing[] cloudRings = [];
    [Authored] private List<SkyboxSpriteElement> backgroundSpriteElements = [];

    /// <summary>The background's sprites are signs of stars: they come and go with these.</summary>
    [Authored] private bool areSpritesStars;

    private readonly List<Mesh> bakedMeshes = [];
    private Material skyboxMaterial, spriteCloudsMaterial, backgroundSpritesMaterial;
    private Texture skyGradientTexture;
    private bool skyboxInitialized, isBackgroundBaked, isChanged;

    /// <summary>What lies below the horizon, where nothing else does. Clear: the horizon's colour goes on.</summary>
    public Color GroundColor
    {
        get => groundColor;
        set
        {
            groundColor = value;
            isChanged = true;
        }
    }

    /// <summary>Sets the sky up now instead of when it wakes.</summary>
    public void PreInitialize() => SetupSkybox();

    /// <summary>Shows a sky somewhere between two others, in the light that the scene has now.</summary>
    /// <param name="from">May be a template.</param>
    /// <param name="to">May be a template.</param>
    /// <param name="share">0 is the first, 1 the second.</param>
    public void Blend(SkyboxRenderer from, SkyboxRenderer to, float share)
    {
        sunColor = Color.Lerp(from.sunColor, to.sunColor, share);
        (sunSize, sunSharpness) = (Maths.Lerp(from.sunSize, to.sunSize, share), Maths.Lerp(from.sunSharpness, to.sunSharpness, share));
        (sunGlowSize, sunGlowSharpness) = (Maths.Lerp(from.sunGlowSize, to.sunGlowSize, share), Maths.Lerp(from.sunGlowSharpness, to.sunGlowSharpness, share));
        (scatterPower, exposure, stars) = (
            Maths.Lerp(from.scatterPower, to.scatterPower, share),
            Maths.Lerp(from.exposure, to.exposure, share),
            Maths.Lerp(from.stars, to.stars, share));
        isChanged = skyboxInitialized;
    }

    // ---- life ----

    protected override void OnCreated() => SetupSkybox();

    protected override void OnEnabled()
    {
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded += TransitionEnded;
        World.Current.Scenes.OnActiveChanged += ActiveSceneChanged;
        Start(ShowNextFrame());
    }

    protected override void OnDisabled()
    {
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= TransitionEnded;
        World.Current.Scenes.OnActiveChanged -= ActiveSceneChanged;
        if (ReferenceEquals(SceneLook.Sky, skyboxMaterial)) SceneLook.Sky = null;
    }

    protected override void OnDestroyed()
    {
        foreach (var mesh in bakedMeshes) Destroy(mesh);
        Destroy(skyboxMaterial);
        Destroy(spriteCloudsMaterial);
        Destroy(backgroundSpritesMaterial);
        Destroy(skyGradientTexture);
        skyboxInitialized = false;
    }

    protected override void OnFrame()
    {
        if (isChanged) UpdateMaterials();
    }

    protected override void OnBeforeCull(Camera camera)
    {
        if (bakedMeshes.Count == 0) return;

        float scale = Math.Clamp(camera.Far - 100f, 80f, 380f);
        var around = Matrix4x4.PositionRotationScale(camera.Transform.Position, Quaternion.AngleAxis(180f, Vector3.Up), Vector3.One * scale);
        backgroundSpritesMaterial.SetMatrix(SkyViewMatrix, around);
        spriteCloudsMaterial.SetMatrix(SkyViewMatrix, around);
    }

    private IEnumerator ShowNextFrame()
    {
        yield return null;
        SceneLook.Sky = skyboxMaterial;
    }

    private void TransitionEnded(SceneGroupDefinition from, SceneGroupDefinition to) => ShowIfOwnSceneIsActive();
    private void ActiveSceneChanged(Scene from, Scene to) => ShowIfOwnSceneIsActive();

    private void ShowIfOwnSceneIsActive()
    {
        if (World.Current.Scenes.Active == SceneObject.Scene) SceneLook.Sky = skyboxMaterial;
    }

    // ---- what is drawn ----

    private void SetupSkybox()
    {
        if (skyboxInitialized) return;

        skyboxInitialized = true;
        skyboxMaterial = new Material(Shader.Find("ToonAtmosphere"));
        spriteCloudsMaterial = new Material(Shader.Find("ToonSpriteClouds"));
        backgroundSpritesMaterial = new Material(Shader.Find("SkyboxSprite"));
        BakeSkyGradient();
        var rings = Array.ConvertAll(cloudRings, ring => Bake(ring.Clouds, ring.Azimuth, ring.Elevation, spriteCloudsMaterial));
        Show(cloudsMeshRenderer, rings.Length > 0 ? rings[0] : null, spriteCloudsMaterial);
        if (rings.Length > 0) spriteCloudsMaterial.SetVector(RotationParams, new Vector4(-9f, 1f, -cloudRings[0].RotationSpeed * Maths.ToRadians, 0f));
        UpdateMaterials();
    }

    private static void Show(MeshRenderer renderer, Mesh mesh, Material material)
    {
        if (renderer == null) return;

        (renderer.Mesh, renderer.SharedMaterial, renderer.Shadows, renderer.Enabled) = (mesh, material, ShadowMode.Off, mesh != null);
    }

    /// <summary>One mesh of all sprites; an empty one if any of them has no picture.</summary>
    private Mesh Bake(IReadOnlyList<SkyboxSpriteElement> elements, float azimuth, float elevation, Material material)
    {
        var baker = new CombinedSpriteMeshBaker { Sprites = Sprite.Gather([.. elements.TakeWhile(e => e.Sprite != null).Select(e => e.Sprite)]) };
        if (baker.Sprites.Length > 0) material.MainTexture = baker.Sprites[0].Texture;
        for (int i = 0; i < elements.Count && baker.Sprites.Length == elements.Count; i++)
        {
            var element = elements[i];
            var way = Quaternion.Euler(-(elevation + element.Elevation), azimuth + element.Azimuth, 0f);
            baker.AddSpriteInstance(
                i,
                Matrix4x4.PositionRotationScale(
                    way * Vector3.Forward, way * Quaternion.AngleAxis(element.Roll, Vector3.Forward), Vector3.One * (element.Scale * 0.1f)));
        }
        var mesh = baker.Bake();
        bakedMeshes.Add(mesh);
        return mesh;
    }

    /// <summary>Without a gradient the shader knows the colours already, from the scene's look.</summary>
    private void BakeSkyGradient()
    {
        skyboxMaterial.SetKeyword(HasGradient, skyColor is not null);
        if (skyColor is null) return;

        // Reflections and haze know three colours only.
        var look = TryGet<SceneLook>(out var own) ? own : SceneLook.Active;
        (look.horizon, look.zenith) = (ColorAt(0f), ColorAt(0.95f));
        look.middleSky = look.MiddleThrough(0.12f, ColorAt(0.12f));
        skyGradientTexture = skyColor.ToTexture();
        skyboxMaterial.SetTexture(GradientName, skyGradientTexture);

        Vector3 ColorAt(float height) => (Vector3)(Vector4)skyColor.Evaluate(height).Linear;
    }

    /// <summary>Signs of stars are painted at the first dusk, and not on the way into the game.</summary>
    private void BakeBackground()
    {
        isBackgroundBaked = true;
        if (backgroundSpriteElements.Count > 0)
            Show(backgroundMeshRenderer, Bake(backgroundSpriteElements, 0f, 0f, backgroundSpritesMaterial), backgroundSpritesMaterial);
    }

    private void UpdateMaterials()
    {
        isChanged = false;
        skyboxMaterial.SetColor(SunColorName, sunColor.Linear);
        skyboxMaterial.SetColor(GroundColorName, groundColor.Linear);
        skyboxMaterial.SetFloat(ScatterPower, scatterPower);
        skyboxMaterial.SetFloat(Exposure, -exposure);
        skyboxMaterial.SetFloat(Stars, stars);
        skyboxMaterial.SetKeyword(HasStars, stars > 0f);
        if (!isBackgroundBaked && (stars > 0f || !areSpritesStars)) BakeBackground();
        if (areSpritesStars && backgroundMeshRenderer != null)
        {
            backgroundSpritesMaterial.SetKeyword(HasStars, true);
            backgroundSpritesMaterial.SetFloat(Stars, stars);
            backgroundMeshRenderer.Enabled = stars > 0f;
        }
        if (noiseTexture != null)
        {
            skyboxMaterial.SetTexture(NoiseTexture, noiseTexture);
            skyboxMaterial.SetFloat(DitherPower, ditherPower);
        }
        skyboxMaterial.SetKeyword(UseDither, noiseTexture != null);

        // Where the disc's edge and its glow begin and end, as cosines.
        float edge = 1f - (sunSize * maxSunSize), glow = 1f - (4f * maxSunSize * sunGlowSize);
        skyboxMaterial.SetVector(
            SunSmoothstep,
            new Vector4(edge, edge + 0.05f - (0.0499f * Maths.Clamp01(sunSharpness)), glow, glow + 1f - (0.9999f * Maths.Clamp01(sunGlowSharpness))));
    }
}
