/*
 * Completes the captcha at the first click on a right picture; a wrong one just plays the error
 * sound, and the guest may try again.
 */
using QuillfenVR.UI;

/// <summary>Pictures of which only some solve a puzzle.</summary>
public class CaptchaPictures : Component
{
    [Authored] private Captcha captcha;
    [Authored] private UIButton[] right = [], wrong = [];

    private readonly ClickHandlers clicks = new();

    protected override void OnEnabled()
    {
        foreach (var picture in right) clicks.Add(picture, captcha.Complete);
        foreach (var picture in wrong) clicks.Add(picture, captcha.PlayErrorSound);
    }

    protected override void OnDisabled() => clicks.Clear();
}
