namespace QuillfenVR;

/// <summary>It does what it is for only once. After that its place wants a whole one again.</summary>
public interface IUsedUp
{
    bool IsUsedUp { get; }
}
