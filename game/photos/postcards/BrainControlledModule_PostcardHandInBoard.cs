using QuillfenVR.Brain;

/// <summary>Lets a brain comment on the photos that a postcard board gets.</summary>
public class BrainControlledModule_PostcardHandInBoard : BrainControlledModule
{
    [Authored] private PostcardHandInBoardController board;

    /// <summary>The postcard that wants a photo of a photo.</summary>
    [Authored] private PostcardData photoceptionPostcardData;

    public void PlaySuccessVO(BrainEffectInstance requestingEffect)
    {
        if (!board.PlaySuccessVO(requestingEffect)) Complete(requestingEffect);
    }

    [BrainEffectOutcomes("true", "false")]
    public void IsMostRecentCompletionPhotoception(BrainEffectInstance requestingEffect) =>
        Complete(requestingEffect, board.MostRecentCompletion != null && board.MostRecentCompletion == photoceptionPostcardData ? "true" : "false");
}
