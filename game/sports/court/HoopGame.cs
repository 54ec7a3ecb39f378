/*
 * Moves a set of hoops round in circles and floats a text up from each hoop that reports a score.
 * OnFrame places the hoops around the centres that OnEnabled stored, and Scored starts a
 * NiceRoutine, which borrows a text from the pool and gives it back.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Hoops circle in the air. Whatever flies through one earns a kind word.</summary>
public class HoopGame : Component
{
    private const int Texts = 10;
    private const float Rise = 0.5f, SpinsAbove = 0.95f; // metres; one in twenty

    [Authored] private HoopGoal[] hoopGoals = [];

    /// <summary>What there is to say.</summary>
    [Authored] private SceneObject niceTemplate;
    [Authored] private float niceTime = 1.7f; // seconds

    private Vector3[] hoopInitPoses = [];
    private ObjectPool<Transform> nicePool;

    protected override void OnEnabled()
    {
        niceTemplate.SetActive(false);
        nicePool ??= new(niceTemplate.Transform, Texts, autoManageActiveState: true, autoInitOnPoolEmpty: true, Transform);
        hoopInitPoses = Array.ConvertAll(hoopGoals, static h => h.Transform.Position);
        foreach (var hoop in hoopGoals) hoop.OnScored += Scored;
    }

    protected override void OnDisabled()
    {
        // Back to the centres, because the next OnEnabled takes the positions it finds as centres.
        for (int i = 0; i < hoopGoals.Length; i++)
        {
            hoopGoals[i].OnScored -= Scored;
            hoopGoals[i].Transform.Position = hoopInitPoses[i];
        }
    }

    protected override void OnFrame()
    {
        for (int i = 0; i < hoopGoals.Length; i++)
        {
            var hoop = hoopGoals[i];
            // Worked out from the clock, so no error adds up. Start 0.25, loop 4 and time 10 give
            // 2.75 turns, of which 0.75 counts: 270 degrees. LoopTime must not be 0.
            float turns = hoop.CircleStart + (Time.Now / hoop.LoopTime);
            hoop.Transform.Position = hoopInitPoses[i] + (Quaternion.AngleAxis((turns - MathF.Floor(turns)) * 360f, Vector3.Forward) * Vector3.Right * hoop.CircleOffset);
        }
    }

    private void Scored(HoopGoal hoop) => Start(NiceRoutine(hoop.Transform.Position));

    /// <summary>
    /// The start is fixed when the hoop scores, so the text does not follow the hoop.
    /// </summary>
    private IEnumerator NiceRoutine(Vector3 start)
    {
        var text = nicePool.Fetch();
        try
        {
            float spin = SharedRandom.Value > SpinsAbove ? 360f : 0f;
            yield return Wait.Over(niceTime, share =>
            {
                text.SetPose(start + (Vector3.Up * (Rise * share)), Quaternion.Euler(0f, 0f, spin * share));
            });
        }
        finally
        {
            nicePool.Release(text);
        }
    }
}
