/// <summary>A line that waits for a voice: an action of a bot, or just a clip.</summary>
public class VOContainer
{
    /// <summary>
    /// Clip returns this only for a simple line; a line with an action asks the action each time.
    /// </summary>
    private readonly SoundClip clip;

    public VOContainer(SoundClip clip, BotVoiceController.VOImportance importance, BotVoiceController.VOType type) =>
        (IsSimple, this.clip, Importance, Type) = (true, clip, importance, type);

    /// <summary>
    /// Reads the clip from info at once, so info must not be null. IsSimple stays false.
    /// </summary>
    public VOContainer(BotActionData info, BotVoiceController.VOImportance importance, BotVoiceController.VOType type) =>
        (Info, clip, Importance, Type) = (info, info.VoClip, importance, type);

    /// <summary>Whoever speaks the line falls silent.</summary>
    public event Action OnWasRemotelyCancelled;

    public bool IsSimple { get; }
    public BotVoiceController.VOImportance Importance { get; }
    public BotVoiceController.VOType Type { get; }
    public BotActionData Info { get; }
    /// <summary>
    /// Null when the clip is missing; Request logs such a line and drops it.
    /// </summary>
    public SoundClip Clip => IsSimple ? clip : Info == null ? null : Info.VoClip;

    /// <summary>Seconds.</summary>
    public float GetLength() => !IsSimple ? Info == null ? 0f : Info.GetTotalLength() : clip == null ? 0f : clip.Length;

    /// <summary>
    /// Does nothing until a bot has registered the line, which happens when its turn comes.
    /// </summary>
    public void Cancel() => OnWasRemotelyCancelled?.Invoke();

    /// <summary>
    /// Made to work with missing assets, as Request logs them: a simple line without a clip reads
    /// {IsSimple=True Clip=MISSING}.
    /// </summary>
    public override string ToString() => IsSimple
        ? $"{{IsSimple=True Clip={NameOf(clip)}}}"
        : $"{{IsSimple=False Animation={NameOf(Info == null ? null : Info.PhysicalAnimation)} Clip={NameOf(Clip)}}}";

    private static string NameOf(Asset asset) => asset == null ? "MISSING" : asset.Name;
}
