/*
 * Runs an endless comedy in which a round has two pairs of jokes with a commercial between them,
 * then an ending and credits. PlayShow waits for each step in turn, and bitIndex carries the place
 * in the list of jokes from one pair to the next.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A comedy: jokes, each with its laugh, around a break for a commercial.</summary>
public class SitComVirodidevContentController : SegmentedVirodidevContentController
{
    private const float SecondsAfterCredits = 3f;

    [Authored] private ShowSegment introSegment, introSegment2;

    /// <summary>Shown while jokes run.</summary>
    [Authored] private Sprite showSprite;

    /// <summary>The jokes, in their order.</summary>
    [Authored] private SoundClip[] bits = [];
    [Authored] private SoundClip[] laughs = [];
    [Authored] private SoundClip endingBit;
    [Authored] private ShowSegment goToCommercialSegment, creditsSegment;
    [Authored] private ShowSegment[] commercialSegments = [];

    /// <summary>
    /// Not set back when the show starts again, so it goes on with the next joke. With five jokes
    /// the pairs are 0 and 1, 2 and 3, then 4 and 0.
    /// </summary>
    private int bitIndex;

    protected override IEnumerator PlayShow()
    {
        while (true)
        {
            yield return Play(introSegment);
            yield return Play(introSegment2);
            yield return PlayTwoJokes();
            yield return Play(goToCommercialSegment);
            yield return PlayAnyOf(commercialSegments);
            yield return Play(introSegment2);
            yield return PlayTwoJokes();
            yield return Play(endingBit);
            yield return Play(creditsSegment);
            yield return Wait.Seconds(SecondsAfterCredits);
        }
    }

    private IEnumerator PlayTwoJokes()
    {
        // The jokes are bare sounds and change no picture, so the intro's would otherwise stay.
        Show(showSprite);
        for (int i = 0; i < 2; i++)
        {
            var joke = bits[bitIndex];
            bitIndex = (bitIndex + 1) % bits.Length;
            yield return Play(joke);
            yield return Play(MathUtils.Random(laughs));
        }
    }
}
