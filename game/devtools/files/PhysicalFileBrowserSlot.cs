/*
 * Shows one PhysicalFileBrowserItem as a row and turns a push of its button into OnSelected with
 * itself as the argument, so a listener can read CurrentItem; it never changes the item.
 */
using QuillfenVR;

namespace Experimental;

/// <summary>A line of the browser, with a button to push.</summary>
public class PhysicalFileBrowserSlot : Component
{
    [Authored] private Text nameLabel;
    [Authored] private PushableButton button;

    public event Action<PhysicalFileBrowserSlot> OnSelected;

    public PhysicalFileBrowserItem CurrentItem { get; private set; }

    protected override void OnEnabled() => button.OnButtonPushed += Pushed;
    protected override void OnDisabled() => button.OnButtonPushed -= Pushed;

    private void Pushed(PushableButton pushed) => OnSelected?.Invoke(this);

    /// <param name="item">None hides the line.</param>
    public void Show(PhysicalFileBrowserItem item, float indent)
    {
        CurrentItem = item;
        SceneObject.SetActive(item != null);
        if (item == null) return;

        // The sign is worked out only here, so a changed IsExpanded is seen after the next Show.
        nameLabel.Value = !item.IsFolder ? item.Title : item.IsExpanded ? $"- {item.Title}" : $"+ {item.Title}";
        Transform.LocalPosition = new(indent, Transform.LocalPosition.y, 0f);
    }
}
