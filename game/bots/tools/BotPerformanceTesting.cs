using QuillfenVR;

/// <summary>Makes a crowd of bots pull faces and talk, to see what that costs. Its two calls are bound to buttons of a test scene.</summary>
public class BotPerformanceTesting : Component
{
    private static readonly BotFaceEmote[] FaceEmotes =
    [
        BotFaceEmote.Happy, BotFaceEmote.Sad, BotFaceEmote.Angry, BotFaceEmote.Shifty, BotFaceEmote.Techno, BotFaceEmote.Bored, BotFaceEmote.Idle
    ];

    [Authored] private SceneObject botsContainer;
    [Authored] private BotActionData talkActionData;

    private BotFaceController[] faceControllers;
    private BotVoiceController[] voiceControllers;

    /// <summary>Everybody in full detail, for the worst case.</summary>
    protected override void OnStarted()
    {
        if (!LODManager.Instance) return;

        LODManager.Instance.ForceAllHighLOD();
        LODManager.Instance.Enabled = false;
    }

    public BotFaceController[] GetFaceControllers() => faceControllers ??= botsContainer.AllBelow<BotFaceController>();
    public BotVoiceController[] GetVoiceControllers() => voiceControllers ??= botsContainer.AllBelow<BotVoiceController>();

    /// <summary>Gives each bot the same eyes every time.</summary>
    public void RandomEyes()
    {
        for (int i = 0; i < GetFaceControllers().Length; i++) faceControllers[i].SetEmote(FaceEmotes[i % FaceEmotes.Length], force: true);
    }

    public void RandomTalk()
    {
        foreach (var voice in GetVoiceControllers())
            voice.PlayAudio(talkActionData, BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType.Normal);
    }
}
