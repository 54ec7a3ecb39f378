/*
 * Gives brains verbs that send analytics events. Each verb makes one call to
 * AnalyticsManager.CustomEvent and then completes its effect without an outcome, so the brain has
 * no branch to choose. Brains reach the verbs by method name, and the effect has to stay the first
 * parameter for the lookup to accept them.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Reports notable moments for brains.</summary>
public class BrainControlledModule_Analytics : BrainControlledModule
{
    public void AnalyticsEventArray(BrainEffectInstance requestingEffect, string eventName, StringParameterList dataName, StringParameterList parameters)
    {
        AnalyticsManager.CustomEvent(eventName, dataName.Datas, parameters.Datas);
        Complete(requestingEffect);
    }

    public void AnalyticsEventString(BrainEffectInstance requestingEffect, string eventName, string dataName)
    {
        AnalyticsManager.CustomEvent(eventName, dataName);
        Complete(requestingEffect);
    }

    /// <summary>
    /// The verbs for numbers and truth values have names of their own because the lookup keeps one
    /// method per name; overloads would hide each other.
    /// </summary>
    public void AnalyticsEventFloat(BrainEffectInstance requestingEffect, string eventName, string dataName, float parameter)
    {
        AnalyticsManager.CustomEvent(eventName, dataName, parameter);
        Complete(requestingEffect);
    }

    public void AnalyticsEventInt(BrainEffectInstance requestingEffect, string eventName, string dataName, int parameter)
    {
        AnalyticsManager.CustomEvent(eventName, dataName, parameter);
        Complete(requestingEffect);
    }

    public void AnalyticsEventBool(BrainEffectInstance requestingEffect, string eventName, string dataName, bool parameter)
    {
        AnalyticsManager.CustomEvent(eventName, dataName, parameter);
        Complete(requestingEffect);
    }

    /// <summary>
    /// The event and its key are fixed here, so a brain supplies only the station's name.
    /// </summary>
    public void StationUsedEvent(BrainEffectInstance requestingEffect, string stationName)
    {
        AnalyticsManager.CustomEvent("Station_Used", "Station_Name", stationName);
        Complete(requestingEffect);
    }

    public void WavedAtTidewickBot(BrainEffectInstance requestingEffect, bool wasPromptedToWave)
    {
        // The truth value goes out as text: true gives "Prompted", false gives "Not Prompted".
        AnalyticsManager.CustomEvent("Demo_Waved_At_TidewickBot", "DEMO_Was_Prompted_To_Wave", wasPromptedToWave ? "Prompted" : "Not Prompted");
        Complete(requestingEffect);
    }
}
