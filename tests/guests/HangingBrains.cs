/*
 * Compares, for the nodes of registered brains, how many effects are said to run with how many
 * waits can be accounted for, and names a node where more run than wait. Waits are gathered from
 * module callbacks, the clock's pending calls, the node's own pending indexes and callbacks on
 * variables. Several of these are reached by reflection through names in strings, so renaming such
 * a member fails at run time, not when compiling.
 */
using System.Collections;
using System.Reflection;
using QuillfenVR;
using QuillfenVR.Brain;

namespace Tidewick.Tests.Guests;

/// <summary>Finds brains that wait for something of which nobody will ever tell them: they would stand still for good.</summary>
internal static class HangingBrains
{
    /// <summary>
    /// An iterator: it looks at nothing until it is enumerated, and looks afresh each time. The
    /// counts in known are taken once at the start, so the world should not step before the
    /// enumeration ends.
    /// </summary>
    public static IEnumerable<string> Find()
    {
        // Whatever an effect waits for is known to a module, to a list of variables, or to the clock.
        var known = World.Current.Scenes.FindAll<BrainControlledModule>(includeInactive: true)
            .SelectMany(static m => m.ActiveBrainCallbacks)
            .Select(static c => (object)c.RequestingEffect)
            .Concat(ListIn(typeof(TimeManager), "Current.Value.Game.pending").Select(static call => Look(call, "Item2.thing"))).Where(static e => e is BrainEffectInstance)
            .GroupBy(static e => e).ToDictionary(static e => e.Key, static e => e.Count());

        // With 3 effects running, 1 pending index and 1 counted wait, 3 > 2 and the node is named;
        // with one more wait it is not.
        foreach (var instance in BrainManager.Instance.RegisteredInstanceStatusControllers)
            foreach (var brain in instance.AllContainedBrainStatuses)
                foreach (var node in brain.NodeStatusControllers)
                    if (node.NumberOfEffectsRunning > ListIn(node, "pendingEffectIndexes").Count() + node.EffectStatusControllersList.Sum(CountWaits))
                        yield return $"{instance.ObjectInstance.Name} hangs in {brain.Data.Name}.{node.Node.Name}";

        int CountWaits(BrainEffectInstance effect) =>
            known.GetValueOrDefault(effect)
                + (KeepsWaitsToItself(effect.ModuleLastUsedToExecute) ? 1 : 0)
                + (Look(effect, "VariablesWaitedFor") is { } list
                    ? ListIn(list, "activeCallbacks").Count(w => ((BrainVariableConditionCallback)w).RequestingEffect == effect)
                    : 0);
    }

    /// <summary>
    /// For an overridden method, reflection gives the overriding class as DeclaringType. A module
    /// with its own way to cancel is thus taken to hold one wait that its callback list doesn't
    /// show.
    /// </summary>
    private static bool KeepsWaitsToItself(BrainControlledModule module) =>
        module is not null && module.GetType().GetMethod(nameof(BrainControlledModule.CancelCallbackForEffect)).DeclaringType != typeof(BrainControlledModule);

    private static IEnumerable<object> ListIn(object owner, string way) => ((IEnumerable)Look(owner, way)).Cast<object>();

    /// <summary>What nobody else needs to know is private.</summary>
    private static object Look(object at, string way)
    {
        // Even with these flags, GetField leaves out private fields that a base class declares, so
        // a name must be visible on the runtime type itself.
        const BindingFlags any = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        foreach (string name in way.Split('.'))
        {
            // A Type stands for itself, so a path can begin at a static member, as "Current" of
            // TimeManager does; after that each step goes by the runtime type of the value.
            var type = at as Type ?? at.GetType();
            at = type.GetField(name, any) is { } field ? field.GetValue(at) : type.GetProperty(name, any).GetValue(at);
        }
        return at;
    }
}
