/// <summary>A case that posts photos wherever it is carried. The PIN is typed on the keyboard.</summary>
public class FeedPhotoBriefcase : FeedPhotoStation
{
    [Authored] private FeedWindow window;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        window.OnPINEntered += EnterPIN;
        window.OnPageWantedAgain += RequestPage;
        window.OnPINClosed += GiveUpLogin;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        window.OnPINEntered -= EnterPIN;
        window.OnPageWantedAgain -= RequestPage;
        window.OnPINClosed -= GiveUpLogin;
    }

    protected override void ShowPIN(bool isOn)
    {
        if (isOn) window.AskForPIN();
        else window.Hide();
    }

    protected override void TellWrongPIN() => window.TellPIN("Authorization failed! Check your 7 digit pin number");
}
