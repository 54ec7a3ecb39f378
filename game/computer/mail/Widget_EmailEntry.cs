/*
 * Fills one line of the inbox from an EmailRecord and keeps the record, so that a click on the
 * button can be traced to its email.
 */
using System.Globalization;
using QuillfenVR.UI;

/// <summary>A line of the inbox.</summary>
public class Widget_EmailEntry : Component
{
    [Authored] private UIContainer container;
    [Authored] private UIButton button;
    [Authored] private Text subjectText, senderText, sendTimeText;
    [Authored] private string dateFormat = "MMM d, yyyy  HH:mm";

    public EmailRecord EmailRecord { get; private set; }
    public UIContainer Container => container;
    public UIButton Button => button;

    public void SetEmailRecord(EmailRecord record)
    {
        EmailRecord = record;
        // EmailData must be set by now; a loaded record has only its name until ForceSetEmailData.
        subjectText.Value = record.EmailData.Subject;
        senderText.Value = $"<{record.EmailData.SenderName}>";
        sendTimeText.Value = record.SendTime.ToString(dateFormat, CultureInfo.InvariantCulture);
    }
}
