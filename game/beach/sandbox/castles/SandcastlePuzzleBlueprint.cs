/// <summary>Shows a castle's views apart, under its name.</summary>
public class SandcastlePuzzleBlueprint : Component
{
    [Authored] private Text nameText;
    [Authored] private SpriteRenderer topSprite, rightSprite, frontSprite;

    public void DisplayPuzzle(SandCastlePuzzleData data) => Show(data.PuzzleName, data.TopSprite, data.RightSprite, data.FrontSprite, isShown: true);
    public void Clear() => Show("", null, null, null, isShown: false);

    /// <summary>
    /// Showing and clearing both come through here, so clearing also lets go of the last puzzle's
    /// name and sprites instead of only hiding them.
    /// </summary>
    private void Show(string name, Sprite top, Sprite right, Sprite front, bool isShown)
    {
        nameText.Value = name;
        (topSprite.Sprite, rightSprite.Sprite, frontSprite.Sprite) = (top, right, front);
        // The scene objects are switched, so the name vanishes together with the views.
        foreach (var part in (Component[])[nameText, topSprite, rightSprite, frontSprite]) part.SceneObject.SetActive(isShown);
    }
}
