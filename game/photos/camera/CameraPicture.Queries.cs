/*
 * Answers questions about what a picture shows and where it was taken, mostly through static
 * methods that take a world item. Of finds the item's CameraPicture, Find searches its subjects,
 * and Any joins the two, so that a missing item, another kind of item and unknown subjects all end
 * in null or false. Questions about a photo within a photo can't reach the inner one, so they read
 * the state kept with the subject.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>What brains, hosts and boards ask about a photo. An item that is none answers no.</summary>
public partial class CameraPicture
{
    /// <summary>
    /// PhotoName serves twice: as the item name of a photo, and as this class's key in a subject's
    /// saved state.
    /// </summary>
    private const string PhotoName = "CameraPicture", PaintingName = "Painting", BotName = "Host";

    private static readonly string[] LodgeZones = ["mountain_lodgefireplace", "mountain_lodgefoyer", "mountain_lodgekitchen", "mountain_lodgewindow"];

    public CameraPictureSubject GetSubjectByItem(WorldItemData kind) => GetSubjectByItem(kind.Name);
    public CameraPictureSubject GetSubjectByItem(string name) => Find(s => s.IsNamed(name));

    /// <summary>One with a name: those who walk about in the background are strangers.</summary>
    public CameraPictureSubject GetBotSubject() => Find(static s => s.WorldItemData != null && s.WorldItemData.IsConsideredAs(BotName) && !s.IsNamed(BotName));

    /// <summary>
    /// Null stands both for unknown subjects and for no match; callers can't tell them apart.
    /// </summary>
    private CameraPictureSubject Find(Predicate<CameraPictureSubject> wanted) => subjects == null ? null : Array.Find(subjects, wanted);

    private static CameraPicture Of(WorldItem item) => item == null ? null : item.GetPropertyItem<CameraPicture>();
    private static bool Any(WorldItem item, Predicate<CameraPictureSubject> wanted) => Of(item) is { } photo && photo.Find(wanted) != null;

    public static bool DoesContainBot(WorldItem item) => Of(item)?.GetBotSubject() is not null;
    /// <summary>
    /// Compares by name, whereas DoesContainMainSubject compares the data object itself.
    /// </summary>
    public static bool DoesContainSubject(WorldItem item, WorldItemData subject) => Any(item, s => s.IsNamed(subject.Name));

    /// <summary>
    /// Each of the numbered variants asks the one before it and adds one more kind.
    /// </summary>
    public static bool DoesContainAnyOfSubjects2(WorldItem item, WorldItemData a, WorldItemData b) =>
        DoesContainSubject(item, a) || DoesContainSubject(item, b);

    public static bool DoesContainAnyOfSubjects3(WorldItem item, WorldItemData a, WorldItemData b, WorldItemData c) =>
        DoesContainAnyOfSubjects2(item, a, b) || DoesContainSubject(item, c);

    public static bool DoesContainAnyOfSubjects4(WorldItem item, WorldItemData a, WorldItemData b, WorldItemData c, WorldItemData d) =>
        DoesContainAnyOfSubjects3(item, a, b, c) || DoesContainSubject(item, d);

    public static bool DoesContainAnyOfSubjects5(WorldItem item, WorldItemData a, WorldItemData b, WorldItemData c, WorldItemData d, WorldItemData e) =>
        DoesContainAnyOfSubjects4(item, a, b, c, d) || DoesContainSubject(item, e);

    /// <summary>
    /// An empty collection answers no.
    /// </summary>
    public static bool DoesContainAnyOfSubjects(WorldItem item, WorldItemDataCollection kinds) =>
        kinds.Collection.Exists(kind => DoesContainSubject(item, kind));

    /// <summary>
    /// An empty collection answers yes here, provided the subjects are known. A single subject is
    /// enough for a kind listed twice.
    /// </summary>
    public static bool DoesContainAllOfSubjects(WorldItem item, WorldItemDataCollection kinds) =>
        Of(item) is { subjects: not null } && kinds.Collection.TrueForAll(kind => DoesContainSubject(item, kind));

    public static bool DoesContainMainSubject(WorldItem item, WorldItemData subject) =>
        Of(item) is { subjects: { Length: > 0 } seen } && seen[0].WorldItemData == subject;

    /// <summary>
    /// Ranks count from 0: with three subjects, 0 to 2 are looked up, while -1 and 3 answer no
    /// instead of failing.
    /// </summary>
    public static bool DoesContainSubjectAtRank(WorldItem item, WorldItemData subject, int rank) =>
        Of(item) is { subjects: { } seen } && rank >= 0 && rank < seen.Length && seen[rank].IsNamed(subject.Name);

    public static bool DoesContainsMultipleOfSubject(WorldItem item, WorldItemData subject) =>
        Of(item) is { subjects: { } seen } && Array.FindAll(seen, s => s.IsNamed(subject.Name)).Length >= 2;

    /// <summary>
    /// Tests the first subject of that name and no later one; without a state the answer is no.
    /// </summary>
    public static bool DoesContainSubjectWithState(WorldItem item, WorldItemData subject, PropertyStateCondition condition) =>
        Of(item) is { } photo && photo.GetSubjectByItem(subject)?.State is { } state && condition.Evaluate(state);

    /// <summary>
    /// Both have to hold for the same subject: a dry fish beside a wet shell isn't a wet fish.
    /// </summary>
    public static bool DoesContainSubjectInUnderwaterState(WorldItem item, WorldItemData subject, bool isUnderwater) =>
        Any(item, s => s.IsSubjectUnderwater == isUnderwater && s.IsNamed(subject.Name));

    public static bool DoesContainAnyUnderwaterStateSubject(WorldItem item, bool isUnderwater) => Any(item, s => s.IsSubjectUnderwater == isUnderwater);

    /// <summary>
    /// Measures from where the photo was taken, not from where it is now. A place that isn't
    /// registered answers no, and a distance of exactly maxDistance still counts.
    /// </summary>
    public static bool WasTakenNearLocation(WorldItem item, UniqueObjectData place, float maxDistance) =>
        Of(item) is { } photo && UniqueObjectManager.Instance.UniqueObjects.TryGetValue(place, out var there)
        && Vector3.Distance(photo.worldPositionTakenFrom, there.Transform.Position) <= maxDistance;

    /// <summary>
    /// An exact comparison. NotePlace stores the scene's title if it has one, and the scene's name
    /// only otherwise.
    /// </summary>
    public static bool WasTakenFromScene(WorldItem item, string scene) => Of(item) is { } photo && photo.sceneNameTakenFrom == scene;
    public static bool WasTakenFromZone(WorldItem item, TeleportZoneData zone) => Of(item) is { } photo && photo.WasTakenFromZone(zone);
    public bool WasTakenFromZone(TeleportZoneData zone) => teleportZoneIDTakenFrom == zone.UniqueName;

    /// <summary>
    /// Unknown subjects count as 0, so such a photo passes a test for none.
    /// </summary>
    public static bool ContainsNumberOfSubjects(WorldItem item, int count, CompareType compareType) =>
        Of(item) is { } photo && CompareUtils.Compare(photo.subjects?.Length ?? 0, count, compareType);

    // Saved with the photo, so that a photo of it knows what it was about.
    [SaveResultWhenSerialized] public static bool HasPictureOfPictureOfLodgeSubject(WorldItem item) => ShowsPhotoThat(item, nameof(HasPictureOfLodgeSubject));
    /// <summary>
    /// The answers build on each other by method name. Photo A is taken in the lodge and saves
    /// WasTakenInLodge; photo B of A finds that and saves HasPictureOfLodgeSubject; photo C of B
    /// finds that in turn. Renaming one of these methods changes the key that is looked up.
    /// </summary>
    [SaveResultWhenSerialized] public static bool HasPictureOfLodgeSubject(WorldItem item) => ShowsPhotoThat(item, nameof(WasTakenInLodge));
    [SaveResultWhenSerialized]
    public static bool WasTakenInLodge(WorldItem item) =>
        Of(item) is { teleportZoneIDTakenFrom: { } zone } && Array.Exists(LodgeZones, z => z.Equals(zone, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// A subject without a state gives null, which the comparison with true turns into a no.
    /// </summary>
    private static bool ShowsPhotoThat(WorldItem item, string query) =>
        Any(item, s => s.IsNamed(PhotoName) && s.State?.GetPropertyStateByKey(PhotoName, query) == true);

    /// <summary>
    /// Reads a flag instead of searching: NoteSubjects sets it when the picture is made, and
    /// CopyMetadata carries it over. OverrideMetadata alone leaves it unchanged.
    /// </summary>
    public static bool DoesContainPictureWithBotAndPaintingOfBot(WorldItem item) => Of(item) is { hasPictureOfBotAndPaintingOfBot: true };

    // A host beside a painting of that very host.
    private void NoteSubjects() => hasPictureOfBotAndPaintingOfBot =
        GetBotSubject() is { } bot
        && GetSubjectByItem(PaintingName)?.State?.GetPropertyStateValueByKey(nameof(CameraPicture), nameof(subjects)) is CameraPictureSubject[] painted
        && Array.Exists(painted, s => s.WorldItemData == bot.WorldItemData);
}
