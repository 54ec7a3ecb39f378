using System.Collections;
using QuillfenVR;

// Small flowers on whatever doesn't face down. Where they grow depends on the item's name and shape alone.
public partial class ShrubItem
{
    /// <summary>A place for a flower, as it lies in its mesh.</summary>
    public readonly record struct TriangleInfo(float Area, Vector3 LocalCenter, Vector3 LocalNormal, Transform Parent);

    private const float MostDownwards = -0.35f;

    /// <summary>Those that show come first.</summary>
    private readonly List<ShrubFlowerController> flowers = [];
    private bool beenFlowerized;

    /// <summary>What lights up with them: a hermit crab's shell doesn't.</summary>
    private HighlightModel HighlightForFlowers => plant.HighlightModel != null && !TryGet(out HermitCrabShellController _) ? plant.HighlightModel : null;

    /// <summary>The smaller one comes first, whatever the name says.</summary>
    public static int CompareTriangleInfosByDescendingArea(TriangleInfo a, TriangleInfo b) => a.Area.CompareTo(b.Area);

    /// <summary>Flowers that something was grown over stay as they are until somebody chooses a style.</summary>
    public void ApplyPlantStyle(int styleIndex)
    {
        var material = Get<BloomingItem>()?.Stems ?? shrubSettings.GetFlowerStyleMaterial(styleIndex);
        foreach (var flower in flowers) flower.SetMaterial(material);
    }

    public void Flowerize() => RunNow(FlowerizeAsync(immediate: true));

    /// <summary>A flower a frame, or all at once.</summary>
    public IEnumerator FlowerizeAsync(bool immediate)
    {
        beenFlowerized = true;
        if (GrabbableItem is not { HighlightModel: { } highlight }) yield break;

        SceneObject.RemoveCloneFromName(); // as it is called on the next day
        var draws = new NameDraws(Name);
        var triangles = new List<TriangleInfo>();
        int shown = 0;
        foreach (var filter in highlight.MeshFilters.ToArray())
        {
            // What is bitten off bears no flowers.
            if (filter is not { Mesh: { } mesh, SceneObject.ActiveInHierarchy: true }) continue;

            draws.Take();
            float area = FindPlaces(filter.Transform, mesh, triangles);
            draws.GiveBack();
            int left = (int)(area * shrubSettings.FlowerDensity);
            foreach (var place in triangles)
            {
                if (left < 1 || shown >= shrubSettings.MaxFlowerCount) break;
                if (!PutFlower(place, shown)) continue;

                (left, shown) = (left - 1, shown + 1);
                if (!immediate) yield return null;
                if (place.Parent == null || !plant) yield break; // somebody took the shrub apart meanwhile
            }
        }
        for (int i = shown; i < flowers.Count; i++) flowers[i].SceneObject.SetActive(false);
        if (plant.HighlightModel != null) plant.HighlightModel.Refresh();
    }

    /// <summary>The smaller half of the triangles, mixed: large ones are the flat sides, where flowers would stand in rows. Returns the area of all.</summary>
    private float FindPlaces(Transform filter, Mesh mesh, List<TriangleInfo> triangles)
    {
        triangles.Clear();
        float total = 0f;
        var corners = mesh.Positions;
        for (int part = 0; part < mesh.SubMeshCount; part++)
        {
            var indices = mesh.Triangles(part);
            for (int i = 0; i + 2 < indices.Length; i += 3)
            {
                var (a, b, c) = (corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]]);
                var normal = Vector3.Cross(b - a, c - a);
                float area = normal.Length / 2f;
                if (area < shrubSettings.MinTriangleArea) continue;

                normal = normal.Normalized;
                if (Transform.ToLocalDirection(filter.ToWorldDirection(normal)).y < MostDownwards) continue;

                triangles.Add(new(area, (a + b + c) / 3f, normal, filter));
                total += area;
            }
        }
        triangles.Sort(CompareTriangleInfosByDescendingArea);
        triangles.RemoveRange(triangles.Count / 2, triangles.Count - (triangles.Count / 2));
        MathUtils.Shuffle(triangles);
        return total;
    }

    /// <param name="at">The place among the flowers; one that was hidden is used again.</param>
    private bool PutFlower(TriangleInfo triangle, int at)
    {
        float scale = plant.GrowthRoot.WorldScale.x;
        var normal = triangle.Parent.ToWorldDirection(triangle.LocalNormal);
        var place = triangle.Parent.ToWorldPoint(triangle.LocalCenter) + (normal * (shrubSettings.FlowerSurfaceOffset * scale));
        for (int i = 0; i < flowers.Count; i++)
            if (flowers[i] && (flowers[i].Transform.Position - place).Length / scale < shrubSettings.MaxFlowerSpawnDist) return false;

        var rotation = Quaternion.LookRotation(normal, Vector3.Up);
        if (at < flowers.Count)
        {
            var flower = flowers[at];
            flower.Transform.SetParent(triangle.Parent, keepWorldPose: false);
            flower.Transform.SetPose(place, rotation);
            flower.SceneObject.SetActive(true);
            return true;
        }
        var made = SpawnUtils.SpawnFromTemplate(shrubSettings.FlowerPrefab, place, rotation, triangle.Parent);
        made.Transform.LocalScale = Vector3.One;
        made.SetMaterial(shrubSettings.GetFlowerStyleMaterial(plant.StyleIndex));
        if (HighlightForFlowers is { } highlight) highlight.AddChild(made.HighlightModel);
        flowers.Add(made);
        return true;
    }

    private void DropFlowers()
    {
        foreach (var flower in flowers)
        {
            if (!flower) continue;

            if (HighlightForFlowers is { } highlight) highlight.RemoveChild(flower.HighlightModel);
            Destroy(flower.SceneObject);
        }
        flowers.Clear();
    }
}
