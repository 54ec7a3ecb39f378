namespace QuillfenVR;

// Marks that tell an editor how to show a field. Nothing in the running game reads them.

/// <summary>Limits of the slider of a <see cref="MinMaxRangedFloat"/>.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MinMaxRangeAttribute(float min, float max) : Attribute
{
    public float Min { get; } = min;
    public float Max { get; } = max;
}

/// <summary>Shows the field only while another one compares to a value as given.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ShowWithValueAttribute : Attribute
{
    public readonly string referencedProperty;
    public readonly Type referencedPropertyType;
    public readonly bool targetBoolValue;
    public readonly int targetIntValue;
    public readonly float targetFloatValue;
    public readonly object targetObjectValue;
    public readonly Type targetType;
    public readonly ComparisonType comparisonType;

    /// <summary>Greys the field out where it would be hidden.</summary>
    public bool disableInsteadOfHide;

    public ShowWithValueAttribute(string property, bool value = true)
    {
        (referencedProperty, referencedPropertyType) = (property, typeof(bool));
        targetBoolValue = value;
    }

    public ShowWithValueAttribute(string property, int value, ComparisonType comparison = ComparisonType.Equal)
    {
        (referencedProperty, referencedPropertyType, comparisonType) = (property, typeof(int), comparison);
        targetFloatValue = targetIntValue = value;
    }

    public ShowWithValueAttribute(string property, float value, ComparisonType comparison = ComparisonType.Equal)
    {
        (referencedProperty, referencedPropertyType, comparisonType) = (property, typeof(float), comparison);
        targetFloatValue = value;
    }

    public ShowWithValueAttribute(string property, object value, ComparisonType comparison = ComparisonType.Equal)
    {
        (referencedProperty, referencedPropertyType, comparisonType) = (property, typeof(object), comparison);
        targetObjectValue = value;
    }

    public ShowWithValueAttribute(string property, Type type, ComparisonType comparison = ComparisonType.Equal)
    {
        (referencedProperty, referencedPropertyType, comparisonType) = (property, typeof(Type), comparison);
        targetType = type;
    }

    public ShowWithValueAttribute(string property, Type type, object value, ComparisonType comparison = ComparisonType.Equal)
    {
        (referencedProperty, referencedPropertyType, comparisonType) = (property, type, comparison);
        targetObjectValue = value;
    }

    public enum ComparisonType { Equal, NotEqual, GreaterThan, LessThan, GreaterThanOrEqualTo, LessThanOrEqualTo }
}

/// <summary>Shows a rotation as angles.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EulerQuaternionAttribute : Attribute;

/// <summary>Shows an enumeration as a set of flags.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnumFlagsAttribute : Attribute;

/// <summary>A button that calls a method.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field, AllowMultiple = true)]
public sealed class TestButtonAttribute(string buttonLabel, string methodName, int order = 0) : Attribute
{
    public readonly string buttonLabel = buttonLabel;
    public readonly string methodName = methodName;
    public readonly int order = order;
    public bool isActiveAtRuntime = true;
    public bool isActiveInEditor = true;
}

/// <summary>A button that runs an action.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field, AllowMultiple = true)]
public sealed class AddInspectorButtonAttribute(string buttonLabel, string actionName) : Attribute
{
    public string ButtonLabel { get; } = buttonLabel;
    public string ActionName { get; } = actionName;
}

/// <summary>Fills the field with the assets of a type in a folder.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BuildFolderCacheAttribute(Type elementType, string folderPath, string searchPattern = "*.asset") : Attribute
{
    public readonly Type elementType = elementType;
    public readonly string folderPath = folderPath;
    public readonly string searchPattern = searchPattern;
}
