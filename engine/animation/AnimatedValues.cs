/*
 * Finds the object that a clip's track names, and makes the AnimatedValue through which the track
 * reads and changes it. FindOwner turns a name or path into a Transform, and Make picks a class by
 * the track's kind. These classes only translate between the object and a Vector4; blending is
 * left to the base class, which reads Current for the starting pose and writes it once the blend
 * is done. For a component's own members, Member looks them up by reflection and compiles a getter
 * and a setter, kept for later calls.
 */
using System.Linq.Expressions;
using System.Reflection;

namespace Tidewick.Engine;

/// <summary>The kinds of values that clips change.</summary>
internal static class AnimatedValues
{
    /// <summary>An object below another: by the way to it, which may start at any depth. No name is the other itself.</summary>
    public static Transform? FindOwner(Transform root, string target)
    {
        if (target.Length == 0) return root;
        if (root.Find(target) is { } found) return found;

        // For "Arm/Hand", Arm may lie at any depth, but Hand is then looked up from the first Arm
        // found, with no search for another Arm.
        int slash = target.IndexOf('/', StringComparison.Ordinal);
        if (slash < 0) return FindBelow(root, target);
        return FindBelow(root, target[..slash]) is { } first ? first.Find(target[(slash + 1)..]) : null;
    }

    /// <summary>Null when the object has no such thing.</summary>
    public static AnimatedValue? Make(Transform owner, ClipTrack track)
    {
        // Absolute and relative kinds share a class, because the base class's At has already added
        // the resting pose to relative values before they are blended.
        switch (track.Kind)
        {
            case TrackKind.Position or TrackKind.Shift:
                return new PositionValue(owner);
            case TrackKind.Rotation or TrackKind.Bend:
                return new RotationValue(owner);
            case TrackKind.Scale or TrackKind.Stretch:
                return new ScaleValue(owner);
            case TrackKind.Active:
                return new ActiveValue(owner);
            case TrackKind.BlendShape:
                // A negative index means that the mesh has no such shape, so the track gets no
                // value.
                return owner.Get<SkinnedMeshRenderer>() is { } skin && skin.BlendShapeIndex(track.Name) is >= 0 and var shape
                    ? new ShapeValue(skin, shape)
                    : null;
            default:
                // The type's name is compared without its namespace. Where several components
                // match, the first that has a usable member wins.
                foreach (var component in owner.SceneObject.Components)
                    if (component.GetType().Name == track.Component && Member.Of(component.GetType(), track.Name) is { } member)
                        return new MemberValue(component, member);
                return null;
        }
    }

    private static Transform? FindBelow(Transform root, string name)
    {
        // Goes depth first: a child's whole subtree is searched before its next sibling, so a deep
        // match can come before a shallow one. The root itself isn't tested.
        foreach (var child in root.Children)
        {
            if (child.Name == name) return child;
            if (FindBelow(child, name) is { } found) return found;
        }
        return null;
    }

    private sealed class PositionValue(Transform owner) : AnimatedValue(owner, false)
    {
        protected override Vector4 Current { get => Owner.LocalPosition; set => Owner.LocalPosition = (Vector3)value; }
    }

    private sealed class RotationValue(Transform owner) : AnimatedValue(owner, true)
    {
        /// <summary>
        /// Passing true to the base class makes it align signs and normalise the blend, which four
        /// plain numbers wouldn't need.
        /// </summary>
        protected override Vector4 Current { get => AsVector(Owner.LocalRotation); set => Owner.LocalRotation = AsRotation(value); }
    }

    private sealed class ScaleValue(Transform owner) : AnimatedValue(owner, false)
    {
        protected override Vector4 Current { get => Owner.LocalScale; set => Owner.LocalScale = (Vector3)value; }
    }

    private sealed class ActiveValue(Transform owner) : AnimatedValue(owner, false)
    {
        protected override Vector4 Current
        {
            get => new(Owner.SceneObject.ActiveSelf ? 1 : 0, 0, 0, 0);
            // A blend can land between off and on: 0.4 switches the object off, 0.5 and above
            // switch it on.
            set => Owner.SceneObject.SetActive(value.x >= 0.5f);
        }
    }

    private sealed class ShapeValue(SkinnedMeshRenderer skin, int shape) : AnimatedValue(skin.Transform, false)
    {
        protected override Vector4 Current
        {
            get => new(skin.BlendShapeWeight(shape), 0, 0, 0);
            set => skin.SetBlendShapeWeight(shape, value.x);
        }
    }

    private sealed class MemberValue(Component component, Member member) : AnimatedValue(component.Transform, false)
    {
        protected override Vector4 Current { get => member.Get(component); set => member.Set(component, value); }
    }

    /// <summary>A component's number, switch, vector or colour, read and written without boxing.</summary>
    private sealed record Member(Func<object, Vector4> Get, Action<object, Vector4> Set)
    {
        /// <summary>
        /// Failed lookups are kept too, as null, so a wrong name costs the reflection only once for
        /// each type.
        /// </summary>
        private static readonly Dictionary<(Type, string), Member?> Known = [];

        public static Member? Of(Type type, string name)
        {
            if (!Known.TryGetValue((type, name), out var member)) Known[(type, name)] = member = Make(type, name);
            return member;
        }

        private static Member? Make(Type type, string name)
        {
            const BindingFlags all = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.IgnoreCase;
            // The property first: it knows what else must happen.
            MemberInfo? found = type.GetProperty(name, all) is { CanRead: true, CanWrite: true } property ? property : AuthoredFields.Of(type).Find(name);
            // Neither a property that can be both read and written nor an authored field has this
            // name.
            if (found is null) return null;

            var (thing, value) = (Expression.Parameter(typeof(object)), Expression.Parameter(typeof(Vector4)));
            // The delegates take a plain object, so that one signature serves all component types;
            // the cast inside relies on getting an instance of the type it was made for.
            var place = Expression.MakeMemberAccess(Expression.Convert(thing, type), found);
            var first = Expression.Field(value, "x");
            Expression read, written;
            if (place.Type == typeof(bool))
            {
                read = Number(Expression.Condition(place, Expression.Constant(1f), Expression.Constant(0f)));
                // The same threshold as for switching objects: a blended 0.5 already counts as
                // true.
                written = Expression.GreaterThanOrEqual(first, Expression.Constant(0.5f));
            }
            else if (place.Type == typeof(float) || place.Type == typeof(int))
            {
                read = Number(Expression.Convert(place, typeof(float)));
                // For an int the conversion cuts off the fraction, so a blend of 2.9 is written as
                // 2.
                written = Expression.Convert(first, place.Type);
            }
            else if (place.Type == typeof(Vector3) || place.Type == typeof(Color))
            {
                // Expression.Convert uses the types' own conversion operators here, in both
                // directions.
                read = Expression.Convert(place, typeof(Vector4));
                written = Expression.Convert(value, place.Type);
            }
            else return null;

            // Compiling is slow next to a call, which is why Of keeps the result.
            return new(
                Expression.Lambda<Func<object, Vector4>>(read, thing).Compile(),
                Expression.Lambda<Action<object, Vector4>>(Expression.Assign(place, written), thing, value).Compile());

            // A single number travels in x, where the setter reads it back; the other three parts
            // are 0.
            static Expression Number(Expression x) => Expression.New(
                typeof(Vector4).GetConstructor([typeof(float), typeof(float), typeof(float), typeof(float)])!,
                x, Expression.Constant(0f), Expression.Constant(0f), Expression.Constant(0f));
        }
    }
}
