namespace QuillfenVR;

/// <summary>Wants <see cref="UpdateManager"/> to call it once a frame.</summary>
public interface IManualUpdate
{
    string name => UpdateManager.NameOf(this);
    void ManualUpdate();
}

/// <summary>Wants <see cref="UpdateManager"/> to call it once a frame, after all the frame's updates.</summary>
public interface IManualLateUpdate
{
    string name => UpdateManager.NameOf(this);
    void ManualLateUpdate();
}

/// <summary>Wants <see cref="UpdateManager"/> to call it once a physics step.</summary>
public interface IManualFixedUpdate
{
    string name => UpdateManager.NameOf(this);
    void ManualFixedUpdate();
}
