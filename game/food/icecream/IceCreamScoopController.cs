/*
 * Holds one scoop's look and its sauce. A template initer calls Init to give a copy its meshes,
 * colour and data. Later, fluid reaching the collection zone goes through ParticlesCollecting,
 * which records it, starts one of two routines to show it, and raises OnSauceAdded, which a cone
 * carrying the scoop listens to. While changeSauceRoutine is set, further fluid is turned away.
 * The sauce and its colour are saved, and loading brings them back without animation or event.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A scoop of ice cream. Sauce runs down over it, and gives way to another one.</summary>
public class IceCreamScoopController : PropertyItem
{
    private const float SecondsToColor = 1f;

    [Authored] private EdibleItem edibleItem;
    [Authored] private ContentsItem contentsItem;

    // The whole scoop, and what the first bite leaves; both from far away, too, if that is to look simpler.
    [Authored] private MeshRenderer meshFilter, biteMeshFilter, lodMeshFilter, lodBiteMeshFilter;
    [Authored] private ParticleCollectionZone particleCollectionArea;
    [Authored] private MeshRenderer sauceMesh;
    [Authored] private ClipPlayer sauceAnimation;
    /// <summary>
    /// Fluids that run off without becoming sauce.
    /// </summary>
    [Authored] private WorldItemData[] ignoredWorldItemDatas = [];

    /// <summary>Seconds in which a second sauce runs down, and no third one takes its place.</summary>
    [Authored] private float changeSauceColorTime = 2f;

    /// <summary>
    /// Set while a sauce is appearing or changing colour, and the lock that keeps others out. Both
    /// routines must clear it, or the scoop would never take another sauce.
    /// </summary>
    private Routine changeSauceRoutine;

    /// <summary>
    /// Null means that no sauce has come yet, which decides between revealing and recolouring.
    /// </summary>
    [SaveAndLoad] private WorldItemData sauceData;
    /// <summary>
    /// The colour now shown, also halfway through a change; the next change starts from it.
    /// </summary>
    [SaveAndLoad] private Color sauceColor = Color.White;

    public event Action<WorldItemData> OnSauceAdded = delegate { };

    public ContentsItem ContentsItem => contentsItem;

    /// <summary>Gives a copy that still sleeps its flavour. Where that brings no mesh, the scoop keeps its own.</summary>
    public void Init(Color overrideColor, Mesh mesh, Mesh biteMesh, Mesh lodMesh, Mesh lodBiteMesh, WorldItemData itemData)
    {
        Show(meshFilter, mesh);
        Show(biteMeshFilter, biteMesh);
        Show(lodMeshFilter, lodMesh);
        Show(lodBiteMeshFilter, lodBiteMesh);
        Get<WorldItem>().AddOverrideColor(overrideColor, this);
        Get<WorldItem>().ManualSetData(itemData);

        void Show(MeshRenderer part, Mesh look)
        {
            // A part left unset is skipped. One without a new mesh still takes the tint.
            if (part == null) return;

            part.Tint = overrideColor;
            if (look != null) part.Mesh = look;
        }
    }

    // ---- life ----
    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (particleCollectionArea != null) particleCollectionArea.OnParticleIsCollecting += ParticlesCollecting;
        edibleItem.OnFullyConsumed += EdibleItem_OnFullyConsumed;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (particleCollectionArea != null) particleCollectionArea.OnParticleIsCollecting -= ParticlesCollecting;
        edibleItem.OnFullyConsumed -= EdibleItem_OnFullyConsumed;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (sauceData == null) return;

        // Loading doesn't pass through ParticlesCollecting, so the sauce has to be made visible
        // here.
        sauceMesh.SceneObject.SetActive(true);
        SetSauceColor(sauceData.OverallColor); // it may have been saved between two colours
    }

    public void EdibleItem_OnFullyConsumed(EdibleItem item, MouthController mouth)
    {
        // Counts only scoops finished by a player's mouth, and only if the eaten item carries the
        // tracker.
        if (mouth != null && mouth.MouthBelongsToPlayer && item.Get<EdibleItemAchievementTracker>() != null) IceCreamAchievementTracker.IceCreamEaten();
    }

    // ---- sauce ----
    public void ParticlesCollecting(ParticleCollectionZone zone, WorldItemData fluid, float amount)
    {
        // This can be called again and again while fluid pours. The same sauce is dropped at once;
        // a different one is taken only when the running change is over, so a long pour of it
        // still gets through.
        if (changeSauceRoutine is not null || Array.IndexOf(ignoredWorldItemDatas, fluid) >= 0 || fluid == sauceData) return;

        // Must be read before sauceData is set below, or the first sauce would be taken for a
        // change of colour and its mesh would stay hidden.
        bool isFirst = sauceData == null;
        contentsItem.SetContent(fluid);
        sauceData = fluid;
        changeSauceRoutine = Start(isFirst ? RevealSauceAsync(fluid.OverallColor) : ChangeSauceColorAsync(fluid.OverallColor));
        StateChanged();
        OnSauceAdded(fluid);
    }

    private IEnumerator RevealSauceAsync(Color color)
    {
        // The finally block runs when the routine ends, and also if it is disposed halfway, so the
        // lock doesn't outlive it.
        try
        {
            sauceMesh.SceneObject.SetActive(true);
            SetSauceColor(color);
            sauceAnimation.Play();
            yield return Wait.Seconds(sauceAnimation.Clip.Length);
        }
        finally
        {
            changeSauceRoutine = null;
        }
    }

    private IEnumerator ChangeSauceColorAsync(Color color)
    {
        // Kept apart because SetSauceColor overwrites sauceColor at each step; blending from the
        // field itself would bend the curve.
        var start = sauceColor;
        try
        {
            // The blend takes one second of the two, and the rest only holds the lock. With a time
            // of 2, way 0.25 is half a second and gives an even mix; from way 0.5 on, Min keeps it
            // at the new colour.
            yield return Wait.Over(changeSauceColorTime, way => SetSauceColor(Color.Lerp(start, color, MathF.Min(way * changeSauceColorTime / SecondsToColor, 1f))));
        }
        finally
        {
            // Lands on the exact colour even if the last step fell short of it or the routine was
            // cut off.
            SetSauceColor(color);
            changeSauceRoutine = null;
        }
    }

    public void SetSauceColor(Color color)
    {
        // Field and tint are set together, so what is saved is what is seen.
        sauceColor = color;
        sauceMesh.Tint = color;
    }
}

/// <summary>Names the flavour of a scoop.</summary>
public class IceCreamScoopPrefabIniter : ComponentTemplateIniter<IceCreamScoopController>
{
    [Authored] private Color overrideColor = Color.White;
    [Authored] private Mesh mesh, lodMesh, biteMesh, lodBiteMesh;
    [Authored, WorldItemDataOverride] private WorldItemData itemData;

    /// <summary>
    /// The bite mesh goes before the far-away ones, unlike in the field list above. All four have
    /// the same type, so the compiler won't notice a swap.
    /// </summary>
    protected override void Init(IceCreamScoopController copy) => copy.Init(overrideColor, mesh, biteMesh, lodMesh, lodBiteMesh, itemData);
}

public class IceCreamScoopControllerCollectionZone : GenericPropertyItemCollectionZone<IceCreamScoopController>;
