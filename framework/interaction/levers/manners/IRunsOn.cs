namespace QuillfenVR;

/// <summary>A wheel or a capstan that turns on by itself: a pointer's click gives it a push.</summary>
public interface IRunsOn
{
    void Push();
}
