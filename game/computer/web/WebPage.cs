using System.Collections;
using QuillfenVR;
using QuillfenVR.UI;

/// <summary>A page of the pretend web. Its object is active while it is shown.</summary>
public abstract class WebPage : Component
{
    [Authored] private string title = "", address = "";

    protected ComputerProgram_WebBrowser Browser { get; private set; }

    public virtual string Title => title;
    public string Address => address;

    public void SetBrowser(ComputerProgram_WebBrowser owner) => Browser = owner;
    public virtual void ProcessKeyDown(int key) { }
}

/// <summary>A page to read.</summary>
public class WebPage_Efficiency : WebPage;

/// <summary>A page about a place, which prints a souvenir.</summary>
public class WebPage_Locale : WebPage
{
    private const float ColdBlast = -10f; // degrees Celsius

    [Authored] private UIButton printButton;
    [Authored] private SceneObject souvenirPrefab;

    /// <summary>Fresh from the ice.</summary>
    [Authored] private bool coldBlastSouvenir;

    private readonly ClickHandlers clicks = new();

    protected override void OnEnabled() => clicks.Add(printButton, Print);
    protected override void OnDisabled() => clicks.Clear();

    private void Print()
    {
        var printer = Browser.OS.GetDevice<ComputerItemPrinterDevice>();
        if (printer != null) printer.PrintFromPrefab(souvenirPrefab, Prepare);
    }

    private void Prepare(WorldItem souvenir)
    {
        if (coldBlastSouvenir && souvenir.GetPropertyItem<TemperatureItem>() is { } temperature) temperature.ForceSetTemperature(ColdBlast);
    }
}

/// <summary>A page that never gets to its point.</summary>
public class WebPage_Work : WebPage
{
    [Authored] private float errorDialogDelay = 1f;
    [Authored] private UIContainer errorDialog;
    [Authored] private UIButton errorDialogCloseButton, errorDialogHomeButton;
    [Authored] private WebPage homePage;

    /// <summary>Closing the dialog leads to any of them.</summary>
    [Authored] private WebPage[] localePages = [];
    [Authored] private SoundClip errorClip;

    private readonly ClickHandlers clicks = new();

    protected override void OnEnabled()
    {
        errorDialog.SceneObject.SetActive(false);
        Start(ShowError());
        clicks.Add(errorDialogCloseButton, () => Browser.GoToPage(MathUtils.Random(localePages)));
        clicks.Add(errorDialogHomeButton, () => Browser.GoToPage(homePage));
    }

    protected override void OnDisabled()
    {
        StopRoutines();
        clicks.Clear();
    }

    private IEnumerator ShowError()
    {
        yield return Wait.Seconds(errorDialogDelay);
        errorDialog.SceneObject.SetActive(true);
        Browser.OS.PlaySound(errorClip);
    }
}
