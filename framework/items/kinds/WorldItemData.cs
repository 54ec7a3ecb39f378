using System.Reflection;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>A kind of item. World events, saves, recipes and requests name items by it.</summary>
[Content(Home = "Items")]
[CreateAssetPathDataLookup]
public class WorldItemData : Asset
{
    public const float NEUTRAL_FLUID_VISCOSITY = 0.1f;

    [Authored] private string itemFullName = "";
    [Authored] private string itemDescription = "";
    [Authored] private SurfaceTypeData surfaceTypeData;
    [Authored] private Color overallColor = Color.White;
    [Authored] private Sprite itemIcon;
    [Authored] private FluidImpactParticleManager.FluidImpactDetails.FluidImpactType fluidImpactType;
    [Authored] private float viscosityAsFluid = NEUTRAL_FLUID_VISCOSITY;
    [Authored] private WorldItemData[] consideredAsDatas = [];
    [Authored] private bool comesBack, isFetched;

    private string cachedName;

    /// <summary>The asset's own name, as first read.</summary>
    public string ItemName => cachedName ??= Name;

    /// <summary>The name that players read.</summary>
    public string ItemFullName => string.IsNullOrEmpty(itemFullName) ? ItemName : itemFullName;

    /// <summary>For kinds that stand for a number, by which brains hand numbers on; 0 for any other.</summary>
    public int NameAsNumber => IsNumber(out int number) ? number : 0;

    /// <summary>Logs it when the kind stands for none.</summary>
    public bool IsNumber(out int number)
    {
        if (int.TryParse(ItemFullName, out number)) return true;

        Log.Info("<color=yellow>Could not parse WID into an INT!</color>");
        return false;
    }

    public string ItemDescription => itemDescription;
    public SurfaceTypeData SurfaceTypeData => surfaceTypeData;
    public Color OverallColor => overallColor;
    public Sprite ItemIcon => itemIcon;
    public FluidImpactParticleManager.FluidImpactDetails.FluidImpactType FluidImpactType => fluidImpactType;
    public float ViscosityAsFluid => viscosityAsFluid;
    public WorldItemData[] ConsideredAsDatas => consideredAsDatas;

    /// <summary>Also where it came on another thing, or hung in a place of its own, a guest would miss it: whoever has lost one finds another there.</summary>
    public bool ComesBack => comesBack || isFetched;

    /// <summary>A play stops without it: where a guest has put it down elsewhere and left it, it is fetched from there.</summary>
    public bool IsFetched => isFetched;

    /// <summary>Whether this kind is another or counts as it. The other's own list is not followed.</summary>
    public bool IsConsideredAs(WorldItemData other) => ReferenceEquals(this, other) || Array.IndexOf(consideredAsDatas, other) >= 0;

    public bool IsConsideredAs(string name)
    {
        if (IsNamed(this)) return true;

        foreach (var kind in consideredAsDatas)
            if (IsNamed(kind)) return true;
        return false;

        bool IsNamed(WorldItemData kind) => string.Equals(kind.ItemName, name, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>The kind of what a template produces, through any chain of placeholders; null when it can't be told.</summary>
    public static WorldItemData GetWorldItemDataOfPrefab(SceneObject template)
    {
        while (template != null)
        {
            if (template.TryGet(out WorldItem item)) return item.Data;

            if (template.TryGet(out SceneObjectTemplateSpawner spawner) && spawner.Template != null)
            {
                template = spawner.Template;
                continue;
            }
            if (!template.TryGet(out BaseComponentTemplateIniter initer)) return null;

            foreach (var field in initer.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            {
                if (field.IsDefined(typeof(WorldItemDataOverrideAttribute)) && field.GetValue(initer) is WorldItemData data && data) return data;
            }
            var next = initer.GetTemplate();
            template = next ? next.SceneObject : null;
        }
        return null;
    }
}

/// <summary>Marks the field of a template initialiser that names the kind of the item it produces.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class WorldItemDataOverrideAttribute : Attribute;
