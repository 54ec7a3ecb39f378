using System.Collections;

namespace QuillfenVR;

/// <summary>What a new player sees while the game gets ready: a bar that grows, and a few words.</summary>
public class WarmUpScreen : Component
{
    /// <summary>Grows from its left end.</summary>
    [Authored] private Transform _rectMask2D;
    [Authored] private Text _debugOutput;

    /// <summary>Shown one after another.</summary>
    [Authored] private string[] _flavorText = [];

    protected override void OnCreated()
    {
        Rig.ScreenFader.FadeIn(0f);
        ShowHands(false);
    }

    protected override void OnDestroyed()
    {
        Rig.ScreenFader.FadeOut(0f);
        ShowHands(true);
    }

    private static void ShowHands(bool show)
    {
        foreach (var hand in Rig.Hands) hand.InteractionHandController.SetControllerVisual(show);
    }

    /// <summary>Draws one picture. Nobody else does yet: the window's own frames begin in the first place.</summary>
    public IEnumerator Show(float progress)
    {
        _rectMask2D.LocalScale = new Vector3(MathF.Max(progress, 0.01f), 1f, 1f);
        if (_flavorText.Length > 0) _debugOutput.Value = _flavorText[(int)(progress * _flavorText.Length)];
        var drawing = Drawing.Current;
        bool wasResting = drawing.IsResting;
        drawing.IsResting = false;
        yield return Wait.EndOfFrame;

        drawing.Device.Present();
        drawing.IsResting = wasResting;
    }
}
