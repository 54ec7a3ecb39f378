namespace QuillfenVR.UI;

/// <summary>Paints the pictures of screens ahead of their first drawing: one a frame, when the frame's own work is done.</summary>
public class SpriteRendererOffscreenFix : SingletonBehaviour<SpriteRendererOffscreenFix>
{
    private readonly Queue<Sprite> waiting = [];
    private Routine fixRoutine;

    /// <summary>Has a picture painted ahead, where there is somebody to do so: in a test there may not be.</summary>
    public static void Queue(SpriteRenderer renderer)
    {
        if (Instance) Instance.QueueSpriteRendererForFixing(renderer);
    }

    public void QueueSpriteRendererForFixing(SpriteRenderer renderer)
    {
        if (renderer.Sprite == null || waiting.Contains(renderer.Sprite)) return;

        waiting.Enqueue(renderer.Sprite);
        StartOnce(ref fixRoutine, Paint());
    }

    private System.Collections.IEnumerator Paint()
    {
        while (waiting.Count > 0)
        {
            yield return Wait.EndOfFrame;
            _ = waiting.Dequeue().Texture;
        }
    }
}
