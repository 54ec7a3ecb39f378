/*
 * Turns finished tones into a garment hanging from the needles. KnitGarment counts the whole
 * letters in tonesComplete, makes the garment at the first one and steps it on until it has caught
 * up. A finished garment is forgotten and attached to knitItemAttachPoint. One that is pulled
 * apart is destroyed, tonesComplete goes back to 0, and knitting is set up again.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

// With nothing on the plate there is a new thing to knit. It hangs from the needles, and grows with each letter of its pattern.
public partial class KnittingStationController
{
    [Authored] private KnittableItem garmentPrefab;

    private KnittableItem garment;

    private string GarmentPattern
    {
        get
        {
            string word = "";
            for (int i = 0; i < garmentPrefab.NumSteps; i++) word += MorseCode.Of(garmentPrefab.GetStepMorseChar(i));
            return word;
        }
    }

    /// <summary>
    /// A letter counts once its last tone is done. With letters of 2 and 3 tones, 4 finished tones
    /// give 1 letter and 5 give 2.
    /// </summary>
    private int LettersComplete
    {
        get
        {
            int letters = 0;
            for (int tones = 0; letters < garmentPrefab.NumSteps; letters++)
                if ((tones += MorseCode.Of(garmentPrefab.GetStepMorseChar(letters)).Length) > tonesComplete) break;
            return letters;
        }
    }

    private void KnitGarment()
    {
        int letters = LettersComplete;
        if (letters == 0) return;

        if (!garment) BeginGarment();
        while (garment.CurrentStepIndex < letters - 1) garment.IncrementStep();
        if (!garment.IsFullyKnitted) return;

        AudioManager.Instance.Play(knitCompleteSound, garment.Transform.Position);
        var item = garment.WorldItem;
        // Forgotten before it is attached, or RefreshYarnVisibility would take it for an
        // unfinished one and destroy it when a needle is laid down.
        ForgetGarment();
        AttachItemAssimilator.Assimilate(item, [knitItemAttachPoint._AllowedRelations[0].RelationData], AttachItemAssimilationMode.NeedsAllRelations)
            .ForceAttachTo(knitItemAttachPoint, playEffects: true, mute: false); // where one finds it
    }

    private void BeginGarment()
    {
        // Without the difference in height, the garment doesn't tilt when one tip is higher.
        var across = MathUtils.SetY(rightNeedle.Tip.Position - leftNeedle.Tip.Position, 0f);
        garment = garmentPrefab.Copy(BetweenTips, Quaternion.FromTo(Vector3.Right, across), this.GetTransientSceneRoot());
        garment.Get<KnitItem>().SetKnitColor(ChosenColor);
        garment.PrepareForKnitting(leftNeedle, rightNeedle);
        garment.OnPulledApart += Garment_OnPulledApart;
    }

    private void ForgetGarment()
    {
        garment.OnPulledApart -= Garment_OnPulledApart;
        garment = null;
    }

    private void Garment_OnPulledApart(KnittableItem torn)
    {
        UnravelGarment();
        SetUpKnitting();
    }

    /// <summary>What isn't finished is yarn again.</summary>
    private void UnravelGarment()
    {
        if (!garment) return;

        var lost = garment;
        ForgetGarment();
        tonesComplete = 0;
        OneShotEffectManager.Instance.PlayEffect(poof1FX, lost.Transform.Position);
        Destroy(lost.SceneObject);
    }
}
