namespace QuillfenVR.UI;

/// <summary>What a context draws, in order, with a number that changes when something comes, goes or changes its place.</summary>
public class UIRenderList
{
    private const int EmptyHash = 352033288;

    private readonly List<UIGraphic> _graphics = new(300);

    public int ContentsHash { get; private set; } = EmptyHash;

    public void Clear()
    {
        _graphics.Clear();
        ContentsHash = EmptyHash;
    }

    public void Add(UIGraphic graphic)
    {
        _graphics.Add(graphic);
        ContentsHash = unchecked((ContentsHash * -1521134295) + graphic.Id);
    }

    public void Render(CommandList commands)
    {
        foreach (var graphic in _graphics) graphic.Render(commands);
    }
}
