using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Food over which something can be strewn; then it shows.</summary>
public class SprinkleableItem : PropertyItem
{
    [Authored] private SceneObject[] activeWhenSprinkled = [];

    private bool isSprinkled;

    [SaveAndLoad]
    public bool IsSprinkled
    {
        get => isSprinkled;
        set
        {
            isSprinkled = value;
            foreach (var bits in activeWhenSprinkled) bits.SetActive(value);
            StateChanged();
        }
    }
}
