/*
 * Plays a short effect by taking a copy from its template's pool, placing it in the world and
 * following it until it reports its end. While it plays, a copy stands in its pool's Deployed list
 * and in effectPoolsByDeployedEffect, and has one OnStopped handler; Take and Effect_OnStopped
 * undo all three. PlayEffect sets them up again, whether the copy was at rest or was taken from a
 * running effect.
 */
namespace QuillfenVR;

/// <summary>Plays short effects anywhere. Each has a few copies, made up front; when all are busy, the oldest starts anew elsewhere.</summary>
/// <remarks>Every template under content/Effects that carries a <see cref="OneShotEffect"/> takes part.</remarks>
public class OneShotEffectManager : SingletonBehaviour<OneShotEffectManager>
{
    private const string TemplateFolder = "Effects";

    /// <summary>The copies of one template: those at rest, and those that play, the oldest first.</summary>
    private sealed record EffectPool(ObjectPool<OneShotEffect> Resting, List<OneShotEffect> Deployed);

    [Authored] private int poolSizePerEffectType = 3;

    private readonly Dictionary<OneShotEffect, EffectPool> effectPoolsByTemplate = [];
    /// <summary>
    /// Leads from a playing copy back to its pool, as OnStopped passes nothing but the copy.
    /// </summary>
    private readonly Dictionary<OneShotEffect, EffectPool> effectPoolsByDeployedEffect = [];

    protected override void OnCreated()
    {
        base.OnCreated();
        var effectPoolRoot = new SceneObject("OneShotEffects", Transform).Transform;
        foreach (var thing in Assets.LoadAll<SceneObject>(TemplateFolder))
            if (thing.TryGet(out OneShotEffect template))
                effectPoolsByTemplate[template] = new EffectPool(ObjectPool<OneShotEffect>.AtRest(template, poolSizePerEffectType, effectPoolRoot), []);
    }

    public void PlayEffect(OneShotEffect effectTemplate, Vector3 position, bool mute = false) =>
        PlayEffect(effectTemplate, position, Quaternion.Identity, null, mute);

    public void PlayEffect(OneShotEffect effectTemplate, Vector3 position, Quaternion rotation, bool mute = false) =>
        PlayEffect(effectTemplate, position, rotation, null, mute);

    /// <param name="color">Of all particles, this time; none for their own.</param>
    public void PlayEffect(OneShotEffect effectTemplate, Vector3 position, Quaternion rotation, Color? color, bool mute = false)
    {
        if (!effectPoolsByTemplate.TryGetValue(effectTemplate, out var pool))
        {
            Log.Error($"'{effectTemplate.Name}' is not registered with OneShotEffectManager.", this);
            return;
        }
        if (Take(pool) is not { } copy) return;

        copy.Transform.SetParent(null);
        // Set before Play, because the clip is started at the position the copy has at that
        // moment.
        copy.Transform.SetPose(position, rotation);
        copy.SceneObject.SetActive(true);
        copy.Play(color, mute);
        effectPoolsByDeployedEffect[copy] = pool;
        pool.Deployed.Add(copy);
        copy.OnStopped += Effect_OnStopped;
    }

    private OneShotEffect Take(EffectPool pool)
    {
        if (pool.Resting.HasAvailableObject) return pool.Resting.Fetch();
        if (pool.Deployed.Count == 0) return null;

        // With copies A, B and C playing, a fourth request takes A, and the list becomes B, C, A
        // once PlayEffect has added it again.
        var oldest = pool.Deployed[0];
        pool.Deployed.RemoveAt(0);
        effectPoolsByDeployedEffect.Remove(oldest);
        oldest.OnStopped -= Effect_OnStopped;
        return oldest;
    }

    private void Effect_OnStopped(OneShotEffect effect)
    {
        // Taken off first, so that switching the copy off below can't lead back here through
        // OnDisabled.
        effect.OnStopped -= Effect_OnStopped;
        if (effectPoolsByDeployedEffect.Remove(effect, out var pool))
        {
            pool.Resting.Release(effect);
            pool.Deployed.Remove(effect);
        }
        effect.SceneObject.SetActive(false);
    }
}
