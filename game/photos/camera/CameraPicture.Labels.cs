/*
 * Composes a picture's label texts and name affixes from its subjects and the place it was taken.
 * RefreshLabel clears the shared buffers, lets the photo or the painting writer fill them, and
 * queues the result as strings. These reach the label objects only once SetLabelState has run,
 * which applies what is queued; later refreshes then write through at once.
 */
using System.Text;
using QuillfenVR;

/// <summary>What is written on it.</summary>
public partial class CameraPicture
{
    /// <summary>
    /// Each ends in a space, so that the subject's name can follow directly; as a name affix it is
    /// trimmed.
    /// </summary>
    private static readonly string[] PaintingPrefixes =
    [
        "Painting of ", "Visions of ", "The Essence of ", "Views on ", "Dreams of ", "Rendering of ", "A Study of ", "Rendition of ", "Reflections of ", "Memories of ",
    ];

    private static readonly string[] PaintingTitles = ["Painting", "Image", "A Vision", "Paint Upon Canvas", "Brushstrokes", "A Use of Paint"];
    /// <summary>
    /// The main subject doesn't count towards this.
    /// </summary>
    private const int MostFeatured = 4;

    // Shared by all photos, as they write one after the other.
    private static readonly StringBuilder mainText = new(), secondaryText = new();
    /// <summary>
    /// For a photo, the subjects besides the main one; for a painting, the valid primary subjects,
    /// which may include the main one.
    /// </summary>
    private static readonly List<string> names = [];

    /// <summary>
    /// Null until the first RefreshLabel, which tells ApplyTexts that there is nothing to write
    /// yet.
    /// </summary>
    private string queuedMainText, queuedSecondaryText;
    private bool haveLabelsBeenActivated;

    /// <summary>Writes the labels anew and names the item after what it shows.</summary>
    private void RefreshLabel()
    {
        mainText.Clear();
        secondaryText.Clear();
        names.Clear();
        // Affixes are registered under this picture, so the old ones go before a writer adds new
        // ones.
        if (WorldItem != null) WorldItem.RemoveNameAffixes(this);
        if (displayStyle == DisplayStyle.Photo) WritePhotoLabel();
        else if (displayStyle == DisplayStyle.Painting) WritePaintingLabel();
        else Log.Error("Unrecognized CameraPicture display style: " + displayStyle, SceneObject);

        (queuedMainText, queuedSecondaryText) = (mainText.ToString(), secondaryText.ToString());
        if (haveLabelsBeenActivated) ApplyTexts();
    }

    private void ApplyTexts()
    {
        if (queuedMainText == null) return;

        if (mainLabel != null) mainLabel.Value = queuedMainText;
        if (secondaryLabel != null) secondaryLabel.Value = queuedSecondaryText;
    }

    private void SetLabelState(bool visible)
    {
        // Only the first call counts: a later one with another value changes nothing.
        if (haveLabelsBeenActivated) return;

        haveLabelsBeenActivated = true;
        if (mainLabel != null) mainLabel.SceneObject.SetActive(visible);
        if (secondaryLabel != null) secondaryLabel.SceneObject.SetActive(visible);
        ApplyTexts();
    }

    private void NameAfter(string subject, string picture)
    {
        if (WorldItem != null) WorldItem.AddNameAffixes(this, [new(subject, NameAffixes.Name), new(picture, NameAffixes.Picture)]);
    }

    private void WritePhotoLabel()
    {
        // Null means that nobody has said what it shows, and both texts stay empty; an empty array
        // means that nothing was found, and the place is written instead.
        if (subjects == null) return;

        if (subjects.Length == 0)
        {
            if (string.IsNullOrEmpty(sceneNameTakenFrom)) return; // printed, not taken

            mainText.Append("<size=1.4em>Taken At: ").Append(teleportZoneNameTakenFrom).Append("</size>");
            WriteGreeting();
            return;
        }
        string main = subjects[0].WorldItemName;
        NameAfter(main, "Picture of");
        mainText.Append("<size=1.4em>Subject: ").Append(main).Append("</size>");
        if (subjects[0].WorldItemDescription is { Length: > 0 } description) mainText.Append('\n').Append(description);

        // Starts at 1, as subject 0 is the headline. With duplicates hidden, Cat, Cat, Dog, Dog,
        // Bird gives the headline Cat and "Also Featured: Dog, Bird".
        for (int i = 1; i < subjects.Length && names.Count < MostFeatured; i++)
        {
            string name = subjects[i].WorldItemName;
            if (showDuplicateSubjectNames || (name != main && !names.Contains(name))) names.Add(name);
        }
        // Also the case when the other subjects merely repeat the main one's name.
        if (names.Count == 0) WriteGreeting();
        else secondaryText.Append("Also Featured: ").AppendJoin(", ", names);
    }

    private void WriteGreeting() => secondaryText.Append("Greetings from the ").Append(sceneNameTakenFrom).Append('!');

    private void WritePaintingLabel()
    {
        if (subjects is not { Length: > 0 })
        {
            WriteTitle(null);
            if (string.IsNullOrEmpty(sceneNameTakenFrom)) secondaryText.Append("An original piece, representing the application of paint to canvas.");
            else secondaryText.Append("Found within is the artist's interpretation of the ").Append(sceneNameTakenFrom).Append('.');
            return;
        }
        foreach (var subject in subjects)
            if (subject.IsValidPrimarySubject && !names.Contains(subject.WorldItemName)) names.Add(subject.WorldItemName);

        string main = subjects[0].WorldItemName;
        WriteTitle(main);
        // Has to follow WriteTitle, which brings paintingPrefixIndex into range.
        NameAfter(main, PaintingPrefixes[paintingPrefixIndex].Trim());
        if (names.Count > 0) secondaryText.Append("This piece contains impressions of ").Append(names[0]);
        if (names.Count > 1) secondaryText.Append(" and ").Append(names[1]);
        secondaryText.Append(". ");
        // Three names A, B, C read "impressions of A and B", then a sentence of its own for C.
        if (names.Count == 3) secondaryText.Append("Also seen is the artist's interpretation of ").Append(names[2]).Append('.');
        if (names.Count < 4) return;

        secondaryText.Append("Also seen are the artist's interpretations of ");
        // The last name is left for the "and" below: four names end in "C, and D.", five in "C, D,
        // and E."
        for (int i = 2; i < names.Count - 1; i++) secondaryText.Append(names[i]).Append(", ");
        secondaryText.Append("and ").Append(names[^1]).Append('.');
    }

    /// <summary>
    /// A painting's title goes into the secondary text; its main text stays empty.
    /// </summary>
    private void WriteTitle(string subject) => secondaryText.Append("<size=1.4em>").Append(GetRandomPaintingTitle(subject)).Append(", by Human</size>\n");

    // Drawn once and saved, so that a painting keeps its name.
    private string GetRandomPaintingTitle(string subject)
    {
        // Both indices are drawn, though one title uses only one of the lists, so both are settled
        // from the first title on.
        Draw(ref paintingPrefixIndex, PaintingPrefixes.Length);
        Draw(ref paintingTitleIndex, PaintingTitles.Length);
        return string.IsNullOrEmpty(subject) ? PaintingTitles[paintingTitleIndex] : PaintingPrefixes[paintingPrefixIndex] + subject;
    }

    private void Draw(ref int index, int count)
    {
        // A valid index is kept, so only a new draw marks the state as changed; one such as -1 is
        // replaced.
        if (index >= 0 && index < count) return;

        index = SharedRandom.Range(0, count);
        StateChanged();
    }
}
