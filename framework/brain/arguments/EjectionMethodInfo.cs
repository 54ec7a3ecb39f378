/*
 * Carries the settings for letting go of an item, filled either by a constructor or, as a custom
 * argument, from a brain's inputs. It moves nothing itself. ejectType governs the rest: the
 * private Has and Is properties derive from it which settings count, and GetRequirementSet and
 * SetupFromRequirementProviderSet both consult them, so the inputs asked for are also the ones
 * that are read.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>How an item leaves whoever holds it.</summary>
public class EjectionMethodInfo : ICustomBrainArgument
{
    /// <summary>
    /// A brain stores the number and not the name, so renumbering a member would change what stored
    /// brains mean. The number 4 has no member.
    /// </summary>
    public enum EjectTypes
    {
        PhysicsPush = 0,
        TweenToLocation = 1,
        HoldOutToPlayer = 2,
        HoverToLocation = 3,
        PhysicsPushToLocation = 5,
        PhysicsPushToLocationWithNoise = 6,
        ThrowToLocation = 7,
        TweenToLocationDontEnableRigidbody = 8,
        LayOnTable = 9, // shown to the player first
    }

    public EjectTypes ejectType;
    public UniqueObjectData location;
    /// <summary>
    /// The starting values last only for settings that the type doesn't use.
    /// SetupFromRequirementProviderSet overwrites the others, with 0 or false where an input has no
    /// provider.
    /// </summary>
    public float forceMultiplier = 1f;
    public float noiseAmount;
    public float overallSpeed = 5f;
    public bool useDeadReckoning;
    public float accuracy = 1f;

    public EjectionMethodInfo() { }
    /// <summary>
    /// No constructor checks that the settings it takes count for the type.
    /// </summary>
    public EjectionMethodInfo(EjectTypes type) => ejectType = type;
    public EjectionMethodInfo(EjectTypes type, UniqueObjectData location) : this(type) => this.location = location;
    public EjectionMethodInfo(EjectTypes type, float forceMultiplier) : this(type) => this.forceMultiplier = forceMultiplier;
    public EjectionMethodInfo(EjectTypes type, UniqueObjectData location, float forceMultiplier) : this(type, location) =>
        this.forceMultiplier = forceMultiplier;

    public EjectionMethodInfo(EjectTypes type, UniqueObjectData location, float forceMultiplier, float noiseAmount) : this(type, location, forceMultiplier) =>
        this.noiseAmount = noiseAmount;

    /// <summary>
    /// Sets the values that only ThrowToLocation asks for; forceMultiplier stays 1 and noiseAmount
    /// 0.
    /// </summary>
    public EjectionMethodInfo(EjectTypes type, UniqueObjectData location, float overallSpeed, bool useDeadReckoning, float accuracy) : this(type, location) =>
        (this.overallSpeed, this.useDeadReckoning, this.accuracy) = (overallSpeed, useDeadReckoning, accuracy);

    // Which settings count for the type.
    private bool HasLocation => ejectType is not (EjectTypes.PhysicsPush or EjectTypes.HoldOutToPlayer or EjectTypes.LayOnTable);
    /// <summary>
    /// These three name the types that count, while HasLocation names those that don't. A new type
    /// therefore asks for a location and nothing more until it is added here.
    /// </summary>
    private bool HasForce => ejectType is EjectTypes.PhysicsPush or EjectTypes.PhysicsPushToLocation or EjectTypes.PhysicsPushToLocationWithNoise;
    private bool HasNoise => ejectType is EjectTypes.PhysicsPushToLocationWithNoise;
    private bool IsThrow => ejectType is EjectTypes.ThrowToLocation;

    /// <summary>
    /// PhysicsPush, the type of a new instance, asks for ejectType and forceMultiplier;
    /// ThrowToLocation asks for ejectType, location, overallSpeed, useDeadReckoning and accuracy.
    /// </summary>
    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<EjectTypes>("ejectType");
        if (HasLocation) set.AddRequirement<UniqueObjectData>("location");
        if (HasForce) set.AddRequirement<float>("forceMultiplier");
        if (HasNoise) set.AddRequirement<float>("noiseAmount");
        if (!IsThrow) return set;

        set.AddRequirement<float>("overallSpeed");
        set.AddRequirement<bool>("useDeadReckoning");
        set.AddRequirement<float>("accuracy");
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        // Must be read before the rest, because the conditions below look at this field and would
        // otherwise judge by the old type.
        ejectType = inputs.GetValueFromProvider<EjectTypes>(effect, "ejectType", running);
        if (HasLocation) location = inputs.GetValueFromProvider<UniqueObjectData>(effect, "location", running);
        if (HasForce) forceMultiplier = inputs.GetValueFromProvider<float>(effect, "forceMultiplier", running);
        if (HasNoise) noiseAmount = inputs.GetValueFromProvider<float>(effect, "noiseAmount", running);
        if (!IsThrow) return;

        overallSpeed = inputs.GetValueFromProvider<float>(effect, "overallSpeed", running);
        useDeadReckoning = inputs.GetValueFromProvider<bool>(effect, "useDeadReckoning", running);
        accuracy = inputs.GetValueFromProvider<float>(effect, "accuracy", running);
    }

    /// <summary><c>HoldOutToPlayer</c>, or <c>{ ejectType: ThrowToLocation location: ... }</c>.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain) => written.IsMap ? written : Sheet.Map([new("ejectType", written)], written.Line);
}
