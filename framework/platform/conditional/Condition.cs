/*
 * Binds a method, found by name through reflection, to an object and a fixed set of arguments, so
 * that it can be asked again and again. Create checks the return type and the arguments up front;
 * Evaluate then only invokes.
 */
using System.Reflection;

namespace QuillfenVR;

/// <summary>A method of a <see cref="ConditionalObject"/> that answers yes or no, with its arguments.</summary>
public class Condition
{
    private const BindingFlags AnyMethod = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    private Condition(ConditionalObject objectToUse, MethodInfo function, object[] parameters) =>
        (this.objectToUse, ConditionFunctionInfo, Parameters) = (objectToUse, function, parameters);

    private readonly ConditionalObject objectToUse;

    public MethodInfo ConditionFunctionInfo { get; }
    public object[] Parameters { get; }

    /// <exception cref="InvalidConditionFunctionException">The method doesn't answer yes or no.</exception>
    /// <exception cref="InvalidCastException">An argument doesn't fit its parameter.</exception>
    public static Condition Create(ConditionalObject conditionalObject, string methodName, object[] parameters)
    {
        // Private and static methods are found too, but not private ones of a base class. An
        // overloaded name throws AmbiguousMatchException.
        var function = conditionalObject.GetType().GetMethod(methodName, AnyMethod);
        // A name that isn't found gives null here, which also differs from bool and ends in the
        // same exception.
        if (function?.ReturnType != typeof(bool)) throw new InvalidConditionFunctionException();

        foreach (var parameter in function.GetParameters())
        {
            object argument = parameters[parameter.Position];
            // No conversion takes place: an int for a float parameter is refused, and so is null,
            // while a derived type passes.
            if (parameter.ParameterType.IsInstanceOfType(argument)) continue;

            throw new InvalidCastException($"The type of parameter {parameter.Name} for condition function {methodName} "
                + $"doesn't match the type of this parameter given to Condition.Create: {argument}");
        }
        return new Condition(conditionalObject, function, parameters);
    }

    /// <summary>
    /// An exception inside the method arrives wrapped in a TargetInvocationException.
    /// </summary>
    public bool Evaluate() => (bool)ConditionFunctionInfo.Invoke(objectToUse, Parameters);

    public class InvalidConditionFunctionException() : Exception("Condition Function is incorrectly defined! It must return a type of \"bool\".");
}
