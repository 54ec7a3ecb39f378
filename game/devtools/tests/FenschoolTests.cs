/*
 * Two test benches driven by keys. The first keeps the controllers of the effects it has started,
 * because stopping one or changing its strength needs them; disabling it stops and forgets them
 * all. The second hands the things in a zone to a replica.
 */
using QuillfenVR;

/// <summary>J starts an effect somewhere around, and K ends one of them. The brackets make all of them weaker or stronger.</summary>
public class Fenschool_LoopingEffectsSystem : Component
{
    private const float Farthest = 2f, Height = 0.25f, Step = 0.2f;

    [Authored] private LoopingEffect effectPrefab;

    private readonly List<LoopingEffectController> effects = [];
    private float strength;

    public int Count => effects.Count;

    protected override void OnEnabled() => strength = effectPrefab.InitialMainValue;

    protected override void OnDisabled()
    {
        // The manager may already be gone when this is disabled; the list is cleared either way.
        if (LoopingEffectManager.Instance) effects.ForEach(LoopingEffectManager.Instance.StopEffect);
        effects.Clear();
    }

    protected override void OnFrame()
    {
        var keys = Input.Keys;
        if (keys[Key.J].WentDown)
        {
            var aside = new Vector3(SharedRandom.Range(-Farthest, Farthest), Height, SharedRandom.Range(-Farthest, Farthest));
            effects.Add(LoopingEffectManager.Instance.PlayEffect(effectPrefab, Transform.Position + aside, Quaternion.Identity));
        }
        if (keys[Key.K].WentDown && effects.Count > 0)
        {
            // Picks at random, not the oldest; the count was checked first, since an empty list
            // has nothing to pick.
            var effect = effects[SharedRandom.Range(0, effects.Count)];
            effects.Remove(effect);
            LoopingEffectManager.Instance.StopEffect(effect);
        }
        // Both brackets in one frame cancel out to 0, and nothing is sent.
        float change = (keys[Key.RightBracket].WentDown ? Step : 0f) - (keys[Key.LeftBracket].WentDown ? Step : 0f);
        if (change == 0f) return;

        // Stays within 0 to 1: from 0.9 a step up gives 1, and the next step down gives 0.8.
        strength = Maths.Clamp01(strength + change);
        foreach (var effect in effects) effect.SetMainValue(strength);
    }
}

/// <summary>J copies the looks of whatever lies in a zone.</summary>
public class Fenschool_ReplicaSystem : Component
{
    [Authored] private Replica replica;
    [Authored] private PickupableItemCollectionZone itemZone;

    protected override void OnFrame()
    {
        // The list is built at each press, so it holds what lies in the zone at that moment.
        if (Input.Keys[Key.J].WentDown) replica.CopyFrom(itemZone.Transform, [.. itemZone.CollectionList.Select(static i => i.Transform)]);
    }
}
