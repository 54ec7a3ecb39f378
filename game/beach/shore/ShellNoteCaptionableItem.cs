/*
 * Captions a shell's sound with one note sign that lasts as long as the clip and with the icon
 * paired with that clip, and shows nothing for sounds that have no pair.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shows a note instead of words, and which shell it came from.</summary>
public class ShellNoteCaptionableItem : CaptionableItem
{
    private const string Note = "<sprite=\"PatternIcons\" index=8 tint=1>";

    [Authored] private NoteAudioClipWithIcon[] clipsWithIcons = [];

    public class NoteAudioClipWithIcon
    {
        [Authored] private SoundClip clip;
        [Authored] private Sprite icon;

        public SoundClip Clip => clip;
        public Sprite Icon => icon;
    }

    protected override void QueueSpeechCaptions(AudioSourceHelper audioSourceHelperToCaption, WorldItemData captionedWorldItemData)
    {
        // The old caption goes first, even when the new sound gets none.
        RemoveAllCaptions();
        if (audioSourceHelperToCaption != null && EntryOf(audioSourceHelperToCaption.Clip) is not null)
            base.QueueSpeechCaptions(audioSourceHelperToCaption, captionedWorldItemData);
    }

    private NoteAudioClipWithIcon EntryOf(SoundClip clip) => clip == null ? null : Array.Find(clipsWithIcons, c => c.Clip == clip);
    protected override List<SpeechCaptionTimingData> FindWords(CaptionLibraryData library, SoundClip clip) => [new(Note, 0f, clip.Length)];
    /// <summary>
    /// Has no null check: it relies on QueueSpeechCaptions letting only clips with an entry
    /// through.
    /// </summary>
    protected override Sprite FindIcon(SoundClip clip, WorldItemData speaker) => EntryOf(clip).Icon;
}
