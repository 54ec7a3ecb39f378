/*
 * Shrinks its item for the pouch and undoes that afterwards. Prepare stores the scale, the stow
 * behaviour and what it switched off, and isPrepared protects these values until
 * ReEnableEdibleAndStowable gives them back. The shot ends with RestoreLater, anything else with
 * RestoreNow, which also runs when this is disabled.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>On a thing in a slingshot: small, and nothing to eat, to melt or to put away. It knows what the thing was before.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class SlingshotLoad : PropertyItem
{
    private readonly List<PropertyItem> switchedOff = [];
    private Vector3 fullSize;
    private StowBehaviour stowedBefore;
    private bool isPrepared;
    private Routine changeOfSize;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        RestoreNow();
    }

    public void Prepare(float longestEdge, float seconds)
    {
        // A thing loaded again soon after its shot still has timers running, which would make it
        // grow in the pouch.
        TimeManager.CancelInvoke(ReEnableEdibleAndStowable);
        TimeManager.CancelInvoke(ReturnToFullSize);
        if (!isPrepared)
        {
            isPrepared = true;
            fullSize = Transform.LocalScale;
            stowedBefore = StowableItem.GetStowBehaviour(WorldItem);
            SetStowBehaviour(StowBehaviour.Unstowable);
            SwitchOff(WorldItem.GetPropertyItem<EdibleItem>());
            SwitchOff(WorldItem.GetPropertyItem<MeltableItem>());
        }
        secondsToChange = seconds;
        var size = WorldItem.GetPropertyItem<PhysicsItem>().LocalBounds.Size * fullSize.x;
        // A thing 0.25 m long with a limit of 0.1 is scaled by 0.4; one of 0.05 would give 2 and
        // stays at 1, so nothing is enlarged.
        ChangeSize(fullSize * MathF.Min(1f, longestEdge / size.Largest));
    }

    private float secondsToChange;

    private void SwitchOff(PropertyItem behaviour)
    {
        // Only what was on is noted, so what was off before stays off after restoring.
        if (behaviour is not { Enabled: true }) return;

        behaviour.Enabled = false;
        switchedOff.Add(behaviour);
    }

    private void SetStowBehaviour(StowBehaviour behaviour)
    {
        if (!TryGet(out StowableItem stowable)) stowable = Add<StowableItem>();
        stowable.SetStowBehaviour(behaviour);
    }

    /// <summary>
    /// Growth has to be over before untilItself, as that timer cancels the other and clears
    /// isPrepared. Starting at 0.2 and taking 0.2 seconds, it is done at 0.4, well before 1.
    /// </summary>
    public void RestoreLater(float untilItGrows, float untilItself)
    {
        TimeManager.Invoke(ReturnToFullSize, untilItGrows);
        TimeManager.Invoke(ReEnableEdibleAndStowable, untilItself);
    }

    public void RestoreNow()
    {
        if (!isPrepared) return;

        Stop(changeOfSize);
        Transform.LocalScale = fullSize;
        ReEnableEdibleAndStowable();
    }

    private void ReturnToFullSize() => ChangeSize(fullSize);

    private void ReEnableEdibleAndStowable()
    {
        TimeManager.CancelInvoke(ReEnableEdibleAndStowable);
        TimeManager.CancelInvoke(ReturnToFullSize);
        isPrepared = false;
        foreach (var behaviour in switchedOff)
            if (behaviour) behaviour.Enabled = true;
        switchedOff.Clear();
        SetStowBehaviour(stowedBefore);
        if (WorldItem.GetPropertyItem<PhysicsItem>() is { HasRigidbody: true } item) item.PrimaryRigidbody.Detection = Detection.Discrete;
    }

    private void ChangeSize(Vector3 target)
    {
        Stop(changeOfSize);
        if (IsActive && Vector3.Distance(Transform.LocalScale, target) > 0.00001f) changeOfSize = Start(AsyncChangeItemSize(target));
    }

    private IEnumerator AsyncChangeItemSize(Vector3 target)
    {
        // Begins at the present scale, so a change that cuts another short does not jump.
        var start = Transform.LocalScale;
        yield return Wait.Over(secondsToChange, way => Transform.LocalScale = Vector3.Lerp(start, target, way));
    }
}
