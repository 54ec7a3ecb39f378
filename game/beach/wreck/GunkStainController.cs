/*
 * Washes a stain off a wall when its water target reports a hit. A routine squeezes the height of
 * the stain root to nothing, hides the root and then raises OnCleared. The root's active flag is
 * the only record of the result, so restoring a scene sets just that flag and raises no event.
 */
using System.Collections;

/// <summary>What has settled on a wall, until water hits it.</summary>
public class GunkStainController : Component
{
    /// <summary>Seconds.</summary>
    [Authored] private float timeToClear = 1.5f;
    [Authored] private WaterGunTarget waterGunTarget;
    [Authored] private Transform stainRoot;

    private Routine clearCoroutine;

    public event Action<GunkStainController> OnCleared = delegate { };

    public bool IsCleared => !stainRoot.SceneObject.ActiveSelf;

    protected override void OnEnabled() => waterGunTarget.OnHit += Target_OnHit;
    protected override void OnDisabled() => waterGunTarget.OnHit -= Target_OnHit;

    public void TryClear()
    {
        if (!IsCleared) StartOnce(ref clearCoroutine, Clear());
    }

    /// <summary>At once, for who restores a scene.</summary>
    public void ForceSetCleared(bool cleared) => stainRoot.SceneObject.SetActive(!cleared);

    private void Target_OnHit(WaterGunTarget target) => TryClear();

    private IEnumerator Clear()
    {
        // A height of 0.4 resumes at 0.6, so with 1.5 seconds for a whole stain, 0.6 seconds are
        // left.
        for (float progress = 1f - stainRoot.LocalScale.y; progress < 1f;) // a guest may have left halfway
        {
            yield return null;
            progress = MathF.Min(progress + (Time.Delta / timeToClear), 1f);
            stainRoot.LocalScale = new Vector3(1f, 1f - progress, 1f);
        }
        ForceSetCleared(true);
        OnCleared(this);
    }
}
