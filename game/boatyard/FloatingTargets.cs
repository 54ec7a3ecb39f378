using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Targets and hoops out at sea. Each that is hit shows its flag; when all are up there is a fanfare, and it begins anew.</summary>
public class FloatingTargets : Component
{
    private const float SecondsOfGlory = 3f;

    [Authored] private WIDCollisionEvents[] targets = [];

    /// <summary>Hoops to throw something through. They count after the targets.</summary>
    [Authored] private WorldItemFilteredCollectionZone[] hoops = [];

    /// <summary>One for each of them.</summary>
    [Authored] private SceneObject[] flags = [];
    [Authored] private SoundClip[] notes = [];
    [Authored] private SoundClip fanfare;
    [Authored] private OneShotEffect celebration;
    [Authored] private GoalData allHit;

    private bool[] hits = [];
    private Action<WorldItem>[] listeners = [];

    /// <summary>In the order of the flags. When there is nothing left to hit, it begins anew.</summary>
    internal bool[] Hits
    {
        get => hits;
        set
        {
            hits = value.Length != flags.Length || Array.TrueForAll(value, static h => h) ? new bool[flags.Length] : value;
            for (int i = 0; i < flags.Length; i++) flags[i].SetActive(hits[i]);
        }
    }

    protected override void OnCreated() => listeners = [.. Enumerable.Range(0, targets.Length + hoops.Length).Select(i => (Action<WorldItem>)(_ => Hit(i)))];

    protected override void OnEnabled()
    {
        Hits = hits;
        for (int i = 0; i < targets.Length; i++) targets[i].OnHitWithWorldItem += listeners[i];
        for (int i = 0; i < hoops.Length; i++) hoops[i].OnTrackedWorldItemEntered += listeners[targets.Length + i];
    }

    protected override void OnDisabled()
    {
        for (int i = 0; i < targets.Length; i++) targets[i].OnHitWithWorldItem -= listeners[i];
        for (int i = 0; i < hoops.Length; i++) hoops[i].OnTrackedWorldItemEntered -= listeners[targets.Length + i];
    }

    private void Hit(int target)
    {
        if (hits[target]) return;

        hits[target] = true;
        flags[target].SetActive(true);
        AudioManager.Instance?.Play(notes[target], flags[target].Transform);
        if (Array.TrueForAll(hits, static h => h)) Start(Celebrate());
    }

    private IEnumerator Celebrate()
    {
        if (allHit) GoalManager.Instance?.CompleteGoal(allHit);
        this.PlayHere(fanfare);
        if (OneShotEffectManager.Instance)
            foreach (var flag in flags) OneShotEffectManager.Instance.PlayEffect(celebration, flag.Transform.Position);
        yield return Wait.Seconds(SecondsOfGlory);
        Hits = hits;
    }
}

/// <summary>Lets a saved game find the flags up that a guest has earned.</summary>
public class FloatingTargetsMemory : ChangesUnnoticed
{
    private FloatingTargets targets;

    [SaveAndLoad] private bool[] Hits { get => targets.Hits; set => targets.Hits = value; }

    protected override void FlexibleAwake() => targets = GetAbove<FloatingTargets>();
}
