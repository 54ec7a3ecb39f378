using QuillfenVR;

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

    /// <summary>Of several things of that name, the one that is nearest to a place; to the player's eyes if none is given.</summary>
    public static PickupableItem FindNearest(string name, Vector3? to = null)
    {
        var place = to ?? Rig.CameraTransform.Position;
        return World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.Name == name).MinBy(i => Vector3.Distance(i.Transform.Position, place));
    }
}
