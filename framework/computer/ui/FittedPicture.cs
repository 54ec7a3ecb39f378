namespace QuillfenVR.UI;

/// <summary>Shows pictures of any size as large as the one that a renderer had first: the longer side becomes that one's width.</summary>
public class FittedPicture(SpriteRenderer renderer)
{
    private readonly Sprite firstSprite = renderer.Sprite;
    private readonly Vector3 firstScale = renderer.Transform.LocalScale;
    private readonly float width = renderer.Sprite == null ? 0f : renderer.Sprite.Size.x;

    /// <summary>None shows nothing.</summary>
    public void Show(Sprite sprite)
    {
        renderer.Sprite = sprite;
        if (sprite == null) return;

        float factor = width > 0f ? width / MathF.Max(sprite.Size.x, sprite.Size.y) : 1f;
        renderer.Transform.LocalScale = new Vector3(firstScale.x * factor, firstScale.y * factor, 1f);
        SpriteRendererOffscreenFix.Queue(renderer);
    }

    public void ShowFirst() => Show(firstSprite);
}
