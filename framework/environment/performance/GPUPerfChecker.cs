/*
 * Reads the performance level at creation and, if it is Standard, compares the graphics card with
 * a table of vendor and device pairs. A match turns the level into BelowAverage, and
 * SetupBasedOnPerf then stores it as an override. DisableBasedOnGPUPerformance extends that last
 * step to switch off its components first. The flag hasCheckedSystem keeps later instances from
 * searching the table again, so they work from the level they read.
 */
namespace QuillfenVR;

/// <summary>Looks once at the graphics card, and spares those that are known to be too weak for everything.</summary>
public class GPUPerfChecker : Component
{
    /// <summary>
    /// Runs in parallel with lowPerfDeviceIDs: the entries at one index describe one card, so both
    /// arrays must keep the same length and order.
    /// </summary>
    private static readonly int[] lowPerfVendorIDs =
        [0x10DE, 0x10DE, 0x10DE, 0x10DE, 0x10DE, 0x10DE, 0x10DE, 0x10DE, 0x10DE, 0x1002, 0x1002, 0x1002, 0x1002];
    private static readonly int[] lowPerfDeviceIDs =
        [0x1401, 0x13C2, 0x1C81, 0x1C82, 0x1C83, 0x1B84, 0x1C02, 0x1C20, 0x1C23, 0x67DF, 0x67B0, 0x67B1, 0x67B9];

    /// <summary>
    /// Shared with the subclass, so whichever component is created first does the check for both.
    /// </summary>
    private static readonly PerWorld<bool> hasCheckedSystem = new();

    protected override void OnCreated()
    {
        var desiredLevelBasedOnHardware = FenPlatformManager.GetPerformanceLevel();
        // IsWeak stands last because it writes to the log and walks the table; it runs only when
        // its answer can matter.
        if (!hasCheckedSystem.Value
            && desiredLevelBasedOnHardware == PerformanceLevel.Standard
            && IsWeak())
        {
            desiredLevelBasedOnHardware = PerformanceLevel.BelowAverage;
        }
        // Set even when the level was not Standard and the card was never looked at.
        hasCheckedSystem.Value = true;
        SetupBasedOnPerf(desiredLevelBasedOnHardware);
    }

    /// <summary>Only ever lowers the level.</summary>
    protected virtual void SetupBasedOnPerf(PerformanceLevel levelDeterminedByHardware)
    {
        // If the override is already in force, the levels are equal and nothing is set again.
        if (levelDeterminedByHardware < FenPlatformManager.GetPerformanceLevel())
            FenPlatformManager.SetOverridePerformanceLevel(true, levelDeterminedByHardware);
    }

    private static bool IsWeak()
    {
        var card = Machine.Graphics;
        Log.Info($"CPU found: {Machine.Processor}");
        // Whole-number division, so 7900 is logged as 7GB.
        Log.Info($"Memory: {Machine.MemoryMegabytes / 1000}GB");
        Log.Info($"My graphics device IDs: Vendor={card.Vendor:X}, Device={card.Device:X}");
        for (int i = 0; i < lowPerfVendorIDs.Length; i++)
        {
            // Both numbers must match at the same index; a known device number under another
            // vendor does not count.
            if (lowPerfVendorIDs[i] != card.Vendor || lowPerfDeviceIDs[i] != card.Device) continue;

            // Used only in the message, so a missing device just leaves the name empty.
            string name = WorldDrawing.Current?.Device?.RendererName ?? "";
            Log.Info($"Low performance system found - GFX Vendor: {card.Vendor}, GFX Device: {card.Device} ({name})\nPerformanceLevel will have an override set for BelowAverage.");
            return true;
        }
        return false;
    }
}

/// <summary>Switches off what a weak card can do without.</summary>
public class DisableBasedOnGPUPerformance : GPUPerfChecker
{
    [Authored] private Component[] behaviours = [];

    protected override void SetupBasedOnPerf(PerformanceLevel levelDeterminedByHardware)
    {
        // Goes by the level handed in, because the override is set only by the base call below. A
        // level that was low without the table counts too.
        if (levelDeterminedByHardware < PerformanceLevel.Standard)
            foreach (var behaviour in behaviours) behaviour.Enabled = false;
        base.SetupBasedOnPerf(levelDeterminedByHardware);
    }
}
