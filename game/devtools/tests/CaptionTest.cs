/*
 * A routine queues one text after another, each with the parent and icon of the speaker whose turn
 * it is, and pauses before and after. Its place in the texts is a field, so a routine started by
 * enabling again goes on from there.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>Speakers take turns with some texts for ever. The right bracket stops all captions, and lets them go on.</summary>
public class CaptionTest : Component
{
    private const float Before = 0.5f, After = 1f;
    private static readonly Vector3 Mouth = new(0f, 0f, 0.25f), Above = new(0f, 0.28f, 0f);

    [Authored] private Transform[] speechParents = [];

    /// <summary>One for each speaker.</summary>
    [Authored] private Sprite[] speakerIcons = [];
    [Authored] private string[] speechTexts = [];

    private int speechTextIndex;

    protected override void OnEnabled() => Start(Talk());

    private IEnumerator Talk()
    {
        // With no texts the routine ends at once, and the remainder below never divides by zero.
        while (speechTexts.Length > 0)
        {
            yield return Wait.Seconds(Before);
            // The turn follows the text's index: two speakers and three texts give 0, 1, 0, and
            // then 0 again as the texts start over.
            int speaker = speechTextIndex % speechParents.Length;
            foreach (var caption in CaptionManager.Instance.QueueSpeechCaptions(speechParents[speaker], speechTexts[speechTextIndex], 0f))
                (caption.Parent, caption.Icon, caption.LocalSourcePosition, caption.WorldAnchorOffset) = (speechParents[speaker], speakerIcons[speaker], Mouth, Above);
            speechTextIndex = (speechTextIndex + 1) % speechTexts.Length;
            yield return Wait.Seconds(After);
        }
    }

    protected override void OnFrame()
    {
        if (Input.Keys[Key.RightBracket].WentDown) CaptionManager.Instance.Enabled = !CaptionManager.Instance.Enabled;
    }
}
