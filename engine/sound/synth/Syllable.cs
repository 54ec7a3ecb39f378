/*
 * Turns a caption into the syllables from which Speech plans its pitch and timing. Split walks the
 * lowercased text once, holding the latest consonant until a vowel comes. SoundOf sorts letters
 * into five vowels, Add stores a syllable, and EndWord closes the word and hangs punctuation on
 * its last syllable.
 */
using System.Globalization;

namespace Tidewick.Engine.Synthesis;

/// <summary>What a mouth does at a time: one consonant, one vowel, perhaps gliding into another.</summary>
/// <param name="IsFirst">Of its word.</param>
/// <param name="Mark">The punctuation that follows; a space when there is none.</param>
internal readonly record struct Syllable(char Onset, char Vowel, char Glide = ' ', bool IsFirst = false, char Mark = ' ')
{
    private const string Marks = ",.!?;:…。、！？";

    private static readonly (char Sound, string Letters)[] Vowels =
    [
        ('a', "aàáâãäåæāăąаяαά"), ('e', "eèéêëēĕėęěеэєεέ"), ('i', "iyìíîïīĭįıýÿиыіїηήιί"), ('o', "oòóôõöøœōŏőоёοόωώ"), ('u', "uùúûüūŭůűųуюυύ"),
    ];

    public bool EndsPhrase => Mark != ' ';
    public bool IsQuestion => Mark is '?' or '？';
    public bool IsCall => Mark is '!' or '！';
    public bool IsComma => Mark is ',' or '、';

    /// <summary>Any text as syllables; digits and signs of eastern scripts count as one each. Never empty, and its end is marked.</summary>
    public static List<Syllable> Split(string text)
    {
        var found = new List<Syllable>();
        char onset = ' ', before = ' ';
        int inWord = 0;
        // The added space closes the last word, which would otherwise keep its silent e or lose a
        // vowelless "hm".
        foreach (char letter in text.ToLowerInvariant() + " ")
        {
            if (letter == '\'' || CharUnicodeInfo.GetUnicodeCategory(letter) == UnicodeCategory.NonSpacingMark) continue;

            char vowel = SoundOf(letter);
            // Neighbouring vowels share a syllable and the last one wins: "beau" is b, e, gliding
            // to u.
            if (vowel != ' ' && SoundOf(before) != ' ') found[^1] = found[^1] with { Glide = vowel };
            else if (vowel != ' ') Add(vowel);
            else if (char.IsDigit(letter) || (IsEastern(letter) && char.IsLetter(letter)))
            {
                Add("aeiou"[letter % 5]);
                // Set after Add, so it opens the next syllable: '7' is 55, giving vowel a now and
                // onset l later.
                onset = "tmsl"[letter % 4];
            }
            else if (char.IsLetter(letter)) onset = letter;
            else EndWord(letter);
            before = letter;
        }
        if (found.Count == 0) found.Add(new(' ', 'm', IsFirst: true));
        // Speech searches forward for the end of each phrase, so the last syllable must have a
        // mark.
        if (!found[^1].EndsPhrase) found[^1] = found[^1] with { Mark = '.' };
        return found;

        void Add(char vowel)
        {
            found.Add(new(onset, vowel, IsFirst: inWord++ == 0));
            onset = ' ';
        }

        void EndWord(char mark)
        {
            // "there" loses its second syllable, but "the" keeps its only one.
            bool hasSilentEnd = inWord > 1 && before == 'e' && found[^1].Glide == ' ';
            if (hasSilentEnd) found.RemoveAt(found.Count - 1);
            if (inWord == 0 && char.IsLetter(before)) found.Add(new(onset, 'm', IsFirst: true)); // "hm", "shh"
            // Of several marks the last stays: "?!" ends as a call.
            if (Marks.Contains(mark) && found.Count > 0) found[^1] = found[^1] with { Mark = mark };
            (inWord, onset) = (0, ' ');
        }
    }

    private static char SoundOf(char letter)
    {
        foreach (var (sound, letters) in Vowels)
            if (letters.Contains(letter)) return sound;
        return ' ';
    }

    private static bool IsEastern(char letter) => letter > 0x2E80;
}
