namespace QuillfenVR;

/// <summary>Lifts the player off the game's floor, for who sits, or is small. The game remembers it.</summary>
public class FloorHeight : Component
{
    public const string SettingKey = "CalibrationHeightKey";

    // Metres from the floor to the eyes: one to nine feet.
    private const float LowestEyes = 0.3048f, HighestEyes = 2.7432f;

    [Authored] private MasterHMDAndInputController rig;

    private static QuillfenVRStorage Storage => QuillfenVRStorage.Instance;

    /// <summary>Metres above the game's floor.</summary>
    public float Height
    {
        get => Storage.PlayspacePositionalOffset.y;
        private set
        {
            rig.Origin.Position += Vector3.Up * ((value - Height) * rig.UniformScale);
            Storage.SetPlayspacePositionalOffset(MathUtils.SetY(Storage.PlayspacePositionalOffset, value));
        }
    }

    protected override void OnStarted() => Height = Settings.GetFloat(SettingKey);

    public void Change(float metres)
    {
        float eyes = rig.CameraTransform.LocalPosition.y;
        Height = Math.Clamp(Height + metres, LowestEyes - eyes, HighestEyes - eyes);
        Settings.Set(SettingKey, Height);
    }
}
