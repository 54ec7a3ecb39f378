// Who has the needles in hand and nothing left to knit can go through the alphabet with them.
public partial class KnittingStationController
{
    [Authored] private KnittingPatternStepController practiceStep;
    [Authored] private Text practiceLabel;

    private char practiceLetter = 'A';

    private void ShowPractice(bool isShown)
    {
        if (practiceStep.SceneObject.ActiveSelf == isShown) return;

        practiceStep.SceneObject.SetActive(isShown);
        if (isShown) Practise(practiceLetter);
    }

    private void Practise(char letter)
    {
        practiceLetter = letter;
        practiceLabel.Value = letter.ToString();
        practiceStep.SetMorseChar(letter);
    }

    private void EndPracticeTone(float seconds)
    {
        practiceStep.ProcessContactEnd(seconds);
        if (practiceStep.State == KnittingPatternStepController.StepState.Complete) Practise(practiceLetter == 'Z' ? 'A' : (char)(practiceLetter + 1));
    }
}
