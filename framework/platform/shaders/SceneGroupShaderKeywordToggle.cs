/*
 * Sets global shader keywords when a transition between scene groups begins. While enabled, the
 * component listens to the controller and runs through its authored rules in order, each matching
 * either the group left or the group entered.
 */
namespace QuillfenVR.SceneManagement;

/// <summary>Switches what shaders do by the group of scenes that the player leaves or enters.</summary>
public class SceneGroupShaderKeywordToggle : Component
{
    public enum SceneGroupTransitionType { From, To }
    public enum KeywordToggleType { Enable, Disable }

    public struct SceneGroupShaderKeywords
    {
        public SceneGroupTransitionType transitionType;
        public string sceneGroup;
        public KeywordToggleType toggleType;
        public string[] keywords;

        /// <summary>
        /// With From only the group left is compared, with To only the group entered; the other
        /// name is ignored. A missing group arrives as null and matches only a rule whose
        /// sceneGroup is null.
        /// </summary>
        public readonly bool IsApplicableTransition(string from, string to) => sceneGroup == (transitionType == SceneGroupTransitionType.From ? from : to);

        public readonly void Execute()
        {
            bool isOn = toggleType == KeywordToggleType.Enable;
            foreach (string keyword in keywords ?? [])
            {
                Shader.SetGlobalKeyword(new PropertyName(keyword), isOn);
                Log.Info($"{(isOn ? "Enabling" : "Disabling")} shader keyword: {keyword}");
            }
        }
    }

    [Authored] private MultiSceneController multiSceneController;

    /// <summary>A later rule wins over an earlier one.</summary>
    [Authored] private SceneGroupShaderKeywords[] sceneGroupShaderKeywords = [];

    protected override void OnEnabled() => multiSceneController.OnSceneGroupTransitionBegan += MultiSceneController_OnSceneGroupTransitionBegan;
    protected override void OnDisabled() => multiSceneController.OnSceneGroupTransitionBegan -= MultiSceneController_OnSceneGroupTransitionBegan;

    private void MultiSceneController_OnSceneGroupTransitionBegan(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        // Matching rules all run, without stopping at the first. If leaving A disables a keyword
        // and a later rule for entering B enables it, going from A to B leaves it on.
        foreach (var rule in sceneGroupShaderKeywords)
            if (rule.IsApplicableTransition(from?.Name, to?.Name)) rule.Execute();
    }
}
