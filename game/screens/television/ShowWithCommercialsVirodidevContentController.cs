/*
 * Runs an endless show: the return segment and the intro open it once, then every round goes
 * through the lead-in, a random commercial, the return and a random main segment. Each step is
 * waited for, so the sounds follow one another without overlapping.
 */
using System.Collections;

/// <summary>A show that never gets far before the next commercial.</summary>
public class ShowWithCommercialsVirodidevContentController : SegmentedVirodidevContentController
{
    [Authored] private ShowSegment introSegment, goToCommercialSegment, returnFromCommercialSegment;
    [Authored] private ShowSegment[] mainSegments = [], commercialSegments = [];

    protected override IEnumerator PlayShow()
    {
        yield return Play(returnFromCommercialSegment);
        yield return Play(introSegment);

        while (true)
        {
            yield return Play(goToCommercialSegment);
            yield return PlayAnyOf(commercialSegments);
            yield return Play(returnFromCommercialSegment);
            yield return PlayAnyOf(mainSegments);
        }
    }
}
