namespace QuillfenVR.UI;

public static class Pages
{
    /// <summary>Shows one of several pages and hides the others. One that isn't among them hides all.</summary>
    public static void Show(UIElement shown, params ReadOnlySpan<UIElement> pages)
    {
        foreach (var page in pages)
            if (page != null && page != shown) page.SceneObject.SetActive(false);
        if (shown != null) shown.SceneObject.SetActive(true);
    }
}
