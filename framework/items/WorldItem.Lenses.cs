/*
 * Lets other components change an item's colour, surface type, description and name without
 * overwriting what its kind says. Each of the four has a lens manager that collects requests, each
 * with an owner. The set-up gives every manager a function that works out the result from the
 * requests and the kind's own value. Requests are taken back singly or all at once by owner.
 */
using QuillfenVR.Audio;

namespace QuillfenVR;

// What others make of the item: each holds its own request and takes it back when done.
public partial class WorldItem
{
    /// <summary>From now on the lenses rest on the kind where nobody asks for anything else.</summary>
    private protected void SetupLensManagersBasedOnCurrentWID()
    {
        // Without a kind there is nothing to fall back on, so the managers are left as they are.
        if (worldItemData == null) return;

        // These functions read worldItemData when they run, not now, so a kind set later counts
        // from the next evaluation.
        overallColorLensManager.SetEvaluateFunc(colors => LensUtils.CombineColors(colors, worldItemData.OverallColor));
        surfaceTypeDataLensManager.SetEvaluateFunc(types => LensUtils.MostRecentObject(types, worldItemData.SurfaceTypeData));
        itemDescriptionLensManager.SetEvaluateFunc(texts => LensUtils.MostRecentString(texts, worldItemData.ItemDescription));
        itemNameLensManager.SetEvaluateFunc(affixes =>
        {
            var combined = LensUtils.CombineAffixAndTypes(affixes);
            // The name is stored as a by-product of evaluating. The combined affix is a pattern in
            // which {0} stands for the kind's name: "Burnt {0}" with "Toast" gives "Burnt Toast".
            cachedItemName = combined.affix.Replace("{0}", worldItemData.ItemFullName, StringComparison.Ordinal);
            return combined;
        });
    }

    public LensRequest<Color> AddOverrideColor(Color color, Component owner) => Add(overallColorLensManager, owner, color);
    public bool AddOverrideColor(LensRequest<Color> request) => overallColorLensManager.AddRequest(request);
    public void RemoveOverrideColor(LensRequest<Color> request) => overallColorLensManager.RemoveRequest(request);
    public void RemoveOverrideColor(Component owner) => overallColorLensManager.RemoveRequestsWithContext(owner);
    public void EvaluateColorLens() => overallColorLensManager.Evaluate();

    public LensRequest<SurfaceTypeData> AddOverrideSurfaceTypeData(SurfaceTypeData type, Component owner) => Add(surfaceTypeDataLensManager, owner, type);
    public void RemoveOverrideSurfaceTypeData(LensRequest<SurfaceTypeData> request) => surfaceTypeDataLensManager.RemoveRequest(request);
    public void RemoveOverrideSurfaceTypeData(Component owner) => surfaceTypeDataLensManager.RemoveRequestsWithContext(owner);
    public void EvaluateSurfaceTypeDataLens() => surfaceTypeDataLensManager.Evaluate();

    public LensRequest<AffixAndType> AddNameAffix(AffixAndType affix, Component owner) => Add(itemNameLensManager, owner, affix);
    public void AddNameAffix(LensRequest<AffixAndType> request) => itemNameLensManager.AddRequest(request);

    /// <summary>
    /// Each affix becomes a request of its own under the same owner, so RemoveNameAffixes takes
    /// them all back together.
    /// </summary>
    public void AddNameAffixes(Component owner, AffixAndType[] affixes) =>
        itemNameLensManager.AddRequests(Array.ConvertAll(affixes, affix => new LensRequest<AffixAndType>(owner, affix)));

    /// <summary>In place of all that the owner has added before.</summary>
    public void SetNameAffix(AffixAndType affix, Component owner)
    {
        // Evaluation is held back here, so that the name is not worked out in between without the
        // owner's affix.
        RemoveNameAffixes(owner, evaluate: false);
        AddNameAffix(affix, owner);
    }

    public void RemoveNameAffixes(Component owner, bool evaluate = true) => itemNameLensManager.RemoveRequestsWithContext(owner, evaluate);

    public LensRequest<string> AddOverrideDescription(string text, Component owner) => Add(itemDescriptionLensManager, owner, text);
    public void RemoveOverrideDescription(LensRequest<string> request) => itemDescriptionLensManager.RemoveRequest(request);
    public void RemoveOverrideDescription(Component owner, bool evaluate = true) => itemDescriptionLensManager.RemoveRequestsWithContext(owner, evaluate);

    /// <summary>
    /// Hands the request back so that the caller can withdraw just this one. Adding twice for one
    /// owner makes two requests.
    /// </summary>
    private static LensRequest<T> Add<T>(LensManager<T> lens, Component owner, T value)
    {
        var request = new LensRequest<T>(owner, value);
        lens.AddRequest(request);
        return request;
    }
}
