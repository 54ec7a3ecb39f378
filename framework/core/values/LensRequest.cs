namespace QuillfenVR;

/// <summary>What one owner asks of a lens. Keep it to change the value (then <see cref="LensManager{T}.Evaluate"/>) or to take it back.</summary>
public sealed class LensRequest<T>(object context, T value, string name = null)
{
    public string name = string.IsNullOrEmpty(name) ? context?.ToString() ?? "" : name;
    public T value = value;

    public object GetContext() => context;
    public string GetName() => name;
}
