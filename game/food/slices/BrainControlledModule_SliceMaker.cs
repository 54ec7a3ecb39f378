/*
 * Ties a brain's effect to a slice maker: the module registers a callback, and that completes the
 * effect when the machine reports a cut of a fitting kind.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains wait for a cut.</summary>
public class BrainControlledModule_SliceMaker : BrainControlledModule
{
    [Authored] private SliceMakerMachine sliceMakerMachine;

    /// <summary>Through something of a kind, or through anything for none.</summary>
    public void WaitForMadeSliceWithSourceWID(BrainEffectInstance requestingEffect, WorldItemData wid) =>
        RegisterCallback(new BrainCallback_SliceMaker(requestingEffect, AutoUnregisterCallbackAndComplete, sliceMakerMachine, wid));
}

public class BrainCallback_SliceMaker : BrainCallback
{
    /// <summary>
    /// The kind compared is that of the thing cut, not of the slice. Without a wanted kind the next
    /// cut finishes it.
    /// </summary>
    public BrainCallback_SliceMaker(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, SliceMakerMachine sliceMaker, WorldItemData wid)
        : base(effect, complete) =>
        Listen<Action<SliceMakerMachine, WorldItemData>>(
            (_, source) => FinishIf(wid == null || source.IsConsideredAs(wid)), h => sliceMaker.OnSliceMade += h, h => sliceMaker.OnSliceMade -= h);
}
