/*
 * Takes a snapshot of one behaviour and can put it back onto an item. UpdateContents asks the
 * class's PropertyItemClassLookup for the members, and Gather turns them into three lists of key
 * and value: properties, fields and the results of static item queries. LoadStateOntoItem goes the
 * other way by the recorded type name, but writes only properties and fields; the query results
 * are there for GetPropertyStateByKey, which answers without a live behaviour. Both directions
 * take their keys from Keys, so a member is found again under the name it was saved with. A
 * failure on a single member is logged and doesn't stop the others.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Text;
using QuillfenVR.Brain;

namespace QuillfenVR.Saving;

/// <summary>What is saved of one behaviour: its marked members by key, and those of its item queries that are true.</summary>
[SaveAndLoadSupportedClass]
public class PropertyItemState
{
    private static readonly ObjectWithKey[] EmptyContents = [];
    /// <summary>
    /// Tells Gather to leave a member out. It is compared by reference, because null is a value
    /// that does get saved.
    /// </summary>
    private static readonly object Nothing = new();
    /// <summary>
    /// MemberwiseClone is protected, so it is reached by reflection, once; the delegate takes the
    /// object to copy as its argument.
    /// </summary>
    private static readonly Func<object, object> CopyPlain =
        typeof(object).GetMethod(nameof(MemberwiseClone), BindingFlags.Instance | BindingFlags.NonPublic).CreateDelegate<Func<object, object>>();

    /// <summary>The behaviour's own class, with the module that defines it.</summary>
    [SaveAndLoad] public string PropertyItemType;
    [SaveAndLoad] public ObjectWithKey[] Properties;
    [SaveAndLoad] public ObjectWithKey[] Fields;
    [SaveAndLoad] public ObjectWithKey[] MethodResults;

    /// <summary>
    /// Scratch space for Gather, which clears it first and returns a new array, so no list that was
    /// handed out changes with the next one.
    /// </summary>
    private readonly List<ObjectWithKey> tempList = new(10);

    public PropertyItemState() { }
    public PropertyItemState(PropertyItem behaviour, Type lookupType) => UpdateContents(behaviour, lookupType);

    /// <summary>
    /// False only if the class is found and its lookup says so; a class that can't be resolved
    /// counts as copied.
    /// </summary>
    internal bool IsCopied => TypeRetrieval.GetType(PropertyItemType) is not { } type || PropertyItemClassLookup.Find(type.FullName) is not { IsCopied: false };

    /// <summary>Each capture makes new lists, so these stay as they are, but for the items in them.</summary>
    internal PropertyItemState Copy(bool isAnother)
    {
        // Entries of properties and fields are made new. MethodResults can be shared, since a
        // capture puts nothing but true into it. Null properties or fields become empty lists.
        return new() { PropertyItemType = PropertyItemType, Properties = CopyAll(Properties), Fields = CopyAll(Fields), MethodResults = MethodResults };

        ObjectWithKey[] CopyAll(ObjectWithKey[] entries) =>
            Array.ConvertAll(entries ?? EmptyContents, e => new ObjectWithKey { Key = e.Key, Object = CopyItems(e.Object, isAnother) });
    }

    private static object CopyItems(object value, bool isAnother)
    {
        if (value is null or WorldItemState) return (value as WorldItemState)?.Copy(isAnother);
        if (value is object[] list)
        {
            // Clone keeps the element type, so a WorldItemState[] stays one and still fits its
            // member. Arrays of numbers aren't object[] and go on below.
            var copies = (object[])list.Clone();
            for (int i = 0; i < copies.Length; i++) copies[i] = CopyItems(copies[i], isAnother);
            return copies;
        }
        // A value without item fields is handed back itself, so both states share it.
        if (SaveStateTypeCache.GetTypeData(value.GetType()).ItemFields is not { Length: > 0 } fields) return value;

        // A shallow copy: only the item fields are replaced next, and whatever else it refers to
        // stays shared with the first object.
        object copy = CopyPlain(value);
        foreach (var field in fields) field.SetValue(copy, CopyItems(field.GetValue(copy), isAnother));
        return copy;
    }

    /// <summary>Captures a behaviour. The given class, its own or a base, decides which members are saved.</summary>
    public void UpdateContents(PropertyItem behaviour, Type lookupType)
    {
        // The behaviour's own class is noted even if lookupType is a base, because loading looks
        // for this very class on the item, or adds it.
        PropertyItemType = behaviour.GetType().AssemblyQualifiedName;
        if (PropertyItemClassLookup.Find(lookupType.FullName) is not { } lookup)
        {
            // The lists stay as the last capture left them, or null in a new state.
            Log.Error($"PropertyItem class '{lookupType.FullName}' was not found in the lookup.", behaviour.SceneObject);
            return;
        }
        Properties = Gather<PropertyInfo, SaveAndLoadAttribute>(lookup.Properties, Properties, member => member.GetValue(behaviour));
        Fields = Gather<FieldInfo, SaveAndLoadAttribute>(lookup.Fields, Fields, member => member.GetValue(behaviour));
        MethodResults = Gather<MethodInfo, SaveResultWhenSerializedAttribute>(lookup.Methods, MethodResults, method =>
        {
            // The query is static and gets the item, not the behaviour. A false result leaves no
            // entry, which reads back as false, since that is the answer for a missing key.
            if (method.GetParameters().Length == 1) return (bool)method.Invoke(null, [behaviour.WorldItem]) ? true : Nothing;

            Log.Error($"Can't use {nameof(SaveResultWhenSerializedAttribute)}  on {behaviour}.{method.Name} because it requires additional arguments!");
            return Nothing;
        });
    }

    /// <summary>The marked members with their values. One that can't be read keeps its last one, so that the others are saved all the same.</summary>
    private ObjectWithKey[] Gather<TMember, TMarker>(TMember[] members, ObjectWithKey[] before, Func<TMember, object> read)
        where TMember : MemberInfo where TMarker : Attribute, ISaveKeyOverride
    {
        if (members.Length == 0) return EmptyContents;

        tempList.Clear();
        foreach (var member in members)
        {
            if (Keys<TMarker>.Of(member) is not { } key) continue;

            try
            {
                object value = read(member);
                if (value != Nothing) tempList.Add(new ObjectWithKey { Key = key, Object = value });
            }
            catch (Exception fault)
            {
                // Reflection wraps what a getter or query throws; the inner exception is the real
                // cause.
                Log.Error($"{member.DeclaringType}.{member.Name} can't be saved: {(fault.InnerException ?? fault)}");
                // A query that was true at the last capture and throws now stays true. If it was
                // false, or this is the first capture, there is no entry to keep and it is left
                // out.
                if (Array.Find(before ?? EmptyContents, e => e.Key == key) is { } last) tempList.Add(last);
            }
        }
        return [.. tempList];
    }

    /// <summary>Under which name each member is saved. To ask its attributes takes longer than to save it.</summary>
    private static class Keys<TMarker> where TMarker : Attribute, ISaveKeyOverride
    {
        /// <summary>
        /// Static fields of a generic class exist once per type argument, so each marker has its
        /// own names. Null answers are remembered, too.
        /// </summary>
        private static readonly ConcurrentDictionary<MemberInfo, string> Known = [];

        /// <summary>Null for a member without the marker.</summary>
        public static string Of(MemberInfo member) => Known.GetOrAdd(member, static m =>
            m.GetCustomAttribute<TMarker>() is not { } marker ? null : marker.ForcedKey is { Length: > 0 } key ? key : m.Name);
    }

    /// <summary>A saved truth value by key; false for what isn't there.</summary>
    public bool GetPropertyStateByKey(string key) => GetPropertyStateValueByKey(key) is true;

    /// <summary>
    /// Query results are searched first, then properties, then fields, and the first match wins. A
    /// saved null comes back as null, a missing key as false.
    /// </summary>
    public object GetPropertyStateValueByKey(string key)
    {
        // This key asks whether the item has the behaviour at all, and that a state of it exists
        // is the answer.
        if (key == PropertyItem.HAS_PROPERTYITEM_FUNCTION_NAME) return true;

        foreach (var group in new[] { MethodResults, Properties, Fields })
            foreach (var entry in group ?? EmptyContents)
                if (entry.Key == key) return entry.Object;
        return false;
    }

    /// <summary>Writes the saved members back onto the item's behaviour of this class, which is added where it is missing.</summary>
    public void LoadStateOntoItem(WorldItem item)
    {
        // PropertyItem itself is refused as well, since IsSubclassOf is false for the class
        // itself.
        if (TypeRetrieval.GetType(PropertyItemType) is not { IsAbstract: false } type || !type.IsSubclassOf(typeof(PropertyItem)))
        {
            Log.Error($"Tried to load the state of an invalid type: '{PropertyItemType}' (Even if the type appears valid, there may be a namespace-related error)", item);
            return;
        }
        var behaviour = item.GetPropertyItem(type);
        if (behaviour == null)
        {
            // With inherit, a class derived from a marked one counts as marked.
            if (type.IsDefined(typeof(DontAddIfMissingAttribute), inherit: true))
            {
                Log.Info($"{item} prefab is missing a {type.Name} when save needs it, but the class is marked don't add if missing so we're not adding it.");
                return;
            }
            Log.Info($"{item} missing a {type.Name} but save needs it, adding");
            behaviour = (PropertyItem)item.SceneObject.Add(type);
        }
        // Properties go first, so a saved field has the last word over what a property's setter
        // did to it.
        Restore(Properties, "Property", GetPropertyInfoByName, static (member, target, value) => member.SetValue(target, SaveStateTypeCache.Fit(value, member.PropertyType)));
        Restore(Fields, "Field", GetFieldInfoByName, static (member, target, value) => member.SetValue(target, SaveStateTypeCache.Fit(value, member.FieldType)));
        // Comes after both lists, so that the behaviour finds its saved members already assigned.
        behaviour.CompleteDeserialization();
        behaviour.StateChanged(); // or the next save would hold what was before

        void Restore<TMember>(ObjectWithKey[] entries, string kind, Func<Type, string, TMember> find, Action<TMember, object, object> assign) where TMember : MemberInfo
        {
            foreach (var entry in entries ?? EmptyContents)
            {
                // The value of an unknown key is dropped, and the next capture won't hold it, as
                // that gathers from the members alone.
                if (find(type, entry.Key) is not { } member)
                {
                    Log.Error($"Couldn't find a {kind} marked as {entry.Key} to write serialized value to.", item.SceneObject);
                    continue;
                }
                // A setter that throws or a value of the wrong type costs only this member; the
                // loop goes on.
                try
                {
                    assign(member, behaviour, entry.Object);
                }
                catch (Exception fault)
                {
                    Log.Error($"Error when assigning value to {kind} - {member.Name} on Item - {item}:\n{fault}");
                }
            }
        }
    }

    public static PropertyInfo GetPropertyInfoByName(Type type, string key) => Find(type, key, static l => l.Properties);
    public static FieldInfo GetFieldInfoByName(Type type, string key) => Find(type, key, static l => l.Fields);

    /// <summary>
    /// A forced key replaces the member's name: a field called b and saved as "a" is found by "a"
    /// only. One without the marker goes by its name. Null if the class has no lookup.
    /// </summary>
    private static TMember Find<TMember>(Type type, string key, Func<PropertyItemClassLookup, TMember[]> members) where TMember : MemberInfo =>
        PropertyItemClassLookup.Find(type.FullName) is { } lookup
            ? Array.Find(members(lookup), m => (Keys<SaveAndLoadAttribute>.Of(m) ?? m.Name) == key)
            : null;

    public override string ToString()
    {
        var text = new StringBuilder($"{{\n\t{PropertyItemType}:\n\tProperties:");
        foreach (var entry in Properties ?? EmptyContents) text.Append("\n\t  ").Append(entry);
        text.Append("\n\tFields:");
        foreach (var entry in Fields ?? EmptyContents) text.Append("\n\t  ").Append(entry);
        text.Append("\n\tMethodResults:");
        foreach (var entry in MethodResults ?? EmptyContents) text.Append("\n\t  ").Append(entry);
        return text.Append("\n}").ToString();
    }

    /// <summary>What differs from another state of the same class, in words; empty when nothing does.</summary>
    public string GetListOfDifferences(PropertyItemState other)
    {
        var text = new StringBuilder();
        Compare(Properties, other.Properties, "Properties", (key, mine, theirs) => $"\nProperty '{key}' on this is '{mine}' but other is '{theirs}'");
        Compare(Fields, other.Fields, "Fields", (key, mine, theirs) => $"\nField '{key}' on this is '{mine}' but other is '{theirs}'");
        Compare(MethodResults, other.MethodResults, "MethodResults", (key, mine, theirs) => $"\nMethodResult '{key}' on this is {mine}' but other is '{theirs}'");
        return text.ToString();

        // Entries are paired by their position in the lists, not by key; the key shown is the one
        // on this side. Null lists count as empty.
        void Compare(ObjectWithKey[] mine, ObjectWithKey[] theirs, string group, Func<string, string, string, string> difference)
        {
            (mine, theirs) = (mine ?? EmptyContents, theirs ?? EmptyContents);
            // With different counts the pairs wouldn't line up, so one line stands for the whole
            // group.
            if (mine.Length != theirs.Length)
            {
                text.Append($"\nMismatched number of {group} present.");
                return;
            }
            for (int i = 0; i < mine.Length; i++)
            {
                // Values are compared as text: the number 1 equals the string "1", and two objects
                // whose class has no ToString of its own are equal if their type is the same.
                var (a, b) = (ObjToString(mine[i].Object), ObjToString(theirs[i].Object));
                if (a != b) text.Append(difference(mine[i].Key, a, b));
            }
        }
    }

    private static string ObjToString(object value) => value?.ToString() ?? "[null]";
}
