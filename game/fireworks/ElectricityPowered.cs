/// <summary>Tells an animator whether there is power.</summary>
public class ElectricityPoweredAnimator : Component
{
    [Authored] private Animator animatorToControl;
    /// <summary>
    /// Has to match the name of a bool parameter in the animator.
    /// </summary>
    [Authored] private string nameOfPoweredBoolVar = "";
    [Authored] private ConductiveObject conductiveObject;

    /// <summary>
    /// The present state isn't asked for here. The first value comes with the event that
    /// ConductiveObject raises in its OnStarted, later ones with changes.
    /// </summary>
    protected override void OnEnabled() => conductiveObject.OnPoweredStateChanged += Conductive_OnPoweredStateChanged;
    protected override void OnDisabled() => conductiveObject.OnPoweredStateChanged -= Conductive_OnPoweredStateChanged;
    private void Conductive_OnPoweredStateChanged(ConductiveObject conductive, bool isPowered) => animatorToControl.SetBool(nameOfPoweredBoolVar, isPowered);
}

/// <summary>Shows, hides and dresses things by whether there is power.</summary>
public class ElectricityPoweredObject : Component
{
    [Authored] private ConductiveObject conductiveObject;
    /// <summary>
    /// The two lists are switched in opposite ways at each event, so an object belongs in one of
    /// them at most; in both, it would follow the second.
    /// </summary>
    [Authored] private SceneObject[] objectsWhenPowered = [], objectsWhenNotPowered = [];

    // Both or none.
    [Authored] private Material onMaterial, offMaterial;
    [Authored] private Renderer[] materialSwapRenderers = [];

    protected override void OnEnabled() => conductiveObject.OnPoweredStateChanged += Conductive_OnPoweredStateChanged;
    protected override void OnDisabled() => conductiveObject.OnPoweredStateChanged -= Conductive_OnPoweredStateChanged;

    private void Conductive_OnPoweredStateChanged(ConductiveObject conductive, bool isPowered)
    {
        objectsWhenPowered.SetActive(isPowered);
        objectsWhenNotPowered.SetActive(!isPowered);
        // With one material missing the renderers keep what they wear, while the objects above
        // have been switched all the same.
        if (onMaterial == null || offMaterial == null) return;

        // What a renderer wore before the first event isn't kept, so offMaterial has to be the
        // look wanted without power.
        foreach (var renderer in materialSwapRenderers) renderer.SharedMaterial = isPowered ? onMaterial : offMaterial;
    }
}
