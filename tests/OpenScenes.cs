using QuillfenVR;

namespace Tidewick.Tests;

/// <summary>Finds things in the open scenes, and plays scripts there; every test file can say just <c>Find&lt;Hinge&gt;("Lid")</c>.</summary>
public static class OpenScenes
{
    /// <summary>The first one, of that name if one is given; one that is awake before one that sleeps.</summary>
    public static T Find<T>(string name = null) where T : Component
    {
        var scenes = World.Current.Scenes;
        var found = scenes.FindAll<T>().FirstOrDefault(IsMeant) ?? scenes.FindAll<T>(includeInactive: true).FirstOrDefault(IsMeant);
        Assert.True(found is not null, $"There is no {typeof(T).Name} {name}");
        return found;

        bool IsMeant(T thing) => name is null || thing.Name == name;
    }

    /// <summary>Of several things of that name, the one that is nearest to a place; to the player's eyes if none is given.</summary>
    public static PickupableItem FindNearest(string name, Vector3? to = null)
    {
        var place = to ?? Rig.CameraTransform.Position;
        return World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.Name == name).MinBy(i => Vector3.Distance(i.Transform.Position, place));
    }

    /// <summary>Whether the guest has reached a goal.</summary>
    public static bool IsDone(string goal) => Assets.Load<GoalData>($"Goals/{goal}").IsComplete;

    /// <summary>As if the guest had reached them.</summary>
    public static void Complete(params string[] goals)
    {
        foreach (string goal in goals) GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>($"Goals/{goal}"));
    }

    /// <summary>Has a script lead head, hands, mouse and keys from now on.</summary>
    public static void Play(string script) => _ = new InputScript(script, World.Current);

    /// <summary>Plays a script for so many frames.</summary>
    public static void Play(string script, int frames)
    {
        Play(script);
        for (int i = 0; i < frames; i++) World.Current.Step(TestWorld.Frame);
    }

    /// <summary>Plays a script for so many seconds.</summary>
    public static void Play(string script, float seconds) => Play(script, TestWorld.FramesIn(seconds));
}
