namespace QuillfenVR.Brain;

/// <summary>Finds its way among brains, for tools that know only a part of one.</summary>
public static class BrainHelper
{
    private static IEnumerable<BrainDataStatusController> RunningBrains =>
        BrainManager.Instance?.RegisteredInstanceStatusControllers.SelectMany(static s => s.AllContainedBrainStatuses) ?? [];

    /// <summary>What other brains call it: its path, from the folder of all brains.</summary>
    public static string GetLocalPathForBrain(BrainData brain) => brain.AssetPath;

    /// <summary>Null for an effect whose brain has ended.</summary>
    public static BrainNodeStatusController GetParentNodeStatusOfEffectInstance(BrainEffectInstance effect) =>
        RunningBrains.SelectMany(static b => b.NodeStatusControllers).FirstOrDefault(n => n.EffectStatusControllersList.Contains(effect));

    /// <summary>Null for a node whose brain has ended.</summary>
    public static BrainDataStatusController GetParentBrainStatusOfNodeStatus(BrainNodeStatusController node) =>
        RunningBrains.FirstOrDefault(b => b.NodeStatusControllers.Contains(node));
}
