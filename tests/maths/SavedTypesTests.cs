/*
 * Guards the form in which these value types are saved: their full name, their fields in order,
 * and that setting fields alone restores a value. One theory visits each type by reflection. A
 * null name skips the name check, so those types are held only to their fields.
 */
using System.Reflection;

namespace Tidewick.Tests.MathsTests;

public class SavedTypesTests
{
    /// <summary>Files of players hold these names: a change here makes their saved games unreadable.</summary>
    [Theory]
    [InlineData(typeof(Vector3), "Tidewick.Engine.Vector3, Tidewick.Engine, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null", "x y z")]
    [InlineData(typeof(Vector3Int), "Tidewick.Engine.Vector3Int, Tidewick.Engine, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null", "x y z")]
    [InlineData(typeof(Quaternion), "Tidewick.Engine.Quaternion, Tidewick.Engine, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null", "x y z w")]
    [InlineData(typeof(Color), "Tidewick.Engine.Color, Tidewick.Engine, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null", "r g b a")]
    [InlineData(typeof(Vector2), null, "x y")]
    [InlineData(typeof(Vector4), null, "x y z w")]
    [InlineData(typeof(Vector2Int), null, "x y")]
    [InlineData(typeof(Bounds), null, "center extents")]
    [InlineData(typeof(Rect), null, "x y width height")]
    public void KeepTheirMembers(Type type, string fullName, string fields)
    {
        const BindingFlags all = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
        if (fullName is not null) Assert.Equal(fullName, type.AssemblyQualifiedName);
        // Private fields are listed too, so an added helper field, the hidden field of an
        // auto-property or a new order changes this string.
        Assert.Equal(fields, string.Join(' ', type.GetFields(all).Select(f => f.Name)));
        Assert.DoesNotContain(type.GetProperties(all), p => p.CanWrite);

        // Written member by member, and read back into a new value.
        object value = Activator.CreateInstance(type), copy = Activator.CreateInstance(type);
        // Both values stay boxed as object, so SetValue writes into the box itself. Numbers count
        // up from 1 to give each primitive field its own value, so a mix-up would show; the
        // vectors inside Bounds aren't primitive and stay at their defaults.
        int number = 1;
        foreach (var field in type.GetFields(all))
            if (field.FieldType.IsPrimitive) field.SetValue(value, Convert.ChangeType(number++, field.FieldType));
        foreach (var field in type.GetFields(all)) field.SetValue(copy, field.GetValue(value));
        Assert.Equal(value, copy);
    }
}
