using QuillfenVR;

/// <summary>A job on paper. Another kind gets rid of one.</summary>
public class GigTicket : Component, ILaidOutAnew
{
    // Set in the template.
    [Authored] private Renderer ticketMeshRenderer;
    [Authored] private AttachPoint attachPoint;
    [Authored] private Material skipTicketMaterial;
    [Authored] private GrabbableItem grabbable;
    [Authored] private SceneObject words, skipWords;

    public GrabbableItem Grabbable => grabbable;
    public bool IsSkipTicket { get; private set; }

    public void SetSkipTicket(bool isSkipTicket)
    {
        IsSkipTicket = isSkipTicket;
        ticketMeshRenderer.SharedMaterial = skipTicketMaterial;
        words.SetActive(!isSkipTicket);
        skipWords.SetActive(isSkipTicket);
    }

    /// <summary>The point by which it hangs from the machine. Once pulled, it doesn't go back.</summary>
    public void SetAttachPointActive(bool isActive) => attachPoint.SceneObject.SetActive(isActive);
}
