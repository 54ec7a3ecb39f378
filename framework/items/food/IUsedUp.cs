namespace QuillfenVR;

/// <summary>It does what it is for only once. After that its place wants a whole one again.</summary>
public interface IUsedUp
{
    bool IsUsedUp { get; }

    /// <summary>Whether what is left of it goes once the next one lies there.</summary>
    bool MakesRoom => true;
}
