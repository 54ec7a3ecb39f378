/*
 * Holds a bool that reads false until its first assignment, even one of false, and ignores
 * assignments after that. As a struct it is copied with its state, so setting a copy leaves the
 * source unset.
 */
namespace QuillfenVR;

/// <summary>A truth that stays as it was first set.</summary>
public struct SetOnceBool(bool enableLogging = false) : IEquatable<SetOnceBool>
{
    private bool value;

    /// <summary>Warns when somebody tries to set it again.</summary>
    public bool EnableLogging { get; set; } = enableLogging;
    public bool HasBeenSet { get; private set; }

    public bool Value
    {
        readonly get => value;
        set
        {
            if (HasBeenSet)
            {
                // The value named here is the refused one; the one kept is this.value.
                if (EnableLogging) Log.Warning($"Attempting to set a SetOnceBool to {value} that has already been set.");
                return;
            }
            this.value = value;
            HasBeenSet = true;
        }
    }

    public static implicit operator bool(SetOnceBool once) => once.value;
    public static bool operator ==(SetOnceBool a, SetOnceBool b) => a.Equals(b);
    public static bool operator !=(SetOnceBool a, SetOnceBool b) => !a.Equals(b);

    /// <summary>
    /// Unset and set to false are unequal, though both convert to false. EnableLogging plays no
    /// part.
    /// </summary>
    public readonly bool Equals(SetOnceBool other) => HasBeenSet == other.HasBeenSet && value == other.value;
    public override readonly bool Equals(object other) => other is SetOnceBool once && Equals(once);
    public override readonly int GetHashCode() => HashCode.Combine(HasBeenSet, value);
}
