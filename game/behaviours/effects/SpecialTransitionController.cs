/// <summary>Is there for a while, as a splash on the wall, and then no more.</summary>
public class SpecialTransitionController : Component
{
    [Authored] private bool destroyWhenFinished = true, destroyIfDisabled = true;

    /// <summary>Seconds.</summary>
    [Authored] private float timeToFinishTransition = 5f;

    private float timer;

    protected override void OnFrame()
    {
        timer += Time.Delta;
        if (destroyWhenFinished && timer >= timeToFinishTransition) Destroy(SceneObject);
    }

    protected override void OnDisabled()
    {
        if (destroyIfDisabled) Destroy(SceneObject);
    }
}
