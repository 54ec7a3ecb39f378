/*
 * Draws a text object through a camera's view into a borrowed render target and hands out a copy
 * of the result. SetTextInPrepForRender comes first, as both printing methods draw whatever the
 * text holds at that moment.
 */
using QuillfenVR;

/// <summary>Prints text into pictures.</summary>
public class TextToTextureManager : SingletonBehaviour<TextToTextureManager>
{
    /// <summary>Sees the text as it will stand in the picture.</summary>
    [Authored] private Camera testCamera;
    [Authored] private Text text;
    [Authored] private int renderWidth = 1024, renderHeight = 1024;

    public void SetTextInPrepForRender(string textToWrite) => text.Value = textToWrite;

    /// <summary>The picture with the text over it.</summary>
    public Texture DrawTextOnTexture(Texture texture) => Print("TextToTextureManager.DrawTextOnTexture()", Color.Red, texture);

    /// <summary>The text alone.</summary>
    public Texture RenderTextureWithText(Color backgroundColor) => Print("TextToTextureManager.RenderTextureWithText()", backgroundColor, null);

    public static Texture CopyToTexture(Texture source)
    {
        var copy = new RenderTarget(source.Width, source.Height, depthBits: 0);
        var steps = new CommandList();
        steps.Copy(source, copy);
        steps.Run();
        // A new target of the source's size with each call; it is the caller's to release.
        return copy;
    }

    private Texture Print(string name, Color background, Texture under)
    {
        var paper = RenderTarget.Borrow(renderWidth, renderHeight);
        var steps = new CommandList(name);
        steps.SetTarget(paper);
        steps.ClearTarget(depth: true, color: true, background);
        // After the clear, which would wipe it, and before the text, which it would cover.
        if (under != null) steps.Copy(under, paper);
        steps.SetView(testCamera.WorldToCamera, testCamera.Projection);
        steps.Draw(text);
        steps.Run();
        // Copied before the target goes back, since the next borrower may draw over it.
        var printed = CopyToTexture(paper);
        RenderTarget.GiveBack(paper);
        return printed;
    }
}
