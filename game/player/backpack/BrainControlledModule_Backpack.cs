/*
 * Gives brains their effects on the player's backpack. Each public method gets the running effect
 * and completes it before it returns, save for the two waits. Those may leave it open until a
 * BrainCallback_BackpackDeployment hears the backpack's event. The backpack is looked up anew at
 * each use, through the shoulder zone that awoke last.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains pack and empty the player's backpack, hang it somewhere, and wait until it comes or goes.</summary>
public class BrainControlledModule_Backpack : BrainControlledModule
{
    private static BackpackController Backpack => BackpackShoulderZone.LastAwokenShoulderZone.Backpack;

    /// <summary>The options are offered while nobody says no.</summary>
    public void AddAllowOptionsRequest(BrainEffectInstance effect, bool request)
    {
        // Filed with this module as context, not the effect, so that a later effect can take it
        // back.
        Backpack.AllowOptionsLens.AddRequest(new(this, request));
        Complete(effect);
    }

    public void RemoveAllowOptionsRequest(BrainEffectInstance effect)
    {
        Backpack.AllowOptionsLens.RemoveRequestsWithContext(this);
        Complete(effect);
    }

    public void ClearInventory(BrainEffectInstance effect)
    {
        Backpack.ClearInventory();
        Complete(effect);
    }

    public void DeployToLocation(BrainEffectInstance effect, UniqueObjectData location)
    {
        // A place that isn't found is logged, and the effect still completes, so the brain doesn't
        // get stuck.
        if (UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location).Alive is { } place)
            Backpack.Deploy(place.Transform.Position, place.Transform.Rotation, expectingToBeHeld: false);
        else Log.Error($"Tried to deploy backpack, but UniqueObject: {location.Name} was not found!", this);
        Complete(effect);
    }

    public void WaitForBackpackDeployed(BrainEffectInstance effect) => WaitFor(effect, isDeployed: true);
    public void WaitForBackpackStowed(BrainEffectInstance effect) => WaitFor(effect, isDeployed: false);

    private void WaitFor(BrainEffectInstance effect, bool isDeployed)
    {
        // The events tell only of changes. A backpack already in the wanted state has to complete
        // at once, or the brain would wait for the next change.
        if (Backpack.IsDeployed == isDeployed) Complete(effect);
        else RegisterCallback(new BrainCallback_BackpackDeployment(effect, AutoUnregisterCallbackAndComplete, Backpack, isDeployed));
    }

    [BrainEffectOutcomes("True", "False")]
    public void HasAnythingInInventory(BrainEffectInstance effect) => Complete(effect, Backpack.Inventory.Any(static s => s.HasChildren) ? "True" : "False");

    public void CreateItemAndStow(BrainEffectInstance effect, SceneObject itemPrefab)
    {
        var made = SpawnUtils.SpawnFromTemplate(itemPrefab);
        // Stowing is tried only if there is a WorldItem, and fault stays null only if it worked.
        // Otherwise the new object is destroyed, so none is left lying about.
        string fault = !made.TryGet(out WorldItem item) ? "Specified item prefab does not have a WorldItem so it cannot be stowed in the backpack! Destroying..."
            : !Backpack.TryStowItem(item) ? "Instance of specified item prefab cannot be stowed in the backpack! Destroying..." : null;
        if (fault is not null)
        {
            Log.Error(fault, this);
            Destroy(made);
        }
        Complete(effect);
    }

    /// <summary>There are none: the brain just goes on.</summary>
    public void LoadDebugBackpackItems(BrainEffectInstance effect) => Complete(effect);
}

/// <summary>Waits until the backpack is taken out, or put away.</summary>
public class BrainCallback_BackpackDeployment : BrainCallback
{
    public BrainCallback_BackpackDeployment(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BackpackController backpack, bool desiredDeployState)
        : base(effect, complete)
    {
        // Both lambdas hold the backpack passed in, so the handler leaves the one it joined, even
        // if another zone has awoken since.
        if (desiredDeployState) Listen<Action<BackpackController>>(_ => Finish(), h => backpack.OnDeployed += h, h => backpack.OnDeployed -= h);
        else Listen<Action<BackpackController>>(_ => Finish(), h => backpack.OnStowed += h, h => backpack.OnStowed -= h);
    }
}
