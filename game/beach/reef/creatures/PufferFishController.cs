using QuillfenVR;

/// <summary>A fish that makes itself large when it is blown at in the hand, or bumps into something.</summary>
/// <remarks>Here: what makes it do so. How it swells and shrinks stands beside it.</remarks>
public partial class PufferFishController : FishController
{
    /// <summary>Metres a second.</summary>
    private const float HardestBump = 1.5f;

    [Authored] private BlowableItem blowableItem;

    /// <summary>It stays large while something is in here.</summary>
    [Authored] private BaseCollectionZone disturbanceZone;

    /// <summary>Their colour is a place on one texture.</summary>
    [Authored] private Renderer[] fishRenderers = [];

    private PropertyBlock tilingOffsetPropertyBlock;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        stateMachine.RegisterState(FishState.Inflated, State_Inflated);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetInflated(disturbanceZone.DoesContainAnyActivePhysicsItems, instant: true);
        attachItem.OnAttachedToParent += Attached;
        blowableItem.OnBlowBegin += BlownAt;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        SetColoring(coloring, playEffects: true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        attachItem.OnAttachedToParent -= Attached;
        blowableItem.OnBlowBegin -= BlownAt;
        SetInflated(false, instant: true);
    }

    private void Attached(AttachItem item, Attachment attachment) => SetInflated(false, instant: true);

    private void BlownAt(BlowableItem item, Transform mouth)
    {
        if (pickupable.IsCurrInHand) stateMachine.ChangeState(FishState.Inflated);
    }

    protected override void OnContactBegan(Contact contact)
    {
        base.OnContactBegan(contact);
        if (contact.RelativeVelocity.Length > HardestBump && State is not (FishState.Flopping or FishState.Inflated))
            stateMachine.ChangeState(FishState.Inflated);
    }

    public override void UpdateColorMeshes(FishMeshSet meshSet)
    {
        if (meshSet is null)
        {
            Log.Error($"Fish {Name} does not had a valid FishColorData file to swap meshes. Colors will not change until this is implemented.", this);
            return;
        }
        if (fishRenderers.Length == 0)
        {
            Log.Error($"Renderers not properly assigned for color swaps on {Name}", this);
            return;
        }
        tilingOffsetPropertyBlock ??= new();
        tilingOffsetPropertyBlock.SetVector("_MainTex_ST", meshSet.MaterialTilingOffset);
        foreach (var skin in fishRenderers)
            if (skin != null) skin.SetPropertyBlock(tilingOffsetPropertyBlock);
    }
}
