using System.Reflection;

namespace QuillfenVR;

/// <summary>Fills a field or a property of a behaviour with the item's behaviour of that type, as
/// soon as there is one, and again when another takes its place.</summary>
public sealed class AutoUpdatingPropertyItemReference
{
    private readonly Type referenceType;
    private readonly Action<PropertyItem> fill;

    public AutoUpdatingPropertyItemReference(PropertyItem owner, FieldInfo managedField)
        : this(owner, managedField.FieldType, behaviour => managedField.SetValue(owner, behaviour)) { }

    public AutoUpdatingPropertyItemReference(PropertyItem owner, PropertyInfo managedProperty)
        : this(owner, managedProperty.PropertyType, behaviour => managedProperty.SetValue(owner, behaviour)) { }

    private AutoUpdatingPropertyItemReference(PropertyItem owner, Type referenceType, Action<PropertyItem> fill)
    {
        (this.referenceType, this.fill) = (referenceType, fill);
        owner.WorldItem.OnPropertyItemRegister += WorldItem_OnPropertyItemRegister;
    }

    private void WorldItem_OnPropertyItemRegister(PropertyItem behaviour)
    {
        if (behaviour.GetType() == referenceType) fill(behaviour);
    }
}
