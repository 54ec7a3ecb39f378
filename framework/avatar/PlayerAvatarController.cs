namespace QuillfenVR;

/// <summary>Faces that the player's avatar makes. Of several at once, the one with the highest number shows.</summary>
public enum PlayerAvatarEmote
{
    Idle = 0,
    Happy = 10,
    Dubious = 20,
    Horrified = 30,
    Trippy = 40,
    Surprised = 50,
    Concussed = 60,
    Drinking = 70,
    Eating = 80,
    Barfing = 90,
}

/// <summary>What others see of the player.</summary>
public partial class PlayerAvatarController : Component
{
    public LensManager<PlayerAvatarEmote> EmoteLens { get; } = new(ResolveEmotes);

    private static PlayerAvatarEmote ResolveEmotes(List<PlayerAvatarEmote> wanted)
    {
        var strongest = PlayerAvatarEmote.Idle;
        foreach (var emote in wanted)
            if (emote > strongest) strongest = emote;
        return strongest;
    }
}
