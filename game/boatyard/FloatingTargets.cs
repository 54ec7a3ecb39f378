using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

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

    private Action<WorldItem>[] listeners = [];

    protected override void OnCreated() => listeners = [.. Enumerable.Range(0, targets.Length + hoops.Length).Select(i => (Action<WorldItem>)(_ => Hit(i)))];

    protected override void OnEnabled()
    {
        flags.SetActive(false);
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
        if (flags[target].ActiveSelf) return;

        flags[target].SetActive(true);
        AudioManager.Instance?.Play(notes[target], flags[target].Transform);
        if (Array.TrueForAll(flags, static f => f.ActiveSelf)) Start(Celebrate());
    }

    private IEnumerator Celebrate()
    {
        if (allHit) GoalManager.Instance?.CompleteGoal(allHit);
        this.PlayHere(fanfare);
        if (OneShotEffectManager.Instance)
            foreach (var flag in flags) OneShotEffectManager.Instance.PlayEffect(celebration, flag.Transform.Position);
        yield return Wait.Seconds(SecondsOfGlory);
        flags.SetActive(false);
    }
}
