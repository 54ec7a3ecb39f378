/*
 * Routes the textures of view contexts to displays by port. displaySources maps a port to a view
 * and connectedDisplays maps it to a display; ShowView joins the two. It runs when a display is
 * connected, when a port's source changes and, through ViewChanged, when a context gets another
 * texture. OnCreated sizes both arrays to the port count, so it must run before hardware is
 * connected.
 */
using QuillfenVR.UI;

namespace QuillfenVR.Computer;

/// <summary>Has the views, and gives each display the picture of the view that its port shows. View 0 is the primary one, with the cursor.</summary>
public class ComputerGraphicsDevice : ComputerDevice
{
    /// <summary>The scale of sprite surfaces. Views go by their contexts.</summary>
    public const float PIXELS_PER_UNIT = 640f, UNITS_PER_PIXEL = 1f / PIXELS_PER_UNIT;

    [Authored] private UIContext[] viewContexts = [];

    /// <summary>For each port the view that it shows.</summary>
    [Authored] private int[] displaySources = [0];

    /// <summary>Given to all views: one frame in so many may draw, and which.</summary>
    [Authored] private int renderCycleLength = 1, frameToRenderOn;

    private ComputerDisplay[] connectedDisplays = [];

    public int ViewContextCount => viewContexts.Length;
    public UIContext PrimaryViewContext => viewContexts[0];

    public override Type[] GetRelevantHardwareTypes() => [typeof(ComputerDisplay)];
    public UIContext GetViewContext(int view) => viewContexts[view];
    public int GetDisplaySource(int port) => displaySources[port];

    public void ChangeDisplaySource(int port, int view)
    {
        // Kept even while the port has no display; ConnectHardware shows the chosen view later.
        displaySources[port] = view;
        ShowView(port);
    }

    public override void ConnectHardware(ComputerHardwareComponent hardware, int portIndex)
    {
        if (connectedDisplays[portIndex] != null || hardware is not ComputerDisplay display) return;

        connectedDisplays[portIndex] = display;
        ShowView(portIndex);
    }

    public override void DisconnectHardware(ComputerHardwareComponent hardware)
    {
        int port = Array.IndexOf(connectedDisplays, hardware);
        if (port < 0) return;

        // Cleared before the slot is emptied, so the display doesn't go on showing the view after
        // it has left its port.
        connectedDisplays[port].ClearSignal();
        connectedDisplays[port] = null;
    }

    public void UpdateRenderRateOnContextProxies()
    {
        foreach (var context in viewContexts)
            if (context.Proxy != null) (context.Proxy.RenderCycleLength, context.Proxy.FrameToRenderOn) = (renderCycleLength, frameToRenderOn);
    }

    protected override void OnCreated()
    {
        connectedDisplays = new ComputerDisplay[maxHardwareConnections];
        // Ports beyond the authored entries get 0 and so show the primary view: [2] with three
        // ports becomes [2, 0, 0]. Entries beyond the port count are dropped.
        Array.Resize(ref displaySources, maxHardwareConnections);
        foreach (var context in viewContexts) context.TextureChanged += ViewChanged;
        UpdateRenderRateOnContextProxies();
    }

    protected override void OnDestroyed()
    {
        foreach (var context in viewContexts) context.TextureChanged -= ViewChanged;
    }

    private void ShowView(int port)
    {
        int view = displaySources[port];
        // A view outside the array, such as -1, sends nothing, so the display keeps what it
        // showed.
        if (connectedDisplays[port].Alive is { } display && view >= 0 && view < viewContexts.Length)
            display.SetSignalTexture(viewContexts[view].Proxy.SourceTexture);
    }

    private void ViewChanged(UIContext context)
    {
        int view = Array.IndexOf(viewContexts, context);
        for (int port = 0; port < connectedDisplays.Length; port++)
        {
            if (displaySources[port] != view || connectedDisplays[port] == null) continue;

            // A context can report a change that leaves it without a texture; then the signal is
            // cleared instead of passing on null.
            if (context.Proxy.SourceTexture != null) ShowView(port);
            else connectedDisplays[port].ClearSignal();
        }
    }
}
