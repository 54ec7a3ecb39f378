namespace Tidewick.Tests;

/// <summary>Finds things in the open scenes; every test file can say just <c>Find&lt;Hinge&gt;("Lid")</c>.</summary>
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
}
