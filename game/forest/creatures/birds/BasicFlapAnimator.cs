using QuillfenVR;

/// <summary>Beats the wings of things that are only to be looked at, each in its own time.</summary>
public class BasicFlapAnimator : Component, IManualUpdate
{
    private static readonly PropertyName FlapTime = "_FlapTime";

    /// <summary>Beats a second.</summary>
    [Authored] private float speed = 3f;
    [Authored] private Renderer[] flapRenderers = [];

    private readonly PropertyBlock wings = new();
    private float[] flapTimes;

    protected override void OnCreated() => flapTimes = [.. flapRenderers.Select(static _ => SharedRandom.Range(-100f, 100f))];
    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualUpdate(this);

    public void ManualUpdate()
    {
        for (int i = 0; i < flapRenderers.Length; i++)
        {
            wings.SetFloat(FlapTime, flapTimes[i] += Time.Delta * speed);
            flapRenderers[i].SetPropertyBlock(wings);
        }
    }
}
