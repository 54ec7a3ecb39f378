namespace QuillfenVR;

/// <summary>Destroys its object after some seconds of game time.</summary>
public class DestroyAfterTime : Component
{
    [Authored] private float amountOfTime = 3f;

    private float timer;

    protected override void OnFrame()
    {
        timer += Time.Delta;
        if (amountOfTime <= timer) Destroy(SceneObject);
    }
}

/// <summary>Hides its object as soon as it wakes, and destroys it.</summary>
public class DestroyImmediately : Component
{
    protected override void OnCreated()
    {
        SceneObject.SetActive(false);
        Destroy(SceneObject);
    }
}

/// <summary>Destroys its object on its first frame.</summary>
public class DestroyOnStart : Component
{
    protected override void OnStarted() => Destroy(SceneObject);
}
