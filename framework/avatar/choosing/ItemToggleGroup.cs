using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Toggles of which one is on: that of what the player wears.</summary>
public class ItemToggleGroup : Component
{
    [Authored] private ItemToggle[] itemToggles = [];

    /// <summary>Put on when nothing here is worn yet; none leaves the player as they are.</summary>
    [Authored] private ItemToggle itemToStartWith;
    [Authored] private SoundClip sound;

    private PlayerAvatarController avatar;

    protected override void OnEnabled()
    {
        avatar = ItemToggle.Avatar;
        avatar.PartChanged += Avatar_PartChanged;
        foreach (var toggle in itemToggles) toggle.OnActivated += Toggle_OnActivated;
        ShowWorn(); // the player may have dressed elsewhere
    }

    protected override void OnStarted()
    {
        if (itemToStartWith != null && !Array.Exists(itemToggles, static t => t.IsWorn)) itemToStartWith.TurnToggleOn();
    }

    protected override void OnDisabled()
    {
        avatar.PartChanged -= Avatar_PartChanged;
        foreach (var toggle in itemToggles) toggle.OnActivated -= Toggle_OnActivated;
    }

    private void Avatar_PartChanged(AvatarPartData part, SceneObject partObject) => ShowWorn();

    private void Toggle_OnActivated(ItemToggle on)
    {
        foreach (var toggle in itemToggles) toggle.SelectionFillObject.SetActive(toggle == on);
        if (sound != null) AudioManager.Instance.Play(sound, on.Transform.Position);
    }

    private void ShowWorn()
    {
        foreach (var toggle in itemToggles) toggle.SelectionFillObject.SetActive(toggle.IsWorn);
    }
}
