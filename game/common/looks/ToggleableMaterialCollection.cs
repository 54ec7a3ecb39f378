/// <summary>Dresses things in other materials, one by one or all at once, and back again.</summary>
public class ToggleableMaterialCollection : Component
{
    /// <summary>A renderer with two sets of materials. Its tag is its name here.</summary>
    public abstract class TogglableMaterial
    {
        [Authored] public string tag = "";
        [Authored] public Material[] replacementMaterials = [];

        private Material[] originalMaterials = [];

        protected abstract Renderer Dressed { get; }

        /// <summary>
        /// Has to run before the first toggle, while the renderer still wears its own materials:
        /// what it wears now is what switching back restores.
        /// </summary>
        public void Init() => originalMaterials = Dressed.SharedMaterials;
        /// <summary>
        /// Replaces the whole array, so the replacements need the same order and count as the
        /// renderer's material slots.
        /// </summary>
        public void ToggleReplacementMaterials(bool replace) => Dressed.SharedMaterials = replace ? replacementMaterials : originalMaterials;
    }

    public class ToggleableMesh : TogglableMaterial
    {
        [Authored] public MeshRenderer meshRenderer;

        protected override Renderer Dressed => meshRenderer;
    }

    public class ToggleableParticleSystem : TogglableMaterial
    {
        [Authored] public ParticleRenderer particleSystem;

        protected override Renderer Dressed => particleSystem;
    }

    [Authored] private ToggleableMesh[] MeshCollection = [];
    [Authored] private ToggleableParticleSystem[] ParticleSystemCollection = [];

    /// <summary>
    /// Filled in OnCreated; until then no tag is found and toggling all changes nothing.
    /// </summary>
    private readonly Dictionary<string, TogglableMaterial> entries = [];

    protected override void OnCreated()
    {
        foreach (var entry in (TogglableMaterial[])[.. MeshCollection, .. ParticleSystemCollection])
        {
            // Meshes and particle systems share one set of tags. Add throws on a tag that is there
            // already, even if the other collection holds it, and the entries after it are then
            // not set up.
            entries.Add(entry.tag, entry);
            entry.Init();
        }
    }

    public void ToggleReplacementMaterials(string tag, bool replace)
    {
        // An unknown tag is only logged, and no renderer changes.
        if (entries.TryGetValue(tag, out var entry)) entry.ToggleReplacementMaterials(replace);
        else Log.Error($"Don't have the mesh or particle system '{tag}' stored!", this);
    }

    public void ToggleAllReplacementMaterials(bool replace)
    {
        foreach (var entry in entries.Values) entry.ToggleReplacementMaterials(replace);
    }
}
