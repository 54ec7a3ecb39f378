/*
 * Turns a fixed place, a unique object or a hand into a position and rotation, then has the shared
 * Play start the effect there. Play completes at once, so the brain doesn't wait for the effect to
 * finish.
 */
using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>Plays short effects for brains.</summary>
public class BrainControlledModule_OneShotEffects : BrainControlledModule
{
    public void PlayEffect(BrainEffectInstance effect, OneShotEffect oneShotEffect, Vector3 position, Vector3 rotation, bool mute = false) =>
        Play(effect, oneShotEffect, position, Quaternion.Euler(rotation), mute);

    public void PlayEffectAtTarget(BrainEffectInstance effect, OneShotEffect oneShotEffect, UniqueObjectData target, bool mute = false)
    {
        // When the target isn't there, nothing is played, but the effect still completes.
        var thing = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(target);
        if (thing != null) Play(effect, oneShotEffect, thing.Transform.Position, thing.Transform.Rotation, mute);
        else Complete(effect);
    }

    /// <summary>
    /// Only the hand's position is used; its rotation is ignored.
    /// </summary>
    public void PlayEffectAtHand(BrainEffectInstance effect, OneShotEffect oneShotEffect, Handedness targetHand, bool mute = false) =>
        Play(effect, oneShotEffect, Rig.GetHand(targetHand).Transform.Position, Quaternion.Identity, mute);

    private void Play(BrainEffectInstance effect, OneShotEffect oneShotEffect, Vector3 position, Quaternion rotation, bool mute)
    {
        OneShotEffectManager.Instance.PlayEffect(oneShotEffect, position, rotation, mute);
        Complete(effect);
    }
}
