namespace QuillfenVR.Environment;

/// <summary>Feels the wind at its place, and tells when it changes.</summary>
public class WindSampler : Component
{
    public delegate void WindChangedHandler(WindSampler sampler, Vector3 wind);

    /// <summary>Whether it may come into another area.</summary>
    [Authored] private bool canMove;

    public event WindChangedHandler OnWindChanged = delegate { };

    public bool CanMove => canMove;
    public WindArea Area { get; private set; }

    /// <summary>Metres a second, in the world.</summary>
    public Vector3 LastSampledWind { get; private set; }

    protected override void OnEnabled() => WindManager.Instance._RegisterSampler(this);

    protected override void OnDisabled()
    {
        WindManager.Instance?._UnregisterSampler(this);
    }

    internal void _SetArea(WindArea area) => Area = area;

    internal void _TakeWindSample(Vector3 wind)
    {
        if (wind == LastSampledWind) return;

        LastSampledWind = wind;
        OnWindChanged(this, wind);
    }
}
