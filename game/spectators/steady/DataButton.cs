using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace VirtualSteadyCamera;

/// <summary>A button of a list, which tells what it stands for.</summary>
public abstract class DataButton<T> : Component
{
    [Authored] private Button button;

    public event Action<T> Clicked;

    public T Data
    {
        get;
        set
        {
            field = value;
            button.Text = TextFor(value);
        }
    }

    protected abstract string TextFor(T data);

    public void Show(bool isShown) => SceneObject.SetActive(isShown);

    protected override void OnEnabled() => button.OnClicked += OnButtonClicked;
    protected override void OnDisabled() => button.OnClicked -= OnButtonClicked;

    private void OnButtonClicked(Button pressed) => Clicked?.Invoke(Data);
}

/// <summary>Leads to a place where the player can go anyway.</summary>
public class TeleportZoneButton : DataButton<TeleportZone>
{
    protected override string TextFor(TeleportZone zone) => zone.TeleportZoneData.FriendlyName;
}

/// <summary>Leads to a whole region, with what the hands hold.</summary>
public class SceneGroupButton : DataButton<SceneGroupDefinition>
{
    protected override string TextFor(SceneGroupDefinition group) => Spectator.SpectatorInterface.TitleOf(group.Scenes[0].SceneName);
}
