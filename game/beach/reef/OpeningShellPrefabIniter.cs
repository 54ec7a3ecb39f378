/*
 * Passes a shell copy its template through Setup, which fills it at once if the flag is set or
 * something already lay in it.
 */
using QuillfenVR;

/// <summary>Says what is in a shell.</summary>
public class OpeningShellPrefabIniter : ComponentTemplateIniter<OpeningShell>
{
    [Authored] private SceneObject contentsPrefab;
    [Authored] private bool startsWithContents;

    protected override void Init(OpeningShell copy) => copy.Setup(contentsPrefab, startsWithContents);
}
