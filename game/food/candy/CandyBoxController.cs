/*
 * Gives a candy box its name and colours, and gives its shaker one candy template for each colour.
 * AssignMultipleCandyType sets both and then reports the change of state. CandyName and
 * CandyColors are saved, and DeserializationCompleted rebuilds titles, tints and templates from
 * them. The box owns the templates and destroys them when it gets new colours or is destroyed
 * itself.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A box of candies, named after what they were made of and in its colours.</summary>
public class CandyBoxController : PropertyItem
{
    [Authored] private MeshRenderer[] boxMeshes = [];
    [Authored] private Text[] titleTexts = [];
    [Authored] private string[] prefixes = [""], postfixes = [""];
    [Authored] private ShakeablePrefabSpawner shakeable;

    private readonly List<SceneObject> candyPrefabs = [];
    private SceneObject plainCandy;

    [SaveAndLoad] public string CandyName { get; private set; } = "";
    [SaveAndLoad] public Color[] CandyColors { get; private set; } = [];

    public void AssignCandyType(Color color, string name) => AssignMultipleCandyType([color], name);

    public void AssignMultipleCandyType(Color[] colors, string name)
    {
        SetColors(colors);
        // The random parts are chosen once and stored within CandyName, so loading can pass it to
        // SetName as it is.
        SetName(MathUtils.Random(prefixes) + name + MathUtils.Random(postfixes));
        StateChanged();
    }

    public void SetColor(Color color) => SetColors([color]);

    /// <summary>The first one is that of the whole box, the others are those of its further parts.</summary>
    public void SetColors(Color[] colors)
    {
        CandyColors = colors;
        // Needs at least one colour. With two colours and four meshes the indexes are 0, 1, 1, 1.
        for (int i = 0; i < boxMeshes.Length; i++) boxMeshes[i].Tint = colors[Math.Min(i, colors.Length - 1)];

        // Kept before the shaker's list is replaced: a second call would otherwise copy a tinted
        // candy that ForgetCandies has just destroyed.
        plainCandy ??= shakeable.PrefabsToSpawn[0];
        ForgetCandies();
        foreach (var color in colors)
        {
            var candy = SpawnUtils.SpawnFromTemplate(plainCandy, parent: Transform, spawnDeactivated: true);
            candy.Get<ColorableItem>().SetDefaultColor(color);
            candyPrefabs.Add(candy);
        }
        shakeable.SetPrefabsToSpawn([.. candyPrefabs]);
    }

    public void SetName(string name)
    {
        CandyName = name;
        foreach (var title in titleTexts) title.Value = name;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        SetName(CandyName);
        if (CandyColors.Length > 0) SetColors(CandyColors);
        else Log.Error("Tried to load candy with no color! This should never happen.", this);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ForgetCandies();
    }

    private void ForgetCandies()
    {
        foreach (var candy in candyPrefabs) Destroy(candy);
        candyPrefabs.Clear();
    }
}
