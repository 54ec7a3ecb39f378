/// <summary>A figure that is dressed like a host and pulls faces, but is nobody.</summary>
public class FakeBot : Component
{
    [Authored] private BotCostumeData costume;
    [Authored] private BotStatueController bot;
    [Authored] private BotFaceController botFace;

    protected override void OnStarted() => bot.Setup(costume);

    public void SetEmote(BotFaceEmote emote) => botFace.SetEmote(emote, force: true);
}
