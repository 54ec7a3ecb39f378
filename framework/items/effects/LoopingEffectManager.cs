/*
 * Hands out controllers for lasting effects and lends a small number of real copies to the nearest
 * of them. PlayEffect takes a controller from a shared queue, deploys it and appends it to its
 * template's pool, still without a copy. ManualLateUpdate then refreshes poses and distances,
 * moves each list towards nearest first and lets the front hold the copies. Values set on a
 * controller stay with it and are given to whichever copy it gets. StopEffect returns the copy to
 * its pool and the controller to the queue; updates are registered from the first controller taken
 * to the last one returned.
 */
namespace QuillfenVR;

/// <summary>Somebody's wish for a lasting effect: where it is and how strong. It may have no copy to show while the player is far away.</summary>
public sealed class LoopingEffectController : IComparable<LoopingEffectController>
{
    private Transform effectTarget;
    private bool muteEffect;

    public SceneObject EffectTemplate { get; private set; }
    public LoopingEffect BaseEffectTemplate { get; private set; }
    public LoopingEffect _ControlledEffect { get; private set; }
    public Vector3 Position { get; private set; }
    public Quaternion Rotation { get; private set; } = Quaternion.Identity;
    public float MainValue { get; private set; }
    public float SecondaryValue { get; private set; }
    public bool _IsDeployed { get; private set; }
    /// <summary>
    /// Squared, which sorts the same as the distance itself: 3 and 4 units away give 9 and 16. It
    /// is as old as the last Refresh.
    /// </summary>
    internal float SqrDistToEyeCam { get; private set; }

    /// <summary>Ignored once the effect has been stopped, as all of these.</summary>
    public void SetMainValue(float x)
    {
        if (!_IsDeployed || x == MainValue) return;

        // Kept even while no copy is lent, since Control gives it to the next one.
        MainValue = x;
        if (_ControlledEffect != null) _ControlledEffect.SetMainValue(x);
    }

    public void SetSecondaryValue(float x)
    {
        if (!_IsDeployed || x == SecondaryValue) return;

        SecondaryValue = x;
        if (_ControlledEffect != null) _ControlledEffect.SetSecondaryValue(x);
    }

    // A target that the effect follows wins over these.
    public void SetPosition(Vector3 effectPos) => Position = effectPos;
    public void SetRotation(Quaternion effectRot) => Rotation = effectRot;
    public void Return() => _IsDeployed = false;
    public int CompareTo(LoopingEffectController other) => SqrDistToEyeCam.CompareTo(other.SqrDistToEyeCam);

    /// <summary>
    /// Overwrites what an earlier use of this controller left behind, and starts both values from
    /// the base template. It expects no copy to be held, which StopEffect sees to through TakeBack.
    /// </summary>
    internal void Deploy(SceneObject template, LoopingEffect baseTemplate, Vector3 position, Quaternion rotation, Transform target, bool mute)
    {
        (EffectTemplate, BaseEffectTemplate, effectTarget, muteEffect, _IsDeployed) = (template, baseTemplate, target, mute, true);
        (Position, Rotation) = target == null ? (position, rotation) : (target.Position, target.Rotation);
        (MainValue, SecondaryValue) = (baseTemplate.InitialMainValue, baseTemplate.InitialSecondaryValue);
    }

    internal void Refresh(Vector3 eyes)
    {
        // The target's pose is taken first, so that the copy and the distance both follow this
        // frame's place. Without a target, a pose from SetPosition or SetRotation reaches a copy
        // already lent here.
        if (effectTarget != null) (Position, Rotation) = (effectTarget.Position, effectTarget.Rotation);
        if (_ControlledEffect != null) _ControlledEffect.Transform.SetPose(Position, Rotation);
        SqrDistToEyeCam = (Position - eyes).LengthSquared;
    }

    /// <summary>Takes a copy over, or (null) gives it up.</summary>
    internal void Control(LoopingEffect effect)
    {
        if (_ControlledEffect != null) _ControlledEffect.Stop();
        _ControlledEffect = effect;
        if (effect == null) return;

        // The copy may have served another controller before, so pose, mute and both values are
        // all given again.
        effect.Transform.SetPose(Position, Rotation);
        effect.Play(muteEffect);
        effect.SetMainValue(MainValue);
        effect.SetSecondaryValue(SecondaryValue);
    }
}

/// <summary>Lends the few copies of each lasting effect to those who want it nearest to the player's eyes.</summary>
/// <remarks>Every template under content/Effects that carries a <see cref="LoopingEffect"/> takes part.</remarks>
public class LoopingEffectManager : SingletonBehaviour<LoopingEffectManager>, IManualLateUpdate
{
    private const string TemplateFolder = "Effects";

    /// <summary>The copies of one template, and who wants one: roughly the nearest first.</summary>
    private sealed record EffectPool(ObjectPool<LoopingEffect> Resting, List<LoopingEffectController> Deployed);

    /// <summary>Wishes in all.</summary>
    [Authored] private int effectControllerPoolSize = 100;

    /// <summary>Copies of each template.</summary>
    [Authored] private int poolSizePerEffectType = 4;

    /// <summary>
    /// Controllers not in use. A full queue means that no effect is deployed, which is how the
    /// manager knows when to register for updates and when to unregister.
    /// </summary>
    private readonly Queue<LoopingEffectController> effectControllerPool = [];
    private readonly Dictionary<SceneObject, EffectPool> effectPoolsByTemplate = [];
    /// <summary>
    /// Taken once from the dictionary in OnCreated. A pool added later would be found by PlayEffect
    /// but never get its turn in ManualLateUpdate.
    /// </summary>
    private EffectPool[] effectPools = [];

    protected override void OnCreated()
    {
        base.OnCreated();
        for (int i = 0; i < effectControllerPoolSize; i++) effectControllerPool.Enqueue(new LoopingEffectController());
        var effectPoolRoot = new SceneObject("LoopingEffects", Transform).Transform;
        foreach (var template in Assets.LoadAll<SceneObject>(TemplateFolder))
            if (template.TryGet<LoopingEffect>(out _))
                effectPoolsByTemplate[template] = new EffectPool(ObjectPool<LoopingEffect>.AtRest(template, poolSizePerEffectType, effectPoolRoot), []);
        effectPools = [.. effectPoolsByTemplate.Values];
    }

    // Each gives what drives the effect and ends it, or none when there are too many already.
    public LoopingEffectController PlayEffect(LoopingEffect effectTemplate, Vector3 position, Quaternion rotation, bool mute = false) =>
        PlayEffect(effectTemplate.SceneObject, position, rotation, null, mute);

    public LoopingEffectController PlayEffect(LoopingEffect effectTemplate, Transform target, bool mute = false) =>
        PlayEffect(effectTemplate.SceneObject, default, default, target, mute);

    public LoopingEffectController PlayEffect(SceneObject effectTemplate, Vector3 position, Quaternion rotation, bool mute = false) =>
        PlayEffect(effectTemplate, position, rotation, null, mute);

    public LoopingEffectController PlayEffect(SceneObject effectTemplate, Transform target, bool mute = false) =>
        PlayEffect(effectTemplate, default, default, target, mute);

    private LoopingEffectController PlayEffect(SceneObject effectTemplate, Vector3 position, Quaternion rotation, Transform target, bool mute)
    {
        if (effectControllerPool.Count == 0)
        {
            Log.Warning("Total effect controller pool size exceeded. Effect will not play.", this);
            return null;
        }
        if (!effectPoolsByTemplate.TryGetValue(effectTemplate, out var pool))
        {
            Log.Error($"'{effectTemplate.Name}' is not registered with LoopingEffectManager. Effect will not play.", this);
            return null;
        }
        // Must be asked before Dequeue, as only a start from silence finds the queue full. With
        // 100 controllers the count is 100 now and 99 for the next effect, so the manager
        // registers once.
        if (effectControllerPool.Count == effectControllerPoolSize) UpdateManager.RegisterManualLateUpdate(this);
        var controller = effectControllerPool.Dequeue();
        controller.Deploy(effectTemplate, SpawnUtils.GetComponentOnBaseTemplate<LoopingEffect>(effectTemplate), position, rotation, target, mute);
        pool.Deployed.Add(controller);
        return controller;
    }

    public void StopEffect(LoopingEffectController effectController)
    {
        // A second call for an effect that has ended stops here, so its controller can't enter the
        // queue twice.
        if (!effectController._IsDeployed) return;

        effectController.Return();
        // Return leaves EffectTemplate in place, so the pool can still be found.
        var pool = effectPoolsByTemplate[effectController.EffectTemplate];
        TakeBack(effectController, pool);
        pool.Deployed.Remove(effectController);
        effectControllerPool.Enqueue(effectController);
        if (effectControllerPool.Count == effectControllerPoolSize) UpdateManager.UnRegisterManualLateUpdate(this);
    }

    private static void TakeBack(LoopingEffectController controller, EffectPool pool)
    {
        // The copy is held in a local, since Control(null) clears the field that refers to it
        // before Release needs it.
        if (controller._ControlledEffect is not { } copy) return;

        controller.Control(null);
        pool.Resting.Release(copy);
    }

    public void ManualLateUpdate()
    {
        var eyes = Rig ? Rig.CameraTransform.Position : Vector3.Zero;
        foreach (var pool in effectPools)
        {
            // SortOnce reads entry 0 without asking, so an empty list must not get there.
            if (pool.Deployed.Count == 0) continue;

            SortOnce(pool.Deployed, eyes);
            Lend(pool);
        }
    }

    /// <summary>One pass a frame is enough: nobody moves faster than the order can follow.</summary>
    private static void SortOnce(List<LoopingEffectController> controllers, Vector3 eyes)
    {
        controllers[0].Refresh(eyes);
        // Squared distances 9, 4, 1 become 4, 9, 1 and then 4, 1, 9: the farthest reaches the end
        // in one pass, while a nearer one gains a single place per frame. The next pass gives 1,
        // 4, 9. An entry is refreshed before it is compared, so both sides are of this frame.
        for (int i = 1; i < controllers.Count; i++)
        {
            controllers[i].Refresh(eyes);
            if (controllers[i].CompareTo(controllers[i - 1]) < 0) (controllers[i - 1], controllers[i]) = (controllers[i], controllers[i - 1]);
        }
    }

    /// <summary>The farthest first: what they give up, the nearer ones can have at once.</summary>
    private void Lend(EffectPool pool)
    {
        for (int i = pool.Deployed.Count - 1; i >= 0; i--)
        {
            var controller = pool.Deployed[i];
            // With 4 copies and 6 controllers, entries 5 and 4 give up theirs, and 3 to 0 may take
            // one. An entry among the nearest that already has a copy keeps it and plays on
            // without a restart.
            if (i >= poolSizePerEffectType) TakeBack(controller, pool);
            else if (controller._ControlledEffect == null && pool.Resting.HasAvailableObject)
            {
                var copy = pool.Resting.Fetch();
                copy.SceneObject.SetActive(true);
                controller.Control(copy);
            }
        }
    }
}
