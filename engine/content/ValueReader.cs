using System.Collections;
using System.Globalization;

namespace Tidewick.Engine;

/// <summary>Turns what a content file says into the values of fields.</summary>
/// <remarks>
/// A plain class or struct is a map of its fields, or a list of them in order: <c>[1 2 3]</c> is a vector.
/// An asset is named by its path, or by its name alone from the same folder. An object of the same file
/// is named by the way to it: <c>./Lid</c>, <c>../Door</c>, <c>/Table/Mug</c>.
/// </remarks>
public sealed class ValueReader
{
    private static readonly Dictionary<Type, Func<Sheet, object>> Own = new()
    {
        [typeof(Quaternion)] = static s => s.Items.Count == 4
            ? new Quaternion(s.Items[0].Number, s.Items[1].Number, s.Items[2].Number, s.Items[3].Number)
            : Quaternion.Euler(Angles(s)),
        [typeof(Color)] = static s => ReadColor(s),
        [typeof(Curve)] = static s => CourseReader.ReadCurve(s),
        [typeof(Gradient)] = static s => CourseReader.ReadGradient(s),
        [typeof(Shader)] = static s => Shader.Find(s.ToString()) ?? throw new SheetException(s.Line, $"There is no shader '{s}'"),
        [typeof(VariedFloat)] = static s => VariedFloat.Read(s),
        [typeof(VariedColor)] = static s => VariedColor.Read(s),
        [typeof(Synthesis.Sweep)] = static s => Synthesis.Sweep.Read(s),
        [typeof(Synthesis.Melody)] = static s => Synthesis.Melody.Read(s),
        [typeof(MixerGroup)] = static s => MixerGroup.Read(s),
        [typeof(MixerSnapshot)] = static s => MixerSnapshot.Read(s),
    };

    private readonly ContentFile file;
    private readonly Func<SceneObject, string, SceneObject?>? findObject;

    internal ValueReader(ContentFile file, Func<SceneObject, string, SceneObject?>? findObject = null) =>
        (this.file, this.findObject) = (file, findObject);

    /// <summary>Reports what is wrong, with the file's name and the line. Reading goes on.</summary>
    public void Fault(int line, string where, string message) => file.Fault(line, where, message);

    /// <summary>Sets the authored fields of a thing.</summary>
    public void Fill(object thing, Sheet sheet) => Fill(thing, sheet, null, "");

    /// <summary>A value as this type.</summary>
    /// <exception cref="SheetException">It doesn't fit.</exception>
    public object? Read(Type type, Sheet sheet) => Read(type, sheet, null, "");

    /// <summary>Teaches the notation a short form of a type. Throw <see cref="SheetException"/> for what doesn't fit.</summary>
    public static void Add<T>(Func<Sheet, T> read) => Own[typeof(T)] = s => read(s)!;

    /// <summary>A turn about y, or one about x, y and z; degrees.</summary>
    internal static Vector3 Angles(Sheet sheet) => sheet.IsList ? ReadVector(sheet) : new Vector3(0, sheet.Number, 0);

    internal static Vector3 ReadVector(Sheet sheet) => sheet.Items.Count == 3
        ? new Vector3(sheet.Items[0].Number, sheet.Items[1].Number, sheet.Items[2].Number)
        : throw new SheetException(sheet.Line, $"'{sheet}' is not a vector of three numbers");

    /// <summary>Sets the authored fields of a thing from a map, a list in order, or one bare value for the first.</summary>
    internal void Fill(object thing, Sheet sheet, SceneObject? around, string where)
    {
        var fields = AuthoredFields.Of(thing.GetType());
        if (sheet.IsMap)
        {
            foreach (var (name, value) in sheet.Entries)
            {
                if (fields.Find(name) is { } field) Set(field, value);
                else file.Fault(value.Line, where, $"{thing.GetType().Name} has no field '{name}'; it has: {fields.Names}");
            }
        }
        else if (sheet.IsList && thing is not EngineObject)
        {
            if (sheet.Items.Count > fields.All.Length) file.Fault(sheet.Line, where, $"{thing.GetType().Name} takes at most {fields.All.Length} values");
            for (int i = 0; i < Math.Min(sheet.Items.Count, fields.All.Length); i++) Set(fields.All[i], sheet.Items[i]);
        }
        else if (fields.All.Length > 0) Set(fields.All[0], sheet);
        else file.Fault(sheet.Line, where, $"{thing.GetType().Name} has no fields to set");

        void Set(System.Reflection.FieldInfo field, Sheet value)
        {
            string place = where.Length > 0 ? $"{where}.{field.Name}" : field.Name;
            try
            {
                field.SetValue(thing, Read(field.FieldType, value, around, place));
            }
            catch (SheetException fault)
            {
                file.Fault(fault.Line, place, fault.Message);
            }
        }
    }

    internal object? Read(Type type, Sheet sheet, SceneObject? around, string where)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (sheet is { Text: "none", IsQuoted: false } && !type.IsValueType) return null;
        if (type == typeof(string)) return sheet.IsList || sheet.IsMap ? throw Wrong("a text") : sheet.Text;
        if (Own.TryGetValue(type, out var read)) return read(sheet);
        if (type == typeof(bool)) return sheet.Text switch { "true" or "yes" => true, "false" or "no" => false, _ => throw Wrong("true or false") };
        if (type.IsEnum) return ReadEnum();
        if (type.IsPrimitive || type == typeof(decimal))
        {
            try
            {
                return Convert.ChangeType(sheet.Text, type, CultureInfo.InvariantCulture);
            }
            catch (Exception fault) when (fault is FormatException or OverflowException or InvalidCastException)
            {
                throw Wrong(type == typeof(float) || type == typeof(double) ? "a number" : $"a whole number ({type.Name})");
            }
        }
        if (typeof(EngineObject).IsAssignableFrom(type)) return ReadReference();
        if (type.IsArray) return ReadArray(type.GetElementType()!);
        if (typeof(IList).IsAssignableFrom(type))
        {
            var list = (IList)Activator.CreateInstance(type)!;
            foreach (object? item in ReadArray(type.GetGenericArguments()[0])) list.Add(item);
            return list;
        }
        if (typeof(IDictionary).IsAssignableFrom(type))
        {
            var map = (IDictionary)Activator.CreateInstance(type)!;
            var kinds = type.GetGenericArguments();
            foreach (var (key, value) in sheet.Entries)
                map[Read(kinds[0], Sheet.Word(key, value.Line), around, where)!] = Read(kinds[1], value, around, $"{where}.{key}");
            return map;
        }
        if (type.IsAbstract)
        {
            // One of several kinds: its class name, then its fields.
            if (sheet.Entries is not [var (className, fields)] || ClassTable.Find(className, type) is not { } own)
                throw Wrong($"{{ a kind of {type.Name}: its fields }}");
            (type, sheet) = (own, fields);
        }
        object thing = Activator.CreateInstance(type)!;
        Fill(thing, sheet, around, where);
        return thing;

        SheetException Wrong(string wanted) => new(sheet.Line, $"'{sheet}' is not {wanted}");

        object ReadEnum()
        {
            // Flags are written as a list of their names.
            string text = sheet.IsList ? string.Join(',', sheet.Items.Select(i => i.Text)) : sheet.Text;
            return Enum.TryParse(type, text, ignoreCase: true, out object? value)
                ? value : throw Wrong($"one of {string.Join(", ", Enum.GetNames(type))}");
        }

        Array ReadArray(Type element)
        {
            // One value may stand without its brackets.
            var items = sheet.IsList && !(IsListLike(element) && sheet.Items.Count > 0 && !sheet.Items[0].IsList && !sheet.Items[0].IsMap)
                ? sheet.Items
                : [sheet];
            var array = Array.CreateInstance(element, items.Count);
            for (int i = 0; i < items.Count; i++) array.SetValue(Read(element, items[i], around, $"{where}[{i}]"), i);
            return array;
        }

        static bool IsListLike(Type element) =>
            element == typeof(Vector3)
            || element == typeof(Quaternion)
            || (element.IsValueType && !element.IsPrimitive && !element.IsEnum && element != typeof(Color));

        EngineObject? ReadReference()
        {
            if (sheet.IsMap && typeof(Asset).IsAssignableFrom(type) && !type.IsAbstract)
            {
                // An asset that nobody else needs can stand right where it is used.
                var inline = (Asset)Activator.CreateInstance(type)!;
                inline.Name = where;
                inline.Read(this, sheet);
                inline.OnLoaded();
                return inline;
            }
            string path = sheet.Text;
            if (path.Length == 0) throw Wrong($"the path of a {type.Name}");

            if (path[0] is not ('.' or '/'))
                return Assets.Load(type, file.Beside(path)) ?? Assets.Load(type, path) ?? throw new SheetException(sheet.Line, $"there is no {type.Name} '{path}'");

            var target = around is null ? null : findObject?.Invoke(around, path);
            if (target is null) throw new SheetException(sheet.Line, $"there is no object '{path}'");
            if (type == typeof(SceneObject)) return target;

            // Any component will do: the first that does something.
            foreach (var component in target.Components)
                if (type.IsInstanceOfType(component) && (component is not Transform || type == typeof(Transform))) return component;
            throw new SheetException(sheet.Line, $"'{path}' has no {type.Name}");
        }
    }

    internal static Color ReadColor(Sheet sheet)
    {
        if (sheet.IsList && sheet.Items.Count is 3 or 4)
            return new Color(sheet.Items[0].Number, sheet.Items[1].Number, sheet.Items[2].Number, sheet.Items.Count > 3 ? sheet.Items[3].Number : 1);

        string text = sheet.Text;
        if (text.StartsWith('#') && text.Length is 7 or 9 && uint.TryParse(text.AsSpan(1), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint rgba))
        {
            if (text.Length == 7) rgba = (rgba << 8) | 255;
            return new Color((rgba >> 24) / 255f, (rgba >> 16 & 255) / 255f, (rgba >> 8 & 255) / 255f, (rgba & 255) / 255f);
        }
        return Assets.Palette.Find(text) ?? throw new SheetException(sheet.Line, $"'{sheet}' is not a colour: use #RRGGBB, a name of the palette or [r g b]");
    }
}
