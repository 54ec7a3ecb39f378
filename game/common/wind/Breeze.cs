namespace QuillfenVR.Environment;

/// <summary>The weather's own wind at a place: it comes in gusts, and turns a little.</summary>
public class Breeze : Component, IManualUpdate
{
    // Set in the scene.
    /// <summary>Metres a second, in the world: where it blows on average, and how fast.</summary>
    [Authored] private Vector3 wind = new(3f, 0f, 1f);

    /// <summary>How much gusts and lulls differ from it: 0 not at all, 1 up to twice as much and nothing.</summary>
    [Authored] private float gustiness = 0.6f;

    /// <summary>Degrees to either side.</summary>
    [Authored] private float turns = 20f;

    /// <summary>Seconds from one gust to the next, roughly.</summary>
    [Authored] private float gustLength = 4f;

    public Vector3 Wind { get => wind; set => wind = value; }

    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this, UpdateManager.LoadBalancedTypes.Frame0_Mod3);

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this, UpdateManager.LoadBalancedTypes.Frame0_Mod3);
        WindManager.Instance?.SetAmbientWind(Vector3.Zero);
    }

    void IManualUpdate.ManualUpdate()
    {
        float now = Time.Now / gustLength;
        var way = Quaternion.AngleAxis(turns * Swing(now * 0.37f), Vector3.Up) * wind;
        WindManager.Instance.SetAmbientWind(way * (1f + (gustiness * Swing(now))));
    }

    /// <summary>Between -1 and 1, never quite the same twice.</summary>
    private static float Swing(float time) => (2f * Maths.Noise(time, 0.5f)) - 1f;
}
