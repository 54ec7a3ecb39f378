using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a brain set off the fireworks of a rack, one after the other.</summary>
public class BrainControlledModule_FireworkRack : BrainControlledModule
{
    private AttachPoint[] fireworkPoints;
    private GrabbableHinge[] launcherHinges;

    protected override void OnStarted()
    {
        fireworkPoints = [.. AllBelow<AttachPoint>().Where(static p => p.CanBeParent)]; // not those of the fireworks themselves
        launcherHinges = [.. AllBelow<GrabbableHinge>().Where(h => h.Transform.Parent == Transform)];
    }

    /// <param name="normalizedLaunchAngle">How far the launchers tilt, from 0 to 1.</param>
    public void ImmediatelyFireRound(BrainEffectInstance effect, float normalizedLaunchAngle, int maxNumber) =>
        Start(FireRound(effect, normalizedLaunchAngle, maxNumber));

    private IEnumerator FireRound(BrainEffectInstance effect, float normalizedLaunchAngle, int maxNumber)
    {
        try
        {
            foreach (var hinge in launcherHinges.Take(maxNumber)) hinge.SetNormalizedAxisValue(normalizedLaunchAngle);
            foreach (var point in fireworkPoints.Take(maxNumber))
            {
                if (!point.HasChildren) point.ForceRefill(immediate: true, playAudio: true);
                yield return null;

                if (point.FirstAttachedItem is { } item && item.Get<Firework>() is { } firework) firework.ExplodeImmediately();
                yield return null;
            }
        }
        finally
        {
            Complete(effect); // also when the guest leaves meanwhile
        }
    }
}
