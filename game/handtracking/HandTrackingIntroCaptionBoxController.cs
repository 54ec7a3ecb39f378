using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The card that introduces bare hands: a welcome, and three tips with pictures.</summary>
public class HandTrackingIntroCaptionBoxController : CaptionBoxController
{
    private const string English = "en-us";

    /// <summary>Its captions are the lines: the welcome, then light, grabbing and travelling.</summary>
    [Authored] private SoundClip introTextKeyClip;
    [Authored] private Text[] lines = [];

    /// <summary>Shines while a hand makes the gesture.</summary>
    [Authored] private SceneObject greenOutline;
    [Authored] private OneShotEffect poofEffect;
    [Authored] private SoundClip teleportConfirmedClip;

    private HandTrackingIntroManager Manager => Caption?.ContextData as HandTrackingIntroManager;

    protected override void OnFrame()
    {
        base.OnFrame();
        greenOutline.SetActive(Rig.Hands.Any(static h => h.HandTrackingController.Teleport.IsDown));
    }

    public override void ReflectCaption()
    {
        base.ReflectCaption();
        if (Caption is null) return;

        var manager = CaptionManager.Instance;
        var library = manager.SelectedCaptionLibraryData
            ?? Array.FindLast(manager.SelectedCaptionLibraryCollectionData.CaptionLibraries, static l => l.Name.EndsWith(English, StringComparison.OrdinalIgnoreCase));
        var texts = library?.CaptionsOf(introTextKeyClip);
        for (int i = 0; i < lines.Length; i++)
        {
            if (manager.CurrentFontAsset != null) (lines[i].Font, lines[i].SharedMaterial) = (manager.CurrentFontAsset, manager.CurrentFontCaptionMaterial);
            lines[i].Value = i < texts?.Count ? texts[i].Text : "[MISSING TEXT]";
        }
    }

    public override void Open(bool instant)
    {
        base.Open(instant);
        if (Manager is not { Reopening: true }) TimeManager.Invoke(Poof, 0.01f);
    }

    public override void Close(bool instant)
    {
        base.Close(instant);
        if (Manager is { Closing: false }) return;

        Poof();
        this.PlayHere(teleportConfirmedClip);
    }

    /// <summary>By the next frame it has been put in its place.</summary>
    private void Poof()
    {
        if (this) OneShotEffectManager.Instance?.PlayEffect(poofEffect, Transform.Position, Transform.Rotation);
    }
}
