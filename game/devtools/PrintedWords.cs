/// <summary>A picture of words.</summary>
[Needs(typeof(Picture))]
public class PrintedWords : Component
{
    [Authored] private string words = "";
    [Authored] private Color paper = Color.White;

    private Texture printed;

    protected override void OnStarted()
    {
        // The manager keeps the words for the render that follows, so they must be set first.
        TextToTextureManager.Instance.SetTextInPrepForRender(words);
        printed = TextToTextureManager.Instance.RenderTextureWithText(paper);
        Get<Picture>().Texture = printed;
    }

    /// <summary>
    /// The texture was rendered for this object alone and goes with it.
    /// </summary>
    protected override void OnDestroyed() => Destroy(printed);
}
