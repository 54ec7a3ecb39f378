using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Passes on the beams that strike it: as one beam ahead, in the sum of their colors.</summary>
public class LaserCrystal : Component, ITurnsItsFront
{
    private const float Reach = 100f, BeamOverlap = 0.05f; // metres
    private const float LitSpin = 200f, DarkSpin = 50f; // degrees a second
    private const float ColorPerSecond = 2.5f, AsGoodAsEqual = 1e-10f;

    /// <summary>The crystal's own color, to which all others are added.</summary>
    [Authored] private Color DefColor = Color.White;

    /// <summary>A source, whose beam needs no other.</summary>
    [Authored] private bool AlwaysOn;

    /// <summary>Lights up, and keeps the light for itself.</summary>
    [Authored] private bool Receiver;
    [Authored] private MeshRenderer[] Meshes = [];

    /// <summary>The beam lies along the y axis of this: two metres of it, around its middle.</summary>
    [Authored] private SceneObject LaserTransform;
    [Authored] private MeshRenderer LaserRenderer;
    [Authored] private int LaserMask = PhysicsWorld.AllLayers;
    [Authored] private ParticleSystem LaserHitPart, LaserEmitPart, HitPart;
    [Authored] private RotateAtSpeed[] Spinners = [];
    [Authored] private SoundClip HitSound;
    [Authored] private AudioSourceHelper Source;

    private readonly List<Color> incomingColors = [];
    private Color lastFrameColor, displayColor = Color.Black;
    private int lastColorCount;

    /// <summary>What it passes on.</summary>
    public Color CurColor { get; private set; }

    /// <summary>Light has arrived in the last frame.</summary>
    public bool DoLaser { get; private set; }

    /// <summary>What its beam strikes.</summary>
    public SceneObject HitObject { get; private set; }

    public void RecieveColor(Color color) => incomingColors.Add(color);

    protected override void OnStarted()
    {
        CurColor = DefColor;
        UpdateColors(CurColor);
    }

    /// <summary>The glow ends as the place falls asleep, and begins again only together with the beam.</summary>
    protected override void OnDisabled() => SwitchBeam(false);

    protected override void OnFrame()
    {
        if ((AlwaysOn || DoLaser) && !Receiver) Fire();
        else
        {
            HitObject = null;
            if (!Receiver && LaserTransform.ActiveSelf) SwitchBeam(false);
        }
    }

    private void Fire()
    {
        if (!LaserTransform.ActiveSelf) SwitchBeam(true);
        var (from, ahead) = (Transform.Position, Transform.Forward);
        if (!Physics.Raycast(from, ahead, out var hit, Reach, LaserMask))
        {
            HitObject = null;
            UpdateLaser(from + (ahead * Reach));
            return;
        }
        HitObject = hit.Collider.SceneObject;
        UpdateLaser(hit.Point);
        if (hit.Collider.GetAbove<LaserCrystal>() is { } struck) struck.RecieveColor(CurColor);
    }

    private void SwitchBeam(bool isOn)
    {
        LaserTransform.SetActive(isOn);
        foreach (var glow in (ReadOnlySpan<ParticleSystem>)[LaserHitPart, LaserEmitPart])
        {
            if (isOn) glow.Play();
            else glow.Stop();
        }
    }

    // All beams of the frame have struck.
    protected override void OnLateFrame()
    {
        var sum = DefColor;
        foreach (var color in incomingColors) sum += color;
        DoLaser = incomingColors.Count > 0;
        Spin(DoLaser || AlwaysOn ? LitSpin : DarkSpin);

        if (incomingColors.Count != lastColorCount || !AreEqual(sum, lastFrameColor))
        {
            if (incomingColors.Count > lastColorCount)
            {
                HitPart.Play();
                if (!ScenePlace.IsOpeningAround(Transform)) Source.Play(HitSound);
            }
            CurColor = WithoutGlare(sum);
        }
        if (!AreEqual(displayColor, CurColor))
        {
            displayColor = MoveTowards(displayColor, CurColor, ColorPerSecond * Time.Delta);
            UpdateColors(displayColor);
        }
        (lastColorCount, lastFrameColor) = (incomingColors.Count, sum);
        incomingColors.Clear();
    }

    /// <summary>What is brighter than white loses as much in each channel: a white crystal in red light is red.</summary>
    private static Color WithoutGlare(Color color)
    {
        float most = MathF.Max(color.r, MathF.Max(color.g, color.b));
        if (most <= 1f) return color.WithAlpha(MathF.Min(color.a, 1f));

        float glare = MathF.Ceiling(most - 1f);
        return new Color(Maths.Clamp01(color.r - glare), Maths.Clamp01(color.g - glare), Maths.Clamp01(color.b - glare));
    }

    private void Spin(float speed)
    {
        foreach (var spinner in Spinners) spinner.SetSpeed(new Vector3(0f, spinner.RotationSpeed.y < 0f ? -speed : speed, 0f));
    }

    public void UpdateColors(Color color)
    {
        foreach (var mesh in Meshes) mesh.Material.Color = color;
        HitPart.Color = CurColor;
        if (Receiver) return;

        LaserRenderer.Material.Color = color;
        LaserHitPart.Color = color;
    }

    /// <summary>Stretches the beam to a point ahead.</summary>
    public void UpdateLaser(Vector3 end)
    {
        float length = Vector3.Distance(Transform.Position, end);
        var beam = LaserTransform.Transform;
        beam.Position = Transform.Position + (Transform.Forward * (length / 2f));
        beam.LocalScale = MathUtils.SetY(beam.LocalScale, (length / 2f) + BeamOverlap);
        LaserHitPart.Transform.Position = end;
    }

    private static bool AreEqual(Color a, Color b)
    {
        var gap = a - b;
        return (gap.r * gap.r) + (gap.g * gap.g) + (gap.b * gap.b) + (gap.a * gap.a) < AsGoodAsEqual;
    }

    private static Color MoveTowards(Color from, Color to, float most) =>
        new(Move(from.r, to.r, most), Move(from.g, to.g, most), Move(from.b, to.b, most), Move(from.a, to.a, most));

    private static float Move(float from, float to, float most) => from + Math.Clamp(to - from, -most, most);
}
