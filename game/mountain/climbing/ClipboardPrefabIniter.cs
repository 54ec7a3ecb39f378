/*
 * Puts the chosen sprite on the first renderer found below each copy, even an inactive one.
 */
using QuillfenVR;

/// <summary>Prints a picture on a clipboard.</summary>
public class ClipboardPrefabIniter : ComponentTemplateIniter<WorldItem>
{
    [Authored] private Sprite spriteToWriteToClipBoard;

    protected override void Init(WorldItem copy) => copy.GetBelow<SpriteRenderer>(includeInactive: true).Sprite = spriteToWriteToClipBoard;
}
