using System.Collections;

/// <summary>A piece of writing that goes from one place to another, and is gone then.</summary>
public class CreditsSegment : Component
{
    [Authored] public Text Text;

    /// <summary>Seconds.</summary>
    [Authored] private float travelDur = 1f;

    private Vector3 startPos, targetPos;

    public void StartScroll(Vector3 from, Vector3 to, float duration)
    {
        (startPos, targetPos, travelDur) = (from, to, duration);
        SceneObject.SetActive(true);
        StopRoutines();
        Start(Scroll());
    }

    public void Hide() => SceneObject.SetActive(false);

    private IEnumerator Scroll()
    {
        yield return Wait.Over(travelDur, way => Transform.Position = Vector3.Lerp(startPos, targetPos, way));

        Hide();
    }
}
