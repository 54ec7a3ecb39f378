namespace QuillfenVR.UI;

/// <summary>Who listens to which buttons, to be dropped together when a program or page is switched off.</summary>
public class ClickHandlers
{
    private readonly List<(UIButton Button, Action<UIButton> Handler)> handlers = [];

    /// <summary>A button that is none is left out.</summary>
    public void Add(UIButton button, Action<UIButton> handler)
    {
        if (button == null) return;

        button.OnClicked += handler;
        handlers.Add((button, handler));
    }

    public void Add(UIButton button, Action handler) => Add(button, _ => handler());

    public void Clear()
    {
        foreach (var (button, handler) in handlers) button.OnClicked -= handler;
        handlers.Clear();
    }
}
