/// <summary>For a debug page's button that completes everything at once: a developer puts here what that is to be. By itself it does nothing.</summary>
public class DebugHelperCheats : Component
{
    public void CompleteAll() { }
}
