/*
 * Keeps a build number as text and makes new ones from the current day. The day is taken in UTC,
 * so the number doesn't depend on the time zone of the machine that sets it.
 */
using System.Globalization;

namespace QuillfenVR;

/// <summary>A build number made of a date: year, month, day.</summary>
public class VersionInfoStorage : Component
{
    [Authored] private string buildNumber = "";

    public string BuildNumber => buildNumber;
    public string GetBuildNumber() => buildNumber;

    public static VersionInfoStorage LoadVersionInfoStorageFromResources() => Assets.Load<VersionInfoStorage>("VersionInfoStorage");
    public static string GetCurrentBuildNumber() => ConvertDateTimeToBuildNumber(DateTime.UtcNow);
    /// <summary>
    /// Month and day are padded to two digits: month 3 and day 7 give 0307 after the year, so
    /// numbers keep their length and sort by date.
    /// </summary>
    public static string ConvertDateTimeToBuildNumber(DateTime dateTime) =>
        string.Create(CultureInfo.InvariantCulture, $"{dateTime.Year}{dateTime.Month:00}{dateTime.Day:00}");

    public void SetBuildNumberAsCurrent()
    {
        buildNumber = GetCurrentBuildNumber();
        Log.Info($"Set Build Number:{buildNumber}", this);
    }

    public void ClearBuildNumber() => buildNumber = "";
}
