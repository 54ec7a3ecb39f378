/// <summary>A gate in steps: once one is paid for, the scanner asks for the next.</summary>
public class WristbandMultiScannerController : Component
{
    [Authored] private WristbandScannerController scannerController;
    [Authored] private ScannerUnlock[] scannerUnlocks = [];

    protected override void OnEnabled()
    {
        scannerController.OnComplete += AskForNext;
        AskForNext();
    }

    protected override void OnDisabled() => scannerController.OnComplete -= AskForNext;

    private void AskForNext()
    {
        if (Array.Find(scannerUnlocks, static u => !u.IsUnlocked) is not { } next) return;

        scannerController.SetScannerUnlockData(next);
        scannerController.SceneObject.SetActive(true); // it went when the step before was paid for
    }
}
