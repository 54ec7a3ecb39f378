using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>What rests on a door or bridge goes along when that shows the way to another place.</summary>
public class LooseContentsTeleportAnimationMover : ContentsMover
{
    private const float SecondsAfterClip = 0.5f;

    [Authored] private TeleportEnvironmentConnection Connecter;
    [Authored] private ClipPlayer Anim;
    [Authored] private BaseCollectionZone physicsItemZone;

    private Routine nestRoutine;

    protected override void OnEnabled()
    {
        Connecter.OnHighlightBegan += HighlightBegan;
        SaveStateManager.Instance.OnPreprocessSave += ShutForSave;
        SaveStateManager.Instance.OnGameSaved += OpenAnew;
    }

    protected override void OnDisabled()
    {
        SaveStateManager.Instance?.OnPreprocessSave -= ShutForSave;
        SaveStateManager.Instance?.OnGameSaved -= OpenAnew;
        Shut();
        base.OnDisabled();
        Connecter.OnHighlightBegan -= HighlightBegan;
    }

    private void ShutForSave(ProposedSave save) => Shut();

    /// <summary>For who points at it all the while.</summary>
    private void OpenAnew()
    {
        if (Connecter.IsBeingHighlighted) (Connecter.Enabled, Connecter.Enabled) = (false, true);
    }

    /// <summary>Whoever leaves while it stands open finds it shut, with everything still on it.</summary>
    private void Shut() => Connecter.ForceGazeEndedClipFinished();

    protected override bool CanNest(PhysicsItem item) => base.CanNest(item) && item.PrimaryRigidbody.IsAsleep;

    private void HighlightBegan(TeleportEnvironmentConnection connection)
    {
        Stop(nestRoutine);
        nestRoutine = Start(NestRoutine());
    }

    /// <summary>The way back takes as long as the clip.</summary>
    private IEnumerator NestRoutine()
    {
        for (float left = Anim.Clip.Length + SecondsAfterClip; left > 0f;)
        {
            NestAll(physicsItemZone);
            yield return null;

            if (!Connecter.IsBeingHighlighted) left -= Time.Delta;
        }
        UnnestAll();
    }

    protected override void Unnest(PhysicsItem item)
    {
        base.Unnest(item);
        if (item && item.HasRigidbody && !item.IsBeingHeld) item.PrimaryRigidbody.Sleep();
    }
}
