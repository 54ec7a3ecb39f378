/*
 * Holds no data yet answers two lookups: both return null for any input.
 */
namespace QuillfenVR.Brain;

public class BrainSystemCachedInfo
{
    internal BrainVariable.BrainVariableDataTypes? GetDataTypeOfVariable(BrainVariableReference reference) => null;
    internal BrainArgumentRequirementSet GetRequirementsOfQuery(string className, string functionName) => null;
}
