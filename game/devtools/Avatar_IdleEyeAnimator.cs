/// <summary>After a while, the left one of two painted eyes looks aside.</summary>
public class Avatar_IdleEyeAnimator : Component
{
    private const float Aside = -0.2f;

    /// <summary>The one that people read, and the one that shaders do.</summary>
    private static readonly PropertyName[] Names = [new("Pupil Left Position X"), new("_PupilLeftPositionX")];

    [Authored] private float timeToWait = 3f;

    private Material material;
    private float totalTime;

    protected override void OnStarted()
    {
        material = Get<Renderer>().Materials[1];
        Log.Info($"Got the material and it's called {material.Name}");
    }

    protected override void OnFrame()
    {
        bool hasWaited = totalTime >= timeToWait;
        totalTime += Time.Delta;
        if (hasWaited || totalTime < timeToWait) return; // it stays so: a line in each frame would bury all others

        foreach (var name in Names) material.SetFloat(name, Aside);
        Log.Info("Set float was called");
    }
}
