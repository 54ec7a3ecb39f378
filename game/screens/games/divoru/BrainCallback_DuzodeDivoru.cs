using QuillfenVR.Brain;

/// <summary>Waits until the player goes on reading, or has chosen.</summary>
public class BrainCallback_DuzodeDivoru : BrainCallback
{
    public BrainCallback_DuzodeDivoru(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, DuzodeDivoru_Manager manager) : base(effect, complete) =>
        Listen<Action<int>>(index => Finish(index < 0 ? "" : $"choice{index}"), h => manager.OnChoiceMade += h, h => manager.OnChoiceMade -= h);
}
