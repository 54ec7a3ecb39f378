/*
 * Copies a tree of scene objects in two passes. Twin walks down the original, makes an object with
 * still unfilled components for each one it meets, and notes in twins which copy stands for which
 * original. Finish then fills the authored fields; this has to wait for the end of the walk,
 * because a field may refer to something the walk reaches later. Counterpart decides whether a
 * linked value is shared, redirected to its twin or rebuilt. ClassCopier, kept once per class,
 * holds the field lists and does the filling, first by reflection and later by generated code.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;

namespace Tidewick.Engine;

/// <summary>Copies scene objects with all that hangs on them. References inside the original point into the copy; assets stay shared.</summary>
internal sealed class Copier
{
    /// <summary>
    /// One per thread, and null while a copy is running, so a copy started in between gets a Copier
    /// of its own instead of mixing its twins with these.
    /// </summary>
    [ThreadStatic] private static Copier? spare;
    private readonly Dictionary<int, EngineObject> twins = []; // by the original's number
    /// <summary>
    /// Components made by Twin that Finish has yet to fill.
    /// </summary>
    private readonly List<(Component From, Component To, ClassCopier How)> components = [];

    /// <summary>A copy that sleeps, hangs on nothing and has the original's local pose.</summary>
    public static SceneObject Copy(SceneObject original)
    {
        var copier = Take();
        var copy = copier.Twin(original, null);
        copier.Finish();
        return copy;
    }

    /// <summary>Hangs copies of an object's children on another, asleep.</summary>
    public static void CopyChildren(SceneObject original, SceneObject into)
    {
        var copier = Take();
        // The original itself isn't copied: references from its children to it or its transform
        // lead to the object that receives them.
        copier.twins[original.Id] = into;
        copier.twins[original.Transform.Id] = into.Transform;
        foreach (var child in original.Transform.ChildList) copier.Twin(child.SceneObject, into.Transform);
        copier.Finish();
    }

    /// <summary>Setting a field runs no code of the game, so one copier is enough; should that change, a second one appears.</summary>
    private static Copier Take()
    {
        var copier = spare ?? new Copier();
        spare = null;
        return copier;
    }

    /// <summary>
    /// Fills what Twin queued, then empties the state before handing the copier back. If filling
    /// throws, spare stays null and the half-used copier is dropped.
    /// </summary>
    private void Finish()
    {
        foreach (var (from, to, how) in components) how.Copy(from, to, this);
        components.Clear();
        twins.Clear();
        spare = this;
    }

    /// <summary>
    /// Copies one object and, by recursion, its children. Without a parent the copy is the root and
    /// gets shelved.
    /// </summary>
    private SceneObject Twin(SceneObject original, Transform? parent)
    {
        var twin = new SceneObject(original.Name, scene: null)
        {
            Layer = original.Layer,
            Tag = original.Tag,
            IsStatic = original.IsStatic,
            Template = original.Template,
            Later = original.Later,
        };
        twin.SetActiveQuietly(original.ActiveSelf);
        twin.IsShelved = parent is null;
        if (parent is not null) twin.Transform.HangQuietly(parent);
        var (from, to) = (original.Transform, twin.Transform);
        to.LocalScale = from.LocalScale;
        to.SetLocalPose(from.LocalPosition, from.LocalRotation);
        // Object and transform have numbers of their own, and a field may hold either, so both are
        // noted.
        twins[original.Id] = twin;
        twins[from.Id] = to;

        foreach (var component in original.Components)
        {
            // The new object brings its own transform, whose pose is set above, so a second one
            // must not be attached.
            if (component is Transform || component.IsDead) continue;

            var how = ClassCopier.Of(component.GetType());
            var copy = how.Make();
            twin.Attach(copy);
            twins[component.Id] = copy;
            components.Add((component, copy, how));
        }
        foreach (var child in from.ChildList) Twin(child.SceneObject, to);
        return twin;
    }

    /// <summary>What a field of the copy holds where the original's holds this.</summary>
    private object? Counterpart(object? value)
    {
        switch (value)
        {
            case null or string or Asset:
                return value;
            case EngineObject o:
                // What lies outside the copied tree has no twin, so original and copy go on
                // referring to the same object.
                return twins.GetValueOrDefault(o.Id, o);
            // Must stand before IList: arrays are lists too, but can't be made without a length.
            case Array array:
                var copy = (Array)array.Clone();
                // Clone has copied the elements already; only linked ones need a look each.
                if (ClassCopier.IsPlain(array.GetType().GetElementType()!)) return copy;

                for (int i = 0; i < copy.Length; i++) copy.SetValue(Counterpart(copy.GetValue(i)), i);
                return copy;
            case IList list:
                var items = (IList)Activator.CreateInstance(list.GetType())!;
                foreach (object? item in list) items.Add(Counterpart(item));
                return items;
            case IDictionary map:
                var entries = (IDictionary)Activator.CreateInstance(map.GetType())!;
                foreach (DictionaryEntry entry in map) entries.Add(Counterpart(entry.Key)!, Counterpart(entry.Value));
                return entries;
        }
        var type = value.GetType();
        if (ClassCopier.IsPlain(type) || value is Delegate) return value;

        // For a value type this zeroed box is the copy, filled in place by reflection. A class
        // runs its constructor instead, which may be private but must take no arguments. Fields
        // that aren't authored keep what they get here.
        object twin = RuntimeHelpers.GetUninitializedObject(type);
        if (!type.IsValueType) twin = Activator.CreateInstance(type, nonPublic: true)!;
        ClassCopier.Of(type).Copy(value, twin, this);
        return twin;
    }

    /// <summary>How to make and fill components of one class.</summary>
    private sealed class ClassCopier
    {
        private const int CopiesBeforeCompiling = 300;
        /// <summary>
        /// Found as a private instance method: if Counterpart becomes public or static, this is
        /// null and Compile fails.
        /// </summary>
        private static readonly MethodInfo CounterpartOf = typeof(Copier).GetMethod(nameof(Counterpart), BindingFlags.Instance | BindingFlags.NonPublic)!;
        private static readonly ConcurrentDictionary<Type, ClassCopier> Known = new();
        private static readonly ConcurrentDictionary<Type, bool> Plain = new();

        private readonly Type type;
        /// <summary>
        /// Plain fields are handed over as they are; linked ones go through Counterpart.
        /// </summary>
        private readonly FieldInfo[] plain, linked;
        private Action<object, object, Copier>? copy;
        private int copies;

        private ClassCopier(Type type)
        {
            this.type = type;
            var fields = AuthoredFields.Of(type).All;
            plain = [.. fields.Where(f => IsPlain(f.FieldType))];
            linked = [.. fields.Except(plain)];
        }

        public static ClassCopier Of(Type type) => Known.GetOrAdd(type, static t => new ClassCopier(t));

        /// <summary>Whether a value of this type can be handed on as it is: it leads to nothing that a copy must own.</summary>
        public static bool IsPlain(Type type) => Plain.GetOrAdd(type, static t =>
            t.IsPrimitive || t.IsEnum || t == typeof(string) || typeof(Asset).IsAssignableFrom(t)
            || (t.IsValueType && t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).All(f => IsPlain(f.FieldType))));

        public Component Make() => (Component)Activator.CreateInstance(type)!;

        /// <summary>
        /// Both objects must be of exactly this class. Calls 1 to 300 use reflection; the 301st
        /// compiles first and already runs the new code. Value types stay with reflection, since
        /// they come boxed and the generated code stores straight through an object reference.
        /// </summary>
        public void Copy(object from, object to, Copier copier)
        {
            // A few copies go by reflection, which needs no compiling; whatever is copied often earns its own code.
            if (copy is null && ++copies > CopiesBeforeCompiling && !type.IsValueType) Compile();
            if (copy is not null)
            {
                copy(from, to, copier);
                return;
            }
            foreach (var field in plain) field.SetValue(to, field.GetValue(from));
            foreach (var field in linked) field.SetValue(to, copier.Counterpart(field.GetValue(from)));
        }

        private void Compile()
        {
            // Skipping visibility checks lets the code reach private fields. Arguments are 0 from,
            // 1 to, 2 copier; nothing casts the first two.
            var body = new DynamicMethod("Copy" + type.Name, null, [typeof(object), typeof(object), typeof(Copier)], type, skipVisibility: true);
            var il = body.GetILGenerator();
            foreach (var field in plain)
            {
                il.Emit(OpCodes.Ldarg_1);
                il.Emit(OpCodes.Ldarg_0);
                il.Emit(OpCodes.Ldfld, field);
                il.Emit(OpCodes.Stfld, field);
            }
            foreach (var field in linked)
            {
                // The target goes on the stack first, because Stfld wants it beneath the value;
                // copier and old value are used up by the call in between.
                il.Emit(OpCodes.Ldarg_1);
                il.Emit(OpCodes.Ldarg_2);
                il.Emit(OpCodes.Ldarg_0);
                il.Emit(OpCodes.Ldfld, field);
                // For reference types Box does nothing and Unbox_Any is a cast, so the same
                // instructions serve both kinds of field.
                il.Emit(OpCodes.Box, field.FieldType);
                il.Emit(OpCodes.Call, CounterpartOf);
                il.Emit(OpCodes.Unbox_Any, field.FieldType);
                il.Emit(OpCodes.Stfld, field);
            }
            il.Emit(OpCodes.Ret);
            copy = body.CreateDelegate<Action<object, object, Copier>>();
        }
    }
}
