/*
 * Spreads the removal of rings over time: each update serves one registered effect and moves the
 * index on, so ten effects take ten updates to come round.
 */
using QuillfenVR;

/// <summary>Looks after the rings of one bot at a time.</summary>
public class BotHoverEffectsManager : SingletonBehaviour<BotHoverEffectsManager>, IManualUpdate
{
    private const UpdateManager.LoadBalancedTypes Bucket = UpdateManager.LoadBalancedTypes.Frame1_Mod3;

    private readonly List<BotHoverEffect> registeredControllers = [];
    private int currentIndex;

    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this, Bucket);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualUpdate(this, Bucket);

    public void RegisterController(BotHoverEffect effect)
    {
        // A second entry would give the effect two turns in each round.
        if (!registeredControllers.Contains(effect)) registeredControllers.Add(effect);
    }

    public void UnregisterController(BotHoverEffect effect)
    {
        // Keeps the index inside the list: with three effects and the index at 2, removing one
        // leaves two, and it starts again at 0.
        if (registeredControllers.Remove(effect) && currentIndex >= registeredControllers.Count) currentIndex = 0;
    }

    public void ManualUpdate()
    {
        // An empty list has nothing at the index, and the modulo below would divide by zero.
        if (registeredControllers.Count == 0 || Time.Delta <= 0f) return;

        registeredControllers[currentIndex].KillParticlesNearBot();
        currentIndex = (currentIndex + 1) % registeredControllers.Count;
    }
}
