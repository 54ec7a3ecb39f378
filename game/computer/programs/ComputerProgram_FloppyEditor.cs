/*
 * Takes a broken disk from diagnosis to a finished repair over three pages. The main page
 * describes the disk in the drive, its repair button opens the captcha that belongs to that disk,
 * and the solved captcha starts the Repair routine, which rewrites the disk and quits. Handlers
 * for the drive and the button are added in OnEnabled and taken off in OnDisabled. When the
 * computer falls asleep, the captcha and the repair flag are kept, so the next OnEnabled can carry
 * on.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>Mends the broken disk in the drive, once a puzzle is solved. Program and disk leave together.</summary>
public class ComputerProgram_FloppyEditor : ComputerProgram
{
    public class DiskRepairEntry
    {
        /// <summary>
        /// Compared with the data of the disk in the drive; the first entry that matches decides
        /// the captcha, and without a match the repair button does nothing.
        /// </summary>
        public FloppyDiskData DiskData;

        /// <summary>The number of the puzzle.</summary>
        public int CaptchaDifficulty;
    }

    /// <summary>
    /// Seconds between the success message and Quit.
    /// </summary>
    private const float ShowsRepairedFor = 2f;

    [Authored] private UIContainer mainPage, captchaPage, repairPage;
    [Authored] private Text diskLabelText;
    [Authored] private UIElement brokenLabel;
    [Authored] private UIButton repairButton;

    /// <summary>The riddles from easy to hard.</summary>
    [Authored] private Captcha[] captchas = [];
    [Authored] private DiskRepairEntry[] diskRepairEntries = [];
    [Authored] private Text repairStatusText;
    [Authored] private SpriteRenderer repairProgressFill;
    [Authored] private SoundClip repairCompleteClip;

    private readonly ClickHandlers clicks = new();
    private ComputerFloppyDriveDevice floppyDriveDevice;
    /// <summary>
    /// The captcha being solved, to which keys go and whose OnCompleted is subscribed; null before
    /// and after.
    /// </summary>
    private Captcha activeCaptcha;
    /// <summary>
    /// Where the bar lies at full width. ShowProgress moves the bar, so it reckons from this and
    /// the full width, not from the bar's last place.
    /// </summary>
    private Vector3 fillPlace;
    private float repairProgressFillFullWidth;
    private Routine repairCoroutine;
    /// <summary>
    /// Outlives the routine that sets it: OnDisabled stops the routine but leaves this true during
    /// sleep, which tells OnEnabled to start Repair again, from 0%.
    /// </summary>
    private bool isRepairing;

    public override void OnKeyDown(int key)
    {
        if (activeCaptcha != null) activeCaptcha.ProcessKeyDown(key);
    }

    protected override void OnCreated()
    {
        // A captcha plays its sounds through its program, so this must come before one can be
        // solved.
        foreach (var captcha in captchas) captcha.SetProgram(this);
        repairProgressFillFullWidth = repairProgressFill.Size.x;
        fillPlace = repairProgressFill.Transform.LocalPosition;
    }

    protected override void OnEnabled()
    {
        floppyDriveDevice = OS.GetDevice<ComputerFloppyDriveDevice>();
        if (floppyDriveDevice != null)
        {
            // A disk may have been inserted before the handlers listen, so its state is read once
            // by hand.
            ShowDisk(floppyDriveDevice);
            floppyDriveDevice.OnDiskInserted += DiskInserted;
            floppyDriveDevice.OnDiskEjected += DiskEjected;
        }
        clicks.Add(repairButton, GoToCaptchaOfDisk);
        if (isRepairing) repairCoroutine = Start(Repair()); // its place fell asleep meanwhile
    }

    public override void OnOpened() => ShowPage(mainPage);

    protected override void OnDisabled()
    {
        Stop(repairCoroutine);
        // Closed while awake, the program forgets the puzzle and the repair; asleep, it keeps
        // both.
        if (!OS.IsAsleep)
        {
            ForgetCaptcha();
            isRepairing = false;
        }
        if (floppyDriveDevice != null)
        {
            // Unsubscribed before EjectDisk, so that this eject cannot come back through
            // DiskEjected and call Quit.
            floppyDriveDevice.OnDiskInserted -= DiskInserted;
            floppyDriveDevice.OnDiskEjected -= DiskEjected;
            if (!OS.IsAsleep) floppyDriveDevice.EjectDisk();
        }
        clicks.Clear();
    }

    private void ShowDisk(ComputerFloppyDriveDevice drive)
    {
        string label = !drive.HasDisk ? "A disk, please" : drive.CurrentDiskData == null ? "Blank Disk" : drive.CurrentDiskData.LabelText;
        diskLabelText.Value = label;
        if (TitleBar != null) TitleBar.SetTitle($"{DefaultTitle} - {label.Split('\n')[0]}"); // it is one line high
        brokenLabel.SceneObject.SetActive(drive.IsCurrentDiskBroken);
        repairButton.SceneObject.SetActive(drive.IsCurrentDiskBroken);
    }

    private void ShowPage(UIContainer page) => Pages.Show(page, mainPage, captchaPage, repairPage);

    private void GoToCaptchaOfDisk()
    {
        if (floppyDriveDevice == null || floppyDriveDevice.CurrentDiskData is not { } disk) return;
        // The difficulty serves as an index into captchas: 1 opens the second one.
        if (Array.Find(diskRepairEntries, e => e.DiskData == disk) is { } entry) GoToCaptcha(entry.CaptchaDifficulty);
    }

    private void GoToCaptcha(int difficulty)
    {
        ShowPage(captchaPage);
        for (int i = 0; i < captchas.Length; i++) captchas[i].SceneObject.SetActive(i == difficulty);
        if (!MathUtils.IsIndexInRange(captchas, difficulty)) return;

        activeCaptcha = captchas[difficulty];
        activeCaptcha.OnCompleted += CaptchaCompleted;
    }

    private void ForgetCaptcha()
    {
        if (activeCaptcha is not null) activeCaptcha.OnCompleted -= CaptchaCompleted;
        activeCaptcha = null;
    }

    private void CaptchaCompleted(Captcha captcha)
    {
        // Lets go of the captcha first, so keys no longer reach it during the repair.
        ForgetCaptcha();
        ShowPage(repairPage);
        StartOnce(ref repairCoroutine, Repair());
    }

    private IEnumerator Repair()
    {
        isRepairing = true;
        ShowProgress(0f);
        for (float progress = 0f; progress < 1f;)
        {
            yield return Wait.Seconds(SharedRandom.Range(0.1f, 0.5f));
            // A step adds 5 to 15 percent, which makes roughly 7 to 20 steps; Min brings the last
            // one to exactly 1, which ends the loop.
            progress = MathF.Min(progress + SharedRandom.Range(0.05f, 0.15f), 1f);
            ShowProgress(progress);
        }
        // Writing a disk anew, with what it holds, patches it.
        floppyDriveDevice.WriteToDisk(floppyDriveDevice.CurrentDiskData, ejectOnSuccess: false);
        while (floppyDriveDevice.IsWritingToDisk) yield return null;

        // The disk is still in the drive here, since an eject would have called Quit before this
        // message could be read.
        repairStatusText.Value = "Disk repaired!";
        OS.SetContextDirty();
        OS.PlaySound(repairCompleteClip);
        yield return Wait.Seconds(ShowsRepairedFor);
        Quit();
    }

    /// <summary>The bar grows to the right.</summary>
    private void ShowProgress(float progress)
    {
        // The cast cuts off the fraction: 0.678 shows as 67%.
        repairStatusText.Value = $"Downloading patch... {(int)(progress * 100f)}%";
        var bar = repairProgressFill.Transform;
        repairProgressFill.Size = new Vector2(repairProgressFillFullWidth * progress, repairProgressFill.Size.y);
        // A sprite shrinks toward its middle, so the bar is shifted to hold its left edge. With
        // full width 4, scale 1 and progress 0.25 it is 1 wide and moves by (0.125 - 0.5) * 4 =
        // -1.5, so its left edge stays at -2.
        bar.LocalPosition = fillPlace + (Vector3.Right * (((progress * 0.5f) - 0.5f) * repairProgressFillFullWidth * bar.LocalScale.x));
        OS.SetContextDirty();
    }

    private void DiskInserted(FloppyDiskData disk)
    {
        ShowDisk(floppyDriveDevice);
        OS.SetContextDirty();
    }

    private void DiskEjected(FloppyDiskData disk) => Quit();
}
