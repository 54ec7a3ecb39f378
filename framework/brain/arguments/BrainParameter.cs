/*
 * Stores one constant as a type tag and a separate property for each kind of value. GetValue reads
 * the property that Type selects; the others may hold leftovers from an earlier type, as a change
 * of type doesn't clear them. AssignValueBasedOnType and EditorSetType set tag and value together,
 * Of builds a parameter for a declared type, and the setters for single values leave the tag
 * alone. Fit makes the last step from a stored value to the type that a caller wants.
 */
namespace QuillfenVR.Brain;

/// <summary>A constant that a brain stores, of one of several types.</summary>
public class BrainParameter
{
    /// <summary>
    /// A new parameter starts as Int, the first member, with the number 0. A new member needs its
    /// case in GetValue, in both type mappings and in AssignValueBasedOnType, and also in Of if
    /// assigning starts it anew.
    /// </summary>
    public enum ObjectContainerTypes { Int, Float, String, Bool, Object, Vector3, Enum, Color, CauseGroup, AnimationCurve, Invalid = 1000 }

    /// <summary>Stands for no value where null is one.</summary>
    public static readonly object NoValue = new();

    public ObjectContainerTypes Type { get; private set; }

    /// <summary>A whole number, or that of an enumeration's value.</summary>
    public int IntData { get; private set; }
    public float FloatData { get; private set; }
    public string StringData { get; private set; }
    public bool BoolData { get; private set; }
    public Vector3 Vector3Data { get; private set; }
    public EngineObject ObjectData { get; private set; }
    public Color ColorData { get; private set; }
    public BrainCauseGroup CauseGroupData { get; private set; }
    public Curve AnimationCurveData { get; private set; }

    /// <summary>
    /// An enumeration comes out as a bare int, since its class isn't known here;
    /// BrainArgumentProvider turns it back into a member. Invalid gives null.
    /// </summary>
    public object GetValue() => Type switch
    {
        ObjectContainerTypes.Int or ObjectContainerTypes.Enum => IntData,
        ObjectContainerTypes.Float => FloatData,
        ObjectContainerTypes.String => StringData,
        ObjectContainerTypes.Bool => BoolData,
        ObjectContainerTypes.Object => ObjectData,
        ObjectContainerTypes.Vector3 => Vector3Data,
        ObjectContainerTypes.Color => ColorData,
        ObjectContainerTypes.CauseGroup => CauseGroupData,
        ObjectContainerTypes.AnimationCurve => AnimationCurveData,
        _ => null,
    };

    public T GetValue<T>() => Fit<T>(GetValue());

    /// <summary>
    /// Apart from engine objects and enumerations, a type must match exactly. A long or a double,
    /// for instance, is logged and becomes Invalid.
    /// </summary>
    public static ObjectContainerTypes GetContainerTypeFromSystemType(Type type)
    {
        if (type == typeof(bool)) return ObjectContainerTypes.Bool;
        if (type == typeof(int)) return ObjectContainerTypes.Int;
        if (type == typeof(float)) return ObjectContainerTypes.Float;
        if (type == typeof(string)) return ObjectContainerTypes.String;
        if (typeof(EngineObject).IsAssignableFrom(type)) return ObjectContainerTypes.Object;
        if (type.IsEnum) return ObjectContainerTypes.Enum;
        if (type == typeof(Vector3)) return ObjectContainerTypes.Vector3;
        if (type == typeof(Color)) return ObjectContainerTypes.Color;
        if (type == typeof(BrainCauseGroup)) return ObjectContainerTypes.CauseGroup;
        if (type == typeof(Curve)) return ObjectContainerTypes.AnimationCurve;

        Log.Error($"Couldn't figure out an ObjectContainerType for {type}");
        return ObjectContainerTypes.Invalid;
    }

    /// <summary>
    /// Doesn't fully undo GetContainerTypeFromSystemType: an enumeration comes back as int, and a
    /// class derived from EngineObject as EngineObject itself.
    /// </summary>
    public static Type GetSystemTypeFromContainerType(ObjectContainerTypes type) => type switch
    {
        ObjectContainerTypes.Int or ObjectContainerTypes.Enum => typeof(int),
        ObjectContainerTypes.Float => typeof(float),
        ObjectContainerTypes.String => typeof(string),
        ObjectContainerTypes.Bool => typeof(bool),
        ObjectContainerTypes.Object => typeof(EngineObject),
        ObjectContainerTypes.Vector3 => typeof(Vector3),
        ObjectContainerTypes.Color => typeof(Color),
        ObjectContainerTypes.CauseGroup => typeof(BrainCauseGroup),
        ObjectContainerTypes.AnimationCurve => typeof(Curve),
        _ => null,
    };

    /// <summary>Takes a value with its type, or for <see cref="NoValue"/> the default of the present type.
    /// Objects, cause groups and curves start anew: set them on their own.</summary>
    public void AssignValueBasedOnType(object value, bool allowChangingTypes)
    {
        // Compared by reference with the one NoValue object. Null is not a substitute for it,
        // because the type is read from the value itself; Of therefore swaps null for NoValue
        // first.
        bool isGiven = value != NoValue;
        if (isGiven)
        {
            var type = GetContainerTypeFromSystemType(value.GetType());
            // The flag decides only whether a change of type is reported; the type changes either
            // way.
            if (type != Type && !allowChangingTypes) Log.Warning($"Tried to assign a {type} value to a {Type} param, its Type will be forcibly changed.");
            Type = type;
        }
        switch (Type)
        {
            // Convert also takes enumerations that aren't based on int, which a plain unboxing to
            // int would refuse. A number outside the range of int throws.
            case ObjectContainerTypes.Int or ObjectContainerTypes.Enum: IntData = isGiven ? Convert.ToInt32(value) : 0; break;
            case ObjectContainerTypes.Float: FloatData = isGiven ? (float)value : 0f; break;
            case ObjectContainerTypes.String: StringData = isGiven ? (string)value : ""; break;
            case ObjectContainerTypes.Bool: BoolData = isGiven && (bool)value; break;
            case ObjectContainerTypes.Object: ObjectData = null; break;
            case ObjectContainerTypes.Vector3: Vector3Data = isGiven ? (Vector3)value : default; break;
            case ObjectContainerTypes.Color: ColorData = isGiven ? (Color)value : Color.White; break;
            case ObjectContainerTypes.CauseGroup: CauseGroupData = new(); break;
            case ObjectContainerTypes.AnimationCurve: AnimationCurveData = new(); break;
        }
    }

    /// <summary>A parameter of a type that holds this very value.</summary>
    internal static BrainParameter Of(Type type, object value)
    {
        // The tag comes from the declared type and not from the value, so a null object still
        // gives an Object parameter.
        var parameter = new BrainParameter { Type = GetContainerTypeFromSystemType(type) };
        // These three kinds are set directly because AssignValueBasedOnType would drop the value
        // and start anew. For the others null becomes the default: Of(typeof(string), null) holds
        // an empty text.
        switch (parameter.Type)
        {
            case ObjectContainerTypes.Object: parameter.ObjectData = (EngineObject)value; break;
            case ObjectContainerTypes.CauseGroup: parameter.CauseGroupData = (BrainCauseGroup)value; break;
            case ObjectContainerTypes.AnimationCurve: parameter.AnimationCurveData = (Curve)value; break;
            default: parameter.AssignValueBasedOnType(value ?? NoValue, allowChangingTypes: false); break;
        }
        return parameter;
    }

    /// <summary>Changes the type and starts with its default.</summary>
    public void EditorSetType(ObjectContainerTypes type)
    {
        // The type has to be set first, as NoValue means the default of the type that is present.
        // Invalid matches no case there and leaves the stored values as they are.
        Type = type;
        AssignValueBasedOnType(NoValue, allowChangingTypes: false);
    }

    /// <summary>
    /// These setters don't touch Type. Call EditorSetType before them: called after, it would put
    /// the default over the new value, and without it a float set on an Int parameter stays unseen
    /// by GetValue.
    /// </summary>
    public void EditorSetIntData(int value) => IntData = value;
    public void EditorSetFloatData(float value) => FloatData = value;
    public void EditorSetStringData(string value) => StringData = value;
    public void EditorSetBoolData(bool value) => BoolData = value;
    public void EditorSetVector3Data(Vector3 value) => Vector3Data = value;
    public void EditorSetObjectData(EngineObject value) => ObjectData = value;
    public void EditorSetColorData(Color value) => ColorData = value;
    public void EditorSetCauseGroupData(BrainCauseGroup value) => CauseGroupData = value;
    public void EditorSetAnimationCurveData(Curve value) => AnimationCurveData = value;

    public BrainParameter Copy()
    {
        // The cause group is copied so that the two parameters don't share one; ObjectData still
        // refers to the same object.
        var copy = (BrainParameter)MemberwiseClone();
        copy.CauseGroupData = CauseGroupData?.Copy();
        return copy;
    }

    public override string ToString() => $"{{{Type}: {GetValue()}}}";

    /// <summary>A stored value as the type that somebody wants; the type's default for none, or for one that doesn't fit.</summary>
    internal static T Fit<T>(object value)
    {
        // Numbers aren't converted: a stored int 3 asked for as float is logged below and gives 0.
        // Null and NoValue give the default without an error.
        if (value is T fits) return fits;
        if (value is null || value == NoValue) return default;

        // An enumeration and its number can stand for each other.
        if ((typeof(T).IsEnum && value is int) || (typeof(T) == typeof(int) && value is Enum)) return (T)value;

        Log.Error($"A brain's value '{value}' is not a {typeof(T).Name}");
        return default;
    }
}
