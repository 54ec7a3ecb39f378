/// <summary>Makes any piece of a panel on the screen something to click.</summary>
public class SimpleClickableButton : Component
{
    [Authored] private Element hitbox;

    /// <summary>Else as soon as it is pressed.</summary>
    [Authored] private bool clickOnRelease;

    public event Action<SimpleClickableButton> OnClicked;

    protected override void OnFrame()
    {
        var left = Input.Mouse[MouseControl.Left];
        if ((clickOnRelease ? left.WentUp : left.WentDown) && !Input.Mouse.IsHeld && IsUnderMouse) OnClicked?.Invoke(this);
    }

    private bool IsUnderMouse
    {
        get
        {
            var pixels = new Vector2(Camera.Main.PixelWidth, Camera.Main.PixelHeight);
            return hitbox.Place.Contains((Input.Mouse.Position - (pixels / 2f)) * (hitbox.Panel.Size.y / pixels.y));
        }
    }
}
