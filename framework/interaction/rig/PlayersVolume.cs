namespace QuillfenVR;

/// <summary>How loud the player wants the game to be: from 0 to 1. The game remembers it.</summary>
public class PlayersVolume : Component
{
    public const string SettingKey = "Volume";

    private float volume = 1f;

    public float Value
    {
        get => volume;
        set
        {
            if (value == volume) return;

            Apply(value);
            Settings.Set(SettingKey, value);
        }
    }

    protected override void OnStarted() => Apply(Settings.GetFloat(SettingKey, 1f));

    /// <summary>Half the way sounds half as loud.</summary>
    private void Apply(float value)
    {
        volume = value;
        World.Current.Sound.Volume = value * value;
    }
}
