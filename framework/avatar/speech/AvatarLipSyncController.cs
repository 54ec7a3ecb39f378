namespace QuillfenVR;

/// <summary>Moves the mouth of a face with what is said.</summary>
public class AvatarLipSyncController : Component
{
    private const int Silence = 0;

    /// <summary>Which of the face's shapes is the mouth for a sound. Several sounds may share one.</summary>
    public class VisemeMapping
    {
        public int PluginViseme;
        public string ModelViseme = "";
    }

    [Authored] private SkinnedMeshRenderer faceRenderer;
    [Authored] private VisemeMapping[] visemeMappings = [];
    [Authored] private string silenceBlendShape = "", laughterBlendShape = "", visemeBlendShapePrefix = "", visemeBlendShapeSuffix = "";
    [Authored] private float laughterThreshold = 0.5f;

    /// <summary>These fade while the mouth speaks.</summary>
    [Authored] private string[] speechInhibitedBlendShapes = [];

    private (int Viseme, int Shape)[] mouths = [];
    private int[] inhibited = [];
    private int laughter = -1;
    private float[] weights = [];

    /// <summary>A desktop has nobody who listens; a headset's runtime may.</summary>
    public ILipSyncContext LipSyncContext { get; set; }

    /// <summary>What the face lacks is left out.</summary>
    protected override void OnCreated()
    {
        var shapes = new Dictionary<int, int>();
        foreach (var mapping in visemeMappings)
            if (mapping.ModelViseme.Length > 0) shapes[mapping.PluginViseme] = Find(visemeBlendShapePrefix + mapping.ModelViseme + visemeBlendShapeSuffix);
        if (silenceBlendShape.Length > 0) shapes[Silence] = Find(silenceBlendShape);
        mouths = [.. shapes.Where(static s => s.Value >= 0).Select(static s => (s.Key, s.Value))];
        inhibited = [.. speechInhibitedBlendShapes.Select(Find).Where(static i => i >= 0)];
        if (laughterBlendShape.Length > 0) laughter = Find(laughterBlendShape);
        weights = new float[faceRenderer.BlendShapeCount];
    }

    private int Find(string shape)
    {
        int index = faceRenderer.BlendShapeIndex(shape);
        if (index < 0) Log.Warning($"{faceRenderer.Name} has no shape '{shape}' for speech", this);
        return index;
    }

    /// <summary>A mouth stays open only as long as it speaks.</summary>
    protected override void OnDisabled()
    {
        foreach (var (_, shape) in mouths) faceRenderer.SetBlendShapeWeight(shape, 0f);
        if (laughter >= 0) faceRenderer.SetBlendShapeWeight(laughter, 0f);
    }

    protected override void OnLateFrame()
    {
        if (LipSyncContext is not { IsPlaying: true } speech) return;

        float sum = 0f;
        Array.Clear(weights);
        foreach (var (viseme, shape) in mouths)
        {
            weights[shape] = MathF.Max(weights[shape], speech.Visemes[viseme] * 100f);
            sum += speech.Visemes[viseme];
        }
        foreach (int shape in inhibited) weights[shape] = faceRenderer.BlendShapeWeight(shape) * MathF.Max(1f - sum, 0f);
        if (laughter >= 0 && speech.LaughterScore >= laughterThreshold) weights[laughter] = 100f;
        for (int i = 0; i < weights.Length; i++) faceRenderer.SetBlendShapeWeight(i, weights[i]);
    }
}
