using System.Reflection;

namespace QuillfenVR.Brain;

/// <summary>The members of one class that brains, conditions and saves reach by name.</summary>
public abstract class ReflectedClassLookup
{
    protected ReflectedClassLookup(Type type)
    {
        ClassType = type;
        ShortenedClassName = type.FullName[(type.FullName.LastIndexOf('.') + 1)..];
        var members = MemberTable.Of(type);
        Properties = Array.FindAll(members.Properties, IsPropertyValid);
        Fields = Array.FindAll(members.Fields, IsFieldValid);
        Methods = Array.FindAll(members.Methods, IsMethodValid);
        foreach (var method in Methods) FunctionLookup[method.Name] = new(method);
    }

    public Type ClassType { get; }

    /// <summary>For authors: without the namespace, behind its category.</summary>
    public string ShortenedClassName { get; protected set; }
    public PropertyInfo[] Properties { get; }
    public FieldInfo[] Fields { get; }
    public MethodInfo[] Methods { get; }

    /// <summary>The methods by name; of several with one name the last.</summary>
    public Dictionary<string, ReflectedFunctionLookup> FunctionLookup { get; } = [];

    protected abstract bool IsPropertyValid(PropertyInfo property);
    protected abstract bool IsFieldValid(FieldInfo field);
    protected abstract bool IsMethodValid(MethodInfo method);

    protected void PutIntoCategory(string category)
    {
        if (!string.IsNullOrEmpty(category)) ShortenedClassName = $"{category}/{ShortenedClassName}";
    }
}

/// <summary>A method that can be called by name.</summary>
public class ReflectedFunctionLookup(MethodInfo method)
{
    public string FunctionName => MethodInfo.Name;
    public MethodInfo MethodInfo { get; } = method;
    public ParameterInfo[] Parameters { get; } = method.GetParameters();

    /// <summary>Calls the method. What it throws comes out as it was thrown.</summary>
    public object Call(object target, object[] arguments) => MethodInfo.Invoke(target, BindingFlags.DoNotWrapExceptions, null, arguments, null);
}
