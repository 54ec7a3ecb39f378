using System.Collections;

namespace QuillfenVR;

/// <summary>Writes notable moments into the rows of a table, by way of a web form. Without a form in the settings nothing is sent.</summary>
public static class GoogleSheetsInterface
{
    private const string Host = "AnalyticsFormHost", Form = "AnalyticsForm";

    // The form decides what its fields are called.
    public static string FIELD_SESSION_ID => Field("Session");
    public static string FIELD_EVENT_ID => Field("Event");
    public static string FIELD_EVENT_DATA_NAME => Field("DataName");
    public static string FIELD_EVENT_VALUE => Field("Value");
    public static string FORM_URL => $"https://{Settings.GetText(Host)}/forms/u/1/d/e/{Settings.GetText(Form)}/formResponse";

    /// <summary>The same for all rows of one run of the game.</summary>
    public static string SessionID { get; } = Guid.NewGuid().ToString();

    /// <summary>Sends a row on its way. One that is lost is only logged.</summary>
    public static void Event(string eventID, string eventDataName, string eventValue)
    {
        if (!Settings.Has(Form)) return;

        var request = WebRequest.Post(FORM_URL, Row(eventID, eventDataName, eventValue));
        TimeManager.InvokeRealtime(Look, 1f);

        void Look()
        {
            if (!request.IsDone) TimeManager.InvokeRealtime(Look, 1f);
            else if (!request.IsSuccess) Log.Warning($"A row for {eventID} is lost: {request.Error}");
        }
    }

    /// <summary>Sends a row without a name for its value, and waits for the answer.</summary>
    public static IEnumerator EventCoroutine(string eventID, string eventValue)
    {
        using var request = WebRequest.Post(FORM_URL, Row(eventID, null, eventValue));
        yield return request;

        if (request.IsSuccess) Log.Info("Form upload complete!");
        else Log.Error(request.Error);
    }

    public static FormUrlEncodedContent Row(string eventID, string eventDataName, string eventValue)
    {
        var fields = new List<KeyValuePair<string, string>> { new(FIELD_SESSION_ID, SessionID), new(FIELD_EVENT_ID, eventID) };
        if (eventDataName is not null) fields.Add(new(FIELD_EVENT_DATA_NAME, eventDataName));
        fields.Add(new(FIELD_EVENT_VALUE, eventValue));
        return new FormUrlEncodedContent(fields);
    }

    private static string Field(string what) => $"entry.{Settings.GetInt($"{Form}{what}")}";
}
