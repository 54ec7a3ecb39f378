using System.Text;

namespace QuillfenVR;

/// <summary>Writes down what physics itself finds in a trigger, to lay beside what a zone there believes.</summary>
public class Test_OnStayTriggerRecorder : Component
{
    [Authored] private OnStayTriggerRecorder recorder;
    [Authored] private Text textMesh;

    protected override void OnFrame()
    {
        var text = new StringBuilder("Physics:\n");
        foreach (var collider in recorder.GetCollidersWithinTrigger()) text.Append(collider.Name).Append('\n');
        textMesh.Value = text.ToString();
    }
}
