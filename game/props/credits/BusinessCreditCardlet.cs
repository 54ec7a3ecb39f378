using QuillfenVR;

/// <summary>A panel of a folding card. It hangs from the one before.</summary>
public class BusinessCreditCardlet : Component
{
    [Authored] private Text headingText, halfBodyText, fullBodyText;
    [Authored] private HighlightModel highlightModel;
    [Authored] private MeshRenderer cardRenderer;

    /// <summary>The colours of panels without a heading, in turn.</summary>
    [Authored] private Color[] fullBodyColors = [];
    [Authored] private InteractableColliderPointer interactableColliderPointer;
    [Authored] private Body body;
    [Authored] private Joint joint;

    /// <summary>Metres from a panel's middle to the next one's.</summary>
    [Authored] private float height = 0.06f;

    public void Initialize(CreditsData.BusinessCreditCardletInfo info, int index)
    {
        bool isFull = info.Heading.Length == 0;
        (headingText.Value, halfBodyText.Value, fullBodyText.Value) = (info.Heading, isFull ? "" : info.Body, isFull ? info.Body : "");
        if (isFull) cardRenderer.Tint = fullBodyColors[index % fullBodyColors.Length];
    }

    /// <summary>Whoever takes a panel takes the card.</summary>
    public void BelongTo(GrabbableItem card)
    {
        interactableColliderPointer.SetGrabbableItem(card);
        card.HighlightModel.AddChild(highlightModel);
    }

    /// <summary>The first panel is the card itself.</summary>
    public void SetAsRoot()
    {
        DestroyNow(joint);
        DestroyNow(body);
        SceneObject.SetActive(true);
    }

    /// <summary>Comes out below the one before, however that hangs by now.</summary>
    /// <param name="card">A card in the holder has no body yet.</param>
    public void LinkTo(BusinessCreditCardlet previous, GrabbableItem card)
    {
        joint.ConnectedBody = previous.body ? previous.body : card.Rigidbody;
        joint.AutoConnectedAnchor = false;
        joint.ConnectedAnchor = -joint.Anchor;
        Transform.SetPose(previous.Transform.ToWorldPoint(Vector3.Down * height), previous.Transform.Rotation);
        SceneObject.SetActive(true);
    }
}
